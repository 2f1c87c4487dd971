#pragma once

#include "entry/preclassmediator.h"
#include "entry/restrequest.h"

struct ForgotPassVO
{
    QString userEmailId;
};

// Asks the service to send a user his password.
class ForgetPassProxy : public Proxy
{
public:
    static constexpr auto NAME = "ForgetPassProxy";
    explicit ForgetPassProxy(const EntryHost& host) : m_host(host), m_request(host) {}
    void initiateForgetPassService(const ForgotPassVO& vo);

private:
    const EntryHost& m_host;
    RestRequest m_request;
};

class ForgetPassViewMediator : public PreClassMediator
{
    Q_OBJECT
    Q_PROPERTY(QString email MEMBER m_email NOTIFY changed)
    Q_PROPERTY(bool busy MEMBER m_busy NOTIFY changed)
public:
    static constexpr auto NAME = "ForgetPassMediator";
    using PreClassMediator::PreClassMediator;

    QString mediatorName() const override { return QString::fromLatin1(NAME); }
    QStringList listNotificationInterests() const override;
    void handleNotification(const Notification& notification) override;
    void onRegister() override { openGate(QStringLiteral("fp")); }

    Q_INVOKABLE void submit();
    Q_INVOKABLE void back() { leaveFor(QStringLiteral("LoginView")); }
    void pressBackKey() override { back(); }

signals:
    void changed();
    void focusWanted();

private:
    void showProblem(const QString& text);

    QString m_email;
    bool m_busy = false;
    Timer m_later;
};
