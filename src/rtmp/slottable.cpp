/*
 * A hash table that keeps insertion order. Slots are appended to one vector with their hashes
 * beside them, and m_places holds indices into it, searched linearly from the hash. Removed slots
 * stay as gaps until the table grows.
 */
#include "rtmp/slottable.h"

#include <bit>

namespace rtmp {

namespace {

// Qt's hash crowds names that differ only in their number, in either half. The product spreads them.
quint32 hashOf(const QString& name)
{
    return quint32(quint64(qHash(name, QHashSeed::globalSeed())) * 0x9e3779b97f4a7c15 >> 32);
}

} // namespace

// The pointer holds only until slots are added or removed.
const Value* SlotTable::find(const QString& name) const
{
    const quint32 index = m_places[seek(name, hashOf(name))];
    return index == nowhere ? nullptr : &m_slots[index].value;
}

void SlotTable::set(QString name, Value value)
{
    const quint32 index = m_places[seek(name, hashOf(name))];
    if (index != nowhere) {
        m_slots[index].value = std::move(value);
        return;
    }
    add(std::move(name), std::move(value));
    findPlaces();
}

void SlotTable::remove(const QString& name)
{
    const quint32 index = m_places[seek(name, hashOf(name))];
    if (index != nowhere)
        drop(index);
}

void SlotTable::reserve(size_t count)
{
    m_slots.reserve(count);
    m_hashes.reserve(count);
}

void SlotTable::add(QString&& name, Value&& value)
{
    m_hashes.push_back(hashOf(name));
    m_slots.push_back({std::move(name), std::move(value)});
    ++m_size;
}

void SlotTable::findPlaces()
{
    if (m_places.size() < 2 * m_slots.size()) {
        if (m_size < m_slots.size())
            forgetRemoved();
        // Two slots give 7, rounded up to 8 places; the fifth slot then gives 14 and so 16. All
        // slots are placed anew, since their indices may have changed.
        m_places.assign(std::bit_ceil(m_slots.size() * 5 / 2 + 2), nowhere);
        m_placed = 0;
    }
    for (; m_placed < m_slots.size(); ++m_placed) {
        quint32& place = m_places[seek(m_slots[m_placed].name, m_hashes[m_placed])];
        if (place != nowhere)
            drop(place); // added twice: the later one counts
        place = quint32(m_placed);
    }
}

void SlotTable::forgetRemoved()
{
    auto all = std::exchange(m_slots, {});
    m_hashes.clear();
    m_size = 0;
    for (Slot& slot : all) {
        if (slot.isThere)
            add(std::move(slot.name), std::move(slot.value));
    }
}

// Ends because free places always remain. A removed slot is passed over but doesn't stop the
// search, so names placed behind it are still found. Hashes are compared first to spare reading
// texts.
size_t SlotTable::seek(const QString& name, quint32 hash) const
{
    const size_t mask = m_places.size() - 1;
    for (size_t at = hash & mask;; at = (at + 1) & mask) {
        const quint32 index = m_places[at];
        if (index == nowhere)
            return at;
        if (m_hashes[index] == hash && m_slots[index].isThere && m_slots[index].name == name)
            return at;
    }
}

void SlotTable::drop(quint32 index)
{
    // Frees the name and value but keeps the entry, as m_places still holds its index.
    m_slots[index] = {{}, {}, false};
    --m_size;
}

} // namespace rtmp
