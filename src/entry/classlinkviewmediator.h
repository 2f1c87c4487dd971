#pragma once

#include "entry/classlinkproxy.h"
#include "entry/preclassmediator.h"

// Where a class link is typed or arrives from the system, and where a user without a name types one. Every
// exit from a class comes back here.
class ClassLinkViewMediator : public PreClassMediator
{
    Q_OBJECT
    Q_PROPERTY(bool ready MEMBER m_ready NOTIFY changed)       // a step is set up
    Q_PROPERTY(bool nameStep MEMBER m_nameStep NOTIFY changed) // asks for the name, else for the link
    Q_PROPERTY(QString link MEMBER m_link NOTIFY changed)
    Q_PROPERTY(QString userName MEMBER m_userName NOTIFY changed)
    Q_PROPERTY(bool busy MEMBER m_busy NOTIFY changed) // Enter waits for an answer
public:
    static constexpr auto NAME = "ClassLinkViewMediator";
    ClassLinkViewMediator(const EntryHost& host, NavigatorView& view);

    QString mediatorName() const override { return QString::fromLatin1(NAME); }
    QStringList listNotificationInterests() const override;
    void handleNotification(const Notification& notification) override;
    void onRegister() override;

    void invokeAppHandler(const QString& text) override;
    Q_INVOKABLE void submit();
    Q_INVOKABLE void back();   // from the name to the link
    Q_INVOKABLE void goHome(); // whoever left a class finds his other classes from there
    void pressBackKey() override;

signals:
    void changed();
    void focusWanted(); // the field of the step takes the keyboard

private:
    void setUp();
    void show(bool nameStep);
    void submitLink();
    void submitName();
    void showMessage(const QString& text);
    ClassLinkProxy& proxy() const { return m_host.proxy<ClassLinkProxy>(); }

    bool m_ready = false;
    bool m_nameStep = false;
    bool m_busy = false;
    QString m_link;
    QString m_userName;
    Timer m_setUp;
};
