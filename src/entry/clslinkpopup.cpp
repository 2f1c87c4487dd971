/*
 * Leads a signed-in user or a guest from a link to a class without leaving the list. submit()
 * posts the link with the user's data, hearResolved() sorts the answer, readClass() completes the
 * session after a pause, and enter() announces it, after registerUser() where the class asks for
 * it. One request and one timer, m_request and m_step, serve all stages, so hidePopUp() can stop
 * the work at any of them. fillClsLink() has to come first, because it sets the user whose data is
 * sent.
 */
#include "entry/clslinkpopup.h"

#include "entry/guest.h"
#include "entry/linkanswer.h"
#include "entry/sessionlistproxy.h"
#include "entry/sessionrecord.h"

using namespace Qt::StringLiterals;

ClsLinkPopUp::ClsLinkPopUp(const EntryHost& host) : m_host(host), m_names(host), m_request(host) {}

// A reference into the SessionListProxy, so what is assigned through it outlives the popup.
QString& ClsLinkPopUp::validLink() const { return m_host.proxy<SessionListProxy>().txtValidClsURL; }

void ClsLinkPopUp::fillClsLink(const Record& user)
{
    m_user = user;
    m_open = true;
    m_busy = false;
    m_error.clear();
    // Offers the link again that last led to a class, as readClass() stored it.
    m_link = validLink();
    m_host.state().SetIsClsLinkOpen(true);
    emit changed();
}

void ClsLinkPopUp::follow(const QString& link)
{
    // Skips the typing but not the preparation: submit() sends the user that fillClsLink() set.
    m_link = link;
    submit();
}

void ClsLinkPopUp::hidePopUp()
{
    // Stopped before m_open is tested, because enter() closes the popup while its last stage is
    // still to run. Another call then stops that stage as well.
    m_request.cancel();
    m_step.cancel();
    m_busy = false;
    if (!m_open)
        return;
    m_open = false;
    m_user = {};
    m_host.state().SetIsClsLinkOpen(false);
    emit changed();
}

void ClsLinkPopUp::submit()
{
    if (m_busy)
        return;
    m_error.clear();
    // Kept apart from m_link, which may change while the answer is on its way. Registration and
    // the stored link use this one.
    m_submitted = m_link.trimmed();
    emit changed();
    if (m_submitted.isEmpty())
        return;
    m_busy = true;
    emit changed();
    m_request.post(u"resolveurl"_s,
                   {{u"cu"_s, m_submitted},
                    {u"ud"_s, m_user.text(u"ud")},
                    {u"sn"_s, m_user.text(u"sn")},
                    {u"ot"_s, m_user.text(u"ot")}},
                   [this](const XmlNode& root) { hearResolved(root); });
}

void ClsLinkPopUp::fail(const QString& message)
{
    m_busy = false;
    m_error = message;
    emit changed();
}

void ClsLinkPopUp::hearResolved(const XmlNode& root)
{
    const auto answer = LinkAnswer::read(root);
    // A definite answer other than a class makes the stored link useless. An unclear one says
    // nothing about the link, so it stays.
    if (answer.kind != LinkAnswer::Class && answer.kind != LinkAnswer::Unclear)
        validLink().clear();
    switch (answer.kind) {
    case LinkAnswer::Unclear:
        return fail(m_host.textOf(u"DVClsErrorMsg"_s));
    case LinkAnswer::Refused:
        return fail(reasonOf(answer, root));
    case LinkAnswer::Recording:
        hidePopUp();
        emit recordingFound(answer.recordingId());
        return;
    case LinkAnswer::NotYet:
        hidePopUp();
        // Filled before the signal, for whoever reads them on it. m_submitted is still there after
        // hidePopUp(), while m_user is empty by then.
        strParmaHeading = m_host.textOf(u"DVParmaTitle"_s);
        strParmaContent = m_host.textOf(u"DVParmaMsg"_s);
        strParmaUrl = m_submitted;
        emit clsPopUpToParmaVw();
        return;
    case LinkAnswer::Class:
        break;
    }
    const XmlNode rc = answer.description;
    sessionrecord::lookUpServer(m_host.addresses, rc, m_user.text(u"ud"));
    // Gives the lookup of the server two seconds, as ClassLinkProxy does.
    m_step = m_host.platform.scheduler.after(2000ms, [this, rc] { readClass(rc); });
}

QString ClsLinkPopUp::reasonOf(const LinkAnswer& answer, const XmlNode& root) const
{
    // The most exact reason comes first: a ready message, then the two codes that have texts of
    // their own, then the general error.
    if (answer.message)
        return m_host.textOf(QString::fromLatin1(answer.message));
    if (answer.code == u"InValidPaidClass")
        return m_host.textOf(u"DVPaymentMsg"_s);
    if (answer.code == u"InValidDifferentAttendeeIDInSecureURL") {
        const QString address = root.child("rl").child("rc").child("aem").text();
        // The address from the reply stands between the two halves of the sentence.
        return m_host.textOf(u"DVLoginMsg"_s) + u' ' + address + u' ' + m_host.textOf(u"DVLoginMsg1"_s);
    }
    return m_host.textOf(u"DVClsErrorMsg"_s);
}

void ClsLinkPopUp::readClass(const XmlNode& rc)
{
    m_session = sessionrecord::read(rc, m_host.platform.settings);
    if (sessionrecord::isOldClassroom(m_session)) {
        hidePopUp();
        m_host.alert.show(m_host.textOf(u"DVOldVCMsg"_s));
        return;
    }
    if (m_session.text(u"staticId").isEmpty())
        m_session.set(u"staticId", u"none"_s);
    const bool isGuest = m_user.text(u"ud") == guest::id;
    // A guest goes by the name he gave, even if the reply has one; for others the user's name just
    // fills a gap.
    if (isGuest || m_session.text(u"name").isEmpty())
        m_session.set(u"name", m_user.text(u"sn"));
    if (m_session.text(u"ot").isEmpty())
        m_session.set(u"ot", m_user.text(u"ot"));
    m_session.set(u"sn", m_session.text(u"name"));
    m_session.set(u"ud", m_user.text(u"ud"));
    m_session.set(u"userId", m_user.text(u"ud"));
    m_session.set(u"un", m_user.text(u"un"));
    auto& state = m_host.state();
    state.setRTMPE(m_session.text(u"ssl") == u"1");
    state.setParmaClass(m_session.text(u"parma") == u"1");
    // Stored no earlier than here, so a link to an old classroom is not offered again.
    validLink() = m_submitted;

    if (rc.hasAttribute("ad")) {
        // Unlike in ClassLinkProxy, an id from the reply replaces the remembered one. It has to be
        // stored before registerUser(), which reads it from there.
        m_session.set(u"ad", rc.attribute("ad").toLower());
        m_names.rememberAttendeeId(m_session.text(u"sessionId"), m_session.text(u"ad"));
    }
    m_names.settleName(m_session, isGuest);

    // A missing ra counts as y. Any other value, such as n, enters without registering.
    if (rc.attribute("ra", u"y"_s).toLower() == u"y")
        registerUser();
    else
        enter();
}

void ClsLinkPopUp::registerUser()
{
    const QString sessionId = m_session.text(u"sessionId");
    m_request.post(u"addattendee"_s,
                   {{u"cu"_s, m_submitted},
                    {u"ud"_s, m_user.text(u"ud")},
                    {u"sn"_s, m_user.text(u"sn")},
                    {u"ot"_s, m_user.text(u"ot")},
                    {u"ad"_s, m_names.attendeeId(sessionId)},
                    {u"un"_s, m_user.text(u"un")},
                    {u"sc"_s, sessionId}},
                   [this](const XmlNode& root) {
                       // Fail means once more in a second, without a limit; hidePopUp() ends the
                       // round by stopping both the request and the timer.
                       if (reply::status(root) == reply::Status::Fail)
                           m_step = m_host.platform.scheduler.after(1000ms, [this] { registerUser(); });
                       else if (reply::method(root, "addattendee"))
                           enter();
                       else
                           fail(m_host.textOf(u"DVClsErrorMsg"_s));
                   });
}

void ClsLinkPopUp::enter()
{
    // Two stages, 450 ms in all: the popup closes after 200 ms and the class is announced 250 ms
    // later. hidePopUp() cancels m_step, so the second stage has to be started after it.
    m_step = m_host.platform.scheduler.after(200ms, [this] {
        hidePopUp();
        // hidePopUp() has just cleared it. Set again, it keeps submit() from starting another link
        // before the class is entered.
        m_busy = true;
        emit changed();
        m_step = m_host.platform.scheduler.after(250ms, [this] {
            // The state has the session before the signal, so that receivers find it there.
            m_host.state().SetDataObj(m_session);
            emit entered(m_session);
        });
    });
}
