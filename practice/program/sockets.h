#pragma once

#include "practice/server/practiceroom.h"
#include "rtmp/tunnel.h"

#include <QTcpServer>

namespace practice {

// Puts sockets around a practice classroom. Nobody reaches them from another machine. As with other media
// servers, RTMP's port also takes the tunnel.
class Sockets
{
public:
    Sockets(Scheduler& scheduler, PracticeRoom& room);

    // Port 0 takes a free one. False when a port is taken.
    bool listen(quint16 http, quint16 rtmp);
    bool listenAlso(quint16 rtmp); // several ports, for those before whom some are closed
    quint16 httpPort() const { return m_http.serverPort(); }
    quint16 rtmpPort() const { return m_rtmp.serverPort(); }
    const QString& problem() const { return m_problem; }

private:
    void takeHttp();
    bool open(QTcpServer& server, quint16 port);
    void takeRtmp(QTcpServer& server);
    void welcome(QTcpSocket* socket);

    Scheduler& m_scheduler;
    PracticeRoom& m_room;
    rtmp::TunnelServer m_tunnel;
    QTcpServer m_http;
    QTcpServer m_rtmp;
    std::vector<std::unique_ptr<QTcpServer>> m_moreRtmp;
    QString m_problem;
};

} // namespace practice
