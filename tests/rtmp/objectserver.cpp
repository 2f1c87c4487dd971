/*
 * Plays the server's side of shared objects for tests. Requests from a peer change the slots of
 * the named room, and the users of that room are told. Rooms hold plain pointers to peers, so a
 * peer has to be forgotten before it is destroyed.
 */
#include "objectserver.h"

using namespace rtmp;

void ObjectServer::take(Peer& peer, const ObjectMessage& message)
{
    for (const auto& event : message.events)
        take(peer, message.object, event);
}

void ObjectServer::take(Peer& peer, const QString& name, const ObjectEvent& event)
{
    // A room comes into being when its name is first used.
    Room& room = m_rooms[name];
    const bool isLocked = event.name == "locked";
    switch (event.kind) {
    case ObjectEvent::Use: {
        room.users.push_back(&peer);
        // The newcomer gets the success and all present slots in a single message.
        ObjectMessage answer{name, 0, true, {{ObjectEvent::UseSuccess}}};
        for (auto i = room.content.begin(); i != room.content.end(); ++i)
            answer.events.push_back({ObjectEvent::Change, i.key(), i.value()});
        peer.send(answer);
        break;
    }
    case ObjectEvent::Release:
        std::erase(room.users, &peer);
        break;
    case ObjectEvent::RequestChange:
        if (isLocked) {
            // "locked" can't be changed by request. The asker gets the present value back, or a
            // removal if there is none, which undoes the change on its side.
            const auto kind = room.content.contains(event.name) ? ObjectEvent::Change : ObjectEvent::Remove;
            peer.send({name, 0, true, {{kind, event.name, room.content.value(event.name)}}});
            break;
        }
        room.content[event.name] = event.value;
        // The asker hears only of the success; the change itself goes to the others.
        peer.send({name, 0, true, {{ObjectEvent::Success, event.name}}});
        tell(name, {ObjectEvent::Change, event.name, event.value}, &peer);
        break;
    case ObjectEvent::RequestRemove:
        room.content.remove(event.name);
        // Unlike a change, a removal is told to the asker as well.
        tell(name, {ObjectEvent::Remove, event.name});
        break;
    case ObjectEvent::Message:
        tell(name, event);
        break;
    default:
        break;
    }
}

void ObjectServer::forget(Peer& peer)
{
    for (auto& room : m_rooms)
        std::erase(room.users, &peer);
}

// Changes a slot from the server's side, "locked" included, and tells every user.
void ObjectServer::set(const QString& object, const QString& slot, const Value& value)
{
    m_rooms[object].content[slot] = value;
    tell(object, {ObjectEvent::Change, slot, value});
}

void ObjectServer::tell(const QString& name, const ObjectEvent& event, const Peer* except)
{
    for (Peer* user : m_rooms[name].users) {
        if (user != except)
            user->send({name, 0, true, {event}});
    }
}
