#include "entry/sessionlistproxy.h"

#include "base/numbers.h"
#include "entry/classlinkproxy.h"
#include "entry/guest.h"
#include "entry/linkanswer.h"
#include "entry/sessionrecord.h"

using namespace Qt::StringLiterals;

namespace {

const QString noAnswer = u"There seems to be some problem. Please try again."_s;
constexpr auto reportPause = 100ms;
constexpr auto lookupTime = 2000ms;

// The service's own code; an answer without one says as much as none.
QString refusalIn(const XmlNode& root)
{
    const QString code = reply::errorCode(root);
    return code.isEmpty() ? noAnswer : code;
}

Record readRow(const XmlNode& rc, const QString& ot)
{
    static constexpr std::pair<const char16_t*, const char*> fields[] = {
        {u"title", "tl"},          {u"sessionCode", "sc"}, {u"isPresenter", "isp"},
        {u"startTime", "std"},     {u"duration", "du"},    {u"timeRemaining", "trm"},
        {u"presentedBy", "pb"},    {u"type", "ty"},        {u"isrecurring", "isr"},
        {u"nextclasstime", "nct"}, {u"price", "pr"},       {u"registrations", "rg"},
        {u"isaccepted", "ia"},     {u"clsLink", "cu"},     {u"presenterImage", "pi"},
        {u"recstatus", "recst"},
    };
    Record row;
    for (const auto& [field, element] : fields)
        row.set(QStringView(field), rc.child(element).text().trimmed());
    row.set(u"ot", ot);
    return row;
}

} // namespace

SessionListProxy::SessionListProxy(const EntryHost& host)
    : m_host(host), m_names(host), m_page(host), m_join(host), m_launchCall(host)
{}

void SessionListProxy::startAnew()
{
    cachedPage[Live] = cachedPage[Past] = {};
    showTab(Live);
    purpose = Purpose::Open;
}

void SessionListProxy::showTab(Tab tab)
{
    const Page& page = cachedPage[tab];
    selectedBtnIndex = tab;
    arrColSession = page.rows;
    strtIndx = page.start;
    iNumClasses = page.total;
    strListCount = iNumClasses > pageSize ? u" (%1 - %2 of %3)"_s.arg(strtIndx + 1)
                                                .arg(strtIndx + int(arrColSession.size()))
                                                .arg(iNumClasses)
                                          : u" (%1)"_s.arg(iNumClasses);
}

// Those who share a tablet don't always sign out.
void SessionListProxy::takeUser(const Record& user)
{
    const Record& last = m_vo.GetSessionListObj();
    if (last.text(u"ud") != user.text(u"ud") || last.text(u"sn") != user.text(u"sn"))
        forgetUser();
    m_vo.SetSessionListObj(user);
}

void SessionListProxy::forgetUser()
{
    m_page.cancel();
    m_join.cancel();
    m_launchCall.cancel();
    m_reader.cancel();
    m_vo = {};
    txtValidClsURL.clear();
    m_host.proxy<ClassLinkProxy>().vo.classLinkURL.clear();
    startAnew();
}

void SessionListProxy::initiateClasslistService(const SessionListVO& vo, Tab tab)
{
    const Record& request = vo.GetSessionListObj();
    const QString ot = request.text(u"ot");
    m_report.cancel();
    m_page.post(tab == Live ? u"classlist"_s : u"pastclasslist"_s,
                {{u"ud"_s, request.text(u"ud")}, {u"si"_s, request.text(u"si")}, {u"ot"_s, ot}},
                [this, ot](const XmlNode& root) { hearPage(root, ot); });
}

void SessionListProxy::pageFailed(const QString& text, bool later)
{
    // The next pull must lead to the page after the one on show, not skip one.
    strtIndx = cachedPage[selectedBtnIndex].start;
    purpose = Purpose::Open;
    const auto report = [this, text] {
        m_host.facade().sendNotification(NotificationNames::UNSUCCESSFUL_CLASSLISTHANDLER, text);
    };
    if (later)
        m_report = m_host.platform.scheduler.after(reportPause, report);
    else
        report();
}

void SessionListProxy::noClasses()
{
    cachedPage[selectedBtnIndex] = {};
    arrColSession.clear();
    pageFailed(u"No record found"_s, false);
}

void SessionListProxy::hearPage(const XmlNode& root, const QString& ot)
{
    Page& page = cachedPage[selectedBtnIndex];
    if (!root) {
        arrColSession = page.rows;
        return pageFailed(page.rows.empty() ? u"NetDisconnected"_s : noAnswer, true);
    }
    if (reply::status(root) != reply::Status::Ok)
        return pageFailed(refusalIn(root), true);
    const XmlNode list = reply::method(root, "classlist").child("rl");
    Rows rows;
    for (const auto& rc : list.children("rc"))
        rows.push_back(readRow(rc, ot));
    if (rows.empty() && purpose != Purpose::NextPage)
        return noClasses();

    purpose = Purpose::Open;
    if (!rows.empty()) // else the page on show was the last one, and stays
        page = {std::move(rows), strtIndx, readInt(list.attribute("tr"))};
    showTab(selectedBtnIndex);
    m_host.facade().sendNotification(selectedBtnIndex == Live ? NotificationNames::BIND_LIVE_CLASS
                                                              : NotificationNames::BIND_PAST_CLASS,
                                     arrColSession);
}

void SessionListProxy::markJoined(const QString& sessionCode)
{
    for (Record& row : cachedPage[Live].rows) {
        if (row.text(u"sessionCode") == sessionCode)
            row.set(u"isaccepted", u"2"_s);
    }
}

void SessionListProxy::JoinClassHandler(const SessionListVO& vo)
{
    const Record& request = vo.GetJoinClassObject();
    RestRequest::Fields form;
    for (const auto* field : {u"sc", u"sn", u"ud", u"un"})
        form.append({QString::fromUtf16(field), request.text(QStringView(field))});
    m_join.post(u"addattendee"_s, form, [this, code = request.text(u"sc")](const XmlNode& root) {
        if (reply::status(root) == reply::Status::Ok) {
            markJoined(code);
            return m_host.application.raise<ShowLaunchButton>();
        }
        if (root) {
            if (m_host.alert.CurrView == u"sl")
                m_host.alert.show(refusalIn(root));
        } else {
            m_host.facade().sendNotification(NotificationNames::UNSUCCESSFUL_CLASSLISTHANDLER, noAnswer);
        }
        m_host.application.raise<EnableJoinButton>();
    });
}

void SessionListProxy::launchVCHandler(const SessionListVO& vo)
{
    const Record& launch = vo.GetLaunchClassObj();
    auto& lookup = m_host.addresses;
    lookup.SetUserId(launch.text(u"ud"));
    lookup.SetSessionCode(launch.text(u"sc"));
    lookup.SetUserType(launch.text(u"isp"));
    const bool permanent = launch.text(u"isr") == u"2";
    m_reader.cancel();
    m_launchCall.post(permanent ? u"resolveurl"_s : u"flashvars"_s,
                      {{u"un"_s, launch.text(u"un")},
                       {u"sc"_s, launch.text(u"sc")},
                       {u"ud"_s, launch.text(u"ud")},
                       {u"ot"_s, launch.text(u"ot")},
                       {u"cu"_s, launch.text(u"cu")},
                       {u"isp"_s, launch.text(u"isp")}},
                      [this, permanent](const XmlNode& root) { hearLaunch(root, permanent); });
}

void SessionListProxy::launchFailed(const char* key)
{
    m_host.facade().sendNotification(NotificationNames::UNSUCCESS_FVARSLAUNCHHANDLER,
                                     m_host.textOf(QString::fromLatin1(key)));
}

void SessionListProxy::hearLaunch(const XmlNode& root, bool permanent)
{
    if (!root)
        return launchFailed("DVClsErrorMsg");
    if (permanent)
        return hearPermanent(LinkAnswer::read(root));
    const XmlNode rc = reply::method(root, "flashvars").child("rl").child("rc");
    if (reply::status(root) != reply::Status::Ok || !rc)
        return launchFailed("DVThisClsOver");
    enter(rc);
}

void SessionListProxy::hearPermanent(const LinkAnswer& answer)
{
    if (answer.kind == LinkAnswer::Class)
        return enter(answer.description);
    if (answer.kind == LinkAnswer::Recording)
        return m_host.facade().sendNotification(NotificationNames::SHOW_RECORDINGS_VIEW,
                                                Record{{u"resId"_s, answer.recordingId()}});
    if (answer.kind != LinkAnswer::NotYet)
        return launchFailed(answer.message ? answer.message : "DVClsErrorMsg");
    if (m_host.state().getIsReaatemptParma())
        return m_host.facade().sendNotification(NotificationNames::PARMA_REATTEMPT);
    m_host.facade().sendNotification(
        NotificationNames::SS_TO_PARMAVIEW,
        Record{{u"hd"_s, m_host.textOf(u"DVParmaTitle"_s)}, {u"bd"_s, m_host.textOf(u"DVParmaMsg"_s)}});
}

void SessionListProxy::enter(const XmlNode& rc)
{
    m_host.addresses.SetAccount(rc.child("a").text());
    m_host.addresses.SetUserCode(rc.child("uc").text());
    m_host.addresses.getStreamingIP();
    m_reader = m_host.platform.scheduler.after(lookupTime, [this, rc] { readFlashvars(rc); });
}

void SessionListProxy::readFlashvars(const XmlNode& rc)
{
    const Record& launch = m_vo.GetLaunchClassObj();
    const QString userName = launch.text(u"sn");
    const bool isGuest = launch.text(u"ud") == guest::id;

    Record session = sessionrecord::read(rc, m_host.platform.settings);
    if (sessionrecord::isOldClassroom(session))
        return launchFailed("DVOldVCMsg");
    // The encrypted transport is chosen by links only, and a class from the list has no say in these.
    for (const auto* field : {u"ssl", u"ot", u"tel"})
        session.remove(QStringView(field));
    session.set(u"sessionTitle", launch.text(u"sessionTitle"));
    if (isGuest || session.text(u"name").isEmpty())
        session.set(u"name", userName);
    session.set(u"sn", session.text(u"name"));
    auto& state = m_host.state();
    state.setParmaClass(session.text(u"parma") == u"1");

    m_names.settleName(session, isGuest);

    if (isGuest) {
        // Entered whatever the answer is.
        ServiceUtility(m_host.platform.http, m_host.paths, m_host.platform.scheduler)
            .initiateDetached(u"addattendee"_s, {{u"ud"_s, u"0"_s},
                                                 {u"un"_s, u" "_s},
                                                 {u"sc"_s, launch.text(u"sc")},
                                                 {u"sn"_s, session.text(u"name")},
                                                 {u"ot"_s, u"0"_s}});
    }
    state.SetDataObj(session);
    if (state.getIsReaatemptParma())
        return m_host.facade().sendNotification(NotificationNames::PARMA_TO_VIRTUALCLASS, session);
    m_host.facade().sendNotification(NotificationNames::ENABLE_LAUNCH_BTN);
    m_host.facade().sendNotification(NotificationNames::SHOW_VC_VIEW_FRM_SList, session);
}
