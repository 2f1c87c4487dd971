#include "session/silencewatch.h"

#include "rtmp/connection.h"
#include "session/events.h"

void SilenceWatch::begin()
{
    if (!m_look.active())
        m_look = m_context.platform.scheduler.every(1s, [this] { look(); });
}

void SilenceWatch::look()
{
    constexpr int longest = 7; // as for the reports
    rtmp::Connection* const line = (m_context.*m_line)();
    const quint64 received = line ? line->bytesReceived() : 0;
    const bool isOver = std::exchange(m_received, received) != received || !line;
    const int before = std::exchange(m_silentSeconds, isOver ? 0 : m_silentSeconds + 1);
    if (!line)
        m_look.cancel();
    if (m_silentSeconds >= longest)
        line->doubt();
    if (m_silentSeconds == longest)
        m_context.layer.raise(session::ServerSilence{true});
    else if (isOver && before >= longest)
        m_context.layer.raise(session::ServerSilence{false});
}
