#pragma once

#include "rtmp/sharedobject.h"

#include <deque>

namespace mediaplayer {

// Writes to a shared object, 20 times in a second at most. Each goes out by itself, since older clients look
// at the first change of an event only.
class PacedWrites
{
public:
    PacedWrites(Scheduler& scheduler, rtmp::SharedObject& object) : m_scheduler(scheduler), m_object(object)
    {}
    void set(const QString& slot, const QString& value);

private:
    void send();

    Scheduler& m_scheduler;
    rtmp::SharedObject& m_object;
    std::deque<std::pair<QString, QString>> m_waiting;
    std::deque<Scheduler::Duration> m_sent; // the last ones, by their time
    Timer m_next;
};

} // namespace mediaplayer
