#pragma once

#include "net/http.h"
#include "rtmp/transport.h"

#include <QHash>
#include <optional>

namespace rtmp {

// RTMP inside HTTP requests, for networks that let nothing else through: the client asks again and again, and
// what the server has to say comes with the answers.
Connector tunnelConnector(Scheduler& scheduler, HttpClient& http);

// What the program uses: a socket or the tunnel, as the address says.
Connector networkConnector(Scheduler& scheduler, HttpClient& http);

// The other side: answers what clients post. Each of them becomes a transport.
class TunnelServer
{
public:
    explicit TunnelServer(Scheduler& scheduler);
    ~TunnelServer();

    std::function<void(std::unique_ptr<Transport>)> onAccept;
    // Nothing when the path belongs to no open tunnel: that is a 404.
    std::optional<QByteArray> answer(const QString& path, const QByteArray& body);

    static constexpr auto contentType = "application/x-fcs";

private:
    class End;
    struct Session;
    QByteArray open();
    void wait(Session& session, const QString& id);
    void close(const QString& id);

    Scheduler& m_scheduler;
    QHash<QString, std::shared_ptr<Session>> m_sessions;
};

} // namespace rtmp
