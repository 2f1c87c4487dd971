#include "entry/appoptionviewmvcmediator.h"

#include "entry/appoptionsproxy.h"
#include "entry/guest.h"
#include "entry/rememberedlogin.h"

using namespace Qt::StringLiterals;

void AppOptionViewMVCMediator::signIn()
{
    openGate({});
    const RememberedLogin remembered(m_host.platform.stores);
    if (!remembered.isSignedIn())
        return leaveFor(u"LoginView"_s);
    leaveFor(u"SessionListView"_s, remembered.user());
}

void AppOptionViewMVCMediator::enterLink()
{
    openGate({});
    leaveFor(u"ClassLinkView"_s);
}

void AppOptionViewMVCMediator::enterAsGuest()
{
    openGate({});
    const QString name = guest::name(m_host.platform.stores);
    if (name.isEmpty())
        leaveFor(u"ClassLinkView"_s, Record{{u"ud"_s, guest::id}});
    else
        leaveFor(u"SessionListView"_s, guest::user(name));
}

bool AppOptionViewMVCMediator::offersSocial() const
{
    return !m_host.paths.strFBId().isEmpty() && !m_host.paths.strSocialDialogUrl().isEmpty();
}

void AppOptionViewMVCMediator::signInSocially()
{
    m_socialBusy = true;
    emit changed();
    m_host.facade().sendNotification(NotificationNames::CALL_FBLOGIN_SERVICE);
}

void AppOptionViewMVCMediator::comeBack()
{
    // Whoever closed the browser's page without an answer must be able to open it again. When there is an
    // answer, it comes together with the user.
    m_giveBack = m_host.platform.scheduler.after(3s, [this] {
        m_socialBusy = m_socialBusy && !m_host.proxy<AppOptionsProxy>().waitsForBrowser();
        emit changed();
    });
}

QStringList AppOptionViewMVCMediator::listNotificationInterests() const
{
    return {NotificationNames::APPVIEW_TO_SESSION, NotificationNames::FBLOGIN_FAIL_ALERT,
            NotificationNames::FB_ERROR_LOGIN};
}

void AppOptionViewMVCMediator::handleNotification(const Notification& notification)
{
    if (notification.name == NotificationNames::APPVIEW_TO_SESSION)
        return leaveFor(u"SessionListView"_s, notification.as<Record>());
    m_socialBusy = false;
    emit changed();
    if (notification.name == NotificationNames::FBLOGIN_FAIL_ALERT)
        m_host.alert.show(notification.as<QString>());
}
