/*
 * Runs one screen with two steps, the link and the name, and m_nameStep tells which one submit()
 * serves. A link goes out as CLASSLINK_COMMAND, and the answer comes back through
 * handleNotification() as a message, the name step or a reason to leave. A name goes to the
 * ClassLinkProxy, which holds the class meanwhile. m_busy is set when something is sent and
 * cleared by a failure, by the name step or by going back.
 */
#include "entry/classlinkviewmediator.h"

#include "entry/guest.h"
#include "entry/linkfailures.h"

using namespace Qt::StringLiterals;

namespace {

constexpr auto setUpPause = 500ms;

} // namespace

ClassLinkViewMediator::ClassLinkViewMediator(const EntryHost& host, NavigatorView& view)
    : PreClassMediator(host, view)
{}

void ClassLinkViewMediator::onRegister()
{
    openGate(u"cl"_s);
    // Settled before the pause, since pressBackKey() may ask for the step while setUp() is still
    // to come.
    m_nameStep = m_data.holds<Record>() || m_host.state().getIsReaatemptParma();
    m_setUp = m_host.platform.scheduler.after(setUpPause, [this] { setUp(); });
}

void ClassLinkViewMediator::setUp()
{
    auto& state = m_host.state();
    if (m_nameStep)
        return show(true);
    if (state.getIsReaatemptParmaWl()) {
        // Cleared at once, so that the refusal is shown a single time. The message has to come
        // before the link is read from vo below, because showMessage() empties m_link.
        state.setIsReaatemptParmaWl(false);
        showMessage(u"The class is not accessible from this app."_s);
    }
    auto& vo = proxy().vo;
    m_link = vo.classLinkURL;
    show(false);
    if (m_link.isEmpty())
        emit focusWanted();
    // The exchange stands first, so the flag is used up even when there is no link to submit.
    if (std::exchange(vo.isAppInvk, false) && !m_link.isEmpty())
        submit();
}

void ClassLinkViewMediator::show(bool nameStep)
{
    m_ready = true;
    m_nameStep = nameStep;
    // The name step means that the link has been answered. The link step leaves m_busy to its
    // callers.
    if (nameStep)
        m_busy = false;
    emit changed();
    if (nameStep)
        emit focusWanted();
}

void ClassLinkViewMediator::submit()
{
    strip()->hideInformativeMsg();
    if (m_nameStep)
        submitName();
    else
        submitLink();
    emit changed();
}

void ClassLinkViewMediator::submitLink()
{
    const QString link = m_link.trimmed();
    if (link.isEmpty()) {
        emit focusWanted();
        return;
    }
    m_busy = true;
    // Stored before the command goes out, because the proxy takes the link from vo when the class
    // turns out to be permanent and not yet open.
    proxy().vo.classLinkURL = link;
    m_host.facade().sendNotification(NotificationNames::CLASSLINK_COMMAND, proxy().vo);
}

void ClassLinkViewMediator::submitName()
{
    if (m_userName.isEmpty()) {
        emit focusWanted();
        return;
    }
    const QString name = m_userName.trimmed();
    if (!proxy().takeName(name)) {
        // Nobody's class waits: a guest has told his name, and his list of classes can open from now on.
        guest::rememberName(m_host.platform.stores, name);
        leaveFor(u"SessionListView"_s, guest::user(name));
        return;
    }
    m_busy = true;
    if (proxy().mustRegister())
        m_host.facade().sendNotification(NotificationNames::CALLCLSLINK_VW_ADD_ATTENDEE);
    else
        proxy().enterHeldClass();
}

void ClassLinkViewMediator::back()
{
    // A setUp() still to come would load the link again and might submit it.
    m_setUp.cancel();
    strip()->hideInformativeMsg();
    // Left on, it would open this screen at the name step the next time.
    m_host.state().setIsReaatemptParma(false);
    proxy().dropClass(); // its registration may go on for ever
    m_busy = false;
    show(false);
    emit focusWanted();
}

void ClassLinkViewMediator::goHome()
{
    // The first call stops the resolving, the second drops a held class and its registration;
    // neither does the work of the other.
    proxy().removeResolveUrlService();
    proxy().dropClass();
    leaveFor(u"AppOptionsViewMVC"_s);
}

void ClassLinkViewMediator::pressBackKey()
{
    if (m_nameStep)
        back();
    else
        m_host.platform.system.quit();
}

void ClassLinkViewMediator::invokeAppHandler(const QString& text)
{
    if (text.isEmpty())
        return;
    if (m_host.alert.parent_name == u"automaticSignOut") // of the class before
        m_host.alert.removeComp();
    // The text has to come without a scheme, for one is put in front whatever it holds.
    m_link = u"http://"_s + text;
    // This link is submitted right below, so neither the flag nor a pending setUp() may submit or
    // replace it afterwards.
    proxy().vo.isAppInvk = false;
    m_setUp.cancel();
    m_userName.clear();
    show(false);
    submit();
}

void ClassLinkViewMediator::showMessage(const QString& text)
{
    if (!isGate(u"cl"_s))
        return;
    showFailure(text, linkFailures);
    m_busy = false;
    // Empties the field alone; vo keeps the link.
    m_link.clear();
    emit changed();
}

QStringList ClassLinkViewMediator::listNotificationInterests() const
{
    using namespace NotificationNames;
    // The PARMA_ notifications that end a repeated try are not heard here.
    return {UNSUCCESSFULL_CLASSLINK, SHOW_NAME_VIEW, CLASS_TO_VIRTUALCLASS, SHOW_PARMAVIEW,
            SHOW_RECORDINGS_VIEW};
}

void ClassLinkViewMediator::handleNotification(const Notification& notification)
{
    using namespace NotificationNames;
    if (notification.name == UNSUCCESSFULL_CLASSLINK)
        showMessage(notification.as<QString>());
    else if (notification.name == SHOW_NAME_VIEW)
        show(true);
    else if (notification.name == CLASS_TO_VIRTUALCLASS)
        leaveForClass(notification.as<Record>());
    else if (notification.name == SHOW_PARMAVIEW) {
        Record data = notification.as<Record>();
        data.set(u"opener", u"ClassLinkView"_s);
        leaveFor(u"ParmaMsgView"_s, data);
    } else if (notification.name == SHOW_RECORDINGS_VIEW)
        leaveFor(u"RecordingView"_s, notification.as<Record>());
}
