#include "recording/screen/recordingclock.h"

#include <algorithm>

namespace recording {

void RecordingClock::run(std::optional<Time> streams)
{
    constexpr Time longestStep = 100ms; // after a standstill of the whole program nothing is skipped
    const Time passed = std::min(m_scheduler.now() - m_lastTick, longestStep);
    m_lastTick = m_scheduler.now();
    // A stream begins at the picture before the moment that it was asked for. What has been shown waits for
    // it instead of happening twice.
    m_time = streams ? std::max(m_time, *streams) : m_time + passed;
}

} // namespace recording
