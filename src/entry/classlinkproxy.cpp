/*
 * Turns a link into a session record by way of the resolveurl service, and reports each outcome as
 * a notification. A round starts in resolve(), is sorted in hearResolved() and, for a class, goes
 * on in readClass() after a pause. The record is held in objClsLnkXml until enter() hands it on or
 * dropClass() discards it. The flag again travels through these steps and tells a repeated try for
 * a permanent link from a first one, since the two end in different notifications. A class without
 * a name waits for takeName(), then for callClsLinkVwAddAttendee() or enterHeldClass().
 */
#include "entry/classlinkproxy.h"

#include "entry/guest.h"
#include "entry/linkanswer.h"
#include "entry/sessionlistproxy.h"
#include "entry/sessionrecord.h"

using namespace Qt::StringLiterals;

namespace {

constexpr auto noAnswer = "There seems to be some problem. Please try again.";
// Nothing here hears when the lookup of the server ends, so readClass() is simply held back this
// long.
constexpr auto lookupTime = 2000ms;
constexpr auto entryPause = 300ms;
constexpr auto registrationPause = 1000ms;

} // namespace

ClassLinkProxy::ClassLinkProxy(const EntryHost& host)
    : m_host(host), m_names(host), m_resolution(host), m_registration(host)
{}

void ClassLinkProxy::initiateLoginService(const ClassLinkVO& link)
{
    m_host.state().setIsReaatemptParma(false); // whoever waited for a permanent link has another now
    resolve({{u"cu"_s, link.classLinkURL}, {u"rr"_s, u"1"_s}}, false);
}

void ClassLinkProxy::reAttemptParmaResolveUrlService()
{
    m_host.state().setIsReaatemptParma(true);
    // The link comes from the shared state, where the NotYet answer to the first try put it.
    resolve({{u"cu"_s, m_host.state().getClsLnkParmaURL()}}, true);
}

void ClassLinkProxy::removeResolveUrlService()
{
    // The second line covers both uses of m_reader, the pause before readClass() and the one
    // before enter(). A class already held stays; dropClass() is for that.
    m_resolution.cancel();
    m_reader.cancel();
}

void ClassLinkProxy::dropClass()
{
    objClsLnkXml.reset();
    // Registration alternates between a request and a pause before the next one, so both have to
    // be stopped. An enter() still to come finds nothing held and returns.
    m_registration.cancel();
    m_tryAgain.cancel();
}

void ClassLinkProxy::resolve(const RestRequest::Fields& form, bool again)
{
    // A readClass() left over from the link before would otherwise fill objClsLnkXml with the
    // older class.
    m_reader.cancel();
    dropClass(); // a registration still on its way would lead into the class of the link before
    m_resolution.post(u"resolveurl"_s, form,
                      [this, again](const XmlNode& root) { hearResolved(root, again); });
}

void ClassLinkProxy::fail(const char* text) const
{
    m_host.facade().sendNotification(NotificationNames::UNSUCCESSFULL_CLASSLINK, QString::fromLatin1(text));
}

void ClassLinkProxy::hearResolved(const XmlNode& root, bool again)
{
    const auto answer = LinkAnswer::read(root);
    auto& state = m_host.state();
    switch (answer.kind) {
    case LinkAnswer::Unclear:
        return fail(noAnswer);
    case LinkAnswer::Recording:
        return m_host.facade().sendNotification(NotificationNames::SHOW_RECORDINGS_VIEW,
                                                Record{{u"resId"_s, answer.recordingId()}});
    case LinkAnswer::NotYet:
        // A repeated try took its link from the state, so there is nothing to store and no second
        // wait screen to open.
        if (again)
            return m_host.facade().sendNotification(NotificationNames::PARMA_REATTEMPT);
        state.setClsLnkParmaURL(vo.classLinkURL);
        return m_host.facade().sendNotification(
            NotificationNames::SHOW_PARMAVIEW,
            Record{{u"hd"_s, m_host.textOf(u"DVParmaTitle"_s)}, {u"bd"_s, m_host.textOf(u"DVParmaMsg"_s)}});
    case LinkAnswer::Refused:
        return answer.notice ? fail(answer.notice) : hearOtherRefusal(root, again);
    case LinkAnswer::Class:
        break;
    }
    // The popup passes its user's ud here. This path knows no user and passes 0, as the
    // registration does.
    sessionrecord::lookUpServer(m_host.addresses, answer.description, u"0"_s);
    // The answer is a local and gone when the timer fires, so its description goes into the
    // callback.
    m_reader = m_host.platform.scheduler.after(
        lookupTime, [this, rc = answer.description, again] { readClass(rc, again); });
}

void ClassLinkProxy::hearOtherRefusal(const XmlNode& root, bool again)
{
    if (root.child("rl").child("rc").child("sc").text().isEmpty())
        return fail("Recording is not accessible from this app.");
    if (!again)
        return fail("The class is not accessible from this app.");
    auto& state = m_host.state();
    // Both flags have to stand before the notification, because ClassLinkViewMediator reads them
    // when it is set up. The first, left on, would open it at the name step; the second makes it
    // show the refusal.
    state.setIsReaatemptParma(false);
    state.setIsReaatemptParmaWl(true);
    m_host.facade().sendNotification(NotificationNames::PARMA_TO_NAMEVIEW);
}

void ClassLinkProxy::readClass(const XmlNode& rc, bool again)
{
    Record session = sessionrecord::read(rc, m_host.platform.settings);
    if (sessionrecord::isOldClassroom(session))
        return fail("This app is not configured for old virtual classroom.");
    if (session.text(u"staticId").isEmpty())
        session.set(u"staticId", u"none"_s);
    auto& state = m_host.state();
    state.setRTMPE(session.text(u"ssl") == u"1");
    state.setParmaClass(session.text(u"parma") == u"1");

    const QString sessionId = session.text(u"sessionId");
    // The attendee id remembered first for a session wins, and a later ad is ignored. Registration
    // takes the id from the store and not from the record.
    if (rc.hasAttribute("ad") && !m_names.hasAttendeeId(sessionId)) {
        session.set(u"ad", rc.attribute("ad").toLower());
        m_names.rememberAttendeeId(sessionId, session.text(u"ad"));
    }
    objClsLnkXml = session;

    // A guest who has waited for the class has told his name, and shares what is remembered with all others.
    const Record& user = m_host.proxy<SessionListProxy>().sessionListVO().GetSessionListObj();
    const bool isGuest = again && user.text(u"ud") == guest::id;
    const QString remembered = isGuest ? QString() : m_names.name(session);
    // A remembered name wins over the one in the reply: with Anna remembered and Ann in the reply,
    // the session carries Anna. For a guest nothing counts as remembered, so Ann stays and is
    // stored.
    if (!session.text(u"name").isEmpty()) {
        if (remembered.isEmpty())
            m_names.rememberName(session, session.text(u"name"));
        else
            session.set(u"name", remembered);
        state.SetDataObj(session);
        m_reader = m_host.platform.scheduler.after(entryPause, [this, again] { enter(again); });
        return;
    }

    // A missing ra counts as y, so mustRegister() turns false for n or N and for nothing else.
    strCallAddAttendee = rc.attribute("ra", u"y"_s).toLower();
    if (!remembered.isEmpty()) {
        session.set(u"name", remembered);
        return enter(again);
    }
    // The class stays held while the name is typed; takeName() picks it up.
    if (!again)
        return m_host.facade().sendNotification(NotificationNames::SHOW_NAME_VIEW);
    const QString loginName = state.getLgnName();
    // A single space counts as no name too.
    if (loginName.isEmpty() || loginName == u" ")
        return m_host.facade().sendNotification(NotificationNames::PARMA_TO_NAMEVIEW);
    session.set(u"name", loginName);
    m_names.rememberName(session, loginName);
    enter(again);
}

void ClassLinkProxy::enter(bool again)
{
    if (!objClsLnkXml)
        return;
    // Emptied before anyone is told, so that a second enter() does nothing. The state gets the
    // session first, for whoever reads it on the notification.
    const Record session = *std::exchange(objClsLnkXml, {});
    m_host.state().SetDataObj(session);
    m_host.facade().sendNotification(
        again ? NotificationNames::PARMA_TO_VIRTUALCLASS : NotificationNames::CLASS_TO_VIRTUALCLASS, session);
}

void ClassLinkProxy::enterHeldClass() { enter(false); }

bool ClassLinkProxy::takeName(const QString& name)
{
    if (!objClsLnkXml)
        return false;
    objClsLnkXml->set(u"name", name);
    m_names.rememberName(*objClsLnkXml, name);
    return true;
}

// Registers the held class under its name. A Fail reply starts the same call again after a second,
// without a limit, until another reply comes or dropClass() ends it.
void ClassLinkProxy::callClsLinkVwAddAttendee()
{
    if (!objClsLnkXml)
        return;
    const QString sessionId = objClsLnkXml->text(u"sessionId");
    const RestRequest::Fields form{{u"ad"_s, m_names.attendeeId(sessionId)},
                                   {u"ud"_s, u"0"_s},
                                   {u"un"_s, u" "_s},
                                   {u"sc"_s, sessionId},
                                   {u"sn"_s, objClsLnkXml->text(u"name")}};
    m_registration.post(u"addattendee"_s, form, [this](const XmlNode& root) {
        if (reply::status(root) == reply::Status::Fail) {
            m_tryAgain =
                m_host.platform.scheduler.after(registrationPause, [this] { callClsLinkVwAddAttendee(); });
        } else if (reply::method(root, "addattendee")) {
            // Not a repeated try, whatever led here: the name was typed on the link screen, which
            // listens for CLASS_TO_VIRTUALCLASS and not for PARMA_TO_VIRTUALCLASS.
            enter(false);
        } else {
            // The class is still held, so the name can be submitted again.
            fail(noAnswer);
        }
    });
}
