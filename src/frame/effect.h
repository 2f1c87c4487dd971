#pragma once

#include "base/scheduler.h"

#include <QPointF>

// Carries a pair of numbers to a new value, softly and in the scheduler's time. Stopped halfway it counts as
// ended.
class Effect
{
public:
    using Apply = std::function<void(QPointF)>;
    Effect(Scheduler& scheduler, Scheduler::Duration duration, Apply apply, std::function<void()> ended);

    void play(QPointF from, QPointF to);
    void redirect(QPointF to); // of a running one: it ends elsewhere, at the same time
    void stop();
    bool isPlaying() const { return m_tick.active(); }

private:
    void step();

    Scheduler& m_scheduler;
    const Scheduler::Duration m_duration;
    const Apply m_apply;
    const std::function<void()> m_ended;
    QPointF m_from, m_to;
    Scheduler::Duration m_start{0};
    Timer m_tick;
};
