/*
 * Listens on local ports and leads the connections to the practice room. Those on the HTTP port
 * get a WebVisitor at once, which reads requests and writes the room's replies. On an RTMP port
 * the first byte decides, awaited by a Newcomer if need be: welcome() asks the school's wall and
 * then takes the connection for plain RTMP or for the tunnel. Visitors and newcomers are children
 * of their sockets and never outlive them.
 */
#include "practice/program/sockets.h"

#include "practice/habits/walls.h"
#include "practice/program/httpreader.h"
#include "rtmp/tcptransport.h"

#include <QTcpSocket>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr auto patience = 60s; // for a connection on which nothing comes
constexpr int mostWaiting = 100;

// One HTTP connection. It goes with its socket.
class WebVisitor final : public QObject
{
public:
    using Answer = std::function<std::optional<WebReply>(const WebRequest&)>; // nothing: silence
    WebVisitor(Scheduler& scheduler, QTcpSocket* socket, Answer answer)
        : QObject(socket), m_scheduler(scheduler), m_answer(std::move(answer)), m_socket(socket)
    {
        connect(socket, &QTcpSocket::readyRead, this, &WebVisitor::read);
        connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
        // Bytes may have come before readyRead was connected, and no signal would tell of them:
        // welcome() hands over a socket whose first request is already waiting.
        read();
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
        // One read can bring several requests or only a piece of one. A request without an answer
        // gets no bytes at all, but the connection stays and the next request is still looked at.
        while (const auto request = m_reader.next()) {
            const auto reply = m_answer(*request);
            if (!reply)
                continue;
            answer(*reply);
            if (!m_reader.keepsConnection())
                return;
        }
        if (const auto& refusal = m_reader.refusal())
            answer({refusal->status, "text/plain", refusal->reason});
    }
    void answer(const WebReply& reply)
    {
        const bool keeps = m_reader.keepsConnection();
        // Brings its own line break in front, so that without a location no empty line gets into
        // the header and ends it early.
        const QByteArray location =
            reply.location.isEmpty() ? QByteArray() : "\r\nLocation: " + reply.location.toLatin1();
        m_socket->write("HTTP/1.1 " + QByteArray::number(reply.status) +
                        (reply.status < 400 ? " OK" : " No") + "\r\nContent-Type: " + reply.type + location +
                        "\r\nContent-Length: " + QByteArray::number(reply.body.size()) +
                        "\r\nCache-Control: no-store\r\nX-Content-Type-Options: nosniff\r\nConnection: " +
                        (keeps ? "keep-alive" : "close") + "\r\n\r\n" + reply.body);
        // Sends what is still to be written before it closes; abort() would throw the reply away.
        if (!keeps)
            m_socket->disconnectFromHost();
    }

    Scheduler& m_scheduler;
    Answer m_answer;
    QTcpSocket* m_socket;
    HttpReader m_reader;
    Timer m_patience;
};

// Waits for the first byte of a connection.
class Newcomer final : public QObject
{
public:
    using Report = std::function<void(QTcpSocket*)>;
    Newcomer(Scheduler& scheduler, QTcpSocket* socket, Report report)
        : QObject(socket), m_report(std::move(report)),
          m_patience(scheduler.after(patience, [socket] { socket->abort(); }))
    {
        connect(socket, &QTcpSocket::readyRead, this, [this, socket] { speak(socket); });
        connect(socket, &QTcpSocket::disconnected, this, [socket] { socket->deleteLater(); });
    }

private:
    void speak(QTcpSocket* socket)
    {
        // Deleting this object takes m_report along, hence the copy. It happens before the report
        // so that the socket's next user finds none of these connections left: another readyRead
        // would report the socket again.
        const auto report = m_report;
        delete this;
        report(socket);
    }

    Report m_report;
    Timer m_patience;
};

} // namespace

Sockets::Sockets(Scheduler& scheduler, PracticeRoom& room)
    : m_scheduler(scheduler), m_room(room), m_tunnel(scheduler)
{
    m_tunnel.onAccept = [&room](auto transport) { room.accept(std::move(transport)); };
    for (QTcpServer* server : {&m_http, &m_rtmp})
        server->setMaxPendingConnections(mostWaiting);
    QObject::connect(&m_http, &QTcpServer::newConnection, &m_http, [this] { takeHttp(); });
    QObject::connect(&m_rtmp, &QTcpServer::newConnection, &m_rtmp, [this] { takeRtmp(m_rtmp); });
}

bool Sockets::open(QTcpServer& server, quint16 port)
{
    if (server.listen(QHostAddress::LocalHost, port))
        return true;
    m_problem = u"port %1: %2"_s.arg(port).arg(server.errorString());
    return false;
}

bool Sockets::listen(quint16 http, quint16 rtmp) { return open(m_http, http) && open(m_rtmp, rtmp); }

bool Sockets::listenAlso(quint16 rtmp)
{
    // Held by pointer, as the lambda below keeps a reference to the server, which must stay in
    // place while the vector grows.
    QTcpServer& server = *m_moreRtmp.emplace_back(std::make_unique<QTcpServer>());
    server.setMaxPendingConnections(mostWaiting);
    QObject::connect(&server, &QTcpServer::newConnection, &server, [this, &server] { takeRtmp(server); });
    return open(server, rtmp);
}

void Sockets::takeHttp()
{
    while (QTcpSocket* const socket = m_http.nextPendingConnection())
        new WebVisitor(m_scheduler, socket, [this](const WebRequest& request) -> std::optional<WebReply> {
            if (m_room.ignores(request))
                return {};
            return m_room.answer(request);
        });
}

void Sockets::takeRtmp(QTcpServer& server)
{
    while (QTcpSocket* const socket = server.nextPendingConnection()) {
        // If the first bytes are here already, their readyRead has passed, and a Newcomer could
        // wait for it in vain.
        if (socket->bytesAvailable() > 0)
            welcome(socket);
        else
            new Newcomer(m_scheduler, socket, [this](QTcpSocket* speaking) { welcome(speaking); });
    }
}

// RTMP begins with the number of its version.
void Sockets::welcome(QTcpSocket* socket)
{
    // peek() leaves the byte for whoever reads next. The tunnel's requests are HTTP POSTs and
    // begin with "P", which is 80, while plain RTMP begins with 3.
    const bool isTunnel = socket->peek(1) == "P";
    const auto gate = gateIn(m_room.school().wall, isTunnel, socket->localPort());
    if (gate != rtmp::MemoryWire::Gate::Open) {
        // Connected before abort(), which emits disconnected at once. With a gate neither open nor
        // closed the socket stays, unanswered, until the other side leaves.
        QObject::connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
        if (gate == rtmp::MemoryWire::Gate::Closed)
            socket->abort();
        return;
    }
    if (!isTunnel) {
        m_room.accept(rtmp::tcpTransport(m_scheduler, std::unique_ptr<QTcpSocket>(socket)));
        return;
    }
    new WebVisitor(m_scheduler, socket, [this](const WebRequest& request) -> WebReply {
        if (const auto bytes = m_tunnel.answer(request.path, request.body))
            return {200, rtmp::TunnelServer::contentType, *bytes};
        return {404, "text/plain", "No such tunnel"};
    });
}

} // namespace practice
