/*
 * Runs an animation on a repeating scheduler tick: play() starts it, step() applies the eased
 * value, and stop() closes the run, finished or not, through the same ended callback.
 */
#include "frame/effect.h"

#include <QEasingCurve>

Effect::Effect(Scheduler& scheduler, Scheduler::Duration duration, Apply apply, std::function<void()> ended)
    : m_scheduler(scheduler), m_duration(duration), m_apply(std::move(apply)), m_ended(std::move(ended))
{}

void Effect::play(QPointF from, QPointF to)
{
    // Ends a running animation first, so its ended callback comes before the new run begins.
    stop();
    m_from = from;
    m_to = to;
    m_start = m_scheduler.now();
    m_tick = m_scheduler.every(Scheduler::frame, [this] { step(); });
}

void Effect::redirect(QPointF to)
{
    if (isPlaying())
        m_to = to;
}

void Effect::stop()
{
    if (!isPlaying())
        return;
    // Cancelled first, so that the callback finds isPlaying() false.
    m_tick.cancel();
    m_ended();
}

void Effect::step()
{
    static const QEasingCurve curve(QEasingCurve::InOutCubic);
    const auto passed = m_scheduler.now() - m_start;
    if (passed < m_duration) {
        m_apply(m_from + (m_to - m_from) *
                             curve.valueForProgress(double(passed.count()) / double(m_duration.count())));
        return;
    }
    m_apply(m_to);
    stop();
}
