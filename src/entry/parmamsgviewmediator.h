#pragma once

#include "entry/classlinkproxy.h"
#include "entry/preclassmediator.h"

// A permanent link leads from one class to the next; while none is live, this screen waits and tries again.
class ParmaMsgViewMediator : public PreClassMediator
{
    Q_OBJECT
    Q_PROPERTY(bool trying MEMBER m_trying NOTIFY changed) // Back and Try wait for the answer
    Q_PROPERTY(QString problem MEMBER m_problem NOTIFY changed)
public:
    static constexpr auto NAME = "ParmaMsgViewMediator";
    ParmaMsgViewMediator(const EntryHost& host, NavigatorView& view);

    QString mediatorName() const override { return QString::fromLatin1(NAME); }
    QStringList listNotificationInterests() const override;
    void handleNotification(const Notification& notification) override;
    void onRegister() override;

    Q_INVOKABLE void tryNow();
    Q_INVOKABLE void back();
    void pressBackKey() override { back(); }
    void invokeAppHandler(const QString& text) override;

signals:
    void changed();

private:
    void wait(const QString& problem = {});
    void cleanUp();
    ClassLinkProxy& proxy() const { return m_host.proxy<ClassLinkProxy>(); }

    const Record m_opened;      // heading and text, who opened the screen, and the user of the class list
    const bool m_fromClassList; // a permanent class was launched from its row
    bool m_trying = false;
    QString m_problem;
    Timer m_next;
};
