// What a stream's messages cost in the client itself, from the transport's report to the stream's: a second
// of them for each iteration. No socket and no second thread blur it, so that small changes show.

#include "rtmp/memorywire.h"
#include "rtmp/peer.h"
#include "streamserver.h"

#include <benchmark/benchmark.h>

using namespace Qt::StringLiterals;
using namespace rtmp;

namespace {

QByteArray chunkSizeMessage(quint32 size)
{
    Message message{Message::ChunkSize};
    ByteWriter(message.payload).u32(size);
    QByteArray bytes;
    ChunkWriter().write(bytes, message);
    return bytes;
}

void takeStream(benchmark::State& state)
{
    ManualScheduler time;
    MemoryWire wire(time);
    std::unique_ptr<Peer> server;
    quint32 number = 0;
    wire.onAccept = [&](std::unique_ptr<Transport> transport) {
        server = makePeer(time, std::move(transport));
        server->onConnect = [&](const Peer::ConnectRequest&) { server->accept(); };
        server->onPlay = [&](quint32 stream, const QString&, double) { number = stream; };
    };
    Transport* transport = nullptr;
    const auto client = makeConnection(time, [&, connect = wire.connector()](const Address& address) {
        auto opened = connect(address);
        transport = opened.get();
        return opened;
    });
    client->connect(u"rtmp://class/room"_s, {});
    time.advance(1s);
    const auto stream = client->stream();
    stream->play(u"long"_s, 0);
    time.advance(1s);

    const auto chunkSize = quint32(state.range());
    transport->onBytes(chunkSizeMessage(chunkSize));
    ChunkWriter writer;
    writer.setChunkSize(chunkSize);
    // A live stream comes message by message, a recorded one as fast as it is read.
    std::vector<QByteArray> pieces(1);
    const auto messages = secondOfStream(number);
    for (const Message& message : messages) {
        if (state.range(1) && !pieces.back().isEmpty())
            pieces.emplace_back();
        writer.write(pieces.back(), message);
    }

    size_t received = 0;
    stream->onMedia = [&](const MediaView&) { ++received; };
    for (auto _ : state) {
        for (const QByteArray& piece : pieces)
            transport->onBytes(piece);
    }
    if (received != size_t(state.iterations()) * messages.size())
        state.SkipWithError("Messages are missing.");
    state.SetItemsProcessed(int64_t(received));
}
BENCHMARK(takeStream)->ArgNames({"chunk", "live"})->ArgsProduct({{128, 4096}, {0, 1}});

} // namespace

BENCHMARK_MAIN();
