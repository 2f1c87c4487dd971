/*
 * Runs the whole program against a practice classroom and checks that it learns its public address
 * and that of the streaming server. Most tests connect the two in memory and move the clock by
 * hand; the last one goes through sockets on this machine, with a real HTTP client and real time.
 * In both cases the session code has to be set before the streaming lookup, which sends it.
 */
#include "base/eventloopscheduler.h"
#include "net/networkhttpclient.h"
#include "practice/machine/practiceplatform.h"
#include "practice/program/sockets.h"
#include "tests/shell/program.h"

#include <QEventLoop>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct AtThePracticeClassroom : testing::Test
{
    PracticePlatform outside;
    // A short name for the room inside the platform, which has to be declared first because the
    // room and the program both come from it.
    practice::PracticeRoom& room = outside.room;
    Program program{outside.platform};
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
    // Both lookups go unanswered here. The addresses found after the next 20 seconds can therefore
    // come only from repeated requests.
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
    EventLoopScheduler time;
    practice::PracticeRoom room(time);
    practice::Sockets sockets(time, room);
    ASSERT_TRUE(sockets.listen(0, 0)) << sockets.problem().toStdString();
    NetworkHttpClient http(time);
    FakeMachine machine(time, http, room.connector());
    // Has to be set before the program starts asking. The port is known only once the sockets
    // listen.
    machine.settings.set(u"webService"_s, u"http://127.0.0.1:%1"_s.arg(sockets.httpPort()));
    Program program(machine.platform);
    program.start();
    program.addresses.SetSessionCode(room.lesson().plan().code);
    program.addresses.getStreamingIP();

    QEventLoop loop;
    // Ends the loop even if no address arrives, so that a failure shows in the checks below and
    // does not hang the test.
    const Timer givingUp = time.after(20s, [&] { loop.quit(); });
    // Both addresses come from separate requests, in either order, so the loop ends when neither
    // is empty.
    const Timer look = time.every(1ms, [&] {
        if (!program.addresses.GetPubIP().isEmpty() && !program.addresses.GetStrmIP().isEmpty())
            loop.quit();
    });
    loop.exec();
    EXPECT_EQ(program.addresses.GetPubIP(), u"127.0.0.1"_s);
    EXPECT_EQ(program.addresses.GetStrmIP(), u"127.0.0.1"_s);
}
