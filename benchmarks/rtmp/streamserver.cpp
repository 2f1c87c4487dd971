/*
 * Serves one client with a made-up stream, from a thread of its own, so that its work stays out of
 * the client's processor time. The constructor packs one second of messages into chunks and starts
 * the thread, which reports its port, does the handshake, answers commands until the client asks
 * to play, and then sends the same bytes once for each second. The destructor waits for that
 * thread.
 */
#include "streamserver.h"

#include "rtmp/calls.h"
#include "rtmp/handshake.h"

#include <QTcpServer>
#include <QTcpSocket>

using namespace Qt::StringLiterals;
using namespace rtmp;

namespace {

// The answer to createStream and the packed messages must name the same stream.
constexpr quint32 streamNumber = 1;

} // namespace

std::vector<Message> secondOfStream(quint32 stream)
{
    std::vector<Message> messages;
    for (quint32 time = 0; time < 1000; time += 20) {
        // True at 0, 20 and 40 ms of every 200, which makes 15 pictures a second beside 50 pieces
        // of sound. In bytes: 8,000 + 14 * 2,000 + 50 * 70 = 39,500.
        if (time % 200 < 60)
            messages.push_back({Message::Video, stream, time, QByteArray(time == 0 ? 8'000 : 2'000, 'm')});
        messages.push_back({Message::Audio, stream, time, QByteArray(70, 'm')});
    }
    return messages;
}

StreamServer::StreamServer(quint32 chunkSize, int seconds) : m_chunkSize(chunkSize), m_seconds(seconds)
{
    ChunkWriter writer;
    writer.setChunkSize(chunkSize);
    for (const Message& message : secondOfStream(streamNumber)) {
        writer.write(m_second, message);
        m_mediaBytes += message.payload.size() * seconds;
    }
    // The constructor returns only when the thread has reported its port. m_second and
    // m_mediaBytes are complete before the thread starts and need no lock.
    std::promise<int> port;
    auto listening = port.get_future();
    m_thread = std::thread([this, port = std::move(port)]() mutable { serve(std::move(port)); });
    m_port = listening.get();
}

StreamServer::~StreamServer() { m_thread.join(); }

void StreamServer::serve(std::promise<int> port)
{
    QTcpServer server;
    server.listen(QHostAddress::LocalHost);
    // Has to come before the wait for a client, since the constructor blocks until then and nobody
    // knows the port yet.
    port.set_value(server.serverPort());
    if (!server.waitForNewConnection(10'000))
        return;
    const std::unique_ptr<QTcpSocket> socket(server.nextPendingConnection());
    // Gives empty bytes if nothing comes within 10 s or the connection has ended.
    const auto readSome = [&] { return socket->waitForReadyRead(10'000) ? socket->readAll() : QByteArray(); };

    Handshake handshake(Handshake::Role::Server);
    while (handshake.state() == Handshake::State::Running)
        socket->write(handshake.add(readSome()));
    ChunkReader reader;
    ChunkWriter writer;
    // The client's first command may have come together with the end of its handshake, so what is
    // left over goes to the reader.
    reader.add(handshake.rest());
    const auto answer = [&](const Command& command, quint32 stream = 0) {
        QByteArray bytes;
        writer.write(bytes, writeCommand(command, Encoding::Amf0, stream));
        socket->write(bytes);
    };
    // Ends once play has been asked for. Commands other than connect and createStream get no
    // answer, and an answer repeats the command's number so that the client can match them.
    for (QString asked; asked != u"play"_s;) {
        const auto message = reader.next();
        if (!message) {
            reader.add(readSome());
            continue;
        }
        const auto command = readCommand(*message);
        if (!command)
            continue;
        asked = command->name;
        if (asked == u"connect"_s)
            answer({u"_result"_s,
                    command->number,
                    nullptr,
                    {Record{{u"code"_s, u"NetConnection.Connect.Success"_s}}}});
        else if (asked == u"createStream"_s)
            answer({u"_result"_s, command->number, nullptr, {double(streamNumber)}});
    }
    // The size goes out as four bytes, highest first. It must reach the client before m_second,
    // whose chunks are cut to it.
    QByteArray size(4, '\0');
    qToBigEndian(m_chunkSize, size.data());
    QByteArray bytes;
    writer.write(bytes, {Message::ChunkSize, 0, 0, size});
    socket->write(bytes);
    answer({u"onStatus"_s, 0, nullptr, {Record{{u"code"_s, u"NetStream.Play.Start"_s}}}}, streamNumber);
    for (int second = 0; second < m_seconds; ++second) {
        socket->write(m_second);
        // Waits until the socket has taken the whole second, so that no more than about one second
        // piles up in memory.
        while (socket->bytesToWrite() > 0 && socket->waitForBytesWritten(10'000)) {
        }
    }
    // The client closes. Closing first, with its last words unread, would take back what it hasn't read yet.
    while (socket->waitForReadyRead(10'000))
        socket->readAll();
}
