#pragma once

#include "entry/classpages.h"
#include "entry/clslinkpopup.h"
#include "entry/preclassmediator.h"

// The screen with the user's classes. From it he joins and launches them, opens recordings, takes a class
// link in a pop-up, and signs out.
class SessionListViewMediator : public PreClassMediator
{
    Q_OBJECT
    Q_PROPERTY(ClassPages* pages READ pages CONSTANT)
    Q_PROPERTY(ClsLinkPopUp* popUp READ popUp CONSTANT)
    Q_PROPERTY(QString userName READ userName CONSTANT)
    Q_PROPERTY(bool launching READ isLaunching NOTIFY changed) // the whole screen waits
public:
    static constexpr auto NAME = "SessionListViewMediator";
    SessionListViewMediator(const EntryHost& host, NavigatorView& view);

    QString mediatorName() const override { return QString::fromLatin1(NAME); }
    QStringList listNotificationInterests() const override;
    void handleNotification(const Notification& notification) override;
    void onRegister() override;
    void onRemove() override { m_popUp.hidePopUp(); }

    ClassPages* pages() { return &m_pages; }
    ClsLinkPopUp* popUp() { return &m_popUp; }
    QString userName() const { return m_user.text(u"sn").trimmed(); }
    bool isLaunching() const { return m_launching.has_value(); }

    Q_INVOKABLE void act(int row); // the row's one button
    Q_INVOKABLE void openClassLink();
    Q_INVOKABLE void signOut();
    void pressBackKey() override;
    void invokeAppHandler(const QString& text) override; // as himself, without leaving the list first

signals:
    void changed();

private:
    void join(const Record& row);
    void endJoin();
    void launch(const Record& row);
    void endLaunch();
    void viewRecording(const QString& id);
    void waitForClass(const QString& heading, const QString& text, bool launched);
    void reallySignOut();

    const Record m_user; // as every request names him; empty when nobody is signed in
    ClassPages m_pages;
    ClsLinkPopUp m_popUp;
    // Session codes of the classes whose answers are awaited.
    std::optional<QString> m_joining;
    std::optional<QString> m_launching;
};
