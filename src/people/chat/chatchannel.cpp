#include "people/chat/chatchannel.h"

#include <algorithm>
#include <ranges>

namespace people {

namespace {

constexpr qsizetype mostMessages = 30'000; // more than any class says: of a flood the newest are enough

} // namespace

void ChatChannel::open()
{
    m_object = m_link.sharedObject(m_name);
    if (m_object)
        m_object->onSync = [this](const rtmp::Sync& sync) { read(sync); };
}

void ChatChannel::close()
{
    m_object.reset();
}

QStringList ChatChannel::slotsToRead(const rtmp::Sync& sync) const
{
    QStringList found;
    for (const auto& change : sync.changes | std::views::reverse) {
        const bool hasRoom = found.size() < mostMessages || change.slot == statusSlot;
        if (hasRoom && concerns(change.slot))
            found.append(change.slot);
    }
    std::reverse(found.begin(), found.end());
    return found;
}

void ChatChannel::read(const rtmp::Sync& sync)
{
    std::vector<ChatRecord> records;
    for (const QString& slot : slotsToRead(sync)) {
        const QString text = m_object->value(slot).toText();
        if (text.isEmpty())
            continue;
        const bool isNew = std::exchange(m_read[slot], text) != text;
        if (!sync.first && !isNew && sync.changes.size() > 1)
            continue; // the server tells everything again
        records.push_back(ChatRecord::read(text));
        records.back().isNew = isNew;
    }
    if (sync.first) {
        std::stable_sort(records.begin(), records.end(),
                         [](const ChatRecord& a, const ChatRecord& b) { return a.timeStamp < b.timeStamp; });
        onHistory(records);
        return;
    }
    for (const ChatRecord& record : records)
        onRecord(record);
}

} // namespace people
