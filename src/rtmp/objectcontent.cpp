#include "rtmp/objectcontent.h"

#include <algorithm>

namespace rtmp {

const Value& ObjectContent::value(const QString& slot) const
{
    static const Value nothing;
    const auto found = m_content.constFind(slot);
    return found == m_content.constEnd() ? nothing : found->value;
}

QStringList ObjectContent::slotNames() const
{
    std::vector<std::pair<quint64, QString>> places;
    places.reserve(size_t(m_content.size()));
    for (auto i = m_content.constBegin(); i != m_content.constEnd(); ++i)
        places.emplace_back(i->place, i.key());
    std::sort(places.begin(), places.end());
    QStringList names;
    names.reserve(m_content.size());
    for (auto& place : places)
        names.append(std::move(place.second));
    return names;
}

std::vector<SlotChange> ObjectContent::everything() const
{
    std::vector<SlotChange> changes;
    changes.reserve(size_t(m_content.size()));
    for (const auto& slot : slotNames())
        changes.push_back({slot, SlotChange::Changed});
    return changes;
}

void ObjectContent::expect(const QString& slot, const Value& written)
{
    m_written[slot].waiting.push_back(written);
}

void ObjectContent::clear()
{
    m_content.clear();
    m_written.clear();
}

// A server refuses a write by telling the writer what the slot holds, as before.
void ObjectContent::apply(const ObjectEvent& event, std::vector<SlotChange>& changes)
{
    const QString& slot = event.name;
    switch (event.kind) {
    case ObjectEvent::Change:
        if (value(slot) == event.value && refuse(slot)) {
            changes.push_back({slot, SlotChange::Refused});
            break;
        }
        set(slot, event.value);
        changes.push_back({slot, SlotChange::Changed});
        break;
    case ObjectEvent::Success:
        if (const auto written = takeWritten(slot))
            set(slot, *written);
        changes.push_back({slot, SlotChange::Accepted});
        break;
    case ObjectEvent::Remove:
        if (isRemoving(slot))
            takeWritten(slot);
        else if (!m_content.contains(slot) && refuse(slot)) {
            changes.push_back({slot, SlotChange::Refused});
            break;
        }
        m_content.remove(slot);
        changes.push_back({slot, SlotChange::Removed});
        break;
    case ObjectEvent::Clear:
        for (const auto& name : slotNames())
            changes.push_back({name, SlotChange::Removed});
        m_content.clear();
        break;
    default:
        break;
    }
}

void ObjectContent::set(const QString& slot, const Value& value)
{
    auto& known = m_content[slot];
    if (known.place == 0)
        known.place = ++m_lastPlace;
    known.value = value;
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
