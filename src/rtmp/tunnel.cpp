#include "rtmp/tunnel.h"

#include "rtmp/tcptransport.h"

#include <QRandomGenerator>
#include <array>

using namespace Qt::StringLiterals;

namespace rtmp {

namespace {

constexpr auto patience = 60s; // for a client that asks no more

// An answer holds all that was said since the one before, at first all that a class has. It is read as it
// comes, with time for everything else, as from a socket.
constexpr qint64 largestAnswer = 64 << 20;
constexpr auto timeOfTurn = 30ms;
constexpr qsizetype atOnce = 16 << 10;

const QByteArray nothing(1, '\0'); // a request needs a body

// The requests of one tunnel, one at a time. Outlives its transport until everything is sent.
class Tunnel final : public std::enable_shared_from_this<Tunnel>
{
public:
    Tunnel(Scheduler& scheduler, HttpClient& http, const Address& address)
        : m_scheduler(scheduler), m_http(http)
    {
        m_server.setScheme(u"http"_s);
        m_server.setHost(address.host);
        m_server.setPort(address.port);
    }

    void open(Transport& user)
    {
        m_user = &user;
        ask(u"/open/1"_s, nothing);
    }
    void write(const QByteArray& bytes)
    {
        m_outgoing += bytes;
        if (m_pause.active())
            askAfter(0ms);
    }
    void leave()
    {
        m_user = nullptr;
        if (m_pause.active())
            askAfter(0ms);
    }
    qint64 unsent() const { return m_outgoing.size(); }

private:
    void ask(const QString& path, const QByteArray& body)
    {
        HttpRequest request;
        request.method = HttpRequest::Post;
        request.url = m_server;
        request.url.setPath(path);
        request.body = body;
        request.bodyType = TunnelServer::contentType;
        request.sizeLimit = largestAnswer;
        if (!m_id.isEmpty())
            request.onPart = [self = shared_from_this()](const QByteArray& part, qint64) {
                self->hear(part);
            };
        m_wish.reset();
        m_isQuiet = true;
        m_isAnswered = false;
        m_call =
            m_http.send(request, [self = shared_from_this()](const HttpReply& reply) { self->take(reply); });
    }
    void askAfter(Scheduler::Duration pause)
    {
        m_pause = m_scheduler.after(pause, [self = shared_from_this()] { self->askNext(); });
    }
    void askNext()
    {
        const QString place = u"/%1/%2"_s.arg(m_id).arg(m_count++);
        if (!m_outgoing.isEmpty())
            ask(u"/send"_s + place, std::exchange(m_outgoing, {}));
        else if (m_user)
            ask(u"/idle"_s + place, nothing);
        else if (!std::exchange(m_isClosed, true))
            ask(u"/close"_s + place, nothing);
    }
    void take(const HttpReply& reply)
    {
        if (m_isClosed)
            return;
        if (!reply.ok()) {
            end();
            return;
        }
        if (m_id.isEmpty()) {
            m_id = QString::fromLatin1(reply.body.trimmed());
            if (!isId(m_id)) {
                end();
                return;
            }
            askAfter(0ms);
            if (const auto report = m_user ? m_user->onOpen : nullptr)
                report();
            return;
        }
        m_isAnswered = true;
        hear(reply.body);
    }
    void hear(const QByteArray& part)
    {
        m_incoming += part;
        if (!m_wish && !m_incoming.isEmpty()) {
            m_wish = uchar(m_incoming[0]);
            m_incoming.remove(0, 1);
        }
        m_isQuiet &= m_incoming.isEmpty();
        if (!m_reading.active())
            read();
    }
    void read()
    {
        const auto self = shared_from_this();
        for (const auto begin = m_scheduler.now(); m_user && !m_incoming.isEmpty();) {
            if (m_scheduler.now() - begin >= timeOfTurn) {
                m_reading = m_scheduler.after(0ms, [self] { self->read(); });
                return;
            }
            const QByteArray bytes = m_incoming.first(std::min(atOnce, m_incoming.size()));
            m_incoming.remove(0, bytes.size());
            if (const auto report = m_user->onBytes)
                report(bytes);
        }
        m_incoming.clear();
        if (!m_isAnswered)
            return;
        if (!m_wish) {
            end();
            return;
        }
        // The first byte says how soon the server wants to be asked again, in steps that nobody defines.
        const bool hasTime = m_isQuiet && m_outgoing.isEmpty() && m_user;
        askAfter(hasTime ? *m_wish * Scheduler::frame : 0ms);
    }
    void end()
    {
        m_isClosed = true;
        const auto report = m_user ? m_user->onClosed : nullptr;
        m_user = nullptr;
        if (report)
            report(u"The server has ended the tunnel."_s);
    }
    static bool isId(const QString& text)
    {
        return !text.isEmpty() && text.size() <= 100 && std::all_of(text.begin(), text.end(), [](QChar c) {
            return c.isLetterOrNumber() || c == u'-' || c == u'_';
        });
    }

    Scheduler& m_scheduler;
    HttpClient& m_http;
    QUrl m_server;
    Transport* m_user = nullptr;
    QString m_id;
    int m_count = 0;
    QByteArray m_outgoing;
    bool m_isClosed = false;
    QByteArray m_incoming;       // of the answer, and not read yet
    std::optional<uchar> m_wish; // the first byte of the answer: how soon the server wants to be asked again
    bool m_isQuiet = true;       // the answer has no other byte
    bool m_isAnswered = false;   // the answer has come to its end
    HttpCall m_call;
    Timer m_pause;
    Timer m_reading;
};

class TunnelTransport final : public Transport
{
public:
    explicit TunnelTransport(std::shared_ptr<Tunnel> tunnel) : m_tunnel(std::move(tunnel))
    {
        m_tunnel->open(*this);
    }
    ~TunnelTransport() override { close(); }
    void write(const QByteArray& bytes) override { m_tunnel->write(bytes); }
    void close() override { m_tunnel->leave(); }
    qint64 unsent() const override { return m_tunnel->unsent(); }
    qint64 ahead() const override { return 0; } // one request takes all

private:
    std::shared_ptr<Tunnel> m_tunnel;
};

} // namespace

Connector tunnelConnector(Scheduler& scheduler, HttpClient& http)
{
    return [&](const Address& address) {
        return std::make_unique<TunnelTransport>(std::make_shared<Tunnel>(scheduler, http, address));
    };
}

Connector networkConnector(Scheduler& scheduler, HttpClient& http)
{
    return
        [tcp = tcpConnector(scheduler), tunnel = tunnelConnector(scheduler, http)](const Address& address) {
            return address.protocol.startsWith(u"rtmpt") ? tunnel(address) : tcp(address);
        };
}

struct TunnelServer::Session
{
    End* end = nullptr; // nothing once the server has closed it
    QByteArray outgoing;
    int pause = 1; // until the client asks again; grows while nothing happens
    Timer silence;
};

class TunnelServer::End final : public Transport
{
public:
    explicit End(std::shared_ptr<Session> session) : m_session(std::move(session)) { m_session->end = this; }
    ~End() override { close(); }
    void write(const QByteArray& bytes) override { m_session->outgoing += bytes; }
    void close() override { m_session->end = nullptr; }
    qint64 unsent() const override { return m_session->outgoing.size(); }
    qint64 ahead() const override { return 0; } // one answer takes all

private:
    std::shared_ptr<Session> m_session;
};

TunnelServer::TunnelServer(Scheduler& scheduler) : m_scheduler(scheduler) {}
TunnelServer::~TunnelServer()
{
    for (const QString& id : m_sessions.keys())
        close(id);
}

QByteArray TunnelServer::open()
{
    std::array<quint32, 4> secret; // whoever knows it speaks for the client
    QRandomGenerator::system()->fillRange(secret.data(), secret.size());
    const auto id =
        QString::fromLatin1(QByteArray(reinterpret_cast<const char*>(secret.data()), sizeof secret).toHex());
    const auto session = std::make_shared<Session>();
    m_sessions.insert(id, session);
    wait(*session, id);
    auto end = std::make_unique<End>(session);
    if (const auto report = onAccept)
        report(std::move(end));
    return id.toLatin1() + '\n';
}

void TunnelServer::wait(Session& session, const QString& id)
{
    session.silence = m_scheduler.after(patience, [this, id] { close(id); });
}

std::optional<QByteArray> TunnelServer::answer(const QString& path, const QByteArray& body)
{
    const auto parts = QStringView(path).split(u'/', Qt::SkipEmptyParts);
    if (parts.value(0) == u"open")
        return open();
    const QString id = parts.value(1).toString();
    const auto session = m_sessions.value(id);
    if (!session)
        return {};
    wait(*session, id);
    if (parts[0] == u"close") {
        close(id);
        return nothing;
    }
    const bool isSending = parts[0] == u"send";
    const auto report = isSending && session->end ? session->end->onBytes : nullptr;
    if (report)
        report(body);
    if (!session->end)
        m_sessions.remove(id); // the client learns of it by its next question
    constexpr int longestPause = 5;
    const bool isBusy = isSending || !session->outgoing.isEmpty();
    session->pause = isBusy ? 1 : std::min(session->pause + 1, longestPause);
    return char(session->pause) + std::exchange(session->outgoing, {});
}

void TunnelServer::close(const QString& id)
{
    const auto session = m_sessions.take(id);
    if (!session)
        return;
    session->silence.cancel(); // the other end may keep the session longer than this server lives
    if (const auto report = session->end ? session->end->onClosed : nullptr)
        report(u"The tunnel is closed."_s);
}

} // namespace rtmp
