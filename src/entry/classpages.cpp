/*
 * Loads the user's classes page by page through the SessionListProxy and turns them into rows for
 * two tabs. Opening, refreshing, picking an empty tab and pulling the list all end in
 * requestPage(), and the outcome comes back through showPage() or showFailure(). The start index,
 * the purpose, the selected tab and the loaded classes live in the service, so they have to be set
 * there before a request or a redraw. The tabs are off from the request to its outcome, which
 * therefore belongs to the selected tab.
 */
#include "entry/classpages.h"

#include "entry/classrow.h"

using namespace Qt::StringLiterals;
using Purpose = SessionListProxy::Purpose;

ClassPages::ClassPages(const EntryHost& host, const Record& user, MsgStrip& strip)
    : m_host(host), m_user(user), m_strip(strip), m_service(host.proxy<SessionListProxy>()),
      m_rows(classrow::roles()), m_pull(host.platform.scheduler, m_service)
{
    connect(&strip, &MsgStrip::refreshPressed, this, &ClassPages::refresh);
}

void ClassPages::open()
{
    m_service.startAnew();
    // Both captions are written without a count, since showPage() fills in the one of the selected
    // tab alone.
    label(0, {});
    label(1, {});
    requestPage(Purpose::Open);
}

void ClassPages::label(int tab, const QString& count)
{
    // The count arrives with an English "of" in it. If the text for it is "von", " (1 of 3)" turns
    // into " (1 von 3)". A count without that word is appended as it is.
    m_labels[tab] = m_host.textOf(tab == 0 ? u"DVLiveAndUPCmngCls"_s : u"DVPastCls"_s) +
                    QString(count).replace(u" of "_s, u' ' + m_host.textOf(u"of"_s) + u' ');
}

void ClassPages::requestPage(Purpose purpose)
{
    // Ends as an empty list does, without asking the service.
    if (m_user.isEmpty())
        return showFailure(u"No record found"_s);
    m_service.purpose = purpose;
    m_tabsEnabled = false;
    m_busy = true;
    // The pause left from the page before would switch m_busy off in the middle of this load.
    m_hideBusy.cancel();
    emit changed();

    Record request = m_user.copy();
    // strtIndx counts from 0 and the service from 1: the first page asks for 1, the next for
    // pageSize + 1. The copy keeps si out of m_user.
    request.set(u"si", m_service.strtIndx + 1);
    m_service.sessionListVO().SetSessionListObj(request);
    m_pull.requested(purpose);
    m_host.facade().sendNotification(selectedTab() == SessionListProxy::Live
                                         ? NotificationNames::CALL_SESSIONLIST_SERVICE
                                         : NotificationNames::SHOW_PAST_CLASSES,
                                     m_service.sessionListVO());
}

Record ClassPages::present(const Record& row) const
{
    Record shown = classrow::present(row, selectedTab() == SessionListProxy::Past, m_host.textOf);
    shown.set(u"waiting", m_waiting.contains(row.text(u"sessionCode")));
    return shown;
}

// Takes the code out before adding it, so it is listed once at most. The list is kept apart from
// the rows, so the mark outlives a reload or a change of tab, and a class that is not on display
// is just noted.
void ClassPages::setWaiting(const QString& sessionCode, bool waits)
{
    m_waiting.removeAll(sessionCode);
    if (waits)
        m_waiting.append(sessionCode);
    const int row = m_rows.indexWhere(
        [&](const Record& shown) { return shown.record(u"row").text(u"sessionCode") == sessionCode; });
    // Each shown row carries the service's record under "row", from which it is built anew.
    if (row >= 0)
        m_rows.replace(row, present(m_rows.at(row).record(u"row")));
}

void ClassPages::showRows()
{
    std::vector<Record> shown;
    // present() asks for the selected tab, so a change of tab has to be made before the rows are
    // built.
    for (const auto& row : m_service.arrColSession)
        shown.push_back(present(row));
    m_rows.assign(std::move(shown));
    m_listShown = true;
    m_tabsEnabled = true;
    emit scrollToTop();
}

void ClassPages::showPage()
{
    label(selectedTab(), m_service.strListCount);
    m_strip.hideInformativeMsg();
    m_loadingMore = false;
    showRows();
    // The busy sign stays a second longer than the load; requestPage() stops this timer when the
    // next load begins.
    m_hideBusy = m_host.platform.scheduler.after(1000ms, [this] {
        m_busy = false;
        emit changed();
    });
    emit changed();
}

void ClassPages::pickTab(int index)
{
    if (!m_tabsEnabled || index == selectedTab())
        return;
    m_strip.hideInformativeMsg();
    m_service.showTab(SessionListProxy::Tab(index));
    // A tab whose classes are there already is shown without a request.
    if (m_service.arrColSession.empty()) {
        m_listShown = false;
        requestPage(Purpose::Open);
        return;
    }
    m_busy = false;
    showRows();
    emit changed();
}

void ClassPages::showFailure(const QString& text)
{
    // m_load covers the short pause before requestPage(), isLoading() the request itself.
    // Resetting the flags now would free the tabs too early.
    if (m_load.active() || m_service.isLoading()) {
        m_host.alert.show(text); // from a join; the page is still on its way
        return;
    }
    m_tabsEnabled = true;
    m_loadingMore = false;
    m_busy = false;
    m_hideBusy.cancel();
    const bool offline = text.contains(u"NetDisconnected");
    const bool none = text.contains(u"No record found");
    if (offline || none)
        label(selectedTab(), none ? u" (0)"_s : QString()); // offline nobody knows how many there are
    else
        m_host.alert.show(text);
    // Where there is nothing to pull at, a button asks again.
    if (offline || none || m_service.arrColSession.empty()) {
        // Without a connection or after another error the heading is the general one; an empty
        // list has its own for each tab.
        const QString heading = !none                ? u"DVClsErrorMsg"_s
                                : selectedTab() == 0 ? u"classMsg2"_s
                                                     : u"classMsg3"_s;
        m_strip.showMsgWithHeading(m_host.textOf(heading), 0, 0, u"btnAlertIcon"_s);
        m_listShown = false;
        m_rows.clear();
    }
    emit changed();
}

void ClassPages::refresh()
{
    m_strip.hideInformativeMsg();
    // Whichever page was on display, the request asks for si = 1 again.
    m_service.strtIndx = 0;
    m_service.dropPage();
    requestPage(Purpose::Open);
}

void ClassPages::moveList(double scroll, double contentHeight, double visibleHeight, bool lastRowVisible)
{
    const auto hint = m_pull.move({scroll, contentHeight, visibleHeight, lastRowVisible});
    using Hint = PagePull::Hint;
    // Indexed by the hint, so the order has to follow the values of PagePull::Hint. None is sorted
    // out before the lookup.
    const char16_t* const keys[] = {u"", u"DVRefreshMsg", u"DVReleaseSwipeToRefresh", u"DVLoadPrevCls"};
    m_pullText = hint == Hint::None ? QString() : m_host.textOf(QString::fromUtf16(keys[int(hint)]));
    m_pullReady = hint == Hint::ReleaseToRefresh || hint == Hint::PreviousPage;
    m_moreShown = m_pull.nextPageArmed();
    emit changed();
}

void ClassPages::releaseList(double scroll)
{
    // Cleared ahead of the tests below, so that a release which loads nothing leaves no hint
    // behind.
    m_pullText.clear();
    m_moreShown = false;
    emit changed();
    const bool loading = m_load.active() || m_service.purpose != Purpose::Open || !m_tabsEnabled;
    if (!m_host.application.isNetConnected || loading)
        return;
    const auto purpose = m_pull.release({.scroll = scroll});
    // Here Open means that the pull was not enough to ask for a page.
    if (purpose == Purpose::Open)
        return;
    if (purpose == Purpose::PreviousPage)
        m_service.strtIndx -= SessionListProxy::pageSize;
    if (purpose == Purpose::NextPage) {
        m_service.strtIndx += SessionListProxy::pageSize;
        m_loadingMore = true;
    }
    // Already off during the pause: a tab picked now would be asked for with the index that was
    // moved for this one.
    m_tabsEnabled = false;
    emit changed();
    m_load = m_host.platform.scheduler.after(purpose == Purpose::NextPage ? 200ms : Scheduler::frame,
                                             [this, purpose] { requestPage(purpose); });
}
