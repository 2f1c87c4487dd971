#include "rtmp/objectcontent.h"

namespace rtmp {

const Value& ObjectContent::value(const QString& slot) const
{
    static const Value nothing;
    const auto place = m_places.constFind(slot);
    return place == m_places.constEnd() ? nothing : m_content[*place].value;
}

QStringList ObjectContent::slotNames() const
{
    QStringList names;
    names.reserve(m_places.size());
    for (const auto& slot : m_content) {
        if (slot.isThere)
            names.append(slot.name);
    }
    return names;
}

std::vector<SlotChange> ObjectContent::everything() const
{
    std::vector<SlotChange> changes;
    changes.reserve(size_t(m_places.size()));
    for (const auto& slot : m_content) {
        if (slot.isThere)
            changes.push_back({slot.name, SlotChange::Changed});
    }
    return changes;
}

void ObjectContent::expect(const QString& slot, const Value& written)
{
    m_written[slot].waiting.push_back(written);
}

// A tab can bring a hundred thousand slots, so each is read and put in its place while its text is at hand.
void ObjectContent::fill(ObjectMessageReader& first)
{
    clear();
    m_content.reserve(first.count());
    m_places.reserve(qsizetype(first.count()));
    while (auto event = first.next()) {
        if (event->kind == ObjectEvent::Change)
            set(std::move(event->name), std::move(event->value));
        else if (event->kind == ObjectEvent::Remove)
            remove(event->name);
        else if (event->kind == ObjectEvent::Clear)
            clear();
    }
}

void ObjectContent::clear()
{
    m_content.clear();
    m_places.clear();
    m_written.clear();
}

// A server refuses a write by telling the writer what the slot holds, as before.
void ObjectContent::apply(ObjectEvent event, std::vector<SlotChange>& changes)
{
    const QString& slot = event.name;
    switch (event.kind) {
    case ObjectEvent::Change: {
        const auto place = m_places.constFind(slot);
        const bool isNew = place == m_places.constEnd();
        if ((isNew ? event.value.isUndefined() : m_content[*place].value == event.value) && refuse(slot)) {
            changes.push_back({slot, SlotChange::Refused});
            break;
        }
        set(slot, std::move(event.value));
        changes.push_back({slot, SlotChange::Changed});
        break;
    }
    case ObjectEvent::Success:
        if (auto written = takeWritten(slot))
            set(slot, std::move(*written));
        changes.push_back({slot, SlotChange::Accepted});
        break;
    case ObjectEvent::Remove:
        if (isRemoving(slot))
            takeWritten(slot);
        else if (!m_places.contains(slot) && refuse(slot)) {
            changes.push_back({slot, SlotChange::Refused});
            break;
        }
        remove(slot);
        changes.push_back({slot, SlotChange::Removed});
        break;
    case ObjectEvent::Clear:
        for (const auto& name : slotNames())
            changes.push_back({name, SlotChange::Removed});
        m_content.clear();
        m_places.clear();
        break;
    default:
        break;
    }
}

void ObjectContent::set(QString slot, Value value)
{
    const auto known = m_places.size();
    size_t& place = m_places[slot];
    if (m_places.size() == known) {
        m_content[place].value = std::move(value);
        return;
    }
    place = m_content.size();
    m_content.push_back({std::move(slot), std::move(value)}); // the text stays where it is
}

void ObjectContent::remove(const QString& slot)
{
    const auto place = m_places.constFind(slot);
    if (place == m_places.constEnd())
        return;
    const size_t index = *place;
    m_places.erase(place);
    m_content[index] = {{}, {}, false};
    if (m_content.size() < 2 * size_t(m_places.size()) + 16)
        return;
    std::erase_if(m_content, [](const Slot& empty) { return !empty.isThere; });
    for (size_t i = 0; i < m_content.size(); ++i)
        m_places[m_content[i].name] = i;
}

bool ObjectContent::isRemoving(const QString& slot) const
{
    const auto written = m_written.constFind(slot);
    return written != m_written.constEnd() && !written->waiting.empty() &&
           written->waiting.front().isUndefined();
}

bool ObjectContent::refuse(const QString& slot)
{
    const auto written = m_written.find(slot);
    if (written == m_written.end() || written->waiting.empty())
        return false;
    written->refused = std::move(written->waiting.front());
    written->waiting.pop_front();
    return true;
}

std::optional<Value> ObjectContent::takeWritten(const QString& slot)
{
    const auto written = m_written.find(slot);
    if (written == m_written.end())
        return {};
    auto value = std::exchange(written->refused, {});
    if (!written->waiting.empty()) {
        value = std::move(written->waiting.front());
        written->waiting.pop_front();
    }
    if (written->waiting.empty())
        m_written.erase(written);
    return value;
}

} // namespace rtmp
