#include "mediaplayer/window/pacedwrites.h"

#include <algorithm>

namespace mediaplayer {

namespace {
constexpr size_t mostInASecond = 20;
}

void PacedWrites::set(const QString& slot, const QString& value)
{
    const auto same = std::ranges::find(m_waiting, slot, &std::pair<QString, QString>::first);
    if (same != m_waiting.end())
        same->second = value;
    else
        m_waiting.emplace_back(slot, value);
    send();
}

void PacedWrites::send()
{
    const auto now = m_scheduler.now();
    while (!m_sent.empty() && now - m_sent.front() >= 1s)
        m_sent.pop_front();
    while (!m_waiting.empty() && m_sent.size() < mostInASecond) {
        const auto [slot, value] = std::move(m_waiting.front());
        m_waiting.pop_front();
        m_sent.push_back(now);
        m_object.set(slot, value);
    }
    if (!m_waiting.empty())
        m_next = m_scheduler.after(m_sent.front() + 1s - now, [this] { send(); });
}

} // namespace mediaplayer
