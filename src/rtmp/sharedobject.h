#pragma once

#include "base/scheduler.h"
#include "base/value.h"

#include <QHash>

namespace rtmp {

// Whether a client keeps what lies in a shared object, or only writes into it.
enum class Content { Kept, Unread };

struct SlotChange
{
    enum Kind {
        Changed,  // by somebody else, or the content found at the first event
        Accepted, // an own write holds
        Removed,
        Refused
    };
    QString slot;
    Kind kind = Changed;
};

struct Sync
{
    bool first = false; // the full content, also of an empty object
    std::vector<SlotChange> changes;
};

// One opened handle on a remote shared object; several handles of one name share the object. Destroying the
// handle closes it, also inside its own report.
//  - Opening gives one full first event, never inside the opening call.
//  - Then comes one event for each server message, never merged.
//  - An own write shows in value() when the server's event comes, never before. Two writes to one slot in one
//  turn both
//    go out, in order. Writes made before the first event wait for it.
//  - When the connection is lost the handle stays silent for ever; the next connection gives new ones.
class SharedObject
{
public:
    virtual ~SharedObject() = default;

    virtual const QString& name() const = 0;
    virtual Value value(const QString& slot) const = 0;            // undefined when there is no such slot
    virtual QStringList slotNames() const = 0;                     // in the order in which they came
    virtual void set(const QString& slot, const Value& value) = 0; // null is a value too
    virtual void remove(const QString& slot) = 0;
    virtual void send(const QString& method,
                      const ValueList& arguments) = 0; // to every client, this one included

    std::function<void(const Sync&)> onSync;
    std::function<void(const QString& method, const ValueList& arguments)> onMessage;
};

// Shared objects without a server, for unit tests: what one handle writes reaches all handles of the name on
// settle().
class MemoryObjects
{
public:
    explicit MemoryObjects(Scheduler& scheduler);
    ~MemoryObjects();
    // Once the line is dead its handles hear nothing, and nobody hears of them.
    using Line = std::shared_ptr<const bool>;
    std::unique_ptr<SharedObject> open(const QString& name,
                                       const Line& isAlive = std::make_shared<bool>(true));
    Value value(const QString& name, const QString& slot) const;
    // As the server does it: one event for all the slots.
    struct Write
    {
        QString slot;
        Value value;        // undefined: the slot goes
        bool isTold = true; // otherwise only who opens the object later finds it
    };
    void set(const QString& name, const std::vector<Write>& writes);
    void set(const QString& name, const QString& slot, const Value& value) { set(name, {{slot, value}}); }

    struct Room;

private:
    Scheduler& m_scheduler;
    QHash<QString, std::shared_ptr<Room>> m_rooms;
};

} // namespace rtmp
