#include "entry/sessionlistviewmediator.h"

#include "entry/guest.h"
#include "entry/loginproxy.h"

using namespace Qt::StringLiterals;

namespace {

Record userIn(const Record& data)
{
    Record user;
    if (!data.isEmpty()) {
        for (const auto* field : {u"ud", u"un", u"sn", u"ot"})
            user.set(field, data.text(field));
    }
    return user;
}

} // namespace

SessionListViewMediator::SessionListViewMediator(const EntryHost& host, NavigatorView& view)
    : PreClassMediator(host, view), m_user(userIn(m_data.toRecord())), m_pages(host, m_user, *strip()),
      m_popUp(host)
{
    connect(&m_popUp, &ClsLinkPopUp::clsPopUpToParmaVw, this, [this] {
        m_host.state().setClsLnkParmaURL(m_popUp.strParmaUrl);
        waitForClass(m_popUp.strParmaHeading, m_popUp.strParmaContent, false);
    });
    connect(&m_popUp, &ClsLinkPopUp::recordingFound, this, &SessionListViewMediator::viewRecording);
    connect(&m_popUp, &ClsLinkPopUp::entered, this,
            [this](const Record& session) { leaveForClass(session); });
}

void SessionListViewMediator::onRegister()
{
    if (!m_user.isEmpty())
        signedIn(m_host, m_user.copy()); // by whichever way he came
    openGate(u"sl"_s);
    m_host.application.on<ShowLaunchButton>(this, [this] { endJoin(); });
    m_host.application.on<EnableJoinButton>(this, [this] { endJoin(); });
    m_host.application.dispatcher.on<SignOutAnswer>(this, [this] { reallySignOut(); });
    m_pages.open();
}

void SessionListViewMediator::act(int row)
{
    const RecordList& rows = *m_pages.rows();
    if (row < 0 || row >= rows.count() || isLaunching())
        return;
    const Record shown = rows.at(row);
    const Record cls = shown.record(u"row");
    const QString action = shown.text(u"action");
    if (shown.flag(u"waiting"))
        return;
    if (action == u"view")
        viewRecording(cls.text(u"sessionCode"));
    else if (action == u"launch")
        launch(cls);
    else if (action == u"join" && !m_joining) // one at a time, so that the answer belongs to it
        join(cls);
}

void SessionListViewMediator::join(const Record& row)
{
    m_joining = row.text(u"sessionCode");
    m_pages.setWaiting(*m_joining, true);
    auto& vo = m_host.proxy<SessionListProxy>().sessionListVO();
    Record request = m_user.copy();
    request.set(u"sc", *m_joining);
    vo.SetJoinClassObject(request);
    m_host.facade().sendNotification(NotificationNames::CALL_JOIN_CLASS, vo);
}

void SessionListViewMediator::endJoin()
{
    if (const auto code = std::exchange(m_joining, {}))
        m_pages.setWaiting(*code, false);
}

void SessionListViewMediator::launch(const Record& row)
{
    m_launching = row.text(u"sessionCode");
    m_pages.setWaiting(*m_launching, true);
    m_host.state().setIsReaatemptParma(false); // the answer is for this screen, not for the waiting one
    auto& vo = m_host.proxy<SessionListProxy>().sessionListVO();
    Record request = m_user.copy();
    request.set(u"sc", *m_launching);
    request.set(u"isp", row.text(u"isPresenter"));
    request.set(u"sessionTitle", row.text(u"title"));
    request.set(u"isr", row.text(u"isrecurring"));
    request.set(u"cu", row.text(u"clsLink"));
    vo.SetLaunchClassObj(request);
    emit changed();
    m_host.facade().sendNotification(NotificationNames::CALL_LAUNCH_CLASS, vo);
}

void SessionListViewMediator::endLaunch()
{
    if (const auto code = std::exchange(m_launching, {}))
        m_pages.setWaiting(*code, false);
    emit changed();
}

void SessionListViewMediator::viewRecording(const QString& id)
{
    if (id.isEmpty())
        return;
    Record recording = m_user.copy();
    recording.set(u"resId", id);
    openGate({});
    leaveFor(u"RecordingView"_s, recording);
}

// For a permanent class that is not on yet; it is tried again as it was first: launched, or by its link.
void SessionListViewMediator::waitForClass(const QString& heading, const QString& text, bool launched)
{
    Record data = m_user.copy();
    data.set(u"hd", heading);
    data.set(u"bd", text);
    if (launched)
        data.set(u"isSSLst", true);
    leaveFor(u"ParmaMsgView"_s, data);
}

void SessionListViewMediator::openClassLink()
{
    if (!m_user.isEmpty())
        m_popUp.fillClsLink(m_user);
}

void SessionListViewMediator::invokeAppHandler(const QString& text)
{
    if (m_user.isEmpty()) {
        PreClassMediator::invokeAppHandler(text);
    } else if (!text.isEmpty() && !isLaunching()) {
        m_popUp.hidePopUp(); // with the link before
        m_popUp.fillClsLink(m_user);
        m_popUp.follow(u"http://"_s + text);
    }
}

void SessionListViewMediator::signOut()
{
    m_host.alert.show(m_host.textOf(u"DVAskSignOutMsg"_s), {}, u"SessionListView_btnSignOut"_s, this);
}

void SessionListViewMediator::reallySignOut()
{
    openGate({});
    signedOut(m_host, m_user);
    leaveFor(m_user.text(u"ud") == guest::id ? u"AppOptionsViewMVC"_s : u"LoginView"_s);
}

void SessionListViewMediator::pressBackKey()
{
    if (m_popUp.isOpen())
        m_popUp.hidePopUp();
    else if (!m_host.alert.isOpen() && !isLaunching() && !m_popUp.isBusy())
        signOut();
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
    if (notification.name == UNSUCCESSFUL_CLASSLISTHANDLER) {
        if (isGate(u"sl"_s))
            m_pages.showFailure(notification.as<QString>());
    } else if (notification.name == BIND_LIVE_CLASS || notification.name == BIND_PAST_CLASS) {
        m_pages.showPage();
    } else if (notification.name == UNSUCCESS_FVARSLAUNCHHANDLER) {
        endLaunch();
        if (isGate(u"sl"_s))
            m_host.alert.show(notification.as<QString>());
    } else if (notification.name == ENABLE_LAUNCH_BTN) {
        endLaunch();
    } else if (notification.name == SHOW_VC_VIEW_FRM_SList) {
        leaveForClass(notification.as<Record>());
    } else if (notification.name == SHOW_RECORDINGS_VIEW) {
        endLaunch();
        viewRecording(notification.as<Record>().text(u"resId"));
    } else if (notification.name == SS_TO_PARMAVIEW) {
        const Record texts = notification.as<Record>();
        waitForClass(texts.text(u"hd"), texts.text(u"bd"), true);
    }
}
