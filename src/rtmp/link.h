#pragma once

#include "base/scheduler.h"
#include "rtmp/amf0.h"
#include "rtmp/chunks.h"
#include "rtmp/handshake.h"
#include "rtmp/picturelane.h"
#include "rtmp/transport.h"

namespace rtmp {

// What both ends of a connection do alike: the handshake, messages in chunks, and the messages by which the
// link looks after itself.
class Link : public std::enable_shared_from_this<Link>
{
public:
    class User
    {
    public:
        virtual void linkOpened() = 0;
        virtual void linkReceived(const MessageView& message) = 0; // its bytes stay until it returns
        virtual void linkLost(const QString& reason) = 0;

    protected:
        ~User() = default;
    };
    // Reports until leave(), which the user calls before it goes; also inside a report.
    static std::shared_ptr<Link> open(Scheduler& scheduler, std::unique_ptr<Transport> transport,
                                      Handshake::Role role, User& user);
    void leave();
    void serve(User& user) { m_user = &user; } // from now on
    bool isOpen() const { return m_user != nullptr; }

    // The other side has some seconds for the handshake, and again until the user is settled with it.
    void settle() { m_patience.cancel(); }
    void announceSizes(); // from here on in larger chunks

    void send(const MessageView& message);
    void sendLive(const MessageView& media); // on a slow line voices pass the pictures before them
    void sendNumber(Message::Type type, quint32 number);
    void sendControl(quint16 event, quint32 number, std::optional<quint32> second = {});

    Encoding encoding = Encoding::Amf0; // what the ends agreed on
    quint64 bytesReceived() const { return m_received; }
    bool isReceiving() const { return m_reader.isUnderWay(); }
    quint64 bytesSent() const { return m_sent; }
    qint64 unsent() const { return m_pictures.waiting() + (m_transport ? m_transport->unsent() : 0); }

private:
    Link(Scheduler& scheduler, std::unique_ptr<Transport> transport, Handshake::Role role, User& user);
    void wait();
    void take(const QByteArray& bytes);
    void takeHandshake(const QByteArray& bytes);
    void readMessages();
    bool look(const MessageView& message); // true when it was for the link itself
    void acknowledge();
    void write(QByteArray bytes);
    void cutInto(quint32 chunkSize);
    void lose(const QString& reason);

    Scheduler& m_scheduler;
    User* m_user;
    std::unique_ptr<Transport> m_transport;
    Handshake m_handshake;
    std::optional<Ciphers> m_ciphers; // of an encrypted connection, from its first message on
    ChunkReader m_reader;
    ChunkWriter m_writer;
    PictureLane m_pictures;
    quint64 m_received = 0;
    quint64 m_acknowledged = 0;
    quint64 m_sent = 0;
    quint32 m_window = 0; // how much the other side sends without hearing from us
    Timer m_patience;
    Timer m_rest;
};

// Events of a user-control message.
namespace control {
constexpr quint16 streamBegin = 0;
constexpr quint16 streamEnd = 1;
constexpr quint16 bufferLength = 3;
constexpr quint16 streamIsRecorded = 4;
constexpr quint16 ping = 6;
constexpr quint16 pong = 7;
} // namespace control

} // namespace rtmp
