#include "base/delimited.h"
#include "media/engine.h"
#include "media/picture.h"
#include "media/sound.h"
#include "media/standins.h"
#include "practice/server/practiceroom.h"
#include "practice/studio/sharedscreen.h"
#include "tests/support/printing.h"
#include "visit.h"

#include <gmock/gmock.h>

using namespace practice;
using namespace Qt::StringLiterals;
using media::Report;
using testing::ElementsAre;

namespace {

// Somebody who looks at what was recorded, as playback and the shared media player do.
class RecordedStreamsTest : public testing::Test
{
protected:
    RecordedStreamsTest()
    {
        connection->connect(u"rtmp://practice/cfx/st"_s, {});
        time.advance(1s);
        player = engine->player(connection->stream());
        player->onReport = [this](Report report) { reports.push_back(report); };
        player->onData = [this](const QString& handler, const ValueList& arguments) {
            data.emplace_back(handler, arguments.front().toRecord());
        };
        player->setBufferTime(2s);
    }
    double picture() const // its clock, in seconds
    {
        return media::StandIns::readTime(player->picture().image()).value_or(-1000) / 1000.;
    }

    ManualScheduler time;
    PracticeRoom room{time};
    media::StandIns hardware{time};
    std::unique_ptr<media::Engine> engine = media::makeEngine(time, room.http(), hardware);
    std::unique_ptr<rtmp::Connection> connection = rtmp::makeConnection(time, room.connector());
    std::unique_ptr<media::Player> player;
    std::vector<Report> reports;
    std::vector<std::pair<QString, Record>> data;
};

} // namespace

TEST_F(RecordedStreamsTest, playPauseAndSeek)
{
    player->play(u"flv:film"_s);
    time.advance(3s);
    EXPECT_THAT(reports, ElementsAre(Report::Started, Report::Full));
    EXPECT_EQ(data.front().second.number(u"duration"), 60);
    EXPECT_NEAR(picture(), double(player->time().count()) / 1000, 0.1);

    reports.clear();
    player->pause(true);
    time.advance(2s);
    player->pause(false);
    time.advance(2s);
    EXPECT_THAT(reports, ElementsAre(Report::Paused, Report::Resumed, Report::Full));
    EXPECT_NEAR(double(player->time().count()), 5000, 100);
    EXPECT_NEAR(picture(), double(player->time().count()) / 1000, 0.1);

    reports.clear();
    player->seek(90s);
    time.advance(100ms);
    EXPECT_THAT(reports, ElementsAre(Report::InvalidTime));
    EXPECT_EQ(player->lastPlace(), 60s);

    reports.clear();
    player->seek(50s);
    time.advance(1s);
    EXPECT_THAT(reports, ElementsAre(Report::Sought, Report::Started, Report::Full));
    EXPECT_NEAR(picture(), 51, 0.15);
    time.advance(10s);
    EXPECT_THAT(reports, ElementsAre(Report::Sought, Report::Started, Report::Full, Report::Stopped,
                                     Report::Flushed, Report::Empty));
    EXPECT_EQ(player->time(), 60s);
    EXPECT_EQ(data.back().first, u"onPlayStatus"_s);
}

// Each is asked for under the names that a client makes of where it lies.
TEST_F(RecordedStreamsTest, filmsOfTheLibraryTellTheTime)
{
    const struct
    {
        QString name;
        bool hasPictures;
    } films[] = {{u"mp4:Volcanoes.mp4"_s, true}, {u"Volcanoes.mp4"_s, true}, {u"flv:Tides"_s, true},
                 {u"An old interview"_s, true},  {u"Birdsong"_s, false},     {u"Sports day"_s, true}};
    std::vector<qint16> heard;
    hardware.onHeard = [&](const media::Block& block) {
        for (const auto& sample : block)
            heard.push_back(sample.left);
    };
    for (const auto& [name, hasPictures] : films) {
        player->play(name);
        time.advance(2s);
        player->seek(41s);
        time.advance(200ms);
        heard.clear();
        time.advance(100ms);
        const double place = double(player->time().count()) / 1000;
        EXPECT_NEAR(place, 41.3, 0.15) << qPrintable(name);
        EXPECT_EQ(media::StandIns::readSecond(heard, media::soundRate), 41 % 25) << qPrintable(name);
        if (hasPictures) {
            EXPECT_NEAR(picture(), place, 0.1) << qPrintable(name);
        }
    }
}

TEST_F(RecordedStreamsTest, filmsOutOfOrderFailInTheirWays)
{
    player->play(u"mp4:Missing.mp4"_s);
    time.advance(1s);
    EXPECT_THAT(reports, ElementsAre(Report::NotFound));
    player->play(u"mp4:Damaged.mp4"_s);
    time.advance(3s);
    EXPECT_TRUE(player->picture().image().isNull());
    player->play(u"mp4:Breaks off.mp4"_s);
    time.advance(3s);
    EXPECT_GT(picture(), 2);
    time.advance(7s);
    EXPECT_FALSE(connection->isConnected());
}

TEST_F(RecordedStreamsTest, aSharedScreenTellsWhereThePointerIs)
{
    player->play(u"mp4:screen_1.mp4"_s);
    time.advance(4s);
    EXPECT_EQ(player->picture().size(), sharedscreen::size);
    ASSERT_EQ(data.back().first, u"onMouseData"_s);
    const QPoint place(data.back().second.integer(u"mouseX"), data.back().second.integer(u"mouseY"));
    EXPECT_LE((place - sharedscreen::pointer(player->time())).manhattanLength(), 60);
}

TEST_F(RecordedStreamsTest, whatNobodyRecordedIsNotFound)
{
    player->play(u"../../secret"_s);
    time.advance(1s);
    EXPECT_THAT(reports, ElementsAre(Report::NotFound));
}

namespace {

// What Ben, who has a real player, sees and hears of a classmate.
class LiveStreamsTest : public InClass
{
protected:
    std::unique_ptr<media::Player> watch(const QString& stream)
    {
        auto player = engine->player(petra.mate.streaming().stream());
        player->play(stream, true);
        return player;
    }
    media::StandIns hardware{time};
    std::unique_ptr<media::Engine> engine = media::makeEngine(time, room.http(), hardware);
};

} // namespace

TEST_F(LiveStreamsTest, aClassmateIsSeenAndHeardAndLiesReadyAfterwards)
{
    ann.mate.offers = Classmate::Offers::Accept;
    room.grant(u"Ann"_s, u"video"_s);
    time.advance(1s);
    const QString stream = petra.last(u"ReceiveStream"_s).at(0).toText();
    const auto player = watch(stream);
    time.advance(5s);
    const auto seen = media::StandIns::readTime(player->picture().image());
    ASSERT_TRUE(seen);
    EXPECT_NEAR(*seen, double(time.now().count()), 140);
    EXPECT_GT(player->statistics().activity, 0);

    const auto late = watch(stream); // who comes later, or looks again, needn't wait for a key frame
    late->receiveVideo(true);
    for (const bool again : {false, true}) {
        if (again) {
            late->receiveVideo(false);
            time.advance(2s);
            late->receiveVideo(true);
        }
        time.advance(300ms);
        EXPECT_NEAR(media::StandIns::readTime(late->picture().image()).value_or(0),
                    double(time.now().count()), 140);
    }
    ann.mate.leave();
    time.advance(1s);
    EXPECT_TRUE(room.recorded().find(stream));
}

TEST_F(LiveStreamsTest, aClassmateSharesAScreen)
{
    const auto records = ann.mate.main().sharedObject(u"rec_AdobeSS"_s);
    QStringList states, names;
    records->onSync = [&](const rtmp::Sync& sync) {
        for (const auto& change : sync.changes) {
            const delimited::Fields record(records->value(change.slot).toText());
            states.append(record.text(6) + record.text(12));
            names.append(record.text(15));
        }
    };
    petra.mate.shareScreen();
    time.advance(2s);
    ASSERT_THAT(states, ElementsAre(u"Onjl"_s, u"Onj"_s));
    const auto player = watch(names.back());
    int pointers = 0;
    player->onData = [&](const QString& handler, const ValueList&) {
        pointers += handler == u"onMouseData"_s;
    };
    time.advance(3s);
    EXPECT_EQ(player->picture().size(), sharedscreen::size);
    EXPECT_GE(pointers, 20);
    petra.mate.closeScreen();
    time.advance(1s);
    EXPECT_EQ(states.back(), u"Offl"_s);

    ann.mate.shareScreen(); // without any control
    time.advance(2s);
    EXPECT_EQ(states.back(), u"Offl"_s) << "nobody waits for a screen that never comes";
}
