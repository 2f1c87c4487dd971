#include "practice/program/sockets.h"
#include "rtmp/tcptransport.h"
#include "tests/session/classclient.h"

#include <QCoreApplication>

namespace {

// The client and the practice classroom with the system's sockets between them. Bytes take their real way,
// and delays are still the test's.
struct SocketClass : ClassClient
{
    explicit SocketClass(const QString& portsBefore = {})
    {
        platform.connections = [this] { return rtmp::makeConnection(time, rtmp::tcpConnector()); };
        startServer();
        settings.set(u"mediaPorts"_s, portsBefore + QString::number(port));
        prepare({{u"sessionID"_s, room.lesson().plan().code}, {u"userName"_s, "Ann"}, {u"userType"_s, "a"}});
        info.SFMSIP = info.D2FMSIP = u"127.0.0.1"_s;
        openMain(info.SFMSIP);
        openStreaming();
    }
    void startServer()
    {
        server = std::make_unique<practice::Sockets>(time, room);
        ASSERT_TRUE(server->listen(0, port)) << server->problem().toStdString();
        port = server->rtmpPort();
    }
    bool waitFor(const std::function<bool()>& condition)
    {
        for (int i = 0; i < 20000 && !condition(); ++i) {
            QCoreApplication::processEvents();
            time.advance(10ms);
        }
        return condition();
    }
    bool isInClass() const
    {
        return main->connected() && streaming->connected() && info.FMSConnection && info.SFMSConnection &&
               controls.participantColl;
    }

    quint16 port = 0;
    practice::PracticeRoom room{time};
    std::unique_ptr<practice::Sockets> server;
};

} // namespace

TEST(ClassOverSockets, isFoundOnTheSecondPort)
{
    SocketClass test(u"1,"_s); // where nobody listens
    EXPECT_TRUE(test.waitFor([&] { return test.isInClass(); }));
}

TEST(ClassOverSockets, isFoundAgainAfterEachBreak)
{
    SocketClass test;
    ASSERT_TRUE(test.waitFor([&] { return test.isInClass(); }));
    const int id = test.info.UserID, listeners = test.controls.listenerCount();
    for (int round = 0; round < 50; ++round) {
        test.room.dropConnections(u"Ann"_s);
        ASSERT_TRUE(test.waitFor([&] { return !test.isInClass(); })) << round;
        // Each time a little later on the way back.
        test.time.advance(Scheduler::Duration(60 * round));
        QCoreApplication::processEvents();
        test.room.dropConnections(u"Ann"_s);
        ASSERT_TRUE(test.waitFor([&] { return test.isInClass(); })) << round;
        ASSERT_EQ(test.info.UserID, id);
        ASSERT_EQ(test.controls.listenerCount(), listeners);
    }
}

TEST(ClassOverSockets, isFoundAgainWhenTheServerHasStartedAnew)
{
    SocketClass test;
    ASSERT_TRUE(test.waitFor([&] { return test.isInClass(); }));
    test.server.reset();
    test.room.dropConnections(u"Ann"_s);
    ASSERT_TRUE(test.waitFor([&] { return test.notices.canTry(); }));
    test.startServer();
    test.notices.pressTry();
    EXPECT_TRUE(test.waitFor([&] { return test.isInClass(); }));
}
