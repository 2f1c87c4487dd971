#pragma once

#include "entry/preclassmediator.h"

// The home screen: sign in, social sign-in, class link, guest.
class AppOptionViewMVCMediator : public PreClassMediator
{
    Q_OBJECT
    Q_PROPERTY(bool offersSocial READ offersSocial CONSTANT) // the settings name a social network
    Q_PROPERTY(bool socialBusy MEMBER m_socialBusy NOTIFY changed)
public:
    static constexpr auto NAME = "AppOptionViewMVCMediator";
    using PreClassMediator::PreClassMediator;

    QString mediatorName() const override { return QString::fromLatin1(NAME); }
    QStringList listNotificationInterests() const override;
    void handleNotification(const Notification& notification) override;
    void onRegister() override { openGate(QStringLiteral("av")); }

    Q_INVOKABLE void signIn();
    Q_INVOKABLE void signInSocially();
    Q_INVOKABLE void comeBack(); // the user looks at this program again, after another
    Q_INVOKABLE void enterLink();
    Q_INVOKABLE void enterAsGuest();
    void pressBackKey() override { m_host.platform.system.quit(); }

signals:
    void changed();

private:
    bool offersSocial() const;
    bool m_socialBusy = false;
    Timer m_giveBack;
};
