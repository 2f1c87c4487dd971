#pragma once

#include "entry/loginproxy.h"
#include "entry/preclassmediator.h"

class LoginViewMediator : public PreClassMediator
{
    Q_OBJECT
    Q_PROPERTY(QString userName MEMBER m_userName NOTIFY changed)
    Q_PROPERTY(QString password MEMBER m_password NOTIFY changed)
    Q_PROPERTY(bool rememberMe MEMBER m_rememberMe NOTIFY changed)
    Q_PROPERTY(bool busy MEMBER m_busy NOTIFY changed)
public:
    static constexpr auto NAME = "LoginViewMediator";
    LoginViewMediator(const EntryHost& host, NavigatorView& view);

    QString mediatorName() const override { return QString::fromLatin1(NAME); }
    QStringList listNotificationInterests() const override;
    void handleNotification(const Notification& notification) override;
    void onRegister() override;

    Q_INVOKABLE void signIn();
    Q_INVOKABLE void forgotPassword();
    Q_INVOKABLE void back();
    void pressBackKey() override { back(); }

signals:
    void changed();
    void focusWanted(bool password);

private:
    void showProblem(const QString& text);

    QString m_userName;
    QString m_password;
    bool m_rememberMe = true;
    bool m_busy = false;
    Timer m_later;
};
