#include "entry/loginviewmediator.h"

using namespace Qt::StringLiterals;

namespace {

constexpr PreClassMediator::FailureRow failures[] = {{"There seems", "DVClsErrorMsg", 460},
                                                     {"", "DVChkUsrPass", 410}};
constexpr auto sentNoticeTime = 9000ms;
constexpr auto failurePause = 50ms;

} // namespace

LoginViewMediator::LoginViewMediator(const EntryHost& host, NavigatorView& view)
    : PreClassMediator(host, view)
{}

void LoginViewMediator::onRegister()
{
    openGate(u"lv"_s);
    const RememberedLogin remembered(m_host.platform.stores);
    if (remembered.isPresent() && !remembered.isSignedIn())
        m_userName = remembered.userName();
    if (m_data == Value(u"t"_s)) {
        strip()->showTopAlignMsg(m_host.textOf(u"DVPasswdSentMail"_s), false, 660, u"btnSuccessIcon"_s);
        m_later = m_host.platform.scheduler.after(sentNoticeTime, [this] { strip()->hideInformativeMsg(); });
    }
    emit changed();
}

void LoginViewMediator::signIn()
{
    if (m_busy)
        return;
    strip()->hideInformativeMsg();
    m_busy = true;
    const QString name = m_userName.trimmed(), password = m_password.trimmed();
    if (name.isEmpty() || password.isEmpty()) {
        m_later = m_host.platform.scheduler.after(
            failurePause, [this] { showProblem(u"Please check your username and password."_s); });
        emit changed();
        return;
    }
    m_later.cancel();
    emit changed();
    m_host.facade().sendNotification(
        NotificationNames::CALL_LOGIN,
        LoginVO{.username = name, .password = password, .isRememberClicked = m_rememberMe});
}

void LoginViewMediator::showProblem(const QString& text)
{
    if (!isGate(u"lv"_s))
        return;
    showFailure(text, failures);
    m_busy = false;
    const bool isWrong = !text.contains(QLatin1StringView(failures[0].contains));
    if (isWrong)
        m_password.clear(); // a wrong one can't be mended unseen, and everybody sees that it was refused
    emit changed();
    if (isWrong)
        emit focusWanted(!m_userName.trimmed().isEmpty());
}

void LoginViewMediator::forgotPassword()
{
    if (m_busy)
        return;
    openGate({});
    leaveFor(u"ForgetPassView"_s);
}

void LoginViewMediator::back()
{
    openGate({});
    leaveFor(u"AppOptionsViewMVC"_s);
}

QStringList LoginViewMediator::listNotificationInterests() const
{
    return {NotificationNames::LOGIN_UNSUCCESS, NotificationNames::LOGIN_TO_SESSION_BY_SIGNIN};
}

void LoginViewMediator::handleNotification(const Notification& notification)
{
    if (notification.name == NotificationNames::LOGIN_UNSUCCESS)
        showProblem(notification.as<QString>());
    else
        leaveFor(u"SessionListView"_s, notification.as<Record>());
}
