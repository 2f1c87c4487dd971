#include "base/schedulerworker.h"
#include "practice/machine/practiceplatform.h"
#include "tests/support/fakeplatform.h"
#include "recording/films/newmediaplayer.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

// The shared media player of a past class, with the films of the practice classroom's media server.
class MediaPaneTest : public testing::Test
{
protected:
    MediaPaneTest()
    {
        gate.setWanted(true);
        player.open(playback.session.tabs[0]);
    }
    void play(Time until)
    {
        while (now < until) {
            fake.time.advance(20ms);
            now += 20ms;
            for (const auto& records = playback.session.tabs[0].records;
                 next < records.size() && records[next].time() <= now; ++next)
                player.apply(records[next]);
            player.show(now);
        }
    }
    void backTo(Time to)
    {
        player.beginAnew();
        player.open(playback.session.tabs[0]);
        next = 0;
        now = to - 20ms;
        play(to);
    }
    void jump(Time to) // forwards
    {
        player.beginAnew();
        now = to - 20ms;
        play(to);
    }
    double secondSeen()
    {
        const auto picture = player.mediaComponent()->screen()->picture();
        return picture ? media::StandIns::readTime(picture->image()).value_or(-1000) / 1000. : -1;
    }

    PracticePlatform fake;
    ReadinessGate gate;
    TurnWorker worker{fake.time};
    Playback playback{fake.platform,
                      worker,
                      gate,
                      {},
                      Session::read(*XmlNode::read(R"(<r et="60000"><t>
        <s s="mp" t="1000" mchange="action" maction="launch" mstate="play" mtype="wp" mURL="rtmp://practice/cfx/st/flv:film"/>
        <s s="mp" t="10000" mchange="medAct" mstate="pause"/>
        <s s="mp" t="20000" mchange="medAct" mstate="play"/>
        <s s="mp" t="30000" mchange="seek" mseek="5"/>
        <s s="mp" t="50000" mchange="action" maction="close"/></t></r>)")),
                      {},
                      {},
                      {}};
    NewMediaPlayer player{playback};
    size_t next = 0;
    Time now{0};
};

} // namespace

TEST_F(MediaPaneTest, followsTheRecords)
{
    play(8s);
    EXPECT_NEAR(secondSeen(), 7, 1.5);
    play(15s);
    EXPECT_NEAR(secondSeen(), 9, 1.5);
    play(28s);
    EXPECT_NEAR(secondSeen(), 17, 1.5);
    jump(40s);
    play(45s);
    EXPECT_NEAR(secondSeen(), 20, 1.5);
    EXPECT_TRUE(player.isShown());
    play(51s);
    EXPECT_FALSE(player.isShown());
}

TEST_F(MediaPaneTest, standsWhileTheRecordingStands)
{
    play(8s);
    gate.setWanted(false);
    fake.time.advance(5s);
    EXPECT_NEAR(secondSeen(), 7, 1.5);
    gate.setWanted(true);
    play(9s);
    EXPECT_NEAR(secondSeen(), 8, 1.5);
}

TEST_F(MediaPaneTest, standsWhereTheClassStoppedIt)
{
    play(9900ms);
    const double before = secondSeen();
    play(12s);
    EXPECT_GE(secondSeen(), before);
    EXPECT_NEAR(secondSeen(), 9, 0.5);
}

TEST_F(MediaPaneTest, comesBackFromItsEnd)
{
    playback.session = Session::read(*XmlNode::read(R"(<r et="120000"><t>
        <s s="mp" t="1000" mchange="action" maction="launch" mstate="play" mtype="wp" mURL="rtmp://practice/cfx/st/flv:film"/>
        <s s="mp" t="80000" mchange="seek" mseek="5"/></t></r>)"));
    backTo(0s);
    play(70s);
    EXPECT_TRUE(player.mediaComponent()->controls()->isPaused());
    backTo(20s);
    play(23s);
    EXPECT_NEAR(secondSeen(), 22, 0.5);
    jump(70s);
    play(79s);
    EXPECT_TRUE(player.mediaComponent()->controls()->isPaused());
    play(83s); // somebody has dragged it back
    EXPECT_NEAR(secondSeen(), 8, 0.5);
}

TEST_F(MediaPaneTest, leavesTheFilmToItsUserUntilTheClassDoesSomething)
{
    play(4s);
    mediaplayer::DisplayComp& film = *player.mediaComponent();
    EXPECT_TRUE(film.controls()->isEnabled());
    film.changePlayPause(true);
    play(8s);
    EXPECT_NEAR(secondSeen(), 3, 0.5);
    film.seekTo(50);
    film.changePlayPause(false);
    play(9s);
    EXPECT_NEAR(secondSeen(), 31, 1);
    play(15s); // and somebody has stopped it there
    EXPECT_NEAR(secondSeen(), 9, 0.5);
    film.changePlayPause(false);
    play(18s);
    EXPECT_NEAR(secondSeen(), 12, 1);
    backTo(6s);
    play(8s);
    EXPECT_NEAR(secondSeen(), 7, 0.5);
}

// What the service says wins over the settings.
TEST(MediaPane, looksForFilmsWhereItIsTold)
{
    FakePlatform fake;
    fake.settings.set(u"organisationMedia"_s, u"rtmp://school.test/films/"_s);
    fake.settings.set(u"defaultMedia"_s, u"rtmp://default.test/films/"_s);
    const QByteArray service = "<c><api><orgBucket>\nrtmp://service.test/films/\n</orgBucket></api></c>";
    const struct
    {
        QByteArray film, service;
        QString address;
    } rows[] = {{"http://os.cloud.test/a/film.flv", {}, u"rtmp://school.test/films/flv:film"_s},
                {"http://s.cloud.test/a/film.flv", {}, u"rtmp://default.test/films/flv:film"_s},
                {"http://os.cloud.test/a/film.flv", service, u"rtmp://service.test/films/flv:film"_s},
                {"http://s.cloud.test/a/film.flv", service, u"rtmp://default.test/films/flv:film"_s},
                {"rtmpe://any.test/a/flv:film", service, u"rtmpe://any.test/a/flv:film"_s}};
    for (const auto& [film, told, address] : rows) {
        fake.http.answer = [told = told](const HttpRequest&) {
            return FakeHttp::page(told, told.isEmpty() ? 404 : 200);
        };
        ReadinessGate gate;
        TurnWorker worker{fake.time};
        const auto root = XmlNode::read(
            R"(<r et="60000"><t><s s="mp" t="0" mchange="action" maction="launch" mtype="wp" mURL=")" + film +
            R"("/></t></r>)");
        const Playback playback{fake.platform, worker, gate, {}, Session::read(*root), {}, {}, {}};
        NewMediaPlayer player{playback};
        player.apply(playback.session.tabs[0].records[0]);
        player.show(0ms);
        fake.time.advance(100ms);
        EXPECT_EQ(player.mediaComponent()->currentUrl, address);
    }
}
