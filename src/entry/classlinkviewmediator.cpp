#include "entry/classlinkviewmediator.h"

#include "entry/guest.h"

using namespace Qt::StringLiterals;

namespace {

constexpr auto setUpPause = 500ms;

// Tested in this order, with the case of the letters.
constexpr PreClassMediator::FailureRow failures[] = {
    {"The class is over.", "DVClsOverMsg", 230},
    {"No seats", "DVNoSeats", 340},
    {"The class was", "DVClsNotHeld", 270},
    {"The class has", "DVClsCancelled", 320},
    {"There seems", "DVClsErrorMsg", 460},
    {"This app ", "DVOldVCMsg", 510},
    {"Class not recorded ", "DVNoRec", 410},
    {"There is still time ", "DVTimeToStart", 400},
    {"Recording is in", "DVRecInPorgress", 350},
    {"Recording not", "DVRecNotAvailable", 340},
    {"Recording is unavailable as the class was not held.", "DVRecNotClassUnheld", 420},
    {"Recording is unavailable as the class was cancelled.", "DVRecNotClsCancel", 440},
    {"Recording is not", "DVRecNotAcc", 440},
};

} // namespace

ClassLinkViewMediator::ClassLinkViewMediator(const EntryHost& host, NavigatorView& view)
    : PreClassMediator(host, view)
{}

ClassLinkProxy& ClassLinkViewMediator::proxy() const
{
    return *m_host.facade().retrieveProxy<ClassLinkProxy>(QString::fromLatin1(ClassLinkProxy::NAME));
}

void ClassLinkViewMediator::onRegister()
{
    openGate(u"cl"_s);
    m_setUp = m_host.platform.scheduler.after(setUpPause, [this] { setUp(); });
}

void ClassLinkViewMediator::setUp()
{
    auto& state = m_host.state();
    if (m_data.holds<Record>() || state.getIsReaatemptParma())
        return show(true);
    auto& vo = proxy().vo;
    if (m_link.isEmpty())
        m_link = vo.classLinkURL;
    show(false);
    if (state.getIsReaatemptParmaWl()) {
        state.setIsReaatemptParmaWl(false);
        showMessage(u"The class is not accessible from this app."_s);
    }
    if (std::exchange(vo.isAppInvk, false) && !m_link.isEmpty())
        submit();
}

void ClassLinkViewMediator::show(bool nameStep)
{
    m_ready = true;
    m_nameStep = nameStep;
    if (nameStep)
        m_busy = false;
    emit changed();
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
    strip()->hideInformativeMsg();
    m_host.state().setIsReaatemptParma(false);
    show(false);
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
    m_link = u"http://"_s + text;
    proxy().vo.isAppInvk = false;
    m_userName.clear();
    show(false);
    submit();
}

void ClassLinkViewMediator::showMessage(const QString& text)
{
    if (!isGate(u"cl"_s))
        return;
    showFailure(text, failures);
    m_busy = false;
    m_link.clear();
    emit changed();
}

QStringList ClassLinkViewMediator::listNotificationInterests() const
{
    using namespace NotificationNames;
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
