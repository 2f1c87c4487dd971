#pragma once

#include "base/scheduler.h"
#include "entry/sessionlistproxy.h"

// Decides what pulling the class list beyond its ends means: refresh, the page before, the page after.
class PagePull
{
public:
    // How the list lies under the finger, as its view reports it.
    struct Position
    {
        double scroll = 0; // negative while the first row is pulled down
        double contentHeight = 0;
        double visibleHeight = 0;
        bool lastRowVisible = false;
    };
    enum class Hint { None, PullToRefresh, ReleaseToRefresh, PreviousPage };
    using Purpose = SessionListProxy::Purpose;

    PagePull(Scheduler& scheduler, const SessionListProxy& list) : m_scheduler(scheduler), m_list(list) {}

    void press() { m_nextPage = false; }
    Hint move(const Position& position);
    bool nextPageArmed() const { return m_nextPage; }
    Purpose release(const Position& position); // Open: nothing is to be loaded
    void requested(Purpose purpose);           // closes the list to further refreshes for a while

private:
    Scheduler& m_scheduler;
    const SessionListProxy& m_list;
    bool m_nextPage = false;
    bool m_mayPullDown = true;
    int m_ticks = 0;
    Timer m_guard;
};
