// The same long stream over loopback through our client and through librtmp, and how much processor time each
// of them takes for it.

#include "base/eventloopscheduler.h"
#include "rtmp/connection.h"
#include "rtmp/tcptransport.h"
#include "streamserver.h"

#include <QCoreApplication>
#include <cstdio>
#include <ctime>
#include <librtmp/rtmp.h>

using namespace Qt::StringLiterals;

namespace {

// At 39,500 bytes of sound and pictures for each second, this makes 395 MB for each round.
constexpr int seconds = 10'000;
constexpr int rounds = 15;

// Counts only the calling thread's work. Neither the server's thread nor the time spent waiting
// for the socket is in it.
double threadTime()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

double throughOurClient(const StreamServer& server)
{
    EventLoopScheduler scheduler;
    const auto client = rtmp::makeConnection(scheduler, rtmp::tcpConnector(scheduler));
    std::unique_ptr<rtmp::Stream> stream;
    qsizetype received = 0;
    // Runs inside the loop below, when the connection reports its status. The handler for media is
    // set before play(), so that no message is missed.
    client->onStatus = [&](const rtmp::Status&) {
        stream = client->stream();
        stream->onMedia = [&](const rtmp::MediaView& message) { received += message.payload.size(); };
        stream->play(u"long"_s);
    };
    client->connect(u"rtmp://127.0.0.1:%1/live"_s.arg(server.port()), {});
    const double start = threadTime();
    while (received < server.mediaBytes())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return threadTime() - start;
}

double throughLibrtmp(const StreamServer& server)
{
    // librtmp parses the address in place and keeps pointers into it, so the text must be writable
    // and outlive the client.
    QByteArray address = u"rtmp://127.0.0.1:%1/live/long"_s.arg(server.port()).toUtf8();
    RTMP* const client = RTMP_Alloc();
    RTMP_Init(client);
    RTMP_SetupURL(client, address.data());
    const double start = threadTime();
    RTMP_Connect(client, nullptr);
    qsizetype received = 0;
    RTMPPacket packet{};
    while (received < server.mediaBytes() && RTMP_ReadPacket(client, &packet)) {
        // RTMP_ReadPacket returns after each chunk. Until the message is complete, the packet must
        // be kept as it is, for the next call adds to it.
        if (!RTMPPacket_IsReady(&packet))
            continue;
        // Also answers the server's replies: after the one to connect, librtmp asks for the stream
        // and then plays it. Without this call no media would come.
        RTMP_ClientPacket(client, &packet);
        if (packet.m_packetType == RTMP_PACKET_TYPE_AUDIO || packet.m_packetType == RTMP_PACKET_TYPE_VIDEO)
            received += packet.m_nBodySize;
        RTMPPacket_Free(&packet);
    }
    const double time = threadTime() - start;
    RTMP_Close(client);
    RTMP_Free(client);
    return time;
}

} // namespace

int main(int argc, char** argv)
{
    const QCoreApplication app(argc, argv);
    for (const quint32 chunkSize : {128U, 4096U}) {
        // In turns, and the least disturbed round of each counts.
        double ours = 1e9, librtmp = 1e9;
        for (int round = 0; round < rounds; ++round) {
            // A server serves one client, so each round needs a new one. It lives until the end of
            // the statement, and its destructor waits for its thread, which ends after the client
            // has closed.
            ours = std::min(ours, throughOurClient(StreamServer(chunkSize, seconds)));
            librtmp = std::min(librtmp, throughLibrtmp(StreamServer(chunkSize, seconds)));
        }
        std::printf("%d s of stream in chunks of %4u bytes: %.3f s of processor time, librtmp %.3f s, "
                    "ratio %.2f\n",
                    seconds, chunkSize, ours, librtmp, ours / librtmp);
    }
}
