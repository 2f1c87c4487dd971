#include "base/eventloopscheduler.h"
#include "net/networkhttpclient.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QNetworkProxy>
#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

// libcurl knows no clock but the system's. A test can't wait, and puts it forward.
static std::chrono::seconds ahead{0};
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept
{
    const int result = int(syscall(SYS_clock_gettime, clock, time));
    time->tv_sec += ahead.count();
    return result;
}

// Nor has a test a domain that gives tickets, for which libcurl asks here.
static QByteArray ticket;
struct GssText
{
    size_t length;
    void* value;
};
extern "C" quint32 gss_init_sec_context(quint32* minor, void*, void**, void*, void*, quint32, quint32, void*,
                                        GssText*, void**, GssText* token, quint32*, quint32*)
{
    constexpr quint32 noCredentials = 7 << 16;
    *minor = 0;
    *token = {size_t(ticket.size()), ticket.isEmpty() ? nullptr : strdup(ticket)};
    return ticket.isEmpty() ? noCredentials : 0;
}

namespace {

// Answers every request with what the test says, or never.
class OneAnswerServer : public QTcpServer
{
public:
    explicit OneAnswerServer(QByteArray answer) : m_answer(std::move(answer))
    {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            auto* socket = nextPendingConnection();
            connect(socket, &QTcpSocket::readyRead, socket, [this, socket] {
                request += socket->readAll();
                if (request.contains("\r\n\r\n") && !m_answer.isEmpty()) {
                    socket->write(m_answer);
                    socket->disconnectFromHost();
                }
            });
        });
    }
    QUrl url() const { return QUrl(QString("http://127.0.0.1:%1/service?method=x").arg(serverPort())); }
    QByteArray request;

private:
    QByteArray m_answer;
};

// Has no last byte, and is sent for as long as somebody listens.
class EndlessPicture : public QTcpServer
{
public:
    explicit EndlessPicture(Scheduler& time) : m_time(time)
    {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            auto* socket = nextPendingConnection();
            const auto send = [socket] {
                if (socket->bytesToWrite() == 0) // it would grow without end before a slow reader
                    socket->write(QByteArray(1'000'000, 'x'));
            };
            connect(socket, &QTcpSocket::readyRead, socket, [socket, send] {
                socket->readAll();
                socket->write("HTTP/1.1 200 OK\r\n\r\n");
                connect(socket, &QTcpSocket::bytesWritten, socket, send);
            });
            connect(socket, &QTcpSocket::disconnected, this, [this, socket] {
                socket->disconnect();
                m_hungUp = true;
                m_loop.quit();
            });
        });
    }
    QUrl url() const { return QUrl(QString("http://127.0.0.1:%1/me.png").arg(serverPort())); }
    bool waitForHangUp()
    {
        const auto patience = m_time.after(20s, [this] { m_loop.quit(); });
        m_loop.exec();
        return std::exchange(m_hungUp, false);
    }

private:
    Scheduler& m_time;
    QEventLoop m_loop;
    bool m_hungUp = false;
};

// Says to each request what a test wants, or nothing.
class Host : public QTcpServer
{
public:
    using Answer = std::function<void(QTcpSocket& socket, const QByteArray& request)>;
    explicit Host(Answer answer)
    {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this, answer = std::move(answer)] {
            auto* socket = nextPendingConnection();
            ++connections;
            connect(socket, &QTcpSocket::readyRead, socket, [=] { answer(*socket, socket->readAll()); });
        });
    }
    QUrl url(const QString& path = "/") const
    {
        return QUrl(QString("http://127.0.0.1:%1%2").arg(serverPort()).arg(path));
    }
    int connections = 0;
};

// The time stands while the network does its work.
struct Standing
{
    explicit Standing(const HomeNetwork* home = nullptr) : http(time, home) {}
    void until(const std::function<bool()>& isSo)
    {
        while (!isSo()) {
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
            time.settle();
        }
    }
    HttpCall ask(const HttpRequest& request)
    {
        reply.reset();
        return http.send(request, [this](const HttpReply& r) { reply = r; });
    }
    ManualScheduler time;
    NetworkHttpClient http;
    std::optional<HttpReply> reply;
};

HttpReply ask(const HttpRequest& request, const HomeNetwork* home = nullptr)
{
    EventLoopScheduler time;
    NetworkHttpClient http(time, home);
    QEventLoop loop;
    HttpReply reply;
    bool answered = false;
    const auto call = http.send(request, [&](const HttpReply& r) {
        reply = r;
        answered = true;
        loop.quit();
    });
    EXPECT_FALSE(answered);
    loop.exec();
    return reply;
}

} // namespace

TEST(Http, postsAFormAndReadsTheAnswerWhateverItsStatus)
{
    OneAnswerServer server("HTTP/1.1 404 Not Found\r\nContent-Length: 3\r\nConnection: close\r\n\r\nabc");
    const auto reply = ask({.method = HttpRequest::Post, .url = server.url(), .form = {{"un", "a&b=ü"}}});
    EXPECT_EQ(reply.outcome, HttpReply::Answered);
    EXPECT_EQ(reply.status, 404);
    EXPECT_EQ(reply.body, "abc");
    EXPECT_FALSE(reply.ok());
    EXPECT_TRUE(server.request.endsWith("un=a%26b%3D%C3%BC")) << server.request.toStdString();
}

TEST(Http, tellsEachWayOfFailing)
{
    OneAnswerServer silent(""), broken("HTTP/1.1 200 OK\r\nContent-Length: 900\r\n\r\nabc"),
        huge("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + QByteArray(5000, 'x'));
    QTcpServer gone;
    gone.listen(QHostAddress::LocalHost);
    const QUrl nobody(QString("http://127.0.0.1:%1/").arg(gone.serverPort()));
    gone.close();
    EXPECT_EQ(ask({.url = silent.url(), .timeout = 20ms}).outcome, HttpReply::TimedOut);
    EXPECT_EQ(ask({.url = broken.url()}).outcome, HttpReply::NoAnswer);
    EXPECT_EQ(ask({.url = huge.url(), .sizeLimit = 1000}).outcome, HttpReply::TooLarge);
    EXPECT_EQ(ask({.url = nobody}).outcome, HttpReply::NoAnswer);
    EXPECT_EQ(ask({.url = QUrl("file:///etc/hostname")}).outcome, HttpReply::Refused);
}

TEST(Http, waitsForASlowHostButNotForOneThatIsSilentOrNeverEnds)
{
    const struct
    {
        const char* why;
        int parts;
        Scheduler::Duration patience; // after the last of them
    } rows[] = {{"silent", 3, 30s}, {"drips", 4, 14s}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        Standing web;
        QTcpSocket* line = nullptr;
        Host host([&](QTcpSocket& socket, const QByteArray&) {
            line = &socket;
            socket.write("HTTP/1.1 200 OK\r\n\r\nx");
        });
        int parts = 0;
        const auto call =
            web.ask({.url = host.url(), .sizeLimit = 1'000'000, .onPart = [&](auto&&...) { ++parts; }});
        web.until([&] { return parts == 1; });
        for (int i = 1; i <= row.parts; ++i) {
            web.time.advance(29s);
            ASSERT_FALSE(web.reply);
            line->write("x");
            web.until([&] { return parts == i + 1; });
        }
        web.time.advance(row.patience - 1ms);
        EXPECT_FALSE(web.reply);
        web.time.advance(1ms);
        ASSERT_TRUE(web.reply);
        EXPECT_EQ(web.reply->outcome, HttpReply::TimedOut);
    }
}

// After a change of network no connection that was open leads anywhere, and nobody says so.
TEST(Http, leavesDeadConnections)
{
    Standing web;
    QSet<QTcpSocket*> dead;
    int asked = 0;
    Host host([&](QTcpSocket& socket, const QByteArray&) {
        ++asked;
        if (!dead.contains(&socket))
            socket.write("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
        dead.insert(&socket);
    });
    const auto answers = [&] { return web.reply.has_value(); };
    HttpCall call = web.ask({.url = host.url()});
    web.until(answers);

    for (const auto& question :
         {HttpRequest{.url = host.url()},
          HttpRequest{.method = HttpRequest::Post, .url = host.url(), .changesNothing = true}}) {
        const int before = asked, connections = host.connections;
        call = web.ask(question);
        web.until([&] { return asked == before + 1; });
        EXPECT_EQ(host.connections, connections);
        web.time.advance(8s);
        web.until(answers);
        EXPECT_EQ(web.reply->body, "ok");
    }

    // What changes something is never sent twice, but whoever tries again comes through.
    call = web.ask({.method = HttpRequest::Post, .url = host.url()});
    web.until([&] { return asked == 6; });
    web.time.advance(30s);
    EXPECT_EQ(web.reply.value().outcome, HttpReply::TimedOut);
    call = web.ask({.method = HttpRequest::Post, .url = host.url()});
    web.until(answers);
    EXPECT_EQ(web.reply->body, "ok");
    EXPECT_EQ(asked, 7);

    // So it takes no connection that may have died since somebody used it.
    ahead += 3s;
    call = web.ask({.method = HttpRequest::Post, .url = host.url()});
    web.until(answers);
    EXPECT_EQ(web.reply->body, "ok");

    // Nor has anybody to wait when the device says that its network is another one.
    web.http.leaveConnections();
    call = web.ask({.method = HttpRequest::Post, .url = host.url()});
    web.until(answers);
    EXPECT_EQ(web.reply->body, "ok");
}

TEST(Http, takesAFormAlongToWhereTheServiceHasMoved)
{
    for (const char* status : {"301", "302", "307", "308", "303"}) {
        SCOPED_TRACE(status);
        OneAnswerServer place("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
        OneAnswerServer old("HTTP/1.1 " + QByteArray(status) + " Moved\r\nLocation: " +
                            place.url().toEncoded() + "\r\nContent-Length: 0\r\n\r\n");
        EXPECT_TRUE(ask({.method = HttpRequest::Post, .url = old.url(), .form = {{"cu", "link"}}}).ok());
        const bool isWanted = QByteArray(status) != "303";
        EXPECT_EQ(place.request.endsWith("cu=link"), isWanted);
    }
    OneAnswerServer round("HTTP/1.1 302 Found\r\nLocation: /again\r\nContent-Length: 0\r\n\r\n");
    EXPECT_EQ(ask({.url = round.url()}).outcome, HttpReply::Refused);
}

TEST(Http, tellsATokenOnlyToTheHostThatItIsFor)
{
    OneAnswerServer other("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    Host network([&](QTcpSocket& socket, const QByteArray& request) {
        const bool isKnown = request.contains("Authorization: Bearer secret\r\n");
        const QByteArray next = request.startsWith("GET /me ") ? "/profile" : other.url().toEncoded();
        socket.write("HTTP/1.1 " + QByteArray(isKnown ? "302" : "401") + " So\r\nLocation: " + next +
                     "\r\nContent-Length: 0\r\n\r\n");
    });
    EXPECT_TRUE(ask({.url = network.url("/me"), .token = "secret"}).ok());
    EXPECT_TRUE(other.request.startsWith("GET ")) << other.request.toStdString();
    EXPECT_FALSE(other.request.contains("secret"));
}

// Else each turn of a tunnel would be sent twice.
TEST(Http, tellsAProxyThePasswordAtOnceWhereItHasAskedBefore)
{
    int refused = 0;
    Host proxy([&](QTcpSocket& socket, const QByteArray& request) {
        const bool isKnown =
            request.contains("Proxy-Authorization: Basic " + QByteArray("ann:secret").toBase64());
        refused += !isKnown;
        socket.write(isKnown ? "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"
                             : "HTTP/1.1 407 No\r\nProxy-Authenticate: Basic realm=\"school\"\r\n"
                               "Content-Length: 0\r\n\r\n");
    });
    QNetworkProxy::setApplicationProxy(
        {QNetworkProxy::HttpProxy, "127.0.0.1", proxy.serverPort(), "ann", "secret"});
    Standing here;
    for (int turn = 0; turn < 3; ++turn) {
        const auto call =
            here.ask({.method = HttpRequest::Post, .url = QUrl("http://school.test/"), .form = {{"a", "b"}}});
        here.until([&] { return here.reply.has_value(); });
        EXPECT_EQ(here.reply->body, "ok");
    }
    QNetworkProxy::setApplicationProxy(QNetworkProxy::DefaultProxy);
    EXPECT_EQ(refused, 1);
}

// In schools with a domain the proxy takes tickets, and often passwords too.
TEST(Http, logsInAtAProxyWithWhatTheUserHas)
{
    const QByteArray tickets = "Negotiate", readable = "Basic realm=\"school\"",
                     hidden = "Digest realm=\"school\", nonce=\"a\"";
    const struct
    {
        QByteArrayList offered;
        const char *password, *ticket, *taken;
    } rows[] = {
        {{tickets, readable}, "secret", "", "Basic"},
        {{tickets, readable, hidden}, "secret", "", "Digest"},
        {{tickets, readable, hidden}, "", "ticket", "Negotiate"},
        {{tickets}, "secret", "ticket", "Negotiate"},
        {{tickets}, "secret", "", ""},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.offered.join(", ").toStdString() + ": " + row.password + row.ticket);
        ticket = row.ticket;
        QByteArrayList told;
        Host proxy([&](QTcpSocket& socket, const QByteArray& request) {
            const auto at = request.indexOf("Proxy-Authorization: ");
            if (at >= 0)
                told.append(request.mid(at).split(' ').at(1));
            socket.write(at >= 0 ? "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"
                                 : "HTTP/1.1 407 No\r\nProxy-Authenticate: " +
                                       row.offered.join("\r\nProxy-Authenticate: ") +
                                       "\r\nContent-Length: 0\r\n\r\n");
        });
        QNetworkProxy::setApplicationProxy(
            {QNetworkProxy::HttpProxy, "127.0.0.1", proxy.serverPort(), "ann", row.password});
        EXPECT_EQ(ask({.url = QUrl("http://school.test/")}).ok(), !QByteArray(row.taken).isEmpty());
        QNetworkProxy::setApplicationProxy(QNetworkProxy::DefaultProxy);
        EXPECT_EQ(told.join(' '), row.taken);
    }
}

// A host can answer as if it were the proxy: behind it, and on a connection that the proxy has let in before.
TEST(Http, tellsNobodyReadablyThePasswordThatTheProxyWantsHidden)
{
    ticket = "ticket";
    for (const QByteArray& wanted : {QByteArray("Digest nonce=\"a\","), QByteArray("Negotiate")}) {
        QByteArray heard;
        Host proxy([&](QTcpSocket& socket, const QByteArray& request) {
            const QByteArray way = heard.isEmpty() ? wanted : "Basic";
            heard += request;
            socket.write("HTTP/1.1 407 No\r\nProxy-Authenticate: " + way +
                         " realm=\"school\"\r\nContent-Length: 0\r\n\r\n");
        });
        QNetworkProxy::setApplicationProxy(
            {QNetworkProxy::HttpProxy, "127.0.0.1", proxy.serverPort(), "ann", "secret"});
        Standing here;
        for (int turn = 0; turn < 2; ++turn) {
            const auto call = here.ask({.url = QUrl("http://pupil.test/")});
            here.until([&] { return here.reply.has_value(); });
            EXPECT_EQ(here.reply->outcome, HttpReply::NoAnswer);
        }
        QNetworkProxy::setApplicationProxy(QNetworkProxy::DefaultProxy);
        EXPECT_TRUE(heard.contains(wanted.split(' ').first() + ' ')) << heard.toStdString();
        EXPECT_FALSE(heard.contains("Basic ")) << heard.toStdString();
    }
}

// Else whoever places a picture on the board could shut out everybody behind the same proxy.
TEST(Http, believesNoHostThatAnswersAsIfItWereTheProxy)
{
    Host proxy([&](QTcpSocket& socket, const QByteArray& request) {
        const auto refuse = [&](const QByteArray& way) {
            socket.write("HTTP/1.1 407 No\r\nProxy-Authenticate: " + way +
                         " realm=\"school\"\r\nContent-Length: 0\r\n\r\n");
        };
        if (!request.contains("Proxy-Authorization: Basic "))
            refuse("Basic");
        else if (request.contains("pupil.test"))
            refuse("Digest nonce=\"a\",");
        else
            socket.write("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
    });
    Host direct([](QTcpSocket& socket, const QByteArray&) {
        socket.write("HTTP/1.1 407 No\r\nProxy-Authenticate: Digest nonce=\"a\", realm=\"school\"\r\n"
                     "Content-Length: 0\r\n\r\n");
    });
    Standing here;
    const auto first = here.ask({.url = direct.url("/")}); // some hosts are reached without the proxy
    here.until([&] { return here.reply.has_value(); });
    QNetworkProxy::setApplicationProxy(
        {QNetworkProxy::HttpProxy, "127.0.0.1", proxy.serverPort(), "ann", "secret"});
    for (const char* url :
         {"http://pupil.test/", "http://school.test/", "http://pupil.test/", "http://school.test/"}) {
        const auto call = here.ask({.url = QUrl(url)});
        here.until([&] { return here.reply.has_value(); });
        EXPECT_EQ(here.reply->ok(), QByteArray(url) == "http://school.test/");
    }
    QNetworkProxy::setApplicationProxy(QNetworkProxy::DefaultProxy);
}

TEST(Http, letsNoRedirectTakeThePlaceOfWhatIsAskedForThere)
{
    int slow = 0;
    Host documents([&](QTcpSocket& socket, const QByteArray& request) {
        if (request.startsWith("GET /slow "))
            ++slow;
        else
            socket.write("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
    });
    Host pictures([&](QTcpSocket& socket, const QByteArray&) {
        socket.write("HTTP/1.1 302 Found\r\nLocation: " + documents.url("/slow").toEncoded() +
                     "\r\nContent-Length: 0\r\n\r\n");
    });
    Standing web;
    QUrl picture = pictures.url();
    picture.setHost("localhost"); // another host than 127.0.0.1
    for (int i = 0; i < 6; ++i)
        web.http.sendDetached({.url = picture}, {});
    web.until([&] { return slow == 5; });
    const auto call = web.ask({.url = documents.url("/document")});
    web.until([&] { return web.reply.has_value(); });
    EXPECT_EQ(web.reply->body, "ok");
}

TEST(Http, forgetsACallThatNobodyWaitsFor)
{
    EventLoopScheduler time;
    NetworkHttpClient http(time);
    OneAnswerServer server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    bool answered = false;
    HttpCall call = http.send({.url = server.url()}, [&](const HttpReply&) { answered = true; });
    EXPECT_TRUE(call.active());
    call = {};
    QEventLoop loop;
    http.sendDetached({.url = server.url()}, [&](const HttpReply&) { loop.quit(); });
    loop.exec();
    EXPECT_FALSE(answered);
}

TEST(Http, hangsUpOnAnAnswerThatNobodyWantsAnyMore)
{
    EventLoopScheduler time;
    EndlessPicture picture(time);
    NetworkHttpClient http(time);

    std::optional<HttpReply> reply;
    http.sendDetached({.url = picture.url(), .sizeLimit = 1'000'000}, [&](const HttpReply& r) { reply = r; });
    EXPECT_TRUE(picture.waitForHangUp());
    while (!reply)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    EXPECT_EQ(reply->outcome, HttpReply::TooLarge);

    HttpCall call;
    call = http.send({.url = picture.url(), .onPart = [&](auto&&...) { call.cancel(); }}, {});
    EXPECT_TRUE(picture.waitForHangUp());
}

TEST(Http, canBeForgottenAtEveryMomentOfAFailure)
{
    struct Moment final : QObject
    {
        bool eventFilter(QObject* receiver, QEvent* event) override
        {
            const bool isStep = event->type() == QEvent::MetaCall || event->type() == QEvent::SockAct;
            const QPointer<QObject> isThere(receiver);
            if (isStep && --left == 0)
                reached();
            return !isThere;
        }
        int left = 0;
        std::function<void()> reached;
    } moment;
    static QStringList complaints;
    const auto usual =
        qInstallMessageHandler([](QtMsgType type, const QMessageLogContext&, const QString& text) {
            if (type != QtInfoMsg)
                complaints.append(text);
        });
    EventLoopScheduler time;
    auto http = std::make_unique<NetworkHttpClient>(time);
    const QUrl nobody("http://127.0.0.1:1/");
    QCoreApplication::instance()->installEventFilter(&moment);
    int moments = 0;
    for (const bool isClientForgotten : {false, true}) {
        moments = 0;
        for (bool isOver = false; !isOver; ++moments) {
            QEventLoop loop;
            HttpCall call = http->send({.url = nobody}, [&](const HttpReply&) {
                isOver = true;
                loop.quit();
            });
            moment.left = moments + 1;
            moment.reached = [&] {
                call = {};
                if (isClientForgotten)
                    http = std::make_unique<NetworkHttpClient>(time);
                http->sendDetached({.url = nobody}, [&](const HttpReply&) { loop.quit(); });
            };
            loop.exec();
            moment.left = 0;
        }
    }
    qInstallMessageHandler(usual);
    EXPECT_GT(moments, 1);
    EXPECT_TRUE(complaints.isEmpty()) << complaints.first().toStdString();
}

// A name server that says what a test wants: that this machine lies far away, too.
struct Names
{
    explicit Names(const QStringList& servicesHosts, const QHash<QString, QString>& known,
                   const QList<QNetworkAddressEntry>& own = {})
        : home(
              servicesHosts,
              [known](const QString& host, QObject*, const HomeNetwork::Found& found) {
                  const QString address = known.value(host, host);
                  found(address.isEmpty() ? QList<QHostAddress>() : QList{QHostAddress(address)});
              },
              [own] { return own; })
    {}
    HomeNetwork::Way wayTo(const QString& host) const
    {
        std::optional<HomeNetwork::Way> way;
        QObject asker;
        home.findWay({host, 80}, &asker, [&](HomeNetwork::Way found, auto&&) { way = found; });
        return way.value();
    }
    HomeNetwork home;
};

TEST(HomeNetwork, isClosedUnlessTheServiceLiesThereToo)
{
    const QHash<QString, QString> known{
        {"web", "8.8.8.8"}, {"media", "192.168.7.7"}, {"trap", "192.168.1.1"}, {"unknown", ""}};
    const Names abroad({"web"}, known), school({"web", "media"}, known);
    for (const char* host :
         {"127.0.0.1", "0.0.0.0", "10.1.2.3", "172.31.0.1", "192.168.0.1", "169.254.1.1", "100.64.0.1", "::1",
          "::", "fe80::1", "fd00::1", "::ffff:10.0.0.1", "::10.0.0.1", "64:ff9b::c0a8:101", "trap"}) {
        EXPECT_EQ(abroad.wayTo(host), HomeNetwork::Barred) << host;
        EXPECT_EQ(school.wayTo(host), HomeNetwork::Open) << host;
    }
    for (const char* host : {"web", "8.8.8.8", "172.32.0.1", "192.169.0.1", "2001:4860::1", "::ffff:8.8.8.8"})
        EXPECT_EQ(abroad.wayTo(host), HomeNetwork::Open) << host;
}

TEST(HomeNetwork, isWhereTheMachineItselfLies)
{
    const auto entry = [](const char* address, int prefix) {
        QNetworkAddressEntry own;
        own.setIp(QHostAddress(address));
        own.setPrefixLength(prefix);
        return own;
    };
    const QList own{entry("2001:db8:7:1::25", 64), entry("2001:db8:8:1::25", 128), entry("81.2.69.7", 28)};
    const Names abroad({"web"}, {{"web", "8.8.8.8"}}, own), school({"web"}, {{"web", "81.2.69.1"}}, own);
    for (const char* host : {"2001:db8:7:1::1", "2001:db8:8:1::1", "81.2.69.1", "::ffff:81.2.69.1"}) {
        EXPECT_EQ(abroad.wayTo(host), HomeNetwork::Barred) << host;
        EXPECT_EQ(school.wayTo(host), HomeNetwork::Open) << host;
    }
    for (const char* host : {"web", "2001:db8:7:2::1", "81.2.69.17"})
        EXPECT_EQ(abroad.wayTo(host), HomeNetwork::Open) << host;
}

// It could be known a moment later, and lead anywhere.
TEST(HomeNetwork, leavesUnknownHostsToAProxyAlone)
{
    const Names names({"web"}, {{"web", "8.8.8.8"}, {"unknown", ""}});
    EXPECT_EQ(names.wayTo("unknown"), HomeNetwork::Unknown);
    QNetworkProxy::setApplicationProxy({QNetworkProxy::HttpProxy, "proxy", 3128});
    EXPECT_EQ(names.wayTo("unknown"), HomeNetwork::Open);
    QNetworkProxy::setApplicationProxy(QNetworkProxy::DefaultProxy);

    OneAnswerServer server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    const Names late({"web"}, {{"web", "8.8.8.8"}, {"localhost", ""}});
    QUrl url = server.url();
    url.setHost("localhost");
    EXPECT_EQ(ask({.url = url}, &late.home).outcome, HttpReply::NoAnswer);
    EXPECT_EQ(server.request, "");
}

TEST(HomeNetwork, understandsEverySpellingThatASocketWould)
{
    OneAnswerServer server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    const HomeNetwork home({"8.8.8.8"});
    for (const char* host : {"127.0.0.1", "127.1", "2130706433", "0x7f.0.0.1", "0177.0.0.1", "localhost",
                             "LocalHost.", "[::ffff:127.0.0.1]", "127.0.0.1%2e", "%31%32%37.0.0.1"}) {
        const QUrl url(QString("http://%1:%2/").arg(host).arg(server.serverPort()));
        EXPECT_FALSE(ask({.url = url}, &home).ok()) << host;
        EXPECT_EQ(server.request, "") << host;
    }
    EXPECT_TRUE(ask({.url = server.url()}).ok());
}

TEST(HomeNetwork, isClosedToRedirectsAsWell)
{
    OneAnswerServer inside("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    const auto redirectTo = [&](const char* host) {
        const auto target = QString("http://%1:%2/").arg(host).arg(inside.serverPort());
        return "HTTP/1.1 302 Found\r\nLocation: " + target.toLatin1() + "\r\nContent-Length: 0\r\n\r\n";
    };
    const Names names({"127.0.0.1"}, {{"127.0.0.1", "8.8.8.8"}, {"localhost", "127.0.0.1"}});
    OneAnswerServer tricky(redirectTo("localhost")), honest(redirectTo("127.0.0.1"));
    EXPECT_EQ(ask({.url = tricky.url()}, &names.home).outcome, HttpReply::Refused);
    EXPECT_EQ(inside.request, "");
    EXPECT_TRUE(ask({.url = honest.url()}, &names.home).ok());
    EXPECT_NE(inside.request, "");
}

// Somebody in a class has named it. The school lies in this network, so that hosts here may be asked.
struct ForeignHost
{
    HttpReply ask(const QString& path = "/", HttpRequest request = {})
    {
        request.url = host.url(path);
        request.url.setHost("pictures.test"); // known to nobody else
        return ::ask(request, &home);
    }
    Host host;
    HomeNetwork home{{"school"}, [](const QString&, QObject*, const HomeNetwork::Found& found) {
                         found({QHostAddress(QHostAddress::LocalHost)});
                     }};
};

TEST(ForeignHost, isAskedAtTheAddressThatWasLookedAt)
{
    QByteArray asked;
    ForeignHost web{Host([&](QTcpSocket& socket, const QByteArray& request) {
        asked += request;
        if (request.startsWith("GET /moved"))
            socket.write("HTTP/1.1 302 Found\r\nLocation: a%20b.png?x=%C3%BC\r\nContent-Length: 0\r\n\r\n");
        else
            socket.write("HTTP/1.1 206 Partial\r\nContent-Type: image/png\r\nContent-Length: 4\r\n\r\nrest");
    })};
    const HttpReply reply = web.ask("/moved", {.from = 7});
    EXPECT_EQ(reply.outcome, HttpReply::Answered);
    EXPECT_EQ(reply.status, 206);
    EXPECT_EQ(reply.contentType, "image/png");
    EXPECT_EQ(reply.body, "rest");
    EXPECT_TRUE(asked.contains("GET /a%20b.png?x=%C3%BC HTTP/1.1\r\nHost: pictures.test:"))
        << asked.toStdString();
    EXPECT_EQ(asked.count("Range: bytes=7-\r\n"), 2);
}

TEST(ForeignHost, isFoundThoughTheFirstOfItsAddressesIsSilent)
{
    Host host([](QTcpSocket& socket, const QByteArray&) {
        socket.write("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
    });
    const QHostAddress nowhere("127.0.0.2");
    QTcpServer full; // the system lets one wait there, and answers nobody else
    full.setListenBacklogSize(0);
    ASSERT_TRUE(full.listen(nowhere, host.serverPort()));
    full.pauseAccepting();
    QTcpSocket first;
    first.connectToHost(nowhere, host.serverPort());
    ASSERT_TRUE(first.waitForConnected());

    const HomeNetwork home({"school"}, [&](const QString&, QObject*, const HomeNetwork::Found& found) {
        found({nowhere, QHostAddress(QHostAddress::LocalHost)});
    });
    Standing web{&home};
    QUrl url = host.url();
    url.setHost("pictures.test");
    const auto call = web.ask({.url = url});
    for (int i = 0; i < 20; ++i)
        QCoreApplication::processEvents();
    EXPECT_FALSE(web.reply);
    web.time.advance(8s);
    web.until([&] { return web.reply.has_value(); });
    EXPECT_EQ(web.reply->body, "ok");
}

TEST(ForeignHost, mayBeNamedByItsAddress)
{
    OneAnswerServer server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    server.close();
    ASSERT_TRUE(server.listen(QHostAddress::LocalHostIPv6));
    const HomeNetwork home({"127.0.0.1"});
    QUrl url = server.url();
    url.setHost("::1");
    EXPECT_TRUE(ask({.url = url}, &home).ok());
}

TEST(ForeignHost, maySayItsAnswerInEveryWay)
{
    const struct
    {
        const char* why;
        QByteArray answer;
        HttpReply::Outcome outcome;
        QByteArray body;
    } rows[] = {
        {"to the end", "HTTP/1.0 200 OK\r\n\r\nabc", HttpReply::Answered, "abc"},
        {"in chunks", "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n2;x\r\nab\r\n1\r\nc\r\n0\r\n\r\n",
         HttpReply::Answered, "abc"},
        {"after a word before", "HTTP/1.1 103 Early\r\nA: b\r\n\r\nHTTP/1.1 404 No\nContent-Length:3\n\nabc",
         HttpReply::Answered, "abc"},
        {"packed", "HTTP/1.1 200 OK\r\nContent-Encoding: deflate\r\n\r\n" + qCompress("abc").sliced(4),
         HttpReply::Answered, "abc"},
        {"packed and broken",
         "HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\n\r\n" + qCompress("abc").sliced(4).chopped(5),
         HttpReply::NoAnswer, ""},
        {"packed without end",
         "HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\n\r\n" +
             qCompress(QByteArray(100'000'000, ' ')).sliced(4),
         HttpReply::TooLarge, ""},
        {"packed, and nothing but an endless name",
         "HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\n\r\n" +
             QByteArray::fromHex("1f8b0808000000000000").append(9'000'000, 'x'),
         HttpReply::TooLarge, ""},
        {"nothing, packed", "HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: 0\r\n\r\n",
         HttpReply::Answered, ""},
        {"nothing", "HTTP/1.1 204 Empty\r\n\r\n", HttpReply::Answered, ""},
        {"broken", "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nabc", HttpReply::NoAnswer, ""},
        {"a broken chunk", "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n9\r\nabc",
         HttpReply::NoAnswer, ""},
        {"no HTTP", "SSH-2.0-OpenSSH_9.2\r\n", HttpReply::NoAnswer, ""},
        {"silence", "", HttpReply::NoAnswer, ""},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        ForeignHost web{Host([&](QTcpSocket& socket, const QByteArray&) {
            socket.write(row.answer);
            socket.disconnectFromHost();
        })};
        const HttpReply reply = web.ask();
        EXPECT_EQ(reply.outcome, row.outcome);
        EXPECT_EQ(reply.body, row.body);
    }
}

// Older hosts leave out the frame around it that the others write.
TEST(ForeignHost, isNotAskedForAPackingThatHostsDisagreeAbout)
{
    ForeignHost web{Host([](QTcpSocket& socket, const QByteArray& request) {
        const QByteArray bare = qCompress("abc").sliced(6).chopped(4);
        socket.write(request.contains("deflate")
                         ? "HTTP/1.1 200 OK\r\nContent-Encoding: deflate\r\n\r\n" + bare
                         : "HTTP/1.1 200 OK\r\n\r\nabc");
        socket.disconnectFromHost();
    })};
    EXPECT_EQ(web.ask().body, "abc");
}

TEST(ForeignHost, keepsItsConnectionUntilItClosesIt)
{
    QList<QByteArray> asked;
    ForeignHost web{Host([&](QTcpSocket& socket, const QByteArray& request) {
        asked.append(request);
        if (asked.size() == 3)
            socket.disconnectFromHost(); // it was about to do so when the question came
        else
            socket.write("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
    })};
    Standing here{&web.home};
    for (const auto method : {HttpRequest::Get, HttpRequest::Post, HttpRequest::Post}) {
        const auto call = here.ask({.method = method, .url = web.host.url(), .form = {{"a", "b"}}});
        here.until([&] { return here.reply.has_value(); });
        EXPECT_EQ(here.reply->body, "ok");
    }
    EXPECT_EQ(web.host.connections, 2);
    ASSERT_EQ(asked.size(), 4);
    EXPECT_TRUE(asked[3].startsWith("POST / HTTP/1.1\r\n") && asked[3].endsWith("\r\n\r\na=b"));
    EXPECT_EQ(asked[3], asked[2]);
}

// Qt would read on for as long as something comes, and nobody else would be answered any more.
TEST(ForeignHost, isLeftWhenTheHeadOfItsAnswerNeverEnds)
{
    bool isLeft = false;
    ForeignHost web{Host([&](QTcpSocket& socket, const QByteArray&) {
        const auto send = [&socket] { socket.write(QByteArray("X-More: and more\r\n").repeated(5000)); };
        socket.write("HTTP/1.1 200 OK\r\n");
        QObject::connect(&socket, &QTcpSocket::bytesWritten, &socket, send);
        QObject::connect(&socket, &QTcpSocket::disconnected, &socket, [&] { isLeft = true; });
    })};
    EXPECT_EQ(web.ask().outcome, HttpReply::NoAnswer);
    while (!isLeft)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

// A film of some hundred kilobytes can unfold to gigabytes.
TEST(ForeignHost, letsTheProgramGoOnBetweenThePartsOfWhatItHasPacked)
{
    ForeignHost web{Host([&](QTcpSocket& socket, const QByteArray&) {
        socket.write("HTTP/1.1 200 OK\r\nContent-Encoding: deflate\r\n\r\n" +
                     qCompress(QByteArray(100'000'000, ' ')).sliced(4));
        socket.disconnectFromHost();
    })};
    qint64 received = 0, inThisTurn = 0, mostInATurn = 0;
    QTimer turns;
    QObject::connect(&turns, &QTimer::timeout, [&] { inThisTurn = 0; });
    turns.start(0);
    const HttpReply reply =
        web.ask("/", {.sizeLimit = 1'000'000'000, .onPart = [&](const QByteArray& part, qint64) {
                          received += part.size();
                          inThisTurn += part.size();
                          mostInATurn = std::max(mostInATurn, inThisTurn);
                      }});
    EXPECT_TRUE(reply.ok());
    EXPECT_EQ(received, 100'000'000);
    EXPECT_LE(mostInATurn, 2'000'000);
}

TEST(ForeignHost, fillsNoMemoryBehindTheEndOfWhatItHasPacked)
{
    const auto mostMemory = [] {
        rusage used;
        getrusage(RUSAGE_SELF, &used);
        return used.ru_maxrss; // in kB
    };
    constexpr int parts = 300;
    ForeignHost web{Host([](QTcpSocket& socket, const QByteArray&) {
        socket.write("HTTP/1.1 200 OK\r\nContent-Encoding: deflate\r\n\r\n" + qCompress("abc").sliced(4));
        const auto send = [&socket, sent = 0]() mutable {
            if (socket.bytesToWrite() > 0)
                return;
            if (sent++ < parts)
                socket.write(QByteArray(1'000'000, 'x'));
            else
                socket.disconnectFromHost();
        };
        QObject::connect(&socket, &QTcpSocket::bytesWritten, &socket, send);
    })};
    const auto before = mostMemory();
    EXPECT_EQ(web.ask("/", {.sizeLimit = 1'000'000'000}).body, "abc");
    EXPECT_LT(mostMemory() - before, 100 << 10);
}

// A host gives five answers at once, and each of them may take long enough for its name to lead elsewhere.
TEST(HomeNetwork, isLookedForWhenARequestHasItsTurn)
{
    QString school = "192.168.1.1"; // while it lies in this network, others may do so too
    const HomeNetwork home({"school"}, [&](const QString& host, QObject*, const HomeNetwork::Found& found) {
        found({QHostAddress(host == "school" ? school : host)});
    });
    ManualScheduler time;
    NetworkHttpClient http(time, &home);
    QList<QTcpSocket*> waiting;
    Host host([&](QTcpSocket& socket, const QByteArray&) { waiting.append(&socket); });
    QList<HttpReply::Outcome> outcomes;
    for (int i = 0; i < 6; ++i)
        http.sendDetached({.url = host.url()},
                          [&](const HttpReply& reply) { outcomes.append(reply.outcome); });
    while (waiting.size() < 5)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    school = "8.8.8.8";
    for (auto* socket : waiting)
        socket->write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    while (outcomes.size() < 6) {
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        time.settle();
    }
    EXPECT_EQ(outcomes.count(HttpReply::Answered), 5);
    EXPECT_EQ(outcomes.count(HttpReply::Refused), 1);
    EXPECT_EQ(waiting.size(), 5);
}
