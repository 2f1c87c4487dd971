/*
 * Works out the state of a class from the wall clock and a few flags each time it is asked. An
 * ordinary class ends for good, while a permanent one loses its start and waits until `open` sets
 * a new one.
 */
#include "practice/server/lesson.h"

namespace practice {

Lesson::State Lesson::state() const
{
    if (m_plan.cancelled)
        return State::Cancelled;
    if (m_ended)
        return State::Over;
    // A permanent class past its length counts as waiting even before `endIfDue` has cleared its
    // start.
    if (!m_plan.start.isValid() || elapsed() < 0ms)
        return State::Waiting;
    if (elapsed() < length())
        return State::Live;
    if (m_plan.permanent)
        return State::Waiting;
    return m_held ? State::Over : State::NotHeld;
}

Scheduler::Duration Lesson::elapsed() const
{
    return m_plan.start.isValid() ? Scheduler::Duration(m_plan.start.msecsTo(m_scheduler.wallClock())) : 0ms;
}

void Lesson::open()
{
    // This must come first: a permanent class that ran out still has its old start and would not
    // get a new one.
    endIfDue();
    if (m_plan.permanent && !m_plan.start.isValid())
        m_plan.start = m_scheduler.wallClock();
}

void Lesson::endIfDue()
{
    if (m_plan.permanent && elapsed() >= length())
        end();
}

void Lesson::hold()
{
    constexpr auto ahead = 3s; // clients count whole seconds, so their class begins a little earlier
    if (elapsed() > -ahead && elapsed() < length())
        m_held = true;
}

std::chrono::minutes Lesson::allowance() const
{
    // Rounded down: 60 minutes less 90 seconds leaves 58.
    return std::chrono::floor<std::chrono::minutes>(m_plan.allowance - m_extension);
}

bool Lesson::extend(std::chrono::seconds more)
{
    if (more <= 0s || m_extension + more > m_plan.allowance || state() != State::Live)
        return false;
    m_extension += more;
    return true;
}

void Lesson::end()
{
    ++m_timesEnded;
    if (m_plan.permanent) {
        m_plan.start = {};
        m_extension = 0s;
    } else {
        m_ended = true;
    }
}

} // namespace practice
