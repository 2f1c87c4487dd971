#include "tests/recording/screen/pastclass.h"

#include <QBuffer>
#include <gmock/gmock.h>
#include <random>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

struct Player : PastClass
{
    Player()
    {
        documents[u"session"_s] = R"(<s et="600000" sessiontype="chat">
            <t l="Board" t="0" et="300000">
              <s s="x" t="0" n="a" v="1"/><s s="x" t="100000" n="a" v="2"/><s s="x" t="200000" n="b" v="3"/>
            </t><t l="Slides" t="300000" et="600000"><s s="x" t="300000" n="c" v="4"/></t></s>)";
        recording.loader().on<MainFileMissing>(life, [this] { failures += u"main"_s; });
        recording.loader().on<OtherFileMissing>(life, [this] { failures += u"other"_s; });
    }
    void open()
    {
        recording.LoadResourses(u"http://store/here"_s, u"r7"_s);
        time.advance(100ms);
        ASSERT_EQ(recording.state(), Recording::Ready);
        recording.changeSliderValueHandler(0); // it has begun
    }
    Parts makeParts(Playback& playback)
    {
        auto made = std::make_unique<FakeTrack>(playback.gate);
        track = made.get();
        track->loadingTime = loadingTime;
        jump = playback.jump;
        Parts parts;
        parts.tracks.push_back({u"fake"_s, std::move(made)});
        return parts;
    }

    FakeTrack* track = nullptr;
    std::function<void(Time)> jump;
    std::chrono::milliseconds loadingTime{0};
    QStringList failures;
    Recording recording{platform, [this](Playback& playback) { return makeParts(playback); }};
    Lifetime life;
};

TEST(Recording, takesAsLongAsTheClass)
{
    Player player;
    player.open();
    player.time.advance(599s);
    EXPECT_NEAR(player.recording.currentTime(), 599'000, 20);
    EXPECT_EQ(player.recording.state(), Recording::Ready);
    player.time.advance(1s + RecordingClock::tick);
    EXPECT_EQ(player.recording.state(), Recording::Over);
    EXPECT_TRUE(player.track->isOver);
    EXPECT_EQ(player.recording.strWatch(), u"00:10:00 / 00:10:00"_s);
    EXPECT_EQ(player.recording.describe(), u"fake: Slides c=4"_s);
}

TEST(Recording, skipsNothingWhenTheProgramStoodStill)
{
    ManualScheduler time;
    RecordingClock clock(time);
    clock.start();
    time.advance(5s);
    clock.run({});
    EXPECT_EQ(clock.time(), 100ms);
}

TEST(Recording, showsAfterAJumpWhatPlayingShows)
{
    Player played, jumped;
    played.open();
    jumped.open();
    QStringList atSecond;
    for (int second = 0; second < 600; ++second) {
        atSecond += played.recording.describe();
        played.time.advance(1s);
    }
    std::minstd_rand random(7);
    for (int i = 0; i < 200; ++i) {
        const int second = int(random() % 600);
        jumped.recording.changeSliderValueHandler(second * 1000);
        ASSERT_EQ(jumped.recording.describe(), atSecond[second]) << second;
    }
}

TEST(Recording, skipsTheTimeInWhichThereIsNothing)
{
    Player player;
    player.documents[u"session"_s] =
        R"(<s et="600000"><t t="20000" et="100000"/><t t="120000" et="600000"/></s>)";
    player.open();
    player.time.advance(1s);
    EXPECT_NEAR(double(player.track->shown.count()), 21'000, 40);
    player.recording.changeSliderValueHandler(99'000);
    player.track->next = 110s; // somebody speaks then
    player.time.advance(2s);
    EXPECT_NEAR(double(player.track->shown.count()), 111'000, 40);
    player.track->next.reset();
    player.time.advance(2s);
    EXPECT_NEAR(double(player.track->shown.count()), 122'000, 40);
}

// Whoever renamed it may have written more than anybody reads, which takes long to lay out.
TEST(Recording, cutsTheNameOfATabHoweverItGotIt)
{
    Player player;
    const QByteArray name(5000, 'x');
    player.documents[u"session"_s] = R"(<s et="600000"><t t="0" et="300000" l=")" + name +
                                     R"("/><t l="Board" t="300000" et="600000"><s s="rn" t="400000" l=")" +
                                     name + R"("/></t></s>)";
    player.open();
    for (const int time : {1000, 500'000}) {
        player.recording.changeSliderValueHandler(time);
        EXPECT_EQ(player.recording.tabName(), QString(200, u'x')) << time;
    }
}

TEST(Recording, goesWithTheStreamsAndNeverBack)
{
    Player player;
    player.open();
    player.recording.changeSliderValueHandler(10'000);
    player.track->streams = 9'800ms; // the picture before
    player.time.advance(20ms);
    EXPECT_EQ(player.track->shown, 10'000ms);
    player.track->streams = 10'500ms;
    player.time.advance(20ms);
    EXPECT_EQ(player.track->shown, 10'500ms);
    player.time.advance(1s);
    EXPECT_EQ(player.track->shown, 10'500ms); // with them it stands still, too
    player.track->streams.reset();
    player.time.advance(1s);
    EXPECT_EQ(player.track->shown, 11'500ms);
}

TEST(Recording, waitsForWhatHasToLoad)
{
    Player player;
    player.loadingTime = 1ms;
    player.open();
    EXPECT_TRUE(player.recording.isBusy());
    player.time.advance(1min);
    EXPECT_EQ(player.track->shown, 0ms);
    player.track->loading.release();
    EXPECT_FALSE(player.recording.isBusy());
    player.time.advance(1s);
    EXPECT_EQ(player.track->shown, 1s);
}

TEST(Recording, jumpsWhenTheThumbIsLetGo)
{
    Player player;
    player.open();
    player.time.advance(10s);
    player.recording.thumbPressHandler();
    player.time.advance(1min);
    EXPECT_EQ(player.track->shown, 10s);
    player.recording.thumbReleaseHandler(player.recording.currentTime()); // only touched
    player.time.advance(1s);
    EXPECT_EQ(player.track->shown, 11s);
    EXPECT_EQ(player.track->opened, 2);

    player.recording.playPauseClickHandler();
    player.recording.thumbPressHandler();
    player.recording.thumbReleaseHandler(150'000);
    EXPECT_EQ(player.track->shown, 150s);
    EXPECT_EQ(player.track->opened, 2); // forwards only what lies between is applied
    player.time.advance(1s);
    EXPECT_EQ(player.track->shown, 151s);
}

TEST(Recording, beginsAnewAfterItsEnd)
{
    Player player;
    player.open();
    player.recording.btnMuteUnmute_clickHandler();
    EXPECT_TRUE(player.track->isMuted);
    player.recording.changeSliderValueHandler(600'000);
    player.time.advance(1s);
    ASSERT_EQ(player.recording.state(), Recording::Over);
    player.jump(10s); // a connection that comes back then changes nothing
    player.time.advance(1s);
    EXPECT_EQ(player.track->shown, 600s);

    player.recording.btnReplay_clickHandler();
    EXPECT_EQ(player.recording.describe(), u"fake: Board a=1"_s);
    EXPECT_FALSE(player.track->isMuted);
    player.time.advance(1s);
    EXPECT_EQ(player.track->shown, 1s);
}

TEST(Recording, isOverOnceItsStreamsAre)
{
    Player player;
    player.documents[u"mediaSync"_s] = R"(<m et="700000"/>)";
    player.open();
    EXPECT_EQ(player.recording.recordingDuration(), 700'000);
}

TEST(Recording, showsItsLogoLargeForAMoment)
{
    Player player;
    QBuffer file;
    QImage(400, 300, QImage::Format_RGB32).save(&file, "PNG");
    player.documents[u"session"_s] = R"(<s et="600000" clogo="http://store/docs/logo.png"><t/></s>)";
    const auto answer = player.http.answer;
    player.http.answer = [&](const HttpRequest& request) {
        return request.url.fileName() == u"logo.png" ? FakeHttp::page(file.data()) : answer(request);
    };
    player.open();
    Logo& logo = *player.recording.logo();
    EXPECT_FALSE(logo.picture()->image().isNull());
    logo.showLarge();
    player.time.advance(3s);
    EXPECT_TRUE(logo.isLarge());
    player.time.advance(1s);
    EXPECT_FALSE(logo.isLarge());
}

// Ten megabytes of handwriting take a minute on a slow line.
TEST(Recording, waitsForALongDocument)
{
    Player player;
    player.documents[u"session"_s] += QByteArray(2'000'000, ' ');
    player.http.perSecond = 20'000;
    player.recording.LoadResourses(u"http://store/here"_s, u"r7"_s);
    player.time.advance(90s);
    EXPECT_EQ(player.recording.state(), Recording::Loading);
    player.time.advance(30s);
    EXPECT_EQ(player.recording.state(), Recording::Ready);
    EXPECT_EQ(player.failures, QStringList());
}

TEST(Recording, needsNoMediaServerWhenNobodySpoke)
{
    PastClass store; // which has no media server
    store.documents[u"session"_s] = R"(<s et="600000"><t l="Board" t="0" et="600000"/></s>)";
    Recording recording(store.platform, makeParts);
    recording.LoadResourses(u"http://store/here"_s, u"r7"_s);
    store.time.advance(5s);
    EXPECT_GT(recording.currentTime(), 4'000);
}

TEST(Recording, playsWhatHadNothingToTell)
{
    for (const char* nothing : {"", "\n", "<?xml version=\"1.0\"?>\n"}) {
        Player player;
        player.documents[u"session"_s].replace("l=\"Board\"", "l=\"Board\" pc=\"before\"");
        for (const char* name : {"chat_1", "mediaSync", "before"})
            player.documents[QString::fromLatin1(name)] = nothing;
        player.open();
        EXPECT_EQ(player.failures, QStringList());
        player.documents[u"session"_s] = nothing;
        player.recording.LoadResourses(u"http://store/here"_s, u"r7"_s);
        player.time.advance(1s);
        EXPECT_EQ(player.failures, QStringList(u"other"_s));
    }
}

TEST(Recording, tellsWhatIsMissing)
{
    const struct
    {
        const char* missing;
        bool isBroken; // there, but no document
        QStringList failures;
        int asked;
    } rows[] = {
        {"VCRecConfig1.0.xml", false, {u"main"_s}, 4},
        {"VCRecConfig1.0.xml", true, {u"main"_s}, 4},
        {"r7_Embed.xml", false, {u"main"_s}, 1},
        {"r7_Embed.xml", true, {u"main"_s}, 1},
        {"session", false, {u"other"_s}, 1},
        {"session", true, {u"other"_s}, 1},
        {"chat_1", false, {}, 1}, // the class goes on without it
        {"photo", false, {}, 0},  // pictures are nothing to wait for
        {"mediaSync", false, {u"other"_s}, 1},
        {"mediaSync", true, {u"other"_s}, 1},
        {"before", false, {u"other"_s}, 1}, // what lay on a board
        {"notes", false, {}, 0},            // that no tab names
    };
    for (const auto& row : rows) {
        Player player;
        for (const char* name : {"chat_1", "mediaSync", "before", "notes"})
            player.documents[QString::fromLatin1(name)] = "<r/>";
        player.documents[u"session"_s].replace("l=\"Board\"", "l=\"Board\" pc=\"before\"");
        const QString missing = QString::fromLatin1(row.missing);
        player.http.answer = [&](const HttpRequest& request) {
            const HttpReply reply = player.answer(request.url);
            return request.url.fileName() != missing ? reply : FakeHttp::page("<s", row.isBroken ? 200 : 404);
        };
        player.recording.LoadResourses(u"http://store/here"_s, u"r7"_s);
        player.time.advance(1min);
        EXPECT_EQ(player.failures, row.failures) << row.missing;
        EXPECT_EQ(player.asked.count(missing), row.asked) << row.missing;
    }
}

} // namespace
