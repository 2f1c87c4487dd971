#pragma once

#include "base/scheduler.h"

#include <QElapsedTimer>
#include <QObject>
#include <QTimer>

// The scheduler of the running program, on the event loop of the thread that makes it.
class EventLoopScheduler final : public QObject, public Scheduler
{
public:
    EventLoopScheduler();
    ~EventLoopScheduler() override { forgetAll(); }

    Duration now() const override { return Duration(m_clock.elapsed()); }
    QDateTime wallClock() const override { return QDateTime::currentDateTimeUtc(); }

private:
    void rearm() override;
    void run();

    QElapsedTimer m_clock;
    QTimer m_wake;
    bool m_running = false;
};
