/*
 * Works out the time of the class in milliseconds, with the fraction taken from the wall clock.
 */
#include "session/classtime.h"

double ClassTime::timeInMilliSec() const
{
    const int fraction = m_scheduler.wallClock().time().msec();
    // While waiting, 40 of 100 seconds and a fraction of 250 give -59750.
    return (m_classIsOn ? m_elapsedSeconds : m_elapsedSeconds - m_waitSeconds) * 1000 + fraction;
}
