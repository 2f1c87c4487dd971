#pragma once

#include "base/events.h"
#include "base/worker.h"

#include <QCoreApplication>
#include <QThreadPool>
#include <unistd.h>

// With a thread of its own.
class ThreadWorker final : public Worker
{
public:
    ThreadWorker() { m_thread->setMaxThreadCount(1); }
    // What it is doing may take long, and nobody waits for it any more.
    ~ThreadWorker() override
    {
        m_thread->clear();
        m_thread->moveToThread(nullptr);
        QThreadPool::globalInstance()->start([thread = m_thread] { delete thread; });
    }
    void run(Task work, Task then) override
    {
        m_thread->start([life = m_life.watch(), work = std::move(work), then = std::move(then)] {
            // Where there are few cores, what people see and hear goes first.
            [[maybe_unused]] thread_local const int niceness = ::nice(10); // of this thread alone
            work();
            QMetaObject::invokeMethod(
                qApp,
                [=] {
                    if (!life.expired())
                        then();
                },
                Qt::QueuedConnection);
        });
    }

private:
    Lifetime m_life;
    QThreadPool* const m_thread = new QThreadPool;
};
