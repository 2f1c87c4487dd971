#pragma once

#include "rtmp/link.h"
#include "rtmp/objectmessage.h"

namespace rtmp {

// The shared objects of one connection. Their handles outlive it and are silent then.
class RemoteObjects : public std::enable_shared_from_this<RemoteObjects>
{
public:
    RemoteObjects(Scheduler& scheduler, std::shared_ptr<Link> link);

    std::unique_ptr<SharedObject> open(const QString& name, Content content);
    static std::unique_ptr<SharedObject> openNothing(const QString& name); // without a connection
    void take(const MessageView& message);

private:
    class Handle;
    struct Room;
    void close(Handle& handle);
    void write(Room& room, ObjectEvent event);
    void send(const Room& room, ObjectEvent event);
    void forgetUnused(const Room& room);
    void begin(Room& room, ObjectMessageReader& message); // and take its values
    void change(Room& room, ObjectMessageReader& message);
    template <class Function>
    void tell(Room& room, Function function); // each handle that is open now and still open at its turn

    Scheduler& m_scheduler;
    std::shared_ptr<Link> m_link;
    QHash<QString, std::shared_ptr<Room>> m_rooms;
};

} // namespace rtmp
