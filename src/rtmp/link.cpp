#include "rtmp/link.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace rtmp {

namespace {

constexpr auto patience = 20s;
constexpr quint32 window = 2'500'000;
constexpr quint32 chunkSize = 1 << 16;
constexpr quint8 limitIsDynamic = 2;

} // namespace

std::shared_ptr<Link> Link::open(Scheduler& scheduler, std::unique_ptr<Transport> transport,
                                 Handshake::Role role, User& user)
{
    return std::shared_ptr<Link>(new Link(scheduler, std::move(transport), role, user));
}

Link::Link(Scheduler& scheduler, std::unique_ptr<Transport> transport, Handshake::Role role, User& user)
    : m_scheduler(scheduler), m_user(&user), m_transport(std::move(transport)), m_handshake(role),
      m_pictures(scheduler, m_writer,
                 {[this](const QByteArray& bytes) { write(bytes); },
                  [this] { return m_transport ? m_transport->ahead() : 0; },
                  [this](quint32 size) { cutInto(size); }})
{
    m_transport->onBytes = [this](const QByteArray& bytes) { take(bytes); };
    m_transport->onClosed = [this](const QString& reason) { lose(reason); };
    wait();
    write(m_handshake.opening());
}

void Link::wait()
{
    m_patience = m_scheduler.after(patience, [this] { lose(u"The other side doesn't answer."_s); });
}

void Link::leave()
{
    m_user = nullptr;
    m_patience.cancel();
    if (const auto transport = std::exchange(m_transport, nullptr))
        transport->close();
}

void Link::lose(const QString& reason)
{
    const auto self = shared_from_this();
    User* const user = m_user;
    leave();
    if (user)
        user->linkLost(reason);
}

void Link::take(const QByteArray& bytes)
{
    const auto self = shared_from_this();
    m_received += quint64(bytes.size());
    if (m_handshake.state() != Handshake::State::Done) {
        takeHandshake(bytes);
        return;
    }
    if (m_ciphers) {
        QByteArray clear = bytes;
        m_ciphers->receiving.apply(clear);
        m_reader.add(clear);
    } else
        m_reader.add(bytes);
    readMessages();
}

void Link::takeHandshake(const QByteArray& bytes)
{
    write(m_handshake.add(bytes));
    if (m_handshake.state() == Handshake::State::Failed)
        lose(u"The other side doesn't speak RTMP."_s);
    if (m_handshake.state() != Handshake::State::Done)
        return;
    wait();
    m_ciphers = m_handshake.ciphers();
    QByteArray rest = m_handshake.rest();
    if (m_ciphers)
        m_ciphers->receiving.apply(rest);
    m_reader.add(rest);
    m_user->linkOpened();
    readMessages();
}

void Link::readMessages()
{
    const auto goOn = qScopeGuard([this] { // an error in a listener costs its own message only
        if (std::uncaught_exceptions() > 0)
            m_rest = m_scheduler.after(0ms, [self = shared_from_this()] { self->readMessages(); });
    });
    while (m_user) {
        const auto message = m_reader.next();
        if (!message)
            break;
        const bool isForUser = message->type > Message::PeerBandwidth || !look(*message);
        if (isForUser)
            m_user->linkReceived(*message);
    }
    if (m_user && m_reader.failed())
        lose(u"The other side sends what is no RTMP."_s);
    if (m_user)
        acknowledge();
}

bool Link::look(const MessageView& message)
{
    ByteReader in(message.payload);
    switch (message.type) {
    case Message::Acknowledgement:
        return true;
    case Message::WindowSize:
        m_window = in.u32();
        return true;
    case Message::PeerBandwidth:
        sendNumber(Message::WindowSize, in.u32());
        return true;
    case Message::UserControl:
        if (in.u16() != control::ping)
            return false;
        sendControl(control::pong, in.u32());
        return true;
    default:
        return false;
    }
}

void Link::acknowledge()
{
    // At half the window, so that the other side never stands still while the answer travels.
    if (m_window == 0 || m_received - m_acknowledged < m_window / 2)
        return;
    m_acknowledged = m_received;
    sendNumber(Message::Acknowledgement, quint32(m_received));
}

void Link::announceSizes()
{
    sendNumber(Message::WindowSize, window);
    cutInto(chunkSize);
}

void Link::cutInto(quint32 chunkSize)
{
    sendNumber(Message::ChunkSize, chunkSize);
    m_writer.setChunkSize(chunkSize);
}

void Link::send(const MessageView& message)
{
    if (message.payload.size() > ChunkWriter::largestMessage) {
        qWarning("A message of %lld bytes is too long to be sent", qlonglong(message.payload.size()));
        return;
    }
    if (message.type == Message::Video && !m_pictures.isEmpty()) { // one of them may be half sent
        m_pictures.send(message);
        return;
    }
    const bool isCommand = message.type == Message::Command || message.type == Message::Command3;
    if (isCommand && message.stream != 0) // as that the stream has ended
        m_pictures.sendAll();
    QByteArray bytes;
    m_writer.write(bytes, message);
    write(bytes);
}

void Link::sendLive(const MessageView& media)
{
    if (media.type == Message::Video && media.payload.size() <= ChunkWriter::largestMessage)
        m_pictures.send(media);
    else
        send(media);
}

void Link::sendNumber(Message::Type type, quint32 number)
{
    Message message{type};
    ByteWriter out(message.payload);
    out.u32(number);
    if (type == Message::PeerBandwidth)
        out.u8(limitIsDynamic);
    send(message);
}

void Link::sendControl(quint16 event, quint32 number, std::optional<quint32> second)
{
    Message message{Message::UserControl};
    ByteWriter out(message.payload);
    out.u16(event);
    out.u32(number);
    if (second)
        out.u32(*second);
    send(message);
}

void Link::write(QByteArray bytes)
{
    if (!m_transport || bytes.isEmpty())
        return;
    if (m_ciphers)
        m_ciphers->sending.apply(bytes);
    m_sent += quint64(bytes.size());
    m_transport->write(bytes);
}

} // namespace rtmp
