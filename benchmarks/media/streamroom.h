/*
 * Listens on a loopback port and turns each TCP connection into a peer. What a peer asks for or
 * sends goes on to one relay, which all peers share, so one client can play what another
 * publishes. Recorded streams are added through recorded(), from the same object that the relay
 * was given. The sockets are served by the caller's event loop, which has to run for anything to
 * happen.
 */
#pragma once

#include "practice/server/streamrelay.h"
#include "rtmp/tcptransport.h"

#include <QTcpServer>
#include <QTcpSocket>

// A media server with one room.
class StreamRoom
{
public:
    explicit StreamRoom(Scheduler& scheduler)
        : m_scheduler(scheduler), m_relay(scheduler, practice::Habits::none(), m_recorded)
    {
        // No port is given, so the system picks a free one, and address() asks the server for it.
        m_door.listen(QHostAddress::LocalHost);
        QObject::connect(&m_door, &QTcpServer::newConnection, &m_door, [this] {
            accept(
                rtmp::tcpTransport(m_scheduler, std::unique_ptr<QTcpSocket>(m_door.nextPendingConnection())));
        });
    }
    practice::RecordedStreams& recorded() { return m_recorded; }
    QString address() const { return QStringLiteral("rtmp://127.0.0.1:%1/room").arg(m_door.serverPort()); }

private:
    void accept(std::unique_ptr<rtmp::Transport> transport)
    {
        // The handlers refer to the peer itself, not to its place in the vector. When the vector
        // grows, only the pointers move.
        auto& peer = *m_peers.emplace_back(rtmp::makePeer(m_scheduler, std::move(transport)));
        peer.onConnect = [&](const rtmp::Peer::ConnectRequest&) { peer.accept(); };
        peer.onPublish = [&](quint32 stream, const QString& name, rtmp::Stream::Publish mode) {
            m_relay.publish(peer, stream, name, mode);
        };
        peer.onPlay = [&](quint32 stream, const QString& name, double start) {
            m_relay.play(peer, stream, name, start);
        };
        peer.onStreamCommand = [&](quint32 stream, const QString& command, const ValueList& arguments) {
            m_relay.command(peer, stream, command, arguments);
        };
        peer.onMedia = [&](quint32 stream, const rtmp::MediaView& message) {
            m_relay.take(peer, stream, message);
        };
        // Only the relay lets go of the peer here. The peer itself stays in m_peers as long as the
        // room, so it isn't destroyed inside its own handler.
        peer.onClosed = [&] { m_relay.forget(peer); };
    }

    Scheduler& m_scheduler;
    practice::RecordedStreams m_recorded{m_scheduler};
    // Built from m_recorded, so it must stay declared after it. The peers come later still and are
    // gone before the relay that their handlers call.
    practice::StreamRelay m_relay;
    std::vector<std::unique_ptr<rtmp::Peer>> m_peers;
    QTcpServer m_door;
};
