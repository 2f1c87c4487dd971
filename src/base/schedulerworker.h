#pragma once

#include "base/eventloopscheduler.h"
#include "base/events.h"
#include "base/threadworker.h"

// Where a test drives the time there is no second thread: work has its turn like every other task.
class TurnWorker final : public Worker
{
public:
    explicit TurnWorker(Scheduler& scheduler) : m_scheduler(scheduler) {}
    void run(Task work, Task then) override
    {
        m_scheduler.post([life = m_life.watch(), work = std::move(work), then = std::move(then)] {
            if (life.expired())
                return;
            work();
            then();
        });
    }

private:
    Scheduler& m_scheduler;
    Lifetime m_life;
};

inline std::unique_ptr<Worker> workerFor(Scheduler& scheduler)
{
    if (dynamic_cast<EventLoopScheduler*>(&scheduler))
        return std::make_unique<ThreadWorker>();
    return std::make_unique<TurnWorker>(scheduler);
}
