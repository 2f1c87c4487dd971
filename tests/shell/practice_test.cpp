#include "base/eventloopscheduler.h"
#include "net/networkhttpclient.h"
#include "practice/program/sockets.h"
#include "tests/shell/program.h"
#include "tests/support/fakeplatform.h"

#include <QEventLoop>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct AtThePracticeClassroom : testing::Test
{
    FakePlatform outside;
    practice::PracticeRoom room{outside.time};
    Platform platform{outside.time,   room.http(),      outside.stores,        outside.device,
                      outside.system, outside.settings, outside.media.maker(), *outside.engine};
    Program program{platform};
};

} // namespace

TEST_F(AtThePracticeClassroom, theProgramFindsItsWay)
{
    program.start();
    outside.time.advance(1s);
    EXPECT_FALSE(program.app.update.isOpen());
    EXPECT_EQ(program.addresses.GetPubIP(), u"127.0.0.1"_s);

    program.addresses.SetSessionCode(room.lesson().plan().code);
    program.addresses.getStreamingIP();
    outside.time.advance(1s);
    EXPECT_EQ(program.addresses.GetStrmIP(), u"127.0.0.1"_s);
}

TEST_F(AtThePracticeClassroom, aSilentServiceIsAskedAgain)
{
    room.setSilent(true);
    program.start();
    program.addresses.SetSessionCode(room.lesson().plan().code);
    program.addresses.getStreamingIP();
    outside.time.advance(20s);
    room.setSilent(false);
    EXPECT_TRUE(program.addresses.GetPubIP().isEmpty());
    outside.time.advance(20s);
    EXPECT_EQ(program.addresses.GetPubIP(), u"127.0.0.1"_s);
    EXPECT_EQ(program.addresses.GetStrmIP(), u"127.0.0.1"_s);
}

TEST_F(AtThePracticeClassroom, anUnknownClassHasNoStreamingServer)
{
    program.addresses.SetSessionCode(u"unknown"_s);
    program.addresses.getStreamingIP();
    outside.time.advance(20s);
    EXPECT_TRUE(program.addresses.GetStrmIP().isEmpty());
}

TEST(OverSockets, theProgramFindsItsWay)
{
    FakePlatform outside;
    EventLoopScheduler time;
    practice::PracticeRoom room(time);
    practice::Sockets sockets(time, room);
    ASSERT_TRUE(sockets.listen(0, 0)) << sockets.problem().toStdString();
    outside.settings.set(u"webService"_s, u"http://127.0.0.1:%1"_s.arg(sockets.httpPort()));
    NetworkHttpClient http(time);
    Platform platform{time,
                      http,
                      outside.stores,
                      outside.device,
                      outside.system,
                      outside.settings,
                      outside.media.maker(),
                      *outside.engine};
    Program program(platform);
    program.start();
    program.addresses.SetSessionCode(room.lesson().plan().code);
    program.addresses.getStreamingIP();

    QEventLoop loop;
    const Timer givingUp = time.after(20s, [&] { loop.quit(); });
    const Timer look = time.every(1ms, [&] {
        if (!program.addresses.GetPubIP().isEmpty() && !program.addresses.GetStrmIP().isEmpty())
            loop.quit();
    });
    loop.exec();
    EXPECT_EQ(program.addresses.GetPubIP(), u"127.0.0.1"_s);
    EXPECT_EQ(program.addresses.GetStrmIP(), u"127.0.0.1"_s);
}
