// What a broken client enters into the list of films, and what becomes of the others' players.

#include "viewer.h"

namespace {

// Mia's connection writes raw entries into the list behind a film that three viewers share, and
// Ann's player shows what came of them. The scheduler and the room stand before the viewers, which
// hold references to both; the destructor settles the scheduler while they still exist.
class StrangeEntries : public testing::Test
{
protected:
    StrangeEntries()
    {
        // The viewers ask to join in their own constructors, but they get in only as time passes,
        // and the grant to Mia has to come after that.
        time.advance(1s);
        room.grant(u"Mia"_s, u"writing"_s);
        time.advance(1s);
        petra.open("Volcanoes");
        time.advance(4s);
    }
    ~StrangeEntries() override { time.settle(); }

    // In the name of Mia, who may write, but past her player.
    void enter(const QString& changeIn, const mediaplayer::MediaInfo& info)
    {
        const auto list = mia.mate.main().sharedObject(u"rec_MediaList"_s);
        time.advance(100ms);
        const mediaplayer::MediaEntry entry{mia.mate.id(), info, changeIn, double(time.now().count())};
        // Counted up before use: ml_strange1, ml_strange2 and so on, so that one strange entry
        // doesn't replace the last.
        list->set(u"ml_strange%1"_s.arg(++m_entered), entry.text());
        time.advance(1s);
    }

    ManualScheduler time;
    practice::PracticeRoom room{time};
    Viewer petra{time, room, room.presenterLink(), {}};
    Viewer mia{time, room, room.attendeeLink(), u"Mia"_s};
    Viewer ann{time, room, room.attendeeLink(), u"Ann"_s};

private:
    int m_entered = 0;
};

} // namespace

TEST_F(StrangeEntries, doNotTakeTheFilmAway)
{
    const struct
    {
        const char* why;
        mediaplayer::MediaInfo info;
    } rows[] = {{"nothing at all", {}},
                {"an unknown action",
                 {.url = u"rtmp://127.0.0.1/cfx/st/flv:Tides"_s, .type = u"wp"_s, .action = u"shake"_s}},
                {"no address to play", {.type = u"wp"_s, .action = u"launch"_s}},
                {"no address to add", {.type = u"wp"_s, .action = u"add"_s}}};
    for (const auto& row : rows) {
        // The rows share one fixture: the fourth is judged after the three before it were entered
        // too.
        enter(u"action"_s, row.info);
        EXPECT_EQ(ann.describe(), u"Volcanoes; mp4:Volcanoes.mp4 playing shown"_s) << row.why;
    }
    petra.screen().changePlayPause(true);
    time.advance(1s);
    EXPECT_TRUE(ann.isPaused());
    Viewer late(time, room, room.attendeeLink(), u"Ben"_s);
    time.advance(1s);
    EXPECT_EQ(late.describe(), petra.describe());
}

TEST_F(StrangeEntries, leaveTheWindowWithinReach)
{
    for (const auto& place : {u"1e300~1e300"_s, u"-5~-5"_s, u"0.2~1"_s}) {
        enter(u"pos"_s, {.pos = place});
        // Only what lies within the 1000 by 700 surroundings counts: a frame whose left edge is at
        // 900 shows 100 of its width and fails.
        const QRectF seen = ann.frame.rectangle() & QRectF({}, ann.frame.surroundings());
        EXPECT_GE(seen.width(), 200) << place.toStdString();
        EXPECT_GE(seen.height(), 44) << place.toStdString();
        // The overlap alone would pass a frame 400 high with its top at -50, as 350 of it are in
        // sight.
        EXPECT_GE(ann.frame.rectangle().top(), 0) << place.toStdString();
    }
}

// The video service can't be seen on this system, but its videos are on all the same.
TEST_F(StrangeEntries, aVideoThatCannotBeSeenHereStaysOn)
{
    const QString video = u"https://video.example/watch?v=abcdefghijk"_s;
    enter(u"action"_s,
          {.url = video, .type = u"yt"_s, .action = u"launch"_s, .medAct = u"play"_s, .progress = 60});
    EXPECT_NE(petra.screen().screen()->error(), QString());
    // Closing empties currentUrl, so the address found after reopening isn't just a leftover.
    petra.screen().done();
    time.advance(1s);
    petra.player.showMediaPlayer();
    time.advance(1s);
    EXPECT_EQ(petra.screen().currentUrl, video);
    EXPECT_EQ(ann.screen().currentUrl, video);
}
