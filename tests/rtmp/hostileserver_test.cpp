/*
 * Confronts the client with servers that talk nonsense, fall silent or announce far more than they
 * send. A fake server answers the handshake, or sends something else in its place, and then sends
 * prepared bytes whatever the client says. Simulated time runs on until the client has given up,
 * and the tests look at its reports or at the memory in use. The helpers build raw RTMP chunks for
 * this.
 */
#include "rtmp/connection.h"
#include "rtmp/handshake.h"
#include "rtmp/memorywire.h"

#include <gtest/gtest.h>
#include <malloc.h>

using namespace rtmp;

namespace {

QByteArray bytes(const QByteArray& hex) { return QByteArray::fromHex(hex); }

// A full chunk header: of a command on stream 0, with this size and the first bytes of its content.
QByteArray command(quint32 size, const QByteArray& content)
{
    // The size is padded to the six hex digits of its field: 300 is 12c and becomes 00012c.
    return bytes("03 000000") + bytes(QByteArray::number(size, 16).rightJustified(6, '0')) +
           bytes("14 00000000") + content;
}

// Continues a message in chunks of 128 bytes.
QByteArray inChunks(const QByteArray& content)
{
    // The header carries the size of the whole message, but only 128 bytes follow it. For 300
    // bytes the chunks hold 128, 128 and 44, and c3 opens each one after the first.
    QByteArray chunks = command(quint32(content.size()), content.left(128));
    for (qsizetype at = 128; at < content.size(); at += 128)
        chunks += '\xc3' + content.mid(at, 128);
    return chunks;
}

} // namespace

// Says this to whoever has shaken hands.
struct BadServer
{
    explicit BadServer(QByteArray afterHandshake, QByteArray insteadOfHandshake = {})
    {
        // The lambdas copy the byte arrays, because the constructor's arguments are gone when a
        // client connects.
        wire.onAccept = [=, this](std::unique_ptr<Transport> transport) {
            server = std::move(transport);
            server->onBytes = [=, this](const QByteArray& bytes) {
                // Whatever the client sends after the handshake is ignored, so its connect request
                // gets no reply beyond the prepared bytes.
                if (handshake.state() == Handshake::State::Done)
                    return;
                const QByteArray answer = handshake.add(bytes);
                server->write(insteadOfHandshake.isEmpty() ? answer : insteadOfHandshake);
                if (handshake.state() == Handshake::State::Done && !afterHandshake.isEmpty())
                    server->write(afterHandshake);
            };
        };
    }
    ManualScheduler time;
    MemoryWire wire{time};
    std::unique_ptr<Transport> server;
    Handshake handshake{Handshake::Role::Server};
};

TEST(HostileServer, costsOneFailedAttempt)
{
    const QByteArray result = bytes("02 0007 5f726573756c74 00 3ff0000000000000 05");
    // Begins a message on each of 61 channels and finishes none. Each announces 16,777,215 bytes,
    // about 1 GB together, but sends only 128.
    QByteArray manyMessages;
    for (int channel = 3; channel < 64; ++channel)
        manyMessages += char(channel) + bytes("000000 ffffff 14 00000000") + QByteArray(128, 'x');

    const struct
    {
        const char* why;
        QByteArray insteadOfHandshake;
        QByteArray afterHandshake;
    } rows[] = {
        {"speaks something else", "HTTP/1.1 400 Bad Request\r\n\r\n", {}},
        {"falls silent in the handshake", '\3' + QByteArray(2000, 'x'), {}},
        {"falls silent after the handshake", {}, {}},
        {"sends rubbish", {}, QByteArray(100'000, '\xa7')},
        {"announces chunks of 2 GB, and none of them comes",
         {},
         bytes("02 000000 000004 01 00000000 7fffffff") + command(0xffffff, "x")},
        {"announces chunks of nothing", {}, bytes("02 000000 000004 01 00000000 00000000")},
        {"begins more messages than fit into the memory", {}, manyMessages},
        {"answers with AMF a million deep", {}, inChunks(result + bytes("0a00000001").repeated(1'000'000))},
        {"answers with AMF 3 a million deep",
         {},
         inChunks(result + '\x11' + bytes("090301").repeated(1'000'000))},
    };
    for (const auto& row : rows) {
        BadServer bad(row.afterHandshake, row.insteadOfHandshake);
        const auto client = makeConnection(bad.time, bad.wire.connector());
        std::vector<Status::Kind> reports;
        client->onStatus = [&](const Status& status) { reports.push_back(status.kind); };
        client->connect("rtmp://class/room", {});
        // Long enough for the silent servers too, which the client can only give up by time. One
        // report is expected, neither none nor a second.
        bad.time.advance(60s);
        EXPECT_EQ(reports, std::vector{Status::Failed}) << row.why;
    }
}

// A list that is named again and again unfolds to a hundred thousand values and more.
TEST(HostileServer, fillsNoMemoryBeforeItHasSaidYes)
{
    const QByteArray name = bytes("02 0001 61 00 0000000000000000 05");
    const QByteArray list = bytes("0a 000003e8") + QByteArray(1000, '\5');
    // The list has 1000 values and is referred to 30 more times, so about 1.1 KB unfold to 31,000
    // values, and the 300 messages to 9.3 million.
    const QByteArray one = inChunks(name + list + bytes("07 0000").repeated(30));
    BadServer bad(one.repeated(300));
    const auto client = makeConnection(bad.time, bad.wire.connector());
    client->connect("rtmp://class/room", {});
    // Adds the blocks that malloc maps separately, since large allocations don't show in the first
    // number.
    const auto used = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    const size_t before = used();
    bad.time.advance(10s);
    // The raw bytes come to some 340 KB and fit under these 4 MB, but the unfolded values would
    // not.
    EXPECT_LT(used(), before + (4 << 20));
}
