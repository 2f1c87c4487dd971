#pragma once

#include "base/scheduler.h"

#include <QString>

// The time of the class, as the clock counts it and as every shared record, stream name and log line is
// stamped with it. One for the program: the last values stay when a class is left.
class ClassTime
{
public:
    explicit ClassTime(const Scheduler& scheduler) : m_scheduler(scheduler) {}

    // Since the class began, or since the wait for it did.
    double timeElapsedInSeconds() const { return m_elapsedSeconds; }
    double timeInMilliSec() const; // negative while the class waits
    // The server's own count, by which the class dates its records. It may have begun in an earlier meeting;
    // until the server tells it, this is the time since the start.
    double permaElapsedTimeInMilliSec() const { return sinceStart() + m_lead; }
    // Whoever comes later goes by the times that the others gave their records. One from beyond the present
    // was made up, and would count for ever. The clocks of a class are set once in a minute.
    bool hasHappened(double moment) const
    {
        return !m_isCountKnown || moment <= permaElapsedTimeInMilliSec() + 60'000;
    }

    // What the extension pop-up offers and what was chosen there.
    int minutesLeft = 0;
    int alertIndex = 1;
    QString alertVal;

private:
    friend class TimerContainer;
    double sinceStart() const { return double(m_scheduler.now().count()) - m_start; }

    const Scheduler& m_scheduler;
    double m_elapsedSeconds = 0;
    double m_waitSeconds = 0;    // from the start of the clock to the start of the class
    double m_start = 0;          // of the class, ms
    double m_lead = 0;           // of the server's count over the time since then
    bool m_isCountKnown = false; // told on this connection
    bool m_classIsOn = false;
};
