#pragma once

#include "base/scheduler.h"

#include <optional>

namespace rtmp {

// Whether a line can't carry all that is sent through it, so that pictures are better left out. Bytes say
// little: what matters is how long they wait.
class LineWatch
{
public:
    bool isFull(Scheduler::Duration now, qint64 waitingBytes)
    {
        if (waitingBytes < little)
            m_busySince.reset();
        else if (!m_busySince)
            m_busySince = now;
        return m_busySince && now - *m_busySince > longestQueue;
    }

private:
    static constexpr auto longestQueue = 500ms;
    static constexpr qint64 little = 4 << 10;
    std::optional<Scheduler::Duration> m_busySince;
};

} // namespace rtmp
