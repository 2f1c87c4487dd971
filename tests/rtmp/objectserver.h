#pragma once

#include "rtmp/peer.h"

#include <QMap>

// The server's side of shared objects, as small as tests of the client need it. It refuses every write to a
// slot named "locked".
class ObjectServer
{
public:
    void take(rtmp::Peer& peer, const rtmp::ObjectMessage& message);
    void forget(rtmp::Peer& peer);
    void set(const QString& object, const QString& slot, const Value& value);

private:
    struct Room
    {
        QMap<QString, Value> content;
        std::vector<rtmp::Peer*> users;
    };
    void take(rtmp::Peer& peer, const QString& name, const rtmp::ObjectEvent& event);
    void tell(const QString& name, const rtmp::ObjectEvent& event, const rtmp::Peer* except = nullptr);

    QMap<QString, Room> m_rooms;
};
