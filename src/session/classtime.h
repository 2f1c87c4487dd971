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
    double timeInMilliSec() const;                                    // negative while the class waits
    double permaElapsedTimeInMilliSec() const { return m_permanent; } // the server's own count
    // The same between two of its seconds, for what must be in step everywhere.
    double exactTimeInMilliSec() const { return m_told + double((m_scheduler.now() - m_toldAt).count()); }

    // What the extension pop-up offers and what was chosen there.
    int minutesLeft = 0;
    int alertIndex = 1;
    QString alertVal;

private:
    friend class TimerContainer;
    const Scheduler& m_scheduler;
    double m_elapsedSeconds = 0;
    double m_waitSeconds = 0; // from the start of the clock to the start of the class
    double m_permanent = 0;
    double m_told = 0; // by the server
    Scheduler::Duration m_toldAt{0};
    bool m_classIsOn = false;
};

// Whoever comes later goes by the times that the others gave their records. One from beyond the present was
// made up, and would count for ever. The clocks of a class are set once in a minute.
inline bool hasHappened(double moment, double present) { return moment <= present + 60'000; }
