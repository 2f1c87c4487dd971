#pragma once

#include "base/recordlist.h"
#include "entry/pagepull.h"
#include "entry/photos.h"
#include "shell/notices/msgstrip.h"

// The user's classes on two tabs, a page of them at a time. Says on the strip when there are none.
class ClassPages : public QObject
{
    Q_OBJECT
    Q_PROPERTY(RecordList* rows READ rows CONSTANT)
    Q_PROPERTY(Photos* photos READ photos CONSTANT)
    Q_PROPERTY(QStringList tabs READ tabs NOTIFY changed)
    Q_PROPERTY(int selectedTab READ selectedTab NOTIFY changed)
    Q_PROPERTY(bool tabsEnabled MEMBER m_tabsEnabled NOTIFY changed) // off while a page loads
    Q_PROPERTY(bool listShown MEMBER m_listShown NOTIFY changed)
    Q_PROPERTY(bool busy MEMBER m_busy NOTIFY changed)
    Q_PROPERTY(bool loadingMore MEMBER m_loadingMore NOTIFY changed)
    Q_PROPERTY(QString pullText MEMBER m_pullText NOTIFY changed)
    Q_PROPERTY(bool pullReady MEMBER m_pullReady NOTIFY changed) // letting go will load
    Q_PROPERTY(bool moreShown MEMBER m_moreShown NOTIFY changed)
public:
    // `user` as the service knows him; nobody has no classes.
    ClassPages(const EntryHost& host, const Record& user, MsgStrip& strip);

    void open();
    void showPage(); // the service has one
    void showFailure(const QString& text);
    void setWaiting(const QString& sessionCode, bool waits); // for what the user asked of this class

    RecordList* rows() { return &m_rows; }
    Photos* photos() { return &m_photos; }
    QStringList tabs() const { return {m_labels[0], m_labels[1]}; }
    int selectedTab() const { return m_service.selectedBtnIndex; }
    Q_INVOKABLE void pickTab(int index);

    // The list under the finger.
    Q_INVOKABLE void pressList() { m_pull.press(); }
    Q_INVOKABLE void moveList(double scroll, double contentHeight, double visibleHeight, bool lastRowVisible);
    Q_INVOKABLE void releaseList(double scroll);

signals:
    void changed();
    void scrollToTop();

private:
    void requestPage(SessionListProxy::Purpose purpose);
    void showRows();
    Record present(const Record& row) const;
    void refresh();
    void label(int tab, const QString& count);

    const EntryHost& m_host;
    const Record m_user;
    MsgStrip& m_strip;
    SessionListProxy& m_service;
    RecordList m_rows;
    Photos m_photos{m_host.platform};
    PagePull m_pull;
    QString m_labels[2];
    QStringList m_waiting; // session codes
    bool m_tabsEnabled = false;
    bool m_listShown = true;
    bool m_busy = true;
    bool m_loadingMore = false;
    QString m_pullText;
    bool m_pullReady = false;
    bool m_moreShown = false;
    Timer m_hideBusy;
    Timer m_load;
};
