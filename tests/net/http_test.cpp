#include "base/eventloopscheduler.h"
#include "net/boundednetwork.h"
#include "net/networkhttpclient.h"

#include <QEventLoop>
#include <QNetworkReply>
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
                    socket->write(QByteArray(50'000, 'x'));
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
    EventLoopScheduler time;
    EndlessPicture picture(time);
    NetworkHttpClient http(time);

    HttpReply reply;
    http.sendDetached({.url = picture.url(), .sizeLimit = 1'000'000}, [&](const HttpReply& r) { reply = r; });
    EXPECT_TRUE(picture.waitForHangUp());
    EXPECT_EQ(reply.outcome, HttpReply::TooLarge);

    HttpCall call;
    call = http.send({.url = picture.url(), .onPart = [&](auto&&...) { call.cancel(); }}, {});
    EXPECT_TRUE(picture.waitForHangUp());
}

TEST(BoundedNetwork, givesUpWhatIsLargerThanAnyPictureOfAPerson)
{
    EventLoopScheduler time;
    EndlessPicture picture(time);
    BoundedNetwork network;
    const std::unique_ptr<QNetworkReply> reply(network.get(QNetworkRequest(picture.url())));
    EXPECT_TRUE(picture.waitForHangUp());
    EXPECT_EQ(reply->error(), QNetworkReply::OperationCanceledError);
}
