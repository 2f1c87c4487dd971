#include "classroom/loadingbar.h"

void LoadingBar::grow()
{
    m_start = m_scheduler.after(100ms, [this] { m_tick = m_scheduler.every(1ms, [this] { step(); }); });
}

void LoadingBar::stop()
{
    m_start.cancel();
    m_tick.cancel();
}

void LoadingBar::step()
{
    m_step += 0.01;
    m_width += m_step;
    if (m_width >= almost) {
        m_width = almost;
        stop();
    }
    m_changed();
}

void LoadingBar::fill()
{
    stop();
    m_width = full;
    m_changed();
}
