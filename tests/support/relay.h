#pragma once

#include <QTcpServer>
#include <QTcpSocket>
#include <map>
#include <memory>
#include <sys/socket.h>
#include <vector>

// Stands between a client and its server, as the network does, and fails where a test wants it to.
class Relay
{
public:
    explicit Relay(quint16 server)
    {
        QObject::connect(&m_door, &QTcpServer::newConnection, &m_door, [this, server] {
            while (QTcpSocket* const client = m_door.nextPendingConnection())
                m_lines.push_back(
                    std::make_unique<Line>(client, server, limitOf(m_lines.size()), onlyLetsHttpThrough));
        });
        m_door.listen(QHostAddress::LocalHost);
    }
    quint16 port() const { return m_door.serverPort(); }

    // What goes through a connection, the first one being 0. It breaks when so much has come from the server.
    void breakAfter(size_t connection, qint64 bytes) { m_limits[connection] = bytes; }
    bool hasBroken(size_t connection) const
    {
        return connection < m_lines.size() &&
               m_lines[connection]->client->state() != QTcpSocket::ConnectedState;
    }
    qint64 carried(size_t connection) const { return m_lines.at(connection)->carried; } // from the server
    size_t connections() const { return m_lines.size(); } // also those of the past

    bool onlyLetsHttpThrough = false;

    // A cut is an orderly end, or else as if the other side had vanished.
    bool isOrderly = true;
    void breakAll(const QByteArray& address) // whose client asked for an address with this in it
    {
        for (const auto& line : m_lines) {
            if (line->request.contains(address))
                line->end(isOrderly);
        }
    }

private:
    struct Line
    {
        Line(QTcpSocket* from, quint16 server, qint64 mostBytes, bool onlyHttp)
            : client(from), limit(mostBytes)
        {
            client->setSocketOption(QTcpSocket::LowDelayOption, 1);
            QObject::connect(&toServer, &QTcpSocket::connected, &toServer,
                             [this] { toServer.setSocketOption(QTcpSocket::LowDelayOption, 1); });
            toServer.connectToHost(QHostAddress::LocalHost, server);
            QObject::connect(client.get(), &QTcpSocket::readyRead, client.get(), [this, onlyHttp] {
                const QByteArray bytes = client->readAll();
                if (onlyHttp && request.isEmpty() && !bytes.startsWith("POST")) {
                    end(false);
                    return;
                }
                if (request.size() < enough)
                    request += bytes;
                toServer.write(bytes);
            });
            QObject::connect(&toServer, &QTcpSocket::readyRead, &toServer, [this] {
                const QByteArray bytes = toServer.readAll();
                client->write(limit < 0 ? bytes : bytes.left(limit - carried));
                carried += bytes.size();
                if (limit >= 0 && carried >= limit)
                    end(true);
            });
            QObject::connect(client.get(), &QTcpSocket::disconnected, &toServer, [this] {
                if (toServer.state() == QTcpSocket::ConnectedState)
                    toServer.disconnectFromHost();
                else
                    toServer.abort();
            });
            // Also when there is no server.
            QObject::connect(&toServer, &QTcpSocket::errorOccurred, client.get(),
                             &QTcpSocket::disconnectFromHost);
        }
        void end(bool isOrderly)
        {
            if (isOrderly) {
                client->disconnectFromHost();
                return;
            }
            const linger atOnce{1, 0};
            setsockopt(int(client->socketDescriptor()), SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
            client->abort();
        }

        static constexpr qsizetype enough = 8192; // handshake and first call
        std::unique_ptr<QTcpSocket> client;
        QTcpSocket toServer;
        QByteArray request;
        qint64 limit;
        qint64 carried = 0;
    };

    qint64 limitOf(size_t connection) const
    {
        const auto limit = m_limits.find(connection);
        return limit == m_limits.end() ? -1 : limit->second;
    }

    QTcpServer m_door;
    std::map<size_t, qint64> m_limits;
    std::vector<std::unique_ptr<Line>> m_lines;
};
