#pragma once

#include "base/scheduler.h"

#include <algorithm>
#include <utility>

// How long to wait before something that failed is asked for again by itself. After a short trouble it comes
// soon, and a host that stays away isn't troubled all the time.
class GrowingPause
{
public:
    Scheduler::Duration next() { return std::exchange(m_next, std::min(2 * m_next, longest)); }
    void restart() { m_next = first; } // it has come

private:
    static constexpr Scheduler::Duration first = 2s, longest = 1min;
    Scheduler::Duration m_next = first;
};
