#include "entry/forgetpass.h"

using namespace Qt::StringLiterals;

namespace {

constexpr PreClassMediator::FailureRow failures[] = {{"There seems", "DVClsErrorMsg", 460},
                                                     {"Please provide", "DVGiveEmail", 325},
                                                     {"", "DVUsrNotExist", 260}};

} // namespace

void ForgetPassProxy::initiateForgetPassService(const ForgotPassVO& vo)
{
    m_request.post(u"forgotpassword"_s, {{u"un"_s, vo.userEmailId}}, [this](const XmlNode& root) {
        if (reply::status(root) == reply::Status::Ok && reply::method(root, "forgotpassword"))
            m_host.facade().sendNotification(NotificationNames::HIDE_FORGETPASS, u"t"_s);
        else
            m_host.facade().sendNotification(NotificationNames::WRONGUSERID,
                                             root ? u"The user does not exist."_s
                                                  : u"There seems to be some problem. Please try again."_s);
    });
}

void ForgetPassViewMediator::submit()
{
    if (m_busy)
        return;
    strip()->hideInformativeMsg();
    m_later.cancel();
    const QString email = m_email.trimmed();
    if (email.isEmpty()) {
        emit focusWanted();
        m_later = m_host.platform.scheduler.after(
            50ms, [this] { showProblem(u"Please provide the email address."_s); });
        return;
    }
    m_busy = true;
    emit changed();
    m_host.facade().sendNotification(NotificationNames::FORGETPASS_CLICKED, ForgotPassVO{email});
}

void ForgetPassViewMediator::showProblem(const QString& text)
{
    if (!isGate(u"fp"_s))
        return;
    showFailure(text, failures);
    m_busy = false;
    emit changed();
    emit focusWanted();
}

QStringList ForgetPassViewMediator::listNotificationInterests() const
{
    return {NotificationNames::HIDE_FORGETPASS, NotificationNames::WRONGUSERID};
}

void ForgetPassViewMediator::handleNotification(const Notification& notification)
{
    if (notification.name == NotificationNames::HIDE_FORGETPASS)
        leaveFor(u"LoginView"_s, notification.as<QString>());
    else
        showProblem(notification.as<QString>());
}
