#include "rtmp/objectcontent.h"

namespace rtmp {

const Value& ObjectContent::value(const QString& slot) const
{
    static const Value nothing;
    const Value* const known = m_content.find(slot);
    return known ? *known : nothing;
}

QStringList ObjectContent::slotNames() const
{
    QStringList names;
    names.reserve(qsizetype(m_content.size()));
    m_content.forEachName([&](const QString& name) { names.append(name); });
    return names;
}

std::vector<SlotChange> ObjectContent::everything() const
{
    std::vector<SlotChange> changes;
    changes.reserve(m_content.size());
    m_content.forEachName([&](const QString& name) { changes.push_back({name, SlotChange::Changed}); });
    return changes;
}

void ObjectContent::expect(const QString& slot, const Value& written)
{
    m_written[slot].waiting.push_back(written);
}

std::vector<SlotChange> ObjectContent::fill(ObjectMessageReader& first)
{
    clear();
    std::vector<SlotChange> changes;
    changes.reserve(first.count());
    m_content.reserve(first.count());
    for (ObjectEvent event; first.next(event);) {
        if (event.kind == ObjectEvent::Change) {
            changes.push_back({event.name, SlotChange::Changed});
            m_content.add(std::move(event.name), std::move(event.value));
        } else if (event.kind == ObjectEvent::Remove) {
            m_content.findPlaces();
            m_content.remove(event.name);
        } else if (event.kind == ObjectEvent::Clear)
            m_content = {};
    }
    m_content.findPlaces();
    const bool isAllThere = changes.size() == m_content.size(); // each told once, and none removed again
    return isAllThere ? std::move(changes) : everything();
}

void ObjectContent::clear()
{
    m_content = {};
    m_written.clear();
}

// A server refuses a write by telling the writer what the slot holds, as before.
void ObjectContent::apply(ObjectEvent event, std::vector<SlotChange>& changes)
{
    const QString& slot = event.name;
    switch (event.kind) {
    case ObjectEvent::Change: {
        if (value(slot) == event.value && refuse(slot)) {
            changes.push_back({slot, SlotChange::Refused});
            break;
        }
        m_content.set(slot, std::move(event.value));
        changes.push_back({slot, SlotChange::Changed});
        break;
    }
    case ObjectEvent::Success:
        if (auto written = takeWritten(slot))
            m_content.set(slot, std::move(*written));
        changes.push_back({slot, SlotChange::Accepted});
        break;
    case ObjectEvent::Remove:
        if (isRemoving(slot))
            takeWritten(slot);
        else if (!m_content.find(slot) && refuse(slot)) {
            changes.push_back({slot, SlotChange::Refused});
            break;
        }
        m_content.remove(slot);
        changes.push_back({slot, SlotChange::Removed});
        break;
    case ObjectEvent::Clear:
        for (const auto& name : slotNames())
            changes.push_back({name, SlotChange::Removed});
        m_content = {};
        break;
    default:
        break;
    }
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
