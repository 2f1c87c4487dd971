#pragma once

#include "base/events.h"
#include "base/onceaturn.h"
#include "shell/events.h"
#include "whiteboard/tabs/tablist.h"
#include "whiteboard/workspace/boardhost.h"

#include <QSet>

struct EnableWbButton // more than one tab: one may be deleted
{
    static constexpr auto name = "enablewbbutton";
};
struct DisableWbButton
{
    static constexpr auto name = "disablewbbutton";
};
struct TabCountChange
{
    static constexpr auto name = "tabcountchange";
};

struct LostTabMoved // somebody else has taken its id while this user's line was dead
{
    static constexpr auto name = "lostTabMoved";
    int id, newId;
};

// The tabs of the whiteboard and the one that everybody sees. Clients don't write the shared list: they tell
// the server what they do, and each action comes back to all as one event.
//
// An own action is done here at once. It counts again when it comes back, if somebody else's came in between:
// the server's order is the same for all, and so all end on the same tab.
class WhiteboardSwitch final : public EventTarget
{
public:
    using TextOf = std::function<QString(const QString& key)>;
    WhiteboardSwitch(BoardHost& host, Scheduler& scheduler, TextOf textOf);

    void InitializeTabBar(); // again after each reconnection
    void disconnectFso();

    void btnPlusClickHandler() { createTabWithFso(); }
    void createTabWithFso(QString label = {}, const QString& type = QStringLiteral("wb"),
                          const QString& identifier = QStringLiteral("none"),
                          const QString& path = QStringLiteral("somePath"),
                          const QString& version = QStringLiteral("-1"),
                          const QString& width = QStringLiteral("-1"),
                          const QString& height = QStringLiteral("-1"));
    void selectTab(int index);          // for everybody
    void removeTabFromFso(int id = -1); // for everybody; the selected one if none is told

    TabList arrMasterCollection;
    int selectedTab() const { return m_selectedTab; } // its place in the list
    int selectedId() const;                           // -1 without tabs
    int tabCount() const { return arrMasterCollection.count(); }
    TabItem objSelectedTab;      // the tab that an event is about
    int deleteTabUniqueId = -1;  // the tab removed last
    QString wbCurrentUserAction; // what somebody else has just done, for two seconds
    std::function<void()> onUserAction;

private:
    void FsoTabUpdateSyncHandle(const rtmp::Sync& sync);
    void firstSync(const rtmp::Sync& sync);
    void showFirst(int selected);
    bool addLostTabs();
    void laterSync();
    void untoldAction(const QString& slot);
    void othersAction(const TabAction& action, const StoredTab& tab);
    void ownAction(const TabAction& action, const StoredTab& tab);

    void addNewTab(const TabItem& tab);
    void removeTab(int id, bool fromSync);
    bool refresh(const TabItem& tab); // whether it was listed otherwise
    void showTheSelectedTab(int id);
    void show();
    void onTheFlyUploadComplete(const TabItem& tab);
    void tellUserAction(const StoredTab& tab);
    void send(TabItem tab, const QString& code, const QString& permission);
    bool keepContent(TabItem& tab) const;
    std::optional<StoredTab> stored(int id) const;

    BoardHost& m_host;
    Scheduler& m_scheduler;
    TextOf m_textOf;
    std::unique_ptr<rtmp::SharedObject> m_tabs;
    bool m_firstTimeFso = true; // the server has told of no tab yet
    bool m_hasNoTabs = false;   // because the class has none
    int m_nextId = 0;
    int m_selectedTab = 0;
    TabAction m_sent;        // the latest own action
    QSet<int> m_deletedHere; // and not yet by the server
    std::vector<TabItem> m_addedHere;
    int m_leftId = -1; // the selected tab when the connection was lost
    OnceATurn m_show;  // what others select
    bool m_isFollowing = false;
    Timer m_selectLater;
    Timer m_clearUserAction;
};
