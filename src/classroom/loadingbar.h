#pragma once

#include "base/scheduler.h"

// A bar that grows ever faster and stops just before its end: nobody knows how long a class takes to load.
class LoadingBar
{
public:
    static constexpr double almost = 220, full = 230;

    LoadingBar(Scheduler& scheduler, std::function<void()> changed)
        : m_scheduler(scheduler), m_changed(std::move(changed))
    {}

    void grow(); // in a moment, and from the width that it has then
    void fill();
    void stop();
    double width() const { return m_width; }

private:
    void step();

    Scheduler& m_scheduler;
    const std::function<void()> m_changed;
    double m_width = 0;
    double m_step = 0;
    Timer m_start, m_tick;
};
