#pragma once

#include "base/recordlist.h"
#include "entry/clslinkpopup.h"
#include "entry/pagepull.h"
#include "entry/preclassmediator.h"

// The user's classes on two tabs: joins and launches them, opens recordings, and takes a class link in a
// pop-up.
class SessionListViewMediator : public PreClassMediator
{
    Q_OBJECT
    Q_PROPERTY(RecordList* rows READ rows CONSTANT)
    Q_PROPERTY(ClsLinkPopUp* popUp READ popUp CONSTANT)
    Q_PROPERTY(QString userName READ userName CONSTANT)
    Q_PROPERTY(QStringList tabs READ tabs NOTIFY changed)
    Q_PROPERTY(int selectedTab READ selectedTab NOTIFY changed)
    Q_PROPERTY(bool tabsEnabled MEMBER m_tabsEnabled NOTIFY changed) // off while a page loads
    Q_PROPERTY(bool listShown MEMBER m_listShown NOTIFY changed)
    Q_PROPERTY(bool busy MEMBER m_busy NOTIFY changed)
    Q_PROPERTY(bool loadingMore MEMBER m_loadingMore NOTIFY changed)
    Q_PROPERTY(bool launching MEMBER m_launching NOTIFY changed) // the whole screen waits
    Q_PROPERTY(QString pullText MEMBER m_pullText NOTIFY changed)
    Q_PROPERTY(bool pullReady MEMBER m_pullReady NOTIFY changed) // letting go will load
    Q_PROPERTY(bool moreShown MEMBER m_moreShown NOTIFY changed)
public:
    static constexpr auto NAME = "SessionListViewMediator";
    SessionListViewMediator(const EntryHost& host, NavigatorView& view);

    QString mediatorName() const override { return QString::fromLatin1(NAME); }
    QStringList listNotificationInterests() const override;
    void handleNotification(const Notification& notification) override;
    void onRegister() override;
    void onRemove() override { m_popUp.hidePopUp(); }

    RecordList* rows() { return &m_rows; }
    ClsLinkPopUp* popUp() { return &m_popUp; }
    QString userName() const { return m_user.text(u"sn").trimmed(); }
    QStringList tabs() const { return {m_labels[0], m_labels[1]}; }
    int selectedTab() const;

    Q_INVOKABLE void pickTab(int index);
    Q_INVOKABLE void act(int row); // the row's one button
    Q_INVOKABLE void openClassLink();
    Q_INVOKABLE void signOut();
    void pressBackKey() override;

    // The list under the finger.
    Q_INVOKABLE void pressList() { m_pull.press(); }
    Q_INVOKABLE void moveList(double scroll, double contentHeight, double visibleHeight, bool lastRowVisible);
    Q_INVOKABLE void releaseList(double scroll);

signals:
    void changed();
    void scrollToTop();

private:
    void requestPage(SessionListProxy::Purpose purpose);
    void bind();
    void showRows();
    Record present(const Record& row) const;
    void showFailedList(const QString& text);
    void refresh();
    void label(int tab, const QString& count);
    void join(const Record& row);
    void launch(const Record& row);
    void viewRecording(const QString& id);
    void endJoin(bool accepted);
    void reallySignOut();
    Record userRecord() const;
    SessionListProxy& proxy() const { return m_host.proxy<SessionListProxy>(); }

    const Record m_user;
    RecordList m_rows;
    ClsLinkPopUp m_popUp;
    PagePull m_pull;
    QString m_labels[2];
    QString m_joining; // session code of the class that waits for its answer
    bool m_tabsEnabled = false;
    bool m_listShown = true;
    bool m_busy = true;
    bool m_loadingMore = false;
    bool m_launching = false;
    QString m_pullText;
    bool m_pullReady = false;
    bool m_moreShown = false;
    Timer m_hideBusy;
    Timer m_load;
};
