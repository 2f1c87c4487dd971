#pragma once

#include "base/value.h"

namespace rtmp {

// The slots of a shared object by name, in the order in which they came. There can be a hundred thousand,
// with their texts all over the memory, so a search looks at no other slot's text.
class SlotTable
{
public:
    size_t size() const { return m_size; }
    const Value* find(const QString& name) const;
    void set(QString name, Value value);
    void remove(const QString& name);

    // For many slots: add() puts each down without a search, and findPlaces() then makes all of them known.
    // The places stay in the cache only while no texts are read in between.
    void reserve(size_t count);
    void add(QString&& name, Value&& value);
    void findPlaces();

    template <class Function>
    void forEachName(Function function) const
    {
        for (const Slot& slot : m_slots) {
            if (slot.isThere)
                function(slot.name);
        }
    }

private:
    struct Slot
    {
        QString name;
        Value value;
        bool isThere = true; // a removed one stays until the room is needed
    };
    static constexpr quint32 nowhere = 0xffffffff;
    size_t seek(const QString& name, quint32 hash) const; // its place, or the free one where it belongs
    void drop(quint32 index);
    void forgetRemoved();

    std::vector<Slot> m_slots;
    std::vector<quint32> m_hashes;                   // of the slots' names
    std::vector<quint32> m_places{nowhere, nowhere}; // a power of two, at least half of them free
    size_t m_placed = 0;                             // slots that have been given their place
    size_t m_size = 0;
};

} // namespace rtmp
