#pragma once

#include "base/worker.h"

#include <QObject>
#include <QThreadPool>

// With a thread of its own.
class ThreadWorker final : public QObject, public Worker
{
public:
    ThreadWorker() { m_thread.setMaxThreadCount(1); }
    ~ThreadWorker() override
    {
        m_thread.clear();
        m_thread.waitForDone();
    }
    void run(Task work, Task then) override
    {
        m_thread.start([this, work = std::move(work), then = std::move(then)] {
            work();
            QMetaObject::invokeMethod(this, then, Qt::QueuedConnection);
        });
    }

private:
    QThreadPool m_thread;
};
