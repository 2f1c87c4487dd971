/*
 * Imitates a server's shared objects in memory. All handles of one name share a Room with the
 * current content, while each handle keeps its own copy of what it has been told. Writes go
 * through the scheduler, change the room and are then reported to its handles, the writer
 * included. Handles are told through copies of the callbacks and of the handle list, since a
 * callback may close any handle.
 */
#include "rtmp/sharedobject.h"

#include <algorithm>

namespace rtmp {

struct MemoryObjects::Room
{
    class Handle;
    QString name;
    QStringList order;
    QHash<QString, Value> content;
    // Only handles that have reached their first event; the destructor takes them out again.
    std::vector<Handle*> handles;

    void change(const std::vector<Write>& writes, const Handle* writer);
    template <class Function>
    void tell(Function function); // each handle that is open now and still open at its turn
};

class MemoryObjects::Room::Handle final : public SharedObject
{
public:
    Handle(Scheduler& scheduler, std::shared_ptr<Room> room, Line isAlive)
        : m_scheduler(scheduler), m_room(std::move(room)), m_isAlive(std::move(isAlive))
    {
        // Changes made before this runs are not reported singly, as the handle isn't in the list
        // yet; they are part of the content it finds here.
        m_first = scheduler.after(0ms, [this] {
            Sync sync{true, {}};
            for (const auto& slot : m_room->order) {
                m_seen.insert(slot, m_room->content.value(slot));
                sync.changes.push_back({slot, SlotChange::Changed});
            }
            m_order = m_room->order;
            m_room->handles.push_back(this);
            // Handed on before the report, because the report may destroy this handle.
            for (const auto& write : std::exchange(m_early, {}))
                m_scheduler.post(write);
            report(sync);
        });
    }
    ~Handle() override { std::erase(m_room->handles, this); }

    const QString& name() const override { return m_room->name; }
    Value value(const QString& slot) const override { return m_seen.value(slot); }
    QStringList slotNames() const override { return m_order; }
    void set(const QString& slot, const Value& value) override
    {
        write([room = m_room, slot, value, this] { room->change({{slot, value}}, this); }); // only compared
    }
    void remove(const QString& slot) override
    {
        // Needs no writer: a slot that goes is reported as Removed to everybody, whoever wrote it.
        write([room = m_room, slot] { room->change({{slot, {}}}, nullptr); });
    }
    void send(const QString& method, const ValueList& arguments) override
    {
        write([room = m_room, method, arguments] {
            room->tell([&](Handle& handle) {
                if (const auto report = handle.onMessage; report && *handle.m_isAlive)
                    report(method, arguments);
            });
        });
    }

    // Brings the handle's copy up to date before reporting. Slots that aren't told are left out,
    // so value() keeps the old state; if none is told, an event without changes still comes.
    void take(const std::vector<Write>& writes, bool own)
    {
        Sync sync;
        for (const auto& [slot, value, isTold] : writes) {
            if (!isTold)
                continue;
            const bool isGone = value.isUndefined();
            if (isGone) {
                m_seen.remove(slot);
                m_order.removeAll(slot);
            } else {
                // An overwritten slot keeps its position. With a, b in order, setting a leaves a,
                // b, but removing and setting it again gives b, a.
                if (!m_seen.contains(slot))
                    m_order.append(slot);
                m_seen.insert(slot, value);
            }
            sync.changes.push_back({slot, isGone ? SlotChange::Removed
                                          : own  ? SlotChange::Accepted
                                                 : SlotChange::Changed});
        }
        report(sync);
    }

private:
    void write(Scheduler::Task task)
    {
        if (!*m_isAlive)
            return;
        // Before the first event writes are kept back, so that their results can't come ahead of
        // the full content.
        if (m_first.active())
            m_early.push_back(std::move(task));
        else
            m_scheduler.post(std::move(task));
    }
    void report(const Sync& sync)
    {
        if (const auto report = onSync; report && *m_isAlive)
            report(sync);
    }

    Scheduler& m_scheduler;
    std::shared_ptr<Room> m_room;
    Line m_isAlive;
    QStringList m_order;
    // What this handle has been told, which can lag behind the room's content.
    QHash<QString, Value> m_seen;
    std::vector<Scheduler::Task> m_early;
    Timer m_first;
};

template <class Function>
void MemoryObjects::Room::tell(Function function)
{
    // Walks a copy, as callbacks may change the list. The search skips handles destroyed
    // meanwhile, by comparing pointers without following them.
    for (Handle* handle : std::vector(handles)) {
        if (std::find(handles.begin(), handles.end(), handle) != handles.end())
            function(*handle);
    }
}

void MemoryObjects::Room::change(const std::vector<Write>& writes, const Handle* writer)
{
    for (const auto& [slot, value, isTold] : writes) {
        if (value.isUndefined()) {
            content.remove(slot);
            order.removeAll(slot);
        } else {
            if (!content.contains(slot))
                order.append(slot);
            content.insert(slot, value);
        }
    }
    // Only after all writes are in, so a callback that looks into the room finds the final
    // content.
    tell([&](Handle& handle) { handle.take(writes, &handle == writer); });
}

MemoryObjects::MemoryObjects(Scheduler& scheduler) : m_scheduler(scheduler) {}
MemoryObjects::~MemoryObjects() = default;

std::unique_ptr<SharedObject> MemoryObjects::open(const QString& name, const Line& isAlive)
{
    // The map keeps the room, so its content stays after the last handle has closed.
    auto& room = m_rooms[name];
    if (!room) {
        room = std::make_shared<Room>();
        room->name = name;
    }
    return std::make_unique<Room::Handle>(m_scheduler, room, isAlive);
}

Value MemoryObjects::value(const QString& name, const QString& slot) const
{
    // Looks up without creating a room for an unknown name, as operator[] would.
    const auto room = m_rooms.value(name);
    return room ? room->content.value(slot) : Value();
}

void MemoryObjects::set(const QString& name, const std::vector<Write>& writes)
{
    // Only makes sure that the room exists. The handle goes at once, before it could join the
    // room's list.
    open(name);
    m_rooms.value(name)->change(writes, nullptr);
}

} // namespace rtmp
