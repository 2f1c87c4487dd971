#pragma once

#include "base/scheduler.h"

// The time of the class, as the clock counts it and as every shared record, stream name and log line is
// stamped with it. One for the program: the last values stay when a class is left.
class ClassTime
{
public:
    explicit ClassTime(const Scheduler& scheduler) : m_scheduler(scheduler) {}

    // Seconds counted since the class began, or while it waits since the clock was started; NaN before the
    // first one.
    double timeElapsedInSeconds() const { return m_elapsed; }
    // Milliseconds since the class began; negative while it waits.
    double timeInMilliSec() const;
    // The same for every client, also in a class that never ends: the server sends it.
    double permaElapsedTimeInMilliSec() const { return m_permanent; }

    int minutesLeft = 0;
    int alertIndex = 1; // the choice in the extension pop-up
    QString alertVal;

private:
    friend class TimerContainer;
    const Scheduler& m_scheduler;
    double m_elapsed = std::numeric_limits<double>::quiet_NaN();
    double m_permanent = 0;
    double m_waitSeconds = 0;
    bool m_classIsOn = false;
};
