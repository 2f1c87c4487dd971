#pragma once

#include "base/scheduler.h"

namespace rtmp {

// Whether a line can't carry all that is sent through it, so that pictures are better left out. Bytes say
// little: what matters is how long they wait.
class LineWatch
{
public:
    bool isFull(Scheduler::Duration now, qint64 waitingBytes)
    {
        if (waitingBytes < little)
            m_lastFree = now;
        return now - m_lastFree > longestQueue;
    }

private:
    static constexpr auto longestQueue = 500ms;
    static constexpr qint64 little = 4 << 10;
    Scheduler::Duration m_lastFree{0};
};

} // namespace rtmp
