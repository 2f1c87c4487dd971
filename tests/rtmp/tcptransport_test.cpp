/*
 * Tests the TCP transport over real sockets on the local host: that it can tell how much a slow
 * reader leaves waiting, and that it hands out incoming bytes in few portions at a time. Both ends
 * live in one thread, so they get on only while the test runs the event loop or waits on a socket.
 */
#include "base/eventloopscheduler.h"
#include "rtmp/tcptransport.h"

#include <QCoreApplication>
#include <QTcpServer>
#include <QTcpSocket>
#include <gtest/gtest.h>

// Who sends live pictures leaves some out when the line is full, and must learn of it before megabytes wait.
TEST(TcpTransport, seesWhatWaitsForASlowReader)
{
    EventLoopScheduler scheduler;
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    QTcpSocket reader;
    // Qt then takes hardly anything from the system, whose own buffers fill up and leave the rest
    // with the sender.
    reader.setReadBufferSize(1);
    reader.connectToHost(QHostAddress::LocalHost, server.serverPort());
    ASSERT_TRUE(server.waitForNewConnection(10'000));
    // A pending socket is a child of the server, so its new owner has to go first; being declared
    // later, it does.
    const auto transport =
        rtmp::tcpTransport(scheduler, std::unique_ptr<QTcpSocket>(server.nextPendingConnection()));
    ASSERT_TRUE(reader.waitForConnected(10'000));
    constexpr int pieces = 200, size = 10'000;
    for (int i = 0; i < pieces; ++i) {
        transport->write(QByteArray(size, 'x'));
        QCoreApplication::processEvents();
    }
    // Of 2'000'000 bytes, fewer than half may have vanished into the system's buffers.
    EXPECT_GT(transport->unsent(), pieces * size / 2);
}

// Whoever sends thousands of small calls has each of them cost some time.
TEST(TcpTransport, leavesTimeForEverythingElse)
{
    ManualScheduler time;
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    QTcpSocket sender;
    sender.connectToHost(QHostAddress::LocalHost, server.serverPort());
    ASSERT_TRUE(server.waitForNewConnection(10'000));
    std::unique_ptr<QTcpSocket> socket(server.nextPendingConnection());
    constexpr qsizetype size = 20'000'000; // more than is kept waiting
    sender.write(QByteArray(size, 'x'));
    // Gathers a backlog of 2'000'000 bytes first, so that the transport starts with more than one
    // turn may hand out.
    while (socket->bytesAvailable() < size / 10)
        QCoreApplication::processEvents();
    const auto transport = rtmp::tcpTransport(time, std::move(socket));
    qsizetype received = 0;
    int reports = 0;
    transport->onBytes = [&](const QByteArray& bytes) {
        received += bytes.size();
        ++reports;
        time.advance(20ms);
    };
    while (received < size) {
        // Reading may go on from a socket event or from a scheduled call, so the limit is checked
        // after each kind of turn. As a report takes 20 ms, two of them hold up the rest for 40
        // ms.
        for (const auto& turn : std::vector<std::function<void()>>{[] { QCoreApplication::processEvents(); },
                                                                   [&] { time.advance(1ms); }}) {
            reports = 0;
            turn();
            ASSERT_LE(reports, 2);
        }
    }
}
