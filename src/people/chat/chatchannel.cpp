#include "people/chat/chatchannel.h"

#include <algorithm>

namespace people {

void ChatChannel::open()
{
    m_isCurrent = false;
    m_object = m_link.sharedObject(m_name);
    if (m_object)
        m_object->onSync = [this](const rtmp::Sync& sync) { read(sync); };
}

void ChatChannel::close()
{
    m_isCurrent = false;
    m_object.reset();
}

void ChatChannel::read(const rtmp::Sync& sync)
{
    std::vector<ChatRecord> records;
    for (const auto& change : sync.changes) {
        const QString text = concerns(change.slot) ? m_object->value(change.slot).toText() : QString();
        if (text.isEmpty())
            continue;
        records.push_back(ChatRecord::read(text));
        records.back().isNew = std::exchange(m_read[change.slot], text) != text;
    }
    if (sync.first) {
        std::stable_sort(records.begin(), records.end(),
                         [](const ChatRecord& a, const ChatRecord& b) { return a.timeStamp < b.timeStamp; });
        m_isCurrent = true;
        onHistory(records);
        return;
    }
    for (const ChatRecord& record : records)
        onRecord(record);
}

} // namespace people
