/*
 * Brings the client into a practice class over the system's sockets and checks that it gets in,
 * and comes back when connections break or the server restarts. A SocketClass starts the server,
 * puts a Relay in front of it and gives the client the relay's port, so that a test can cut or
 * filter the bytes in between. After enter() things move only in waitFor(), which turns Qt's event
 * loop and advances the test's clock by hand.
 */
#include "net/networkhttpclient.h"
#include "practice/classmate/classmate.h"
#include "practice/program/sockets.h"
#include "rtmp/tunnel.h"
#include "tests/session/classclient.h"
#include "tests/support/relay.h"

#include <QAbstractEventDispatcher>
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QThread>

namespace {

// Also the divisor for the break points: of 5000 bytes, round 25 breaks after 2500.
constexpr int rounds = 50;

struct Broken
{
    const char* name;
    std::vector<size_t> connections; // in the order in which the client opens them
    QByteArray addresses;            // what they have in common
};
const Broken brokenOnes[] = {{"main", {0}, "CPool"}, {"streaming", {1}, "SPool"}, {"both", {0, 1}, "Pool"}};

// Qt answers from a thread of its own, whose time is not the test's.
class CountedHttp final : public HttpClient
{
public:
    explicit CountedHttp(Scheduler& scheduler) : m_network(scheduler) {}
    bool isWaiting() const { return m_waiting > 0; }

    HttpCall send(const HttpRequest& request, Done done) override
    {
        // Counted before it goes out, so that a reply never finds the count at zero.
        ++m_waiting;
        return m_network.send(request, [this, done = std::move(done)](const HttpReply& reply) {
            --m_waiting;
            done(reply);
        });
    }
    void sendDetached(const HttpRequest&, Done) override {}

private:
    NetworkHttpClient m_network;
    int m_waiting = 0;
};

// The client and the practice classroom with the system's sockets between them. Bytes take their real way,
// and delays are still the test's.
struct SocketClass : ClassClient
{
    explicit SocketClass(const QString& portsBefore = {})
    {
        platform.connections = [this] {
            return rtmp::makeConnection(time, rtmp::networkConnector(time, tunnel));
        };
        startServer();
        network = std::make_unique<Relay>(port);
        settings.set(u"mediaPorts"_s, portsBefore + QString::number(network->port()));
        ben.join(room.attendeeLink(), u"Ben"_s);
        time.advance(1s);
        controls.on<session::OtherUserGroupChange>(life, [this] { ++changesHeard; });
    }
    // A function of its own, since ASSERT_TRUE cannot stand in a constructor. The first start
    // passes port 0; the port it got is kept, so that a second start listens where the relay still
    // sends.
    void startServer()
    {
        server = std::make_unique<practice::Sockets>(time, room);
        ASSERT_TRUE(server->listen(0, port)) << server->problem().toStdString();
        port = server->rtmpPort();
    }
    void enter()
    {
        prepare({{u"sessionID"_s, room.lesson().plan().code}, {u"userName"_s, "Ann"}, {u"userType"_s, "a"}});
        info.SFMSIP = info.D2FMSIP = u"127.0.0.1"_s;
        openMain(info.SFMSIP);
        openStreaming();
    }
    // The test's time runs fast, but not away from the system's sockets: while these have something to do it
    // stands, and on a busy machine they take a while.
    bool waitFor(const std::function<bool()>& condition)
    {
        QElapsedTimer real;
        real.start();
        const auto begin = time.now();
        auto* const sockets = QAbstractEventDispatcher::instance();
        while (!condition() && time.now() - begin < 200s) {
            if (sockets->processEvents(QEventLoop::AllEvents))
                continue;
            // At most 200 times as fast as real time: after 5 ms the clock may have moved about
            // one second, and the limit of 200 s takes at least a real second. While a tunnel
            // request is out the clock does not move at all.
            if (!tunnel.isWaiting() && time.now() - begin <= 200 * std::chrono::milliseconds(real.elapsed()))
                time.advance(10ms);
            else
                QThread::yieldCurrentThread();
        }
        // Asked once more, because the last step before the limit may have met it.
        return condition();
    }
    bool isInClass() const
    {
        // The list must be exactly Ben, so somebody left over or listed twice after a reconnection
        // fails as well.
        return main->connected() && streaming->connected() && info.FMSConnection && info.SFMSConnection &&
               controls.participantColl && names() == QStringList("Ben");
    }
    // The class goes on for this client, and tells it everything once.
    void expectAWorkingClass()
    {
        // A failed ASSERT leaves only this function, so callers with more rounds to go look at
        // HasFatalFailure().
        ASSERT_TRUE(waitFor([&] { return isInClass(); }));
        const int before = changesHeard;
        // The count serves as the group's id. It has grown by the next call, so each call is a
        // real change of group.
        room.setGroup(u"Ben"_s, QString::number(before), u"Group"_s);
        ASSERT_TRUE(waitFor([&] { return changesHeard > before; }));
        // The clock stands here, while a second copy of the same change gets twenty turns to
        // arrive.
        for (int i = 0; i < 20; ++i)
            QCoreApplication::processEvents();
        ASSERT_EQ(changesHeard, before + 1);
    }

    quint16 port = 0;
    CountedHttp tunnel{time};
    // The server and Ben are built on the room, so it comes before them and is destroyed after
    // them.
    practice::PracticeRoom room{time};
    std::unique_ptr<practice::Sockets> server;
    std::unique_ptr<Relay> network;
    practice::Classmate ben{time, {room.http(), room.connector()}};
    int changesHeard = 0;
};

} // namespace

TEST(ClassOverSockets, isFoundOnTheSecondPort)
{
    SocketClass test(u"1,"_s); // where nobody listens
    test.enter();
    test.expectAWorkingClass();
}

TEST(ClassOverSockets, isEnteredThroughTheTunnelWhereOnlyTheWebIsOpenAndEncryptedWhereAsked)
{
    const struct
    {
        bool onlyWeb, encrypted;
        QString protocol;
    } rows[] = {{true, false, u"rtmpt:"_s}, {false, true, u"rtmpe:"_s}, {true, true, u"rtmpte:"_s}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.protocol.toStdString());
        SocketClass test;
        test.network->onlyLetsHttpThrough = row.onlyWeb;
        test.device.os = row.encrypted ? u"android"_s : QString();
        test.info.setRTMPE(row.encrypted);
        test.enter();
        test.expectAWorkingClass();
        // The colon matters: "rtmpt" alone would also be the start of "rtmpte:".
        for (const auto* connection : {test.info.FMSConnection, test.info.SFMSConnection})
            EXPECT_TRUE(connection->address().startsWith(row.protocol));
    }
}

TEST(ClassOverSockets, isEnteredWhereverAConnectionBreaksOnTheWay)
{
    // An undisturbed entry is measured first, and its byte counts then spread the breaks over the
    // whole way in.
    qint64 length[2];
    {
        SocketClass test;
        test.enter();
        ASSERT_TRUE(test.waitFor([&] { return test.isInClass(); }));
        for (size_t connection : {0, 1})
            length[connection] = test.network->carried(connection);
    }
    for (const auto& broken : brokenOnes) {
        for (int round = 0; round < rounds; ++round) {
            SCOPED_TRACE(std::string(broken.name) + ", part " + std::to_string(round));
            SocketClass test;
            // Multiplied before dividing, since these are whole numbers: 3000 bytes in round 7
            // give 420. The last round gives 2940, still short of what a complete entry took.
            for (const size_t connection : broken.connections)
                test.network->breakAfter(connection, length[connection] * round / rounds);
            test.enter();
            // Without this wait the class could pass the check before the connection has broken.
            for (const size_t connection : broken.connections)
                ASSERT_TRUE(test.waitFor([&] { return test.network->hasBroken(connection); }));
            test.expectAWorkingClass();
            if (HasFatalFailure())
                return;
        }
    }
}

TEST(ClassOverSockets, isFoundAgainAfterEachBreak)
{
    for (const auto& broken : brokenOnes) {
        SocketClass test;
        test.enter();
        test.expectAWorkingClass();
        const int id = test.info.UserID;
        // A reconnection that adds listeners without removing the old ones would show here as a
        // growing count.
        const int listeners = test.controls.listenerCount(), stateListeners = test.info.listenerCount();
        for (int round = 0; round < rounds; ++round) {
            SCOPED_TRACE(std::string(broken.name) + ", round " + std::to_string(round));
            test.network->isOrderly = round % 2 == 0;
            test.network->breakAll(broken.addresses);
            // Until the client notices the break it still counts as in class, and the steps below
            // would not fall on its way back.
            ASSERT_TRUE(test.waitFor([&] { return !test.isInClass(); }));
            // Each time a little later on the way back.
            for (int step = 0; step < round; ++step) {
                // Round 0 breaks again at once, round 49 after 2.94 s of the test's time.
                QCoreApplication::processEvents();
                test.time.advance(60ms);
            }
            test.network->breakAll(broken.addresses);
            test.expectAWorkingClass();
            if (HasFatalFailure())
                return;
            ASSERT_EQ(test.info.UserID, id);
            ASSERT_EQ(test.controls.listenerCount(), listeners);
            ASSERT_EQ(test.info.listenerCount(), stateListeners);
        }
    }
}

TEST(ClassOverSockets, isFoundAgainWhenTheServerHasStartedAnew)
{
    SocketClass test;
    test.enter();
    test.expectAWorkingClass();
    // Only the sockets go. The room keeps the class and Ben, and the new server is built on the
    // same room.
    test.server.reset();
    test.room.dropConnections(u"Ann"_s);
    ASSERT_TRUE(test.waitFor([&] { return test.notices.canTry(); }));
    test.startServer();
    test.expectAWorkingClass(); // nobody has to tap
}

TEST(ClassOverSockets, saysWhyItDoesNotLetIn)
{
    for (const auto& code : {u"0"_s, u"1"_s, u"2"_s, u"3"_s, u"4"_s, u"9"_s}) {
        SocketClass test;
        test.room.refuseNext(code);
        QStringList refusals;
        test.enter();
        // Early enough after enter(), since the answer comes over a socket and is read in
        // waitFor().
        test.main->on<FMSConnectionEvent>(test.life, [&](const FMSConnectionEvent& event) {
            if (event.ncInfo->type == "reject"_L1)
                refusals.append(event.ncInfo->errorCode);
        });
        EXPECT_TRUE(test.waitFor([&] { return !refusals.empty(); }));
        // This wait has to run out its 200 s; the single code in the list then shows that no
        // second refusal came.
        EXPECT_FALSE(test.waitFor([&] { return test.isInClass(); }));
        EXPECT_EQ(refusals, QStringList(code));
    }
}

// The assigned server answers under another name, so the client asks again for the one that it was sent to.
TEST(ClassOverSockets, looksForTheStreamingServerThatItWasSentTo)
{
    SocketClass test;
    test.room.redirectNext(u"elsewhere.test"_s);
    test.enter();
    test.expectAWorkingClass();
    EXPECT_EQ(test.info.getFstStrmServerIP(), "elsewhere.test");
    // One main connection and two for streaming, the second of them after the redirection.
    EXPECT_EQ(test.network->connections(), 3U);
    EXPECT_EQ(test.mainReports, QStringList("success"));
}
