#include "base/schedulerworker.h"
#include "practice/server/practiceroom.h"
#include "recording/films/newmediaplayer.h"
#include "tests/support/fakeplatform.h"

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
    void jump(Time to) // forwards
    {
        now = to - 20ms;
        play(to);
    }
    double secondSeen()
    {
        const auto picture = player.mediaComponent()->screen()->picture();
        return picture ? media::StandIns::readTime(picture->image()).value_or(-1000) / 1000. : -1;
    }

    FakePlatform fake;
    practice::PracticeRoom room{fake.time};
    Platform platform{fake.time,
                      fake.http,
                      fake.stores,
                      fake.device,
                      fake.system,
                      fake.settings,
                      [this] { return rtmp::makeConnection(fake.time, room.connector()); },
                      *fake.engine};
    ReadinessGate gate;
    TurnWorker worker{fake.time};
    Playback playback{platform,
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
