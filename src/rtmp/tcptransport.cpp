#include "rtmp/tcptransport.h"

#include <QPointer>
#include <QTcpSocket>
#include <array>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#ifdef Q_OS_LINUX
#include <linux/sockios.h>
#include <sys/ioctl.h>
#endif

namespace rtmp {

namespace {

// A fast sender leaves time for everything else, and waits when more comes than can be taken. Large pieces
// are for streams, which take no time: of small calls thousands would be in one.
constexpr auto timeOfTurn = 30ms;
constexpr qsizetype leastAtOnce = 16 * 1024, mostAtOnce = 512 * 1024;
constexpr qint64 mostWaiting = 4 * 1024 * 1024;
constexpr qint64 much = 16 * 1024;
constexpr auto patience = 10s; // with a side that neither takes the last words nor closes

// Sends what was written and says that nothing follows. The socket stays behind until the other side closes
// too, and reads on: a closed one would answer whatever still comes with a reset, and the last words that are
// on their way would be lost.
void takeLeave(Scheduler& scheduler, QTcpSocket* socket)
{
    const auto limit = std::make_shared<Timer>(scheduler.after(patience, [socket] { socket->abort(); }));
    const auto goOn = [socket, limit] {
        if (socket->bytesToWrite() == 0)
            ::shutdown(int(socket->socketDescriptor()), SHUT_WR);
        std::array<char, 64 * 1024> unwanted;
        qint64 count = 0;
        do {
            count = socket->read(unwanted.data(), unwanted.size());
        } while (count == qint64(unwanted.size()));
        if (count < 0)
            socket->deleteLater();
    };
    QObject::connect(socket, &QTcpSocket::bytesWritten, socket, goOn);
    QObject::connect(socket, &QTcpSocket::readyRead, socket, goOn);
    QObject::connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
    socket->flush();
    goOn();
}

// Whoever leaves the network does so without a farewell. After half a minute without a sign of life the
// connection is lost; a shorter gap costs nothing.
void settle(QTcpSocket& socket)
{
    socket.setSocketOption(QTcpSocket::LowDelayOption, 1);
    socket.setSocketOption(QTcpSocket::KeepAliveOption, 1);
    const std::pair<int, int> limits[] = {
#ifdef Q_OS_DARWIN
        {TCP_KEEPALIVE, 10},
        {TCP_RXT_CONNDROPTIME, 30},
#else
        {TCP_KEEPIDLE, 10},
        {TCP_USER_TIMEOUT, 30'000},
#endif
        // What waits for the network waits here, where unsent() sees it, and not in the system's large
        // buffer.
        {TCP_NOTSENT_LOWAT, 16 * 1024},
        {TCP_KEEPINTVL, 5},
        {TCP_KEEPCNT, 4}};
    for (const auto& [option, value] : limits)
        setsockopt(int(socket.socketDescriptor()), IPPROTO_TCP, option, &value, sizeof value);
}

// What the system has taken and not yet sent, where it tells.
qint64 waitingInSystem([[maybe_unused]] const QTcpSocket& socket)
{
    int count = 0;
#ifdef Q_OS_LINUX
    ioctl(int(socket.socketDescriptor()), SIOCOUTQNSD, &count);
#endif
    return count;
}

class TcpTransport final : public QObject, public Transport
{
public:
    TcpTransport(Scheduler& scheduler, std::unique_ptr<QTcpSocket> socket)
        : m_scheduler(scheduler), m_socket(socket.release())
    {
        m_socket->setParent(nullptr);
        m_socket->setReadBufferSize(mostWaiting);
        connect(m_socket, &QTcpSocket::connected, this, &TcpTransport::open);
        connect(m_socket, &QTcpSocket::readyRead, this, &TcpTransport::read);
        // Queued, because a socket can fail inside the very call that opens it.
        connect(m_socket, &QTcpSocket::errorOccurred, this, &TcpTransport::end, Qt::QueuedConnection);
        if (m_socket->state() == QTcpSocket::ConnectedState) {
            settle(*m_socket);
            // What came before anybody listened.
            QMetaObject::invokeMethod(this, &TcpTransport::read, Qt::QueuedConnection);
        }
    }
    ~TcpTransport() override { close(); }

    void write(const QByteArray& bytes) override
    {
        if (!m_socket || m_socket->state() != QTcpSocket::ConnectedState)
            m_early += bytes;
        else if (m_socket->write(bytes) < 0) {
            m_socket->abort();
            QMetaObject::invokeMethod(this, &TcpTransport::fail, Qt::QueuedConnection);
        }
    }

    void close() override
    {
        QTcpSocket* const socket = std::exchange(m_socket, nullptr);
        if (!socket)
            return;
        socket->disconnect(this);
        if (socket->state() == QTcpSocket::ConnectedState)
            takeLeave(m_scheduler, socket);
        else
            socket->deleteLater();
    }

    qint64 unsent() const override
    {
        return m_early.size() + (m_socket ? m_socket->bytesToWrite() + waitingInSystem(*m_socket) : 0);
    }

private:
    void open()
    {
        settle(*m_socket);
        m_socket->write(std::exchange(m_early, {}));
        if (const auto report = onOpen)
            report();
    }
    // Behind much there is more to come. Left to gather for a moment, it takes half the processor time that
    // it takes as it trickles in.
    void read()
    {
        if (m_rest.active())
            return;
        const QPointer<TcpTransport> self(this);
        qint64 taken = 0;
        for (const auto begin = m_scheduler.now(); m_scheduler.now() - begin < timeOfTurn;) {
            const auto before = m_scheduler.now();
            const qint64 count = readOnce();
            if (!self || count == 0)
                return;
            taken += count;
            const bool isFull = count == m_atOnce;
            m_atOnce =
                isFull && m_scheduler.now() == before ? std::min(2 * m_atOnce, mostAtOnce) : leastAtOnce;
            if (isFull)
                continue;
            if (taken >= much)
                m_rest = m_scheduler.after(1ms, [this] { read(); });
            return;
        }
        m_rest = m_scheduler.after(0ms, [this] { read(); });
    }
    // Into a buffer that stays warm, past the socket's own. Whoever keeps the bytes has them shared.
    qint64 readOnce()
    {
        if (!m_socket || !m_socket->isOpen())
            return 0;
        m_buffer.resize(m_atOnce);
        const qint64 count = m_socket->read(m_buffer.data(), m_atOnce);
        m_buffer.resize(std::max<qint64>(count, 0));
        if (count < 0)
            fail(); // without its buffer the socket doesn't say so itself
        if (count <= 0)
            return 0;
        const QByteArray bytes = m_buffer;
        if (const auto report = onBytes)
            report(bytes);
        return count;
    }
    // What came before the end counts, although it was left to gather.
    void end()
    {
        const QPointer<TcpTransport> self(this);
        while (self && readOnce() > 0) {
        }
        if (self)
            fail();
    }
    void fail()
    {
        if (!m_socket)
            return;
        const QString reason = m_socket->errorString();
        close();
        if (const auto report = onClosed)
            report(reason);
    }

    Scheduler& m_scheduler;
    QTcpSocket* m_socket;
    QByteArray m_buffer;
    qsizetype m_atOnce = leastAtOnce;
    QByteArray m_early; // written before the socket was open
    Timer m_rest;
};

} // namespace

Connector tcpConnector(Scheduler& scheduler)
{
    return [&scheduler](const Address& address) -> std::unique_ptr<Transport> {
        if (address.protocol.startsWith(QLatin1String("rtmpt")))
            return nullptr;
        auto socket = std::make_unique<QTcpSocket>();
        socket->connectToHost(address.host, quint16(address.port),
                              QIODevice::ReadWrite | QIODevice::Unbuffered);
        return tcpTransport(scheduler, std::move(socket));
    };
}

std::unique_ptr<Transport> tcpTransport(Scheduler& scheduler, std::unique_ptr<QTcpSocket> socket)
{
    return std::make_unique<TcpTransport>(scheduler, std::move(socket));
}

} // namespace rtmp
