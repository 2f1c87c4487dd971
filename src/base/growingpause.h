#pragma once

#include "base/scheduler.h"

#include <algorithm>
#include <utility>

// How long to wait before something that failed is asked for again by itself. After a short trouble it comes
// soon, and a host that stays away isn't troubled all the time.
class GrowingPause
{
public:
    explicit GrowingPause(Scheduler::Duration first = 2s, Scheduler::Duration longest = 15s)
        : m_first(first), m_longest(longest)
    {}
    Scheduler::Duration next() { return std::exchange(m_next, std::min(2 * m_next, m_longest)); }
    void restart() { m_next = m_first; } // it has come

private:
    Scheduler::Duration m_first, m_longest, m_next = m_first;
};
