#include "base/eventloopscheduler.h"
#include "net/networkhttpclient.h"

#include <QEventLoop>
#include <QTcpServer>
#include <QTcpSocket>
#include <gtest/gtest.h>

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

HttpReply ask(const HttpRequest& request)
{
    EventLoopScheduler time;
    NetworkHttpClient http(time);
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
    // Sends a picture that has no end, for as long as somebody listens.
    QTcpServer server;
    server.listen(QHostAddress::LocalHost);
    QEventLoop loop;
    int left = 0;
    QObject::connect(&server, &QTcpServer::newConnection, &loop, [&] {
        auto* socket = server.nextPendingConnection();
        const auto send = [socket] { socket->write(QByteArray(50'000, 'x')); };
        socket->write("HTTP/1.1 200 OK\r\n\r\n");
        send();
        QObject::connect(socket, &QTcpSocket::bytesWritten, socket, send);
        QObject::connect(socket, &QTcpSocket::disconnected, &loop, [&, socket] {
            socket->disconnect();
            ++left;
            loop.quit();
        });
    });
    const QUrl url(QString("http://127.0.0.1:%1/endless.png").arg(server.serverPort()));
    EventLoopScheduler time;
    NetworkHttpClient http(time);
    const auto waitForHangUp = [&] {
        const auto patience = time.after(10s, [&] { loop.quit(); });
        loop.exec();
    };

    HttpReply reply;
    http.sendDetached({.url = url, .sizeLimit = 1'000'000}, [&](const HttpReply& r) { reply = r; });
    waitForHangUp();
    EXPECT_EQ(reply.outcome, HttpReply::TooLarge);
    EXPECT_EQ(left, 1);

    HttpCall call = http.send({.url = url}, {});
    const auto cancel = time.after(50ms, [&] { call.cancel(); });
    waitForHangUp();
    EXPECT_EQ(left, 2);
}
