/*
 * Keeps the shared objects of one connection in step with the server. Handles of the same name
 * share a Room: the first sends Use, the last to go sends Release. Messages from the server enter
 * by take(), which either begins the room with its first content or changes it, and tell() brings
 * the result to the handles. Writes go from a handle through write() to the link, but wait in the
 * handle until it has begun.
 */
#include "rtmp/remoteobjects.h"

#include "rtmp/objectcontent.h"

#include <algorithm>

namespace rtmp {

// Lives as long as the map or a handle holds it. The pointers in handles aren't owned; a handle
// takes itself out through close() when it is destroyed.
struct RemoteObjects::Room
{
    QString name;
    // If false, slots are neither filled nor changed by what the server sends, nor noted when
    // written.
    bool isRead = true;
    quint32 version = 0;
    ObjectContent content;
    std::vector<Handle*> handles;
    int opened = 0;     // handles so far
    int answersDue = 0; // a handle that came back in a hurry may have asked twice
    // When Use was last sent.
    Scheduler::Duration asked{};
    bool isOpen = false;
};

class RemoteObjects::Handle final : public SharedObject
{
public:
    Handle(std::shared_ptr<Room> room, std::weak_ptr<RemoteObjects> objects)
        : m_room(std::move(room)), m_objects(std::move(objects)), m_number(++m_room->opened)
    {}
    ~Handle() override
    {
        // Nothing is left to tell if the connection's objects have gone, or if the handle came
        // from openNothing().
        if (const auto objects = m_objects.lock())
            objects->close(*this);
    }

    const QString& name() const override { return m_room->name; }
    Value value(const QString& slot) const override { return m_room->content.value(slot); }
    QStringList slotNames() const override { return m_room->content.slotNames(); }
    void set(const QString& slot, const Value& value) override
    {
        // An undefined value can't be held by a slot, so setting one removes it.
        if (value.isUndefined())
            remove(slot);
        else
            write({ObjectEvent::RequestChange, slot, value});
    }
    void remove(const QString& slot) override { write({ObjectEvent::RequestRemove, slot}); }
    void send(const QString& method, const ValueList& arguments) override
    {
        write({ObjectEvent::Message, method, {}, arguments});
    }

    Room& room() const { return *m_room; }
    int number() const { return m_number; }
    void beginLater(Scheduler& scheduler)
    {
        // For a handle that joins an open room, to which the server sends no first content. The
        // delay lets the caller set its listeners, and the content is gathered when the timer
        // fires, so it includes changes made until then.
        m_first = scheduler.after(0ms, [this] { begin({true, m_room->content.everything()}); });
    }
    void begin(const Sync& first)
    {
        if (m_objects.expired())
            return;
        // Set before the early writes are repeated, or write() would only put them back on the
        // list. They go out before the report, so what the listener writes comes after them.
        m_hasBegun = true;
        for (auto& event : std::exchange(m_early, {}))
            write(std::move(event));
        report(first);
    }
    void report(const Sync& sync) const
    {
        // Copied, because the listener may destroy this handle.
        const auto report = onSync;
        if (m_hasBegun && report)
            report(sync);
    }
    void report(const ObjectEvent& message) const
    {
        const auto report = onMessage;
        if (m_hasBegun && report)
            report(message.name, message.arguments);
    }

private:
    void write(ObjectEvent event)
    {
        const auto objects = m_objects.lock();
        if (!objects)
            return;
        if (m_hasBegun)
            objects->write(*m_room, std::move(event));
        else
            m_early.push_back(std::move(event));
    }

    std::shared_ptr<Room> m_room;
    std::weak_ptr<RemoteObjects> m_objects;
    int m_number;
    std::vector<ObjectEvent> m_early; // written before the first event
    bool m_hasBegun = false;
    Timer m_first;
};

RemoteObjects::RemoteObjects(Scheduler& scheduler, std::shared_ptr<Link> link)
    : m_scheduler(scheduler), m_link(std::move(link))
{}

std::unique_ptr<SharedObject> RemoteObjects::openNothing(const QString& name)
{
    const auto room = std::make_shared<Room>();
    room->name = name;
    return std::make_unique<Handle>(room, std::weak_ptr<RemoteObjects>());
}

std::unique_ptr<SharedObject> RemoteObjects::open(const QString& name, Content content)
{
    // The first to open a name decides whether content is kept; later ones share the room as it
    // is.
    auto& room = m_rooms[name];
    if (!room) {
        room = std::make_shared<Room>();
        room->name = name;
        room->isRead = content == Content::Kept;
    }
    auto handle = std::make_unique<Handle>(room, weak_from_this());
    if (room->handles.empty()) {
        constexpr auto longest = 10s; // after that an answer has got lost, and must not be waited for
        // Compares with the previous Use and notes the new time in one step.
        if (m_scheduler.now() - std::exchange(room->asked, m_scheduler.now()) > longest)
            room->answersDue = 0;
        ++room->answersDue;
        send(*room, {ObjectEvent::Use});
    } else if (room->isOpen)
        handle->beginLater(m_scheduler);
    room->handles.push_back(handle.get());
    return handle;
}

void RemoteObjects::close(Handle& handle)
{
    Room& room = handle.room();
    std::erase(room.handles, &handle);
    if (!room.handles.empty())
        return;
    // A later use has to wait for a fresh answer, and mustn't start with slots from before.
    room.isOpen = false;
    room.content.clear();
    send(room, {ObjectEvent::Release});
    forgetUnused(room);
}

// An object that still gets answers is kept, so that they aren't taken for those of a later use.
void RemoteObjects::forgetUnused(const Room& room)
{
    // The name may be in use again since the last handle has gone, inside its own report.
    if (room.handles.empty() && room.answersDue == 0 && m_rooms.value(room.name).get() == &room)
        m_rooms.remove(room.name);
}

void RemoteObjects::write(Room& room, ObjectEvent event)
{
    // Noted before sending, while the event still has its value. A message has a method for its
    // name, not a slot, and is left out.
    if (room.isRead && event.kind != ObjectEvent::Message)
        room.content.expect(event.name, event.value);
    send(room, std::move(event));
}

void RemoteObjects::send(const Room& room, ObjectEvent event)
{
    m_link->send(writeObjectMessage({room.name, room.version, true, {std::move(event)}}, m_link->encoding));
}

void RemoteObjects::take(const MessageView& bytes)
{
    ObjectMessageReader message(bytes);
    const auto room = message ? m_rooms.value(message.head().object) : nullptr;
    if (!room)
        return;
    // A listener may let go of the last owner, and forgetUnused() still runs afterwards. The room
    // is held by its own shared pointer.
    const auto self = shared_from_this();
    room->version = message.head().version;
    const bool isRefused = message.has(ObjectEvent::Status);
    const bool isAnswer = room->answersDue > 0 && (isRefused || message.has(ObjectEvent::UseSuccess));
    if (isRefused)
        qWarning("The server refuses a shared object: %s", qPrintable(room->name));
    // Only the last answer due begins the room. After Use, Release and Use in a hurry two are due:
    // the first brings the count to 1 and is passed over, the second brings it to 0. A refusal
    // uses up an answer as well, but begins nothing.
    if (isAnswer && --room->answersDue == 0 && !isRefused)
        begin(*room, message);
    else if (room->isOpen && room->isRead)
        change(*room, message);
    forgetUnused(*room);
}

void RemoteObjects::begin(Room& room, ObjectMessageReader& message)
{
    room.isOpen = true;
    // Without kept content the handles still begin, with an empty list, so that their early writes
    // go out.
    const Sync first{true, room.isRead ? room.content.fill(message) : std::vector<SlotChange>()};
    tell(room, [&](Handle& handle) { handle.begin(first); });
}

void RemoteObjects::change(Room& room, ObjectMessageReader& message)
{
    Sync sync;
    std::vector<ObjectEvent> calls;
    // Changes of the whole message are gathered into one report, and calls wait until after it, so
    // a method that is called finds all slots of its message set.
    for (ObjectEvent event; message.next(event); event = {}) {
        if (event.kind == ObjectEvent::Message)
            calls.push_back(std::move(event));
        else
            room.content.apply(std::move(event), sync.changes);
    }
    if (!sync.changes.empty())
        tell(room, [&](Handle& handle) { handle.report(sync); });
    for (const auto& call : calls)
        tell(room, [&](Handle& handle) { handle.report(call); });
}

template <class Function>
void RemoteObjects::tell(Room& room, Function function)
{
    const int last = room.opened; // a later one may lie where one has gone
    // Goes through a copy, since listeners may open and close handles, and looks each up again
    // before using it. If two were opened and a third takes the memory of the first, its pointer
    // is found, but 3 > 2 keeps it out. The link is asked each time, because a listener may have
    // closed it.
    for (Handle* handle : std::vector(room.handles)) {
        const bool isThere =
            std::find(room.handles.begin(), room.handles.end(), handle) != room.handles.end();
        if (isThere && handle->number() <= last && m_link->isOpen())
            function(*handle);
    }
}

} // namespace rtmp
