#pragma once

#include "base/scheduler.h"
#include "practice/board/boardstorage.h"
#include "rtmp/peer.h"

#include <QHash>

namespace practice {

// The shared objects of one class: what they hold, and who has opened them. They stay while the class exists.
class SharedObjects
{
public:
    using Peer = rtmp::Peer;
    using Change = BoardUpdate::Slot;

    // Says whether this peer may write this slot. `before` is undefined when there is no such slot yet; an
    // undefined value stands for a removal.
    using Rule = std::function<bool(const Peer&, const QString& object, const QString& slot,
                                    const Value& before, const Value& value)>;
    // Says whether this peer may know of this slot.
    using Sight = std::function<bool(const Peer&, const QString& object, const QString& slot)>;
    SharedObjects(Scheduler& scheduler, const Habits& habits, Rule mayWrite, Sight maySee)
        : m_scheduler(scheduler), m_habits(habits), m_mayWrite(std::move(mayWrite)),
          m_maySee(std::move(maySee))
    {}

    void take(Peer& from, const rtmp::ObjectMessage& message);
    void forget(const Peer& peer); // it is gone

    // What the server itself writes: one message with all changes for each client that has opened the object.
    void change(const QString& object, const std::vector<Change>& changes);
    void apply(const BoardUpdates& updates);
    void clear(const QString& object, const QString& except = {}); // a slot that stays
    Value value(const QString& object, const QString& slot) const;
    Value newest(const QString& object) const; // what was written last

private:
    struct Slot
    {
        Value value;
        quint64 place = 0;
        qsizetype size = 0;
    };
    struct Object
    {
        QHash<QString, Slot> content;
        quint64 lastPlace = 0;
        quint32 version = 0;
        qsizetype size = 0;
        std::vector<Peer*> users;
    };
    Object* object(const QString& name);
    void use(Object& object, const QString& name, Peer& peer);
    void open(Object& object, const QString& name, Peer& peer);
    void tellAll(const Object& object, const QString& name, Peer& peer, bool isOpening) const;
    void write(Object& object, const QString& name, const rtmp::ObjectEvent& event, Peer& writer);
    bool store(Object& object, const QString& slot, const Value& value, qsizetype room);

    Scheduler& m_scheduler;
    const Habits& m_habits;
    Rule m_mayWrite;
    Sight m_maySee;
    QHash<QString, std::shared_ptr<Object>> m_objects;
    qsizetype m_size = 0; // of all objects together
    struct Patient        // somebody who has asked for an object and hasn't got it yet
    {
        const Peer* peer;
        Timer served;
    };
    std::vector<Patient> m_patient;
};

} // namespace practice
