#pragma once

#include "base/scheduler.h"

// Follows what others do: at once, and whatever else comes in the same turn of the event loop together at its
// end. Whoever sends thousands of changes costs the time of one or two. The owner's `follow` may end it.
class OnceATurn
{
public:
    OnceATurn(Scheduler& scheduler, Scheduler::Task follow)
        : m_scheduler(scheduler), m_follow(std::move(follow))
    {}

    void ask()
    {
        if (m_turn.active()) {
            m_isAsked = true;
            return;
        }
        m_turn = m_scheduler.after(0ms, [this] {
            if (std::exchange(m_isAsked, false))
                ask();
        });
        const Scheduler::Task follow = m_follow;
        follow();
    }

private:
    Scheduler& m_scheduler;
    Scheduler::Task m_follow;
    bool m_isAsked = false;
    Timer m_turn;
};
