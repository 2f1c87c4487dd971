#include "otherprograms.h"

#include "tests/support/flv.h"

#include <QCoreApplication>
#include <QFile>
#include <QRegularExpression>
#include <QTcpSocket>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

bool waitFor(const std::function<bool()>& condition, std::chrono::seconds atMost)
{
    QElapsedTimer clock;
    clock.start();
    while (!condition()) {
        if (clock.elapsed() > std::chrono::milliseconds(atMost).count())
            return false;
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 20);
    }
    return true;
}

int freePort()
{
    QTcpServer server;
    server.listen(QHostAddress::LocalHost);
    return server.serverPort();
}

bool isListening(int port)
{
    QTcpSocket socket;
    socket.connectToHost(u"127.0.0.1"_s, quint16(port));
    return socket.waitForConnected(1000);
}

OtherProgram::OtherProgram(const QString& name, const QStringList& arguments)
{
    m_process.setStandardInputFile(QProcess::nullDevice());
    m_process.start(name, arguments);
}

OtherProgram::~OtherProgram()
{
    m_process.terminate();
    if (!m_process.waitForFinished(3000)) {
        m_process.kill();
        m_process.waitForFinished(3000);
    }
}

Nginx::Nginx(const QTemporaryDir& folder) : m_port(freePort())
{
    QFile settings(folder.filePath(u"nginx.conf"_s));
    EXPECT_TRUE(settings.open(QFile::WriteOnly));
    settings.write(uR"(
load_module /usr/lib/nginx/modules/ngx_rtmp_module.so;
daemon off;
master_process off;
pid %1/nginx.pid;
error_log %1/errors.txt info;
events {}
rtmp {
    access_log off;
    server {
        listen 127.0.0.1:%2;
        application live { live on; }
        application record { live on; record all; record_path %1; record_suffix -recorded.flv; }
        application files { play %1; }
    }
})"_s.arg(folder.path(), QString::number(m_port))
                       .toUtf8());
    settings.close();
    m_program = std::make_unique<OtherProgram>(
        u"/usr/sbin/nginx"_s, QStringList{u"-p"_s, folder.path(), u"-c"_s, settings.fileName()});
    EXPECT_TRUE(waitFor([this] { return isListening(m_port); })) << m_program->errors().toStdString();
}

QString Nginx::address(const QString& application) const
{
    return u"rtmp://127.0.0.1:%1/%2"_s.arg(QString::number(m_port), application);
}

PostServer::PostServer(Answer answer) : m_answer(std::move(answer))
{
    m_server.listen(QHostAddress::LocalHost);
    QObject::connect(&m_server, &QTcpServer::newConnection, &m_server, [this] {
        QTcpSocket* const socket = m_server.nextPendingConnection();
        QObject::connect(socket, &QTcpSocket::readyRead, socket, [=, this] { read(*socket); });
    });
}

void PostServer::read(QTcpSocket& socket)
{
    static const QRegularExpression form(uR"(^POST (\S+) .*\r\ncontent-length: *(\d+)\r\n)"_s,
                                         QRegularExpression::CaseInsensitiveOption |
                                             QRegularExpression::DotMatchesEverythingOption);
    const QByteArray bytes = socket.peek(1 << 20);
    const auto headSize = bytes.indexOf("\r\n\r\n") + 4;
    const auto match = form.match(QString::fromLatin1(bytes.left(headSize)));
    const auto bodySize = match.captured(2).toInt();
    if (headSize < 4 || bytes.size() < headSize + bodySize)
        return; // the rest is still to come
    socket.skip(headSize + bodySize);
    const auto reply = m_answer(match.captured(1), bytes.mid(headSize, bodySize));
    socket.write((reply ? "HTTP/1.1 200 OK" : "HTTP/1.1 404 Not Found") +
                 QByteArray("\r\nContent-Type: application/x-fcs\r\nContent-Length: ") +
                 QByteArray::number(reply.value_or("").size()) + "\r\n\r\n" + reply.value_or(""));
}

void makeFlv(const QString& path)
{
    const OtherProgram ffmpeg(u"ffmpeg"_s,
                              u"-v error -f lavfi -i testsrc=duration=2:size=160x120:rate=10 -f lavfi "
                              "-i sine=duration=2 -c:v flv -c:a adpcm_swf -ar 22050"_s.split(u' ')
                                  << path);
    EXPECT_TRUE(waitFor([&] { return ffmpeg.hasEnded(); }));
}

std::vector<rtmp::MediaMessage> readFlv(const QString& path)
{
    QFile file(path);
    EXPECT_TRUE(file.open(QFile::ReadOnly)) << path.toStdString();
    return messagesOfFlv(file.readAll());
}

QStringList describe(const std::vector<rtmp::MediaMessage>& messages)
{
    QStringList lines;
    for (const auto& message : messages) {
        if (message.kind != rtmp::MediaMessage::Data) // every program writes its own
            lines.append(u"%1 at %2: %3 bytes, %4"_s.arg(message.kind)
                             .arg(message.timestamp)
                             .arg(message.payload.size())
                             .arg(qChecksum(message.payload)));
    }
    return lines;
}
