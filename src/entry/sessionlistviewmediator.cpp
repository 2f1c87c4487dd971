#include "entry/sessionlistviewmediator.h"

#include "entry/classrow.h"
#include "entry/guest.h"
#include "entry/loginproxy.h"

using namespace Qt::StringLiterals;
using Purpose = SessionListProxy::Purpose;

SessionListViewMediator::SessionListViewMediator(const EntryHost& host, NavigatorView& view)
    : PreClassMediator(host, view), m_user(m_data.toRecord()), m_rows(classrow::roles()), m_popUp(host),
      m_pull(host.platform.scheduler, proxy())
{
    connect(strip(), &MsgStrip::refreshPressed, this, &SessionListViewMediator::refresh);
    connect(&m_popUp, &ClsLinkPopUp::clsPopUpToParmaVw, this, [this] {
        m_host.state().setClsLnkParmaURL(m_popUp.strParmaUrl);
        Record data = userRecord();
        data.set(u"hd", m_popUp.strParmaHeading);
        data.set(u"bd", m_popUp.strParmaContent);
        leaveFor(u"ParmaMsgView"_s, data);
    });
    connect(&m_popUp, &ClsLinkPopUp::recordingFound, this, &SessionListViewMediator::viewRecording);
    connect(&m_popUp, &ClsLinkPopUp::entered, this,
            [this](const Record& session) { leaveForClass(session); });
}

int SessionListViewMediator::selectedTab() const { return proxy().selectedBtnIndex; }

Record SessionListViewMediator::userRecord() const
{
    return {{u"ud"_s, m_user.text(u"ud")},
            {u"un"_s, m_user.text(u"un")},
            {u"sn"_s, m_user.text(u"sn")},
            {u"ot"_s, m_user.text(u"ot")}};
}

void SessionListViewMediator::onRegister()
{
    proxy().startAnew();
    if (!m_user.isEmpty())
        signedIn(m_host, userRecord()); // by whichever way he came
    openGate(u"sl"_s);
    label(0, {});
    label(1, {});
    m_host.application.on<ShowLaunchButton>(this, [this] { endJoin(true); });
    m_host.application.on<EnableJoinButton>(this, [this] { endJoin(false); });
    m_host.application.dispatcher.on<SignOutAnswer>(this, [this] { reallySignOut(); });
    requestPage(Purpose::Open);
}

void SessionListViewMediator::label(int tab, const QString& count)
{
    m_labels[tab] = m_host.textOf(tab == 0 ? u"DVLiveAndUPCmngCls"_s : u"DVPastCls"_s) +
                    QString(count).replace(u" of "_s, u' ' + m_host.textOf(u"of"_s) + u' ');
}

void SessionListViewMediator::requestPage(Purpose purpose)
{
    if (m_user.isEmpty())
        return showFailedList(u"No record found"_s);
    auto& service = proxy();
    service.purpose = purpose;
    m_tabsEnabled = false;
    m_busy = true;
    m_hideBusy.cancel();
    emit changed();

    Record request = userRecord();
    request.set(u"si", service.strtIndx + 1);
    service.sessionListVO().SetSessionListObj(request);
    m_pull.requested(purpose);
    m_host.facade().sendNotification(service.selectedBtnIndex == SessionListProxy::Live
                                         ? NotificationNames::CALL_SESSIONLIST_SERVICE
                                         : NotificationNames::SHOW_PAST_CLASSES,
                                     service.sessionListVO());
}

Record SessionListViewMediator::present(const Record& row) const
{
    Record shown = classrow::present(row, selectedTab() == SessionListProxy::Past, m_host.textOf);
    shown.set(u"waiting", !m_joining.isEmpty() && row.text(u"sessionCode") == m_joining);
    return shown;
}

void SessionListViewMediator::showRows()
{
    std::vector<Record> shown;
    for (const auto& row : proxy().arrColSession)
        shown.push_back(present(row));
    m_rows.assign(std::move(shown));
    m_listShown = true;
    m_tabsEnabled = true;
    emit scrollToTop();
}

void SessionListViewMediator::bind()
{
    label(selectedTab(), proxy().strListCount);
    strip()->hideInformativeMsg();
    m_loadingMore = false;
    showRows();
    m_hideBusy = m_host.platform.scheduler.after(1000ms, [this] {
        m_busy = false;
        emit changed();
    });
    emit changed();
}

void SessionListViewMediator::pickTab(int index)
{
    auto& service = proxy();
    if (!m_tabsEnabled || index == service.selectedBtnIndex)
        return;
    strip()->hideInformativeMsg();
    service.showTab(SessionListProxy::Tab(index));
    if (service.arrColSession.empty()) {
        m_listShown = false;
        requestPage(Purpose::Open);
        return;
    }
    m_busy = false;
    showRows();
    emit changed();
}

void SessionListViewMediator::showFailedList(const QString& text)
{
    if (!isGate(u"sl"_s))
        return;
    if (m_load.active() || proxy().isLoading()) {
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
        label(selectedTab(), u" (0)"_s);
    else
        m_host.alert.show(text);
    // Where there is nothing to pull at, a button asks again.
    if (offline || none || proxy().arrColSession.empty()) {
        const QString heading = !none                ? u"DVClsErrorMsg"_s
                                : selectedTab() == 0 ? u"classMsg2"_s
                                                     : u"classMsg3"_s;
        strip()->showMsgWithHeading(m_host.textOf(heading), 0, 0, u"btnAlertIcon"_s);
        m_listShown = false;
        m_rows.clear();
    }
    emit changed();
}

void SessionListViewMediator::refresh()
{
    strip()->hideInformativeMsg();
    proxy().strtIndx = 0;
    proxy().dropPage();
    requestPage(Purpose::Open);
}

void SessionListViewMediator::act(int row)
{
    if (row < 0 || row >= m_rows.count() || m_launching)
        return;
    Record shown = m_rows.at(row);
    const QString action = shown.text(u"action");
    if (shown.flag(u"waiting") || (action == u"join" && !m_joining.isEmpty()))
        return; // one class is joined at a time, so that the answer belongs to it
    const Record cls = shown.record(u"row");
    if (action == u"view")
        return viewRecording(cls.text(u"sessionCode"));
    shown.set(u"waiting", true);
    m_rows.changed(row);
    if (action == u"join")
        join(cls);
    else if (action == u"launch")
        launch(cls);
}

void SessionListViewMediator::join(const Record& row)
{
    m_joining = row.text(u"sessionCode");
    auto& vo = proxy().sessionListVO();
    Record request = userRecord();
    request.set(u"sc", m_joining);
    vo.SetJoinClassObject(request);
    m_host.facade().sendNotification(NotificationNames::CALL_JOIN_CLASS, vo);
}

void SessionListViewMediator::endJoin(bool accepted)
{
    const QString code = std::exchange(m_joining, {});
    const auto joined = [&](const Record& row) { return row.text(u"sessionCode") == code; };
    // The other tab may be on show by now.
    const auto& rows = proxy().cachedPage[SessionListProxy::Live].rows;
    const auto found = std::find_if(rows.begin(), rows.end(), joined);
    if (found == rows.end())
        return;
    Record row = *found;
    if (accepted)
        row.set(u"isaccepted", u"2"_s);
    const int shown = m_rows.indexWhere([&](const Record& one) { return one.record(u"row").isSame(row); });
    if (shown >= 0)
        m_rows.replace(shown, present(row));
}

void SessionListViewMediator::launch(const Record& row)
{
    m_launching = true;
    m_host.state().setIsReaatemptParma(false); // the answer is for this screen, not for the waiting one
    auto& vo = proxy().sessionListVO();
    Record request = userRecord();
    request.set(u"sc", row.text(u"sessionCode"));
    request.set(u"isp", row.text(u"isPresenter"));
    request.set(u"sessionTitle", row.text(u"title"));
    request.set(u"isr", row.text(u"isrecurring"));
    request.set(u"cu", row.text(u"clsLink"));
    vo.SetLaunchClassObj(request);
    emit changed();
    m_host.facade().sendNotification(NotificationNames::CALL_LAUNCH_CLASS, vo);
}

void SessionListViewMediator::viewRecording(const QString& id)
{
    if (id.isEmpty())
        return;
    Record recording = userRecord();
    recording.set(u"resId", id);
    openGate({});
    leaveFor(u"RecordingView"_s, recording);
}

void SessionListViewMediator::openClassLink()
{
    if (!m_user.isEmpty())
        m_popUp.fillClsLink(userRecord());
}

void SessionListViewMediator::signOut()
{
    m_host.alert.show(m_host.textOf(u"DVAskSignOutMsg"_s), {}, u"SessionListView_btnSignOut"_s, this);
}

void SessionListViewMediator::reallySignOut()
{
    openGate({});
    RememberedLogin(m_host.platform.stores).signOut();
    m_host.platform.stores.secret(u"diskCacheFB"_s).clear();
    signedOut(m_host);
    if (m_user.text(u"ud") != guest::id)
        return leaveFor(u"LoginView"_s);
    guest::forgetName(m_host.platform.stores); // the next guest has a name of his own
    leaveFor(u"AppOptionsViewMVC"_s);
}

void SessionListViewMediator::pressBackKey()
{
    if (m_popUp.isOpen())
        m_popUp.hidePopUp();
    else if (!m_host.alert.isOpen() && !m_launching && !m_popUp.isBusy())
        signOut();
}

void SessionListViewMediator::moveList(double scroll, double contentHeight, double visibleHeight,
                                       bool lastRowVisible)
{
    const auto hint = m_pull.move({scroll, contentHeight, visibleHeight, lastRowVisible});
    using Hint = PagePull::Hint;
    const char16_t* const keys[] = {u"", u"DVRefreshMsg", u"DVReleaseSwipeToRefresh", u"DVLoadPrevCls"};
    m_pullText = hint == Hint::None ? QString() : m_host.textOf(QString::fromUtf16(keys[int(hint)]));
    m_pullReady = hint == Hint::ReleaseToRefresh || hint == Hint::PreviousPage;
    m_moreShown = m_pull.nextPageArmed();
    emit changed();
}

void SessionListViewMediator::releaseList(double scroll)
{
    m_pullText.clear();
    m_moreShown = false;
    emit changed();
    const bool loading = m_load.active() || proxy().purpose != Purpose::Open || !m_tabsEnabled;
    if (!m_host.application.isNetConnected || loading)
        return;
    const auto purpose = m_pull.release({.scroll = scroll});
    if (purpose == Purpose::Open)
        return;
    if (purpose == Purpose::PreviousPage)
        proxy().strtIndx -= SessionListProxy::pageSize;
    if (purpose == Purpose::NextPage) {
        proxy().strtIndx += SessionListProxy::pageSize;
        m_loadingMore = true;
    }
    m_tabsEnabled = false;
    emit changed();
    m_load = m_host.platform.scheduler.after(purpose == Purpose::NextPage ? 200ms : Scheduler::frame,
                                             [this, purpose] { requestPage(purpose); });
}

QStringList SessionListViewMediator::listNotificationInterests() const
{
    using namespace NotificationNames;
    return {UNSUCCESSFUL_CLASSLISTHANDLER,
            BIND_LIVE_CLASS,
            BIND_PAST_CLASS,
            UNSUCCESS_FVARSLAUNCHHANDLER,
            ENABLE_LAUNCH_BTN,
            SHOW_VC_VIEW_FRM_SList,
            SS_TO_PARMAVIEW,
            SHOW_RECORDINGS_VIEW};
}

void SessionListViewMediator::handleNotification(const Notification& notification)
{
    using namespace NotificationNames;
    const auto launchEnds = [this] {
        m_launching = false;
        for (int i = 0; i < m_rows.count(); ++i) {
            if (m_rows.at(i).text(u"action") == u"launch")
                m_rows.at(i).set(u"waiting", false);
        }
        m_rows.refresh();
        emit changed();
    };
    if (notification.name == UNSUCCESSFUL_CLASSLISTHANDLER) {
        showFailedList(notification.as<QString>());
    } else if (notification.name == BIND_LIVE_CLASS || notification.name == BIND_PAST_CLASS) {
        bind();
    } else if (notification.name == UNSUCCESS_FVARSLAUNCHHANDLER) {
        launchEnds();
        if (isGate(u"sl"_s))
            m_host.alert.show(notification.as<QString>());
    } else if (notification.name == ENABLE_LAUNCH_BTN) {
        launchEnds();
    } else if (notification.name == SHOW_VC_VIEW_FRM_SList) {
        leaveForClass(notification.as<Record>());
    } else if (notification.name == SHOW_RECORDINGS_VIEW) {
        launchEnds();
        viewRecording(notification.as<Record>().text(u"resId"));
    } else if (notification.name == SS_TO_PARMAVIEW) {
        Record data = userRecord();
        const Record texts = notification.as<Record>();
        data.set(u"hd", texts.value(u"hd"));
        data.set(u"bd", texts.value(u"bd"));
        data.set(u"isSSLst", true);
        leaveFor(u"ParmaMsgView"_s, data);
    }
}
