#include "practice/program/sockets.h"

#include "practice/program/httpreader.h"
#include "rtmp/tcptransport.h"

#include <QTcpSocket>

namespace practice {

namespace {

constexpr auto patience = 60s; // for a connection on which nothing comes
constexpr int mostWaiting = 100;

// One HTTP connection. It goes with its socket.
class WebVisitor final : public QObject
{
public:
    WebVisitor(Scheduler& scheduler, PracticeRoom& room, QTcpSocket* socket)
        : QObject(socket), m_scheduler(scheduler), m_room(room), m_socket(socket)
    {
        connect(socket, &QTcpSocket::readyRead, this, &WebVisitor::read);
        connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
        wait();
    }

private:
    void wait()
    {
        m_patience = m_scheduler.after(patience, [this] { m_socket->abort(); });
    }
    void read()
    {
        wait();
        m_reader.add(m_socket->readAll());
        while (const auto request = m_reader.next()) {
            if (m_room.ignores(*request))
                continue;
            answer(m_room.answer(*request));
            if (!m_reader.keepsConnection())
                return;
        }
        if (const auto& refusal = m_reader.refusal())
            answer({refusal->status, "text/plain", refusal->reason});
    }
    void answer(const WebReply& reply)
    {
        const bool keeps = m_reader.keepsConnection();
        m_socket->write("HTTP/1.1 " + QByteArray::number(reply.status) +
                        (reply.status < 400 ? " OK" : " No") + "\r\nContent-Type: " + reply.type +
                        "\r\nContent-Length: " + QByteArray::number(reply.body.size()) +
                        "\r\nCache-Control: no-store\r\nX-Content-Type-Options: nosniff\r\nConnection: " +
                        (keeps ? "keep-alive" : "close") + "\r\n\r\n" + reply.body);
        if (!keeps)
            m_socket->disconnectFromHost();
    }

    Scheduler& m_scheduler;
    PracticeRoom& m_room;
    QTcpSocket* m_socket;
    HttpReader m_reader;
    Timer m_patience;
};

} // namespace

Sockets::Sockets(Scheduler& scheduler, PracticeRoom& room) : m_scheduler(scheduler), m_room(room)
{
    for (QTcpServer* server : {&m_http, &m_rtmp})
        server->setMaxPendingConnections(mostWaiting);
    QObject::connect(&m_http, &QTcpServer::newConnection, &m_http, [this] { takeHttp(); });
    QObject::connect(&m_rtmp, &QTcpServer::newConnection, &m_rtmp, [this] { takeRtmp(); });
}

bool Sockets::listen(quint16 http, quint16 rtmp)
{
    return m_http.listen(QHostAddress::LocalHost, http) && m_rtmp.listen(QHostAddress::LocalHost, rtmp);
}

QString Sockets::problem() const
{
    return m_http.isListening() ? m_rtmp.errorString() : m_http.errorString();
}

void Sockets::takeHttp()
{
    while (QTcpSocket* const socket = m_http.nextPendingConnection())
        new WebVisitor(m_scheduler, m_room, socket);
}

void Sockets::takeRtmp()
{
    while (QTcpSocket* const socket = m_rtmp.nextPendingConnection()) {
        m_room.accept(rtmp::tcpTransport(std::unique_ptr<QTcpSocket>(socket)));
    }
}

} // namespace practice
