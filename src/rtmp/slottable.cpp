#include "rtmp/slottable.h"

#include <bit>
#include <limits>

namespace rtmp {

namespace {

// The upper half: the lower one is the same for many names that differ only in their number.
quint32 hashOf(const QString& name)
{
    return quint32(qHash(name, QHashSeed::globalSeed()) >> (std::numeric_limits<size_t>::digits - 32));
}

} // namespace

const Value* SlotTable::find(const QString& name) const
{
    const quint32 index = m_places[seek(name, hashOf(name))].index;
    return index == nowhere ? nullptr : &m_slots[index].value;
}

void SlotTable::set(QString name, Value value)
{
    const quint32 index = m_places[seek(name, hashOf(name))].index;
    if (index != nowhere) {
        m_slots[index].value = std::move(value);
        return;
    }
    add(std::move(name), std::move(value));
    findPlaces();
}

void SlotTable::remove(const QString& name)
{
    const quint32 index = m_places[seek(name, hashOf(name))].index;
    if (index != nowhere)
        drop(index);
}

void SlotTable::add(QString name, Value value)
{
    const quint32 hash = hashOf(name);
    m_slots.push_back({std::move(name), std::move(value), hash});
    ++m_size;
}

void SlotTable::findPlaces()
{
    if (m_places.size() < 2 * m_slots.size()) {
        std::erase_if(m_slots, [](const Slot& slot) { return !slot.isThere; });
        m_places.assign(std::bit_ceil(m_slots.size() * 5 / 2 + 2), {});
        m_placed = 0;
    }
    for (; m_placed < m_slots.size(); ++m_placed) {
        const Slot& slot = m_slots[m_placed];
        Place& place = m_places[seek(slot.name, slot.hash)];
        if (place.index != nowhere)
            drop(place.index); // added twice: the later one counts
        place = {slot.hash, quint32(m_placed)};
    }
}

size_t SlotTable::seek(const QString& name, quint32 hash) const
{
    const size_t mask = m_places.size() - 1;
    for (size_t at = hash & mask;; at = (at + 1) & mask) {
        const Place& place = m_places[at];
        if (place.index == nowhere)
            return at;
        if (place.hash != hash)
            continue;
        const Slot& slot = m_slots[place.index];
        if (slot.isThere && slot.name == name)
            return at;
    }
}

void SlotTable::drop(quint32 index)
{
    m_slots[index] = {{}, {}, 0, false};
    --m_size;
}

} // namespace rtmp
