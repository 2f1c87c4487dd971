#include "entry/pagepull.h"

PagePull::Hint PagePull::move(const Position& at)
{
    constexpr double beyondEnd = 100;
    const int rows = int(m_list.arrColSession.size());
    if (at.lastRowVisible && rows >= SessionListProxy::pageSize && rows < m_list.iNumClasses &&
        at.scroll >= std::max(0.0, at.contentHeight - at.visibleHeight) + beyondEnd)
        m_nextPage = true;

    if (at.scroll >= -20)
        return Hint::None;
    if (m_list.strtIndx >= SessionListProxy::pageSize)
        return Hint::PreviousPage;
    return at.scroll < -50 ? Hint::ReleaseToRefresh : Hint::PullToRefresh;
}

PagePull::Purpose PagePull::release(const Position& at)
{
    if (std::exchange(m_nextPage, false))
        return Purpose::NextPage;
    if (at.scroll >= -32 || !m_mayPullDown)
        return Purpose::Open;
    return m_list.strtIndx == 0 ? Purpose::Refresh : Purpose::PreviousPage;
}

void PagePull::requested(Purpose purpose)
{
    if (purpose == Purpose::Open)
        return;
    m_ticks = 0;
    m_mayPullDown = true;
    m_guard.cancel();
    if (purpose != Purpose::Refresh)
        return;
    m_guard = m_scheduler.every(1000ms, [this] {
        m_mayPullDown = ++m_ticks == 10;
        if (m_mayPullDown)
            m_guard.cancel();
    });
}
