#include "base/eventloopscheduler.h"

#include <QScopeGuard>

EventLoopScheduler::EventLoopScheduler()
{
    m_clock.start();
    m_wake.setSingleShot(true);
    m_wake.setTimerType(Qt::PreciseTimer);
    connect(&m_wake, &QTimer::timeout, this, &EventLoopScheduler::run);
}

void EventLoopScheduler::rearm()
{
    if (m_running || !hasWork())
        return;
    const auto wait = std::max(nextDue() - now(), Duration::zero());
    m_wake.start(wait);
}

void EventLoopScheduler::run()
{
    // Work that falls due meanwhile waits for the next turn, so that input and painting are never starved.
    const auto until = now();
    m_running = true;
    // Also when a task fails: an error that nobody caught must not stop the time.
    const auto goOn = qScopeGuard([this] {
        m_running = false;
        rearm();
    });
    while (runNext(until)) {
        if (now() - until > 2 * frame)
            break;
    }
}
