#pragma once

#include "base/eventloopscheduler.h"
#include "rtmp/stream.h"

#include <QProcess>
#include <QTcpServer>
#include <QTemporaryDir>
#include <optional>

// Programs of other people that speak RTMP, and the files that they read and write.

// Runs the event loop until it is so. Nothing here waits for a fixed time.
bool waitFor(const std::function<bool()>& condition, std::chrono::seconds atMost = 20s);

int freePort();
bool isListening(int port);

class OtherProgram
{
public:
    OtherProgram(const QString& name, const QStringList& arguments);
    ~OtherProgram();
    bool hasEnded() const { return m_process.state() == QProcess::NotRunning; }
    QByteArray errors() { return m_process.readAllStandardError(); }

private:
    QProcess m_process;
};

// nginx with one application for live streams, one that records them, and one that plays files.
class Nginx
{
public:
    explicit Nginx(const QTemporaryDir& folder);
    QString address(const QString& application) const;

private:
    int m_port;
    std::unique_ptr<OtherProgram> m_program;
};

// Enough HTTP for clients that post and keep their connection.
class PostServer
{
public:
    using Answer = std::function<std::optional<QByteArray>(const QString& path, const QByteArray& body)>;
    explicit PostServer(Answer answer);
    int port() const { return m_server.serverPort(); }

private:
    void read(QTcpSocket& socket);

    Answer m_answer;
    QTcpServer m_server;
};

// Two seconds of picture and sound as an FLV file.
void makeFlv(const QString& path);
std::vector<rtmp::MediaMessage> readFlv(const QString& path);

// One line for each message: what it is, when, and a sum of its bytes.
QStringList describe(const std::vector<rtmp::MediaMessage>& messages);
