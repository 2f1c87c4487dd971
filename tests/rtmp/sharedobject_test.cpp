#include "objectserver.h"
#include "rtmp/chunks.h"
#include "rtmp/connection.h"
#include "rtmp/memorywire.h"
#include "rtmp/signature.h"

#include <gtest/gtest.h>

using namespace rtmp;

namespace {

// Where shared objects come from: one set of rules holds for all.
class World
{
public:
    virtual ~World() = default;
    virtual std::unique_ptr<SharedObject> open(const QString& name) = 0; // each time as another client
    virtual void set(const QString& name, const QString& slot, const Value& value) = 0; // as the server does
    virtual void settle() = 0;
};

class WorldInMemory final : public World
{
public:
    std::unique_ptr<SharedObject> open(const QString& name) override { return m_objects.open(name); }
    void set(const QString& name, const QString& slot, const Value& value) override
    {
        m_objects.set(name, slot, value);
    }
    void settle() override { m_time.settle(); }

private:
    ManualScheduler m_time;
    MemoryObjects m_objects{m_time};
};

// A server that sends a picture along with each message, a few bytes of the one and a few of the other.
class WovenTransport final : public Transport
{
public:
    explicit WovenTransport(std::unique_ptr<Transport> transport) : m_transport(std::move(transport))
    {
        m_transport->onBytes = [this](const QByteArray& bytes) { onBytes(bytes); };
        m_transport->onClosed = [this](const QString& reason) { onClosed(reason); };
    }
    void write(const QByteArray& bytes) override
    {
        const qsizetype plain = std::min(bytes.size(), m_handshakeLeft);
        m_handshakeLeft -= plain;
        if (plain > 0)
            m_transport->write(bytes.left(plain));
        m_reader.add(bytes.mid(plain));
        while (const auto message = m_reader.next())
            m_transport->write(woven(*message));
    }
    void close() override { m_transport->close(); }
    qint64 unsent() const override { return m_transport->unsent(); }

private:
    static constexpr qsizetype chunk = 16, firstHeader = 12, nextHeader = 1;

    static QList<QByteArray> chunks(const MessageView& message)
    {
        ChunkWriter writer;
        writer.setChunkSize(chunk);
        QByteArray bytes;
        writer.write(bytes, message);
        QList<QByteArray> chunks{bytes.left(firstHeader + chunk)};
        for (qsizetype at = firstHeader + chunk; at < bytes.size(); at += nextHeader + chunk)
            chunks.append(bytes.mid(at, nextHeader + chunk));
        return chunks;
    }
    QByteArray woven(const MessageView& message)
    {
        QByteArray bytes;
        if (!std::exchange(m_hasSaidSize, true))
            ChunkWriter().write(bytes, {Message::ChunkSize, 0, 0, QByteArray::fromHex("00000010")});
        const auto own = chunks(message), picture = chunks({Message::Video, 1, 0, QByteArray(300, 'v')});
        for (qsizetype i = 0; i < std::max(own.size(), picture.size()); ++i)
            bytes += picture.value(i) + own.value(i);
        return bytes;
    }

    std::unique_ptr<Transport> m_transport;
    qsizetype m_handshakeLeft = 1 + 2 * blockSize;
    ChunkReader m_reader;
    bool m_hasSaidSize = false;
};

class WorldBehindAWire : public World
{
public:
    explicit WorldBehindAWire(MemoryWire::Pieces pieces, bool isWoven = false)
    {
        m_wire.setPieces(pieces);
        m_wire.onAccept = [this, isWoven](std::unique_ptr<Transport> transport) {
            if (isWoven)
                transport = std::make_unique<WovenTransport>(std::move(transport));
            m_peers.push_back(makePeer(m_time, std::move(transport)));
            Peer* const peer = m_peers.back().get();
            peer->onConnect = [=](const Peer::ConnectRequest&) { peer->accept(); };
            peer->onObject = [=, this](const ObjectMessage& message) {
                peer->sendMedia(1, {MediaMessage::Audio, 0, QByteArray(300, 'a')});
                if (!isSilent)
                    m_server.take(*peer, message);
            };
        };
    }
    std::unique_ptr<SharedObject> open(const QString& name) override
    {
        m_clients.push_back(makeConnection(m_time, m_wire.connector()));
        m_clients.back()->connect("rtmp://class/room", {});
        settle();
        return openHere(name);
    }
    std::unique_ptr<SharedObject> openHere(const QString& name,
                                           Content content = Content::Kept) // as the last client
    {
        return m_clients.back()->sharedObject(name, content);
    }
    void set(const QString& name, const QString& slot, const Value& value) override
    {
        m_server.set(name, slot, value);
    }
    void settle() override { m_time.advance(1s); }
    void drop() { m_wire.drop(); }
    bool isSilent = false; // the server hears no shared object

private:
    ManualScheduler m_time;
    MemoryWire m_wire{m_time};
    ObjectServer m_server;
    std::vector<std::unique_ptr<Peer>> m_peers;
    std::vector<std::unique_ptr<Connection>> m_clients;
};

struct Heard
{
    explicit Heard(SharedObject& object)
    {
        object.onSync = [this](const Sync& sync) {
            QStringList names;
            for (const auto& change : sync.changes)
                names.append(change.slot + QStringLiteral("CAR-").at(change.kind));
            events.append((sync.first ? "first " : "") + names.join(u','));
        };
        object.onMessage = [this](const QString& method, const ValueList& arguments) {
            events.append(method + Value(arguments).describe());
        };
    }
    QStringList events;
};

struct Way
{
    const char* name;
    std::function<std::unique_ptr<World>()> make;
};
const Way ways[] = {
    {"InMemory", [] { return std::make_unique<WorldInMemory>(); }},
    {"AsWritten", [] { return std::make_unique<WorldBehindAWire>(MemoryWire::Pieces::AsWritten); }},
    {"ByteByByte", [] { return std::make_unique<WorldBehindAWire>(MemoryWire::Pieces::Bytes); }},
    {"Merged", [] { return std::make_unique<WorldBehindAWire>(MemoryWire::Pieces::Merged); }},
    {"Woven", [] { return std::make_unique<WorldBehindAWire>(MemoryWire::Pieces::Merged, true); }},
    {"WovenByteByByte", [] { return std::make_unique<WorldBehindAWire>(MemoryWire::Pieces::Bytes, true); }},
};

class SharedObjects : public testing::TestWithParam<Way>
{
protected:
    std::unique_ptr<World> world = GetParam().make();
};

} // namespace

INSTANTIATE_TEST_SUITE_P(, SharedObjects, testing::ValuesIn(ways),
                         [](const auto& way) { return std::string(way.param.name); });

TEST_P(SharedObjects, giveAFullFirstEventAndThenOneForEachChange)
{
    const auto ann = world->open("room");
    const Heard first(*ann);
    ann->set("x", 1);
    ann->set("x", 2);
    EXPECT_TRUE(ann->value("x").isUndefined()) << "an own write shows only when the server has agreed";
    world->settle();
    EXPECT_EQ(first.events, QStringList({"first ", "xA", "xA"}));

    const auto ben = world->open("room");
    const Heard second(*ben);
    world->settle();
    EXPECT_EQ(ben->value("x"), Value(2));
    ben->remove("x");
    world->settle();
    world->set("room", "y", nullptr);
    world->set("room", "y", Record{{"z", ValueList{1, "a"}}});
    world->settle();
    EXPECT_EQ(second.events, QStringList({"first xC", "xR", "yC", "yC"}));
    EXPECT_EQ(first.events, QStringList({"first ", "xA", "xA", "xR", "yC", "yC"}));
    EXPECT_EQ(ann->value("y").describe(), "{z: [1, \"a\"]}");
    EXPECT_EQ(ann->slotNames(), QStringList("y"));
}

TEST_P(SharedObjects, bringAMessageToEverybodyTheSenderToo)
{
    const auto ann = world->open("room");
    const Heard first(*ann);
    const auto ben = world->open("room");
    const Heard second(*ben);
    ann->send("hello", {"you", 2});
    world->settle();
    EXPECT_EQ(first.events, QStringList({"first ", "hello[\"you\", 2]"}));
    EXPECT_EQ(second.events, QStringList({"first ", "hello[\"you\", 2]"}));
}

TEST_P(SharedObjects, letAHandleGoInsideItsOwnReport)
{
    auto ann = world->open("room");
    const auto ben = world->open("room");
    const Heard heard(*ben);
    ann->onSync = [&](const Sync&) { ann.reset(); };
    world->settle();
    world->set("room", "x", 1);
    world->settle();
    EXPECT_FALSE(ann);
    EXPECT_EQ(heard.events, QStringList({"first ", "xC"}));
}

TEST(RemoteObjects, keepWhatTheServerHoldsWhenItRefusesAWrite)
{
    WorldBehindAWire world(MemoryWire::Pieces::AsWritten);
    const auto object = world.open("room");
    const Heard heard(*object);
    object->set("locked", 1);
    world.settle();
    EXPECT_TRUE(object->value("locked").isUndefined());
    world.set("room", "locked", 5);
    object->set("locked", 2);
    object->set("free", 3);
    world.settle();
    EXPECT_EQ(object->value("locked"), Value(5));
    EXPECT_EQ(object->value("free"), Value(3));
    EXPECT_EQ(heard.events, QStringList({"first ", "locked-", "lockedC", "locked-", "freeA"}));
}

TEST(RemoteObjects, keepNothingOfWhatTheyOnlyWriteInto)
{
    WorldBehindAWire world(MemoryWire::Pieces::AsWritten);
    const auto reader = world.open("log");
    reader->set("before", 1);
    world.settle();
    world.open("another"); // its client writes the log
    const auto log = world.openHere("log", Content::Unread);
    const Heard heard(*log);
    log->set("own", 2);
    world.settle();
    reader->set("after", 3);
    world.settle();
    EXPECT_EQ(heard.events, QStringList({"first "}));
    EXPECT_EQ(log->slotNames(), QStringList());
    EXPECT_EQ(reader->slotNames(), QStringList({"before", "own", "after"}));
}

TEST(RemoteObjects, areSilentOnceTheConnectionIsLost)
{
    WorldBehindAWire world(MemoryWire::Pieces::AsWritten);
    const auto open = world.open("room"), opening = world.open("room");
    const Heard first(*open), second(*opening);
    open->set("x", 1);
    world.drop();
    world.settle();
    open->set("x", 2);
    world.set("room", "x", 3);
    world.settle();
    EXPECT_EQ(first.events, QStringList());
    EXPECT_EQ(second.events, QStringList());
}

TEST(RemoteObjects, beginOnceWhenOpenedAgainInsideTheFirstEvent)
{
    WorldBehindAWire world(MemoryWire::Pieces::AsWritten);
    const auto ann = world.open("room");
    auto ben = world.openHere("room");
    std::optional<Heard> heard;
    ann->onSync = [&](const Sync& sync) {
        if (!sync.first)
            return;
        ben.reset();
        ben = world.openHere("room"); // most likely where the old one lay
        heard.emplace(*ben);
    };
    world.settle();
    EXPECT_EQ(heard->events, QStringList({"first "}));
}

TEST(RemoteObjects, canBeOpenedAgainInsideTheirOwnReport)
{
    WorldBehindAWire world(MemoryWire::Pieces::AsWritten);
    auto room = world.open("room");
    world.settle();
    std::optional<Heard> heard;
    room->onSync = [&](const Sync&) {
        room.reset();
        room = world.openHere("room");
        heard.emplace(*room);
    };
    world.set("room", "x", 1);
    world.settle();
    EXPECT_EQ(heard->events, QStringList({"first xC"}));
}

TEST(RemoteObjects, openAlthoughAnEarlierAnswerGotLost)
{
    WorldBehindAWire world(MemoryWire::Pieces::AsWritten);
    const auto other = world.open("other");
    world.isSilent = true;
    world.openHere("room").reset();
    for (int second = 0; second < 12; ++second)
        world.settle();
    world.isSilent = false;
    const auto room = world.openHere("room");
    const Heard heard(*room);
    world.settle();
    EXPECT_EQ(heard.events, QStringList({"first "}));
}
