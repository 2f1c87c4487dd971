#include "practice/habits/walls.h"
#include "rtmp/connection.h"
#include "rtmp/peer.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace rtmp;
using practice::Wall;

namespace {

// A server behind a wall. Whoever gets through may come in.
struct WalledServer
{
    WalledServer()
    {
        practice::standBefore(wire, wall);
        wire.onAccept = [this](std::unique_ptr<Transport> transport) {
            Peer* const peer = peers.emplace_back(makePeer(time, std::move(transport))).get();
            peer->onConnect = [this, peer](const Peer::ConnectRequest& request) {
                signedIn.append(u"%1 %2"_s.arg(request.address.protocol).arg(request.address.port));
                if (beforeYes)
                    beforeYes(*peer);
                peer->accept();
            };
            peer->onClosed = [this] { ++gone; };
        };
    }
    ManualScheduler time;
    Wall wall = Wall::none;
    MemoryWire wire{time, 20ms};
    std::vector<std::unique_ptr<Peer>> peers;
    QStringList signedIn;
    int gone = 0;
    std::function<void(Peer&)> beforeYes;
    ConnectionMaker maker = connectionMaker(time, wire.connector());
};

} // namespace

TEST(Race, findsTheWayThroughEachWallAndKnowsItNextTime)
{
    const struct
    {
        Wall wall;
        QString way;
        Scheduler::Duration most;
    } rows[] = {{Wall::none, u"rtmp 1935"_s, 200ms},
                {Wall::without1935, u"rtmp 80"_s, 200ms},
                {Wall::silentPorts, u"rtmp 443"_s, 1200ms},
                {Wall::onlyWebRequests, u"rtmpt 80"_s, 400ms},
                {Wall::onlyTheLastTunnel, u"rtmpt 443"_s, 2200ms}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.way.toStdString());
        WalledServer server;
        server.wall = row.wall;
        const auto first = server.maker();
        first->connect(u"rtmp://class.test/films"_s, {});
        server.time.advance(row.most);
        EXPECT_TRUE(first->isConnected());
        EXPECT_EQ(first->address(), "rtmp://class.test/films");
        const auto next = server.maker();
        next->connect(u"rtmp://films.test/films"_s, {});
        server.time.advance(200ms);
        EXPECT_TRUE(next->isConnected());
        server.time.advance(1min);
        EXPECT_EQ(server.signedIn, QStringList({row.way, row.way}));
        EXPECT_EQ(server.gone + 2, int(server.peers.size())) << "the others are let go";
    }
}

// On a slow line several get through, and somebody who signs in twice would throw himself out.
TEST(Race, signsInOnce)
{
    WalledServer server;
    server.wire.narrow(3000);
    const auto client = server.maker();
    client->connect(u"rtmp://class.test/room"_s, {});
    server.time.advance(1min);
    EXPECT_TRUE(client->isConnected());
    EXPECT_GT(server.peers.size(), 1u);
    EXPECT_EQ(server.signedIn, QStringList(u"rtmp 1935"_s));
}

TEST(Race, keepsAPortThatIsNamed)
{
    WalledServer server;
    server.wall = Wall::without1935;
    const auto client = server.maker();
    QStringList reports;
    client->onStatus = [&](const Status& status) { reports.append(status.code); };
    client->connect(u"rtmp://class.test:1935/room"_s, {});
    server.time.advance(1min);
    EXPECT_EQ(reports, QStringList(u"NetConnection.Connect.Failed"_s));
    client->connect({u"rtmp://class.test:1935/room"_s, u"rtmp://class.test:4021/room"_s}, {});
    server.time.advance(1s);
    EXPECT_EQ(client->address(), "rtmp://class.test:4021/room");
}

// Nobody says that it is dead; that new ones get through does.
TEST(Doubt, closesADeadConnectionAndLeavesOneThatIsOnlyHeldUp)
{
    for (const bool isDead : {true, false}) {
        WalledServer server;
        const auto client = server.maker();
        client->connect(u"rtmp://class.test/room"_s, {});
        server.time.advance(1s);
        if (isDead)
            server.wire.fallSilent();
        else
            server.wire.stall(2s);
        server.peers.front()->call(u"hello"_s, {});
        for (const quint64 before = client->bytesReceived();
             client->isConnected() && server.time.now() < 12s;) {
            if (client->bytesReceived() == before)
                client->doubt();
            server.time.advance(1s);
        }
        EXPECT_EQ(client->isConnected(), !isDead);
        EXPECT_EQ(server.signedIn.size(), 1);
    }
}

// A tablet is carried into a network where the way that it came by is closed.
TEST(Doubt, asksByTheWaysThatAreOpenNow)
{
    for (const Wall wall : {Wall::without1935, Wall::silentPorts, Wall::onlyTheLastTunnel}) {
        SCOPED_TRACE(int(wall));
        WalledServer server;
        const auto client = server.maker();
        client->connect(u"rtmp://class.test/room"_s, {});
        server.time.advance(1s);
        server.wire.fallSilent();
        server.wall = wall;
        ASSERT_TRUE(client->isConnected());
        client->doubt();
        server.time.advance(8s);
        EXPECT_FALSE(client->isConnected());
        client->connect(u"rtmp://class.test/room"_s, {});
        server.time.advance(200ms); // the way is known now
        EXPECT_TRUE(client->isConnected());
    }
}

// That another server answers says nothing about this one.
TEST(Doubt, asksTheSameServer)
{
    WalledServer server;
    const auto client = server.maker();
    client->connect({u"rtmp://class.test:1935/room"_s, u"rtmp://second.test:1935/room"_s}, {});
    server.time.advance(1s);
    server.wire.gate = [](const Address& address) {
        return address.host == "second.test"_L1 ? MemoryWire::Gate::Open : MemoryWire::Gate::Silent;
    };
    client->doubt();
    server.time.advance(20s);
    EXPECT_TRUE(client->isConnected());
}

// The join of a class of 300 overtakes the server's yes. What is too much ends the attempt, and says so.
TEST(Connection, takesAllThatAServerSaysBeforeItAccepts)
{
    for (const int people : {300, 10'000}) {
        WalledServer server;
        server.beforeYes = [&](Peer& peer) {
            for (int i = 0; i < people; ++i)
                peer.call(u"join"_s, {QString(1000, u'x')});
        };
        const auto client = server.maker();
        int heard = 0;
        client->onCall = [&](auto&, auto&) {
            ++heard;
            return Value();
        };
        QStringList reports;
        client->onStatus = [&](const Status& status) { reports.append(status.code); };
        client->connect(u"rtmp://class.test/room"_s, {});
        server.time.advance(10s);
        const bool fits = people == 300;
        EXPECT_EQ(heard, fits ? people : 0);
        EXPECT_EQ(reports,
                  QStringList(fits ? u"NetConnection.Connect.Success"_s : u"NetConnection.Connect.Failed"_s));
    }
}
