#pragma once

#include "base/scheduler.h"

#include <optional>

namespace recording {

// Tells how far a recording has been played. It runs at the speed of time; while streams are heard it goes
// with them, so that what is written stays with what is said.
class RecordingClock
{
public:
    using Time = Scheduler::Duration;
    static constexpr Time tick = 20ms;

    explicit RecordingClock(const Scheduler& scheduler) : m_scheduler(scheduler) {}

    Time time() const { return m_time; }
    void set(Time time) { m_time = time; }
    void start() { m_lastTick = m_scheduler.now(); } // after a rest, which doesn't count
    void run(std::optional<Time> streams);           // one tick on

private:
    const Scheduler& m_scheduler;
    Time m_time{0};
    Time m_lastTick{0};
};

} // namespace recording
