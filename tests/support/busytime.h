#pragma once

#include "base/scheduler.h"

// Each look at the clock takes a while, as if the machine had much to do.
class BusyTime final : public Scheduler
{
public:
    ~BusyTime() override { forgetAll(); }
    void runTurn() // of an event loop: what falls due meanwhile has to wait
    {
        const Duration until = m_now += frame;
        while (runNext(until)) {
        }
    }
    Duration now() const override { return m_now += 10ms; }
    QDateTime wallClock() const override { return {}; }

private:
    void rearm() override {}
    mutable Duration m_now = 0ms;
};
