/*
 * Runs the client connection against a server-side peer over memory, an HTTP tunnel and real
 * sockets, and checks that both ends report the same things on each. A network supplies the
 * scheduler, the connector and the address, and hands the server's end of a new connection to
 * onAccept, which has to be set before a client connects. The fixture wraps that end in a peer and
 * writes what both sides report into one log. Tests then wait for the log to reach a size and
 * compare it. Further tests use the transports directly, without the fixture.
 */
#include "rtmp/connection.h"

#include "base/eventloopscheduler.h"
#include "practice/server/timedhttp.h"
#include "rtmp/memorywire.h"
#include "rtmp/peer.h"
#include "rtmp/tcptransport.h"
#include "rtmp/tunnel.h"

#include <QCoreApplication>
#include <QTcpServer>
#include <QTcpSocket>
#include <gtest/gtest.h>

using namespace rtmp;

namespace {

// A client and the server's ends of its connections, in memory or over sockets.
class Network
{
public:
    virtual ~Network() = default;
    virtual Scheduler& scheduler() = 0;
    virtual Connector connector() = 0;
    virtual QString address() = 0;
    // Lets time pass and returns whether the condition holds in the end. Simulated networks move
    // on by 10 s and ask once, so a log may by then hold more than the condition needed.
    virtual bool wait(const std::function<bool()>& until) = 0;
    std::function<void(std::unique_ptr<Transport>)> onAccept;
};

class MemoryNetwork final : public Network
{
public:
    explicit MemoryNetwork(MemoryWire::Pieces pieces, const QString& protocol = "rtmp") : m_protocol(protocol)
    {
        m_wire.setPieces(pieces);
        // Looks up onAccept only when a transport arrives, so a test can set it after the network
        // is made.
        m_wire.onAccept = [this](auto transport) { onAccept(std::move(transport)); };
    }
    Scheduler& scheduler() override { return m_time; }
    Connector connector() override { return m_wire.connector(); }
    QString address() override { return m_protocol + "://class/CPool1/session"; }
    bool wait(const std::function<bool()>& until) override
    {
        m_time.advance(10s);
        return until();
    }

private:
    // Declared before the wire, which keeps using it: built first and destroyed last.
    ManualScheduler m_time;
    MemoryWire m_wire{m_time, 20ms};
    QString m_protocol;
};

// The way to a tunnel's server, which answers at once.
class TunnelWeb final : public practice::TimedHttp
{
public:
    TunnelWeb(Scheduler& scheduler, TunnelServer& server) : TimedHttp(scheduler), m_server(server) {}

private:
    // Plays one HTTP exchange without a socket. The lambda copies the call, the request and the
    // callback, since it runs 10 ms later, when the references may no longer hold. No answer from
    // the server becomes a 404, and a body above the request's size limit is reported as too large
    // instead of being delivered.
    void begin(const Call& call, const HttpRequest& request, const Done& done) override
    {
        // The URL carries the IPv6 address in brackets; the host must come out without them.
        EXPECT_EQ(request.url.host(), "::1");
        after(call, 10ms, [=, this] {
            const auto body = m_server.answer(request.url.path(), request.body);
            const bool isTooLarge = body && body->size() > request.sizeLimit;
            finish(call,
                   isTooLarge ? HttpReply{HttpReply::TooLarge}
                              : HttpReply{HttpReply::Answered, body ? 200 : 404, {}, body.value_or("no")},
                   done);
        });
    }

    TunnelServer& m_server;
};
constexpr auto tunnelAddress = "rtmpt://[::1]/CPool1/session";

// Client and server meet only through m_web, which passes each request to m_server; all three run
// on the same simulated clock.
class TunnelNetwork final : public Network
{
public:
    TunnelNetwork()
    {
        m_server.onAccept = [this](auto transport) { onAccept(std::move(transport)); };
    }
    Scheduler& scheduler() override { return m_time; }
    Connector connector() override { return tunnelConnector(m_time, m_web); }
    QString address() override { return tunnelAddress; }
    bool wait(const std::function<bool()>& until) override
    {
        m_time.advance(10s);
        return until();
    }

private:
    ManualScheduler m_time;
    TunnelServer m_server{m_time};
    TunnelWeb m_web{m_time, m_server};
};

class SocketNetwork final : public Network
{
public:
    SocketNetwork()
    {
        // No port is given, so the system picks a free one and address() has to ask the server for
        // it.
        m_server.listen(QHostAddress::LocalHost);
        QObject::connect(&m_server, &QTcpServer::newConnection, &m_server, [this] {
            onAccept(tcpTransport(m_time, std::unique_ptr<QTcpSocket>(m_server.nextPendingConnection())));
        });
    }
    Scheduler& scheduler() override { return m_time; }
    Connector connector() override { return tcpConnector(m_time); }
    QString address() override
    {
        return QStringLiteral("rtmp://127.0.0.1:%1/CPool1/session").arg(m_server.serverPort());
    }
    bool wait(const std::function<bool()>& until) override
    {
        // Real time passes here, so the condition is asked again after each round of events. The
        // end after 10 s keeps a failing test from hanging.
        const auto end = m_time.now() + 10s;
        while (!until() && m_time.now() < end)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 100);
        return until();
    }

private:
    EventLoopScheduler m_time;
    QTcpServer m_server;
};

struct Way
{
    const char* name;
    // A function and not a network, so that each test gets a fresh one.
    std::function<std::unique_ptr<Network>()> make;
};
const Way ways[] = {
    {"AsWritten", [] { return std::make_unique<MemoryNetwork>(MemoryWire::Pieces::AsWritten); }},
    {"ByteByByte", [] { return std::make_unique<MemoryNetwork>(MemoryWire::Pieces::Bytes); }},
    {"Merged", [] { return std::make_unique<MemoryNetwork>(MemoryWire::Pieces::Merged); }},
    {"Encrypted", [] { return std::make_unique<MemoryNetwork>(MemoryWire::Pieces::Merged, "rtmpe"); }},
    {"Tunnel", [] { return std::make_unique<TunnelNetwork>(); }},
    {"Sockets", [] { return std::make_unique<SocketNetwork>(); }},
};

TEST(Tunnels, endWithTheirServer)
{
    ManualScheduler time;
    std::unique_ptr<Transport> end;
    QString reason;
    {
        // The inner block destroys the server while the transport it handed out and the clock live
        // on. That transport has to report its end with a reason, and no timer left in the clock
        // may reach for the dead server.
        TunnelServer server(time);
        server.onAccept = [&](auto transport) { end = std::move(transport); };
        // Opens a tunnel by a direct request; onAccept has run by the time this returns, as the
        // next line uses the transport.
        server.answer("/open/1", {});
        end->onClosed = [&](const QString& text) { reason = text; };
    }
    EXPECT_FALSE(reason.isEmpty());
    time.advance(5min); // nobody looks for the client any more
}

// All that a class has written comes in one answer to whoever enters late.
TEST(Tunnels, bringMuchAtOnceAndLeaveTimeForEverythingElse)
{
    struct Working final : Scheduler // work takes its time
    {
        ~Working() override { forgetAll(); }
        Duration now() const override { return at; }
        QDateTime wallClock() const override { return {}; }
        void rearm() override {}
        // Runs the work due up to the given time, in order of its due time. Work can be late
        // because handlers move the clock themselves: something due at 20 ms when the clock
        // already shows 50 runs at 50, and the clock never goes back.
        void run(Duration until)
        {
            while (hasWork() && nextDue() <= until) {
                at = std::max(at, nextDue());
                runNext(at);
            }
        }
        Duration at{0};
    } time;
    TunnelServer server(time);
    TunnelWeb web(time, server);
    std::unique_ptr<Transport> end;
    server.onAccept = [&](auto transport) { end = std::move(transport); };
    const auto client = tunnelConnector(time, web)(Address::read(tunnelAddress));
    qint64 received = 0, atOnce = 0, mostAtOnce = 0;
    // Each delivery costs 10 ms on the clock, so the 1 ms timer below is overdue after every one.
    // If the transport lets it run, atOnce falls back to 0; if it keeps delivering instead, atOnce
    // adds up and mostAtOnce shows it.
    client->onBytes = [&](const QByteArray& bytes) {
        received += bytes.size();
        atOnce += bytes.size();
        mostAtOnce = std::max(mostAtOnce, atOnce);
        time.at += 10ms;
    };
    const auto other = time.every(1ms, [&] { atOnce = 0; });
    // Gives the tunnel time to open, since the server's end doesn't exist before that.
    time.run(100ms);
    end->write(QByteArray(12'000'000, 'x'));
    // With at most 65,536 bytes between two turns of the timer, 12,000,000 bytes need at least 184
    // deliveries, which is about 2 s of work and fits well into the minute.
    time.run(1min);
    EXPECT_EQ(received, 12'000'000);
    // 64 << 10 is 65,536 bytes.
    EXPECT_LE(mostAtOnce, 64 << 10);
}

TEST(Sockets, deliverTheLastWordsToOneWhoIsStillTalking)
{
    // Large enough that neither side's data is likely to fit into the socket buffers, so both are
    // still sending when the client goes.
    const QByteArray much(10'000'000, 'x');
    SocketNetwork network;
    std::unique_ptr<Transport> server;
    qsizetype received = 0;
    bool isOver = false;
    network.onAccept = [&](std::unique_ptr<Transport> transport) {
        server = std::move(transport);
        server->onBytes = [&](const QByteArray& bytes) { received += bytes.size(); };
        server->onClosed = [&](const QString&) { isOver = true; };
        server->write(much);
    };
    auto client = network.connector()(Address::read(network.address()));
    // The client leaves with most of the server's bytes unread. Closing a TCP socket in that state
    // can reset the connection and lose data still under way, yet the server has to receive all
    // that was written before the reset. The transport is destroyed inside its own callback, so
    // nothing may follow that line.
    client->onBytes = [&](const QByteArray&) {
        client->write(much);
        client.reset();
    };
    EXPECT_TRUE(network.wait([&] { return isOver; }));
    EXPECT_EQ(received, much.size());
}

class Connections : public testing::TestWithParam<Way>
{
protected:
    Connections()
    {
        // Each new connection replaces the peer of the one before.
        network->onAccept = [this](std::unique_ptr<Transport> transport) {
            peer = makePeer(network->scheduler(), std::move(transport));
            // Calls the member and not a copy of it, so a test can change onConnect at any time
            // before the request arrives.
            peer->onConnect = [this](const Peer::ConnectRequest& request) { onConnect(request); };
            peer->onClosed = [this] { log.append("client gone"); };
        };
        // An entry is the kind, a "!" if the client counts as connected at that very moment, and
        // the "type" the application sent. A refusal with type "2" gives "rejected2". The names
        // must stand in the order of Status::Kind, whose value is the index.
        client->onStatus = [this](const Status& status) {
            log.append(QStringList({"connected", "closed", "rejected", "failed"}).at(status.kind) +
                       (client->isConnected() ? "!" : "") + status.application.toRecord().text(u"type"));
        };
    }
    void connect()
    {
        client->connect(network->address(), {Record{{"userID", 7}}, "extra"});
        EXPECT_TRUE(network->wait([this] { return !log.isEmpty(); }));
    }

    // Has to come first: the client below is built from it, and members are destroyed in reverse
    // order, so the network outlives both ends.
    std::unique_ptr<Network> network = GetParam().make();
    std::unique_ptr<Peer> peer;
    std::unique_ptr<Connection> client = makeConnection(network->scheduler(), network->connector());
    std::function<void(const Peer::ConnectRequest&)> onConnect = [this](auto&) { peer->accept(); };
    QStringList log;
};

} // namespace

INSTANTIATE_TEST_SUITE_P(, Connections, testing::ValuesIn(ways),
                         [](const auto& way) { return std::string(way.param.name); });

TEST_P(Connections, reportConnectedBeforeTheFirstCallAndAnswerCallsBothWays)
{
    onConnect = [this](const Peer::ConnectRequest& request) {
        EXPECT_EQ(request.address.app, "CPool1/session");
        EXPECT_EQ(Value(request.arguments).describe(), "[{userID: 7}, \"extra\"]");
        peer->accept();
        // Called right behind the acceptance, so both can reach the client together; "connected!"
        // must still be logged before "welcome".
        peer->call("welcome", {Record{{"name", "Ann"}}, -3.5},
                   [this](bool, const Value& result) { log.append("client says " + result.describe()); });
    };
    client->onCall = [this](const QString& method, const ValueList& arguments) {
        log.append(method + Value(arguments).describe());
        return Value("thanks");
    };
    connect();
    EXPECT_TRUE(network->wait([this] { return log.size() == 3; }));
    EXPECT_EQ(log, QStringList({"connected!", "welcome[{name: \"Ann\"}, -3.5]", "client says \"thanks\""}));

    // Each of these letters takes two bytes in UTF-8, which makes 200,000 bytes. That is beyond
    // the 65,535 of a short AMF0 string and spreads over many chunks.
    const QString longText(100'000, u'ä');
    peer->onCall = [](const QString& method, const ValueList& arguments) {
        return Value(method + arguments.at(0).toText());
    };
    log.clear();
    client->call("echo", {longText}, [&](bool ok, const Value& result) {
        log.append(ok && result == Value("echo" + longText) ? "same" : "other");
    });
    EXPECT_TRUE(network->wait([this] { return !log.isEmpty(); }));
    EXPECT_EQ(log, QStringList("same"));
}

TEST_P(Connections, reportARefusalOnceWithWhatTheApplicationSays)
{
    onConnect = [this](const Peer::ConnectRequest&) { peer->refuse(Record{{"type", "2"}}, "full"); };
    connect();
    // The same client tries again without being closed first, and gets one more report, with no
    // "closed" in between.
    client->connect(network->address(), {});
    EXPECT_TRUE(network->wait([this] { return log.size() == 2; }));
    EXPECT_EQ(log, QStringList({"rejected2", "rejected2"}));
}

TEST_P(Connections, reportTheEndOnBothSidesAndConnectAgain)
{
    connect();
    // The client's "closed" comes without "!", so it no longer counts as connected when it
    // reports. The peer that closes adds no "client gone" of its own.
    peer->close();
    EXPECT_TRUE(network->wait([this] { return log.size() == 2; }));
    client->connect(network->address(), {});
    EXPECT_TRUE(network->wait([this] { return log.size() == 3; }));
    client->close();
    // Compared without waiting: the client reports its own close before close() returns, while the
    // peer hears of it only later.
    EXPECT_EQ(log, QStringList({"connected!", "closed", "connected!", "closed"}));
    EXPECT_TRUE(network->wait([this] { return log.size() == 5; }));
    EXPECT_EQ(log.last(), "client gone");
}

TEST_P(Connections, mayBeDestroyedInsideAnyReport)
{
    // The client is destroyed while it is still reporting, so it must not touch its own members
    // once the callback returns.
    client->onStatus = [this](const Status&) { client.reset(); };
    peer.reset();
    client->connect(network->address(), {});
    EXPECT_TRUE(network->wait([this] { return !client; }));
    client = makeConnection(network->scheduler(), network->connector());
    // Here the client goes in the middle of a call whose result is still wanted. The call "b"
    // comes right behind it and must not reach the destroyed client.
    client->onCall = [this](auto&, auto&) {
        client.reset();
        return Value();
    };
    onConnect = [this](const Peer::ConnectRequest&) {
        peer->accept();
        peer->call("a", {}, [](bool, const Value&) {});
        peer->call("b", {});
    };
    client->connect(network->address(), {});
    EXPECT_TRUE(network->wait([this] { return !client; }));
}

TEST(ListenerWithAnError, costsOneMessageOnly)
{
    MemoryNetwork network(MemoryWire::Pieces::Merged);
    std::unique_ptr<Peer> peer;
    network.onAccept = [&](std::unique_ptr<Transport> transport) {
        peer = makePeer(network.scheduler(), std::move(transport));
        peer->onConnect = [&](const Peer::ConnectRequest&) { peer->accept(); };
    };
    const auto client = makeConnection(network.scheduler(), network.connector());
    QStringList log;
    client->onCall = [&](const QString& method, const ValueList&) {
        log.append(method);
        // The exception passes through the connection and the scheduler and comes out of wait().
        return method == "bad" ? throw std::runtime_error("an error") : Value();
    };
    client->connect(network.address(), {});
    // The condition is always true; this only moves the clock on by 10 s.
    const auto wait = [&] { return network.wait([] { return true; }); };
    wait();
    for (const auto* method : {"bad", "bad", "good"})
        peer->call(method, {});
    // The first "bad" ends this wait and the second "bad" ends the next one. The calls behind them
    // are kept, so the third wait brings "good" and "later", each once and in order.
    EXPECT_THROW(wait(), std::runtime_error);
    peer->call("later", {});
    EXPECT_THROW(wait(), std::runtime_error);
    wait();
    EXPECT_EQ(log, QStringList({"bad", "bad", "good", "later"}));
}

// A machine that vanishes can't be played here; what the system does about it can be asked.
TEST(TcpTransport, doesNotWaitForEverForAMachineThatHasVanished)
{
    EventLoopScheduler time;
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    // The transport owns the socket; this pointer is kept only to start the connection and to look
    // at the options.
    auto* const socket = new QTcpSocket;
    const auto transport = tcpTransport(time, std::unique_ptr<QTcpSocket>(socket));
    bool isOpen = false;
    transport->onOpen = [&] { isOpen = true; };
    socket->connectToHost(server.serverAddress(), server.serverPort());
    // Handles the connecting without an event loop, so onOpen has already run when it returns.
    ASSERT_TRUE(socket->waitForConnected());
    EXPECT_TRUE(isOpen);
    EXPECT_EQ(socket->socketOption(QTcpSocket::KeepAliveOption), 1);
}
