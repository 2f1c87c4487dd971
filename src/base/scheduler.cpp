#include "base/scheduler.h"

#include <QCoreApplication>
#include <QScopeGuard>

struct Timer::Job
{
    Scheduler::Task task;
    Scheduler::Duration interval{0};
    bool repeats = false;
    bool cancelled = false;
};

Timer& Timer::operator=(Timer&& other) noexcept
{
    if (this != &other) {
        cancel();
        m_job = std::move(other.m_job);
    }
    return *this;
}

void Timer::cancel()
{
    // The task may own this very timer, so the job leaves first and is emptied afterwards.
    if (const auto job = std::move(m_job)) {
        job->cancelled = true;
        const auto task = std::exchange(job->task, {});
    }
}

bool Timer::active() const { return m_job && !m_job->cancelled; }

void Scheduler::forgetAll()
{
    while (!m_queue.empty()) {
        const auto job = m_queue.begin()->second;
        m_queue.erase(m_queue.begin());
        job->cancelled = true;
        const auto task = std::exchange(job->task, {});
    }
}

std::shared_ptr<Timer::Job> Scheduler::enqueue(Duration delay, Duration interval, Task task)
{
    auto job = std::make_shared<Timer::Job>();
    job->task = std::move(task);
    job->interval = interval;
    m_queue.emplace(now() + std::max(delay, Duration::zero()), job);
    rearm();
    return job;
}

Timer Scheduler::after(Duration delay, Task task) { return Timer(enqueue(delay, 0ms, std::move(task))); }

Timer Scheduler::every(Duration interval, Task task)
{
    auto job = enqueue(interval, std::max(interval, Duration(1)), std::move(task));
    job->repeats = true;
    return Timer(std::move(job));
}

void Scheduler::post(Task task) { enqueue(0ms, 0ms, std::move(task)); }

void Scheduler::dropCancelled()
{
    while (!m_queue.empty() && m_queue.begin()->second->cancelled)
        m_queue.erase(m_queue.begin());
}

bool Scheduler::hasWork()
{
    dropCancelled();
    return !m_queue.empty();
}

Scheduler::Duration Scheduler::nextDue()
{
    dropCancelled();
    return m_queue.begin()->first;
}

bool Scheduler::runNext(Duration until)
{
    if (!hasWork() || m_queue.begin()->first > until)
        return false;
    const auto due = m_queue.begin()->first;
    const auto job = m_queue.begin()->second;
    m_queue.erase(m_queue.begin());

    // What the task lets go with deleteLater() goes before the next one runs, as it would with a timer for
    // each: screens end before the objects that they show.
    const auto turn =
        qScopeGuard([] { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); });
    const Task task = std::exchange(job->task, {});
    if (!job->repeats) {
        job->cancelled = true;
        task();
        return true;
    }
    const auto repeat = qScopeGuard([&] { // also after an error
        if (job->cancelled)
            return;
        job->task = task;
        // After a pause of the whole program the missed ticks are not made up one by one.
        const auto next = due + job->interval;
        m_queue.emplace(next > now() ? next : now() + job->interval, job);
    });
    task();
    return true;
}

void ManualScheduler::advance(Duration time)
{
    const auto end = m_now + time;
    while (hasWork() && nextDue() <= end) {
        m_now = std::max(m_now, nextDue());
        runNext(m_now);
    }
    m_now = end;
}
