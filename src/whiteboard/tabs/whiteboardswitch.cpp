/*
 * Keeps the list of whiteboard tabs in step with a shared object on the server, and says which tab
 * is shown. What the user does is sent and applied to the local list at once. The server's syncs
 * then bring back both his own actions and those of others. The first sync with content fills the
 * list, and later ones are applied action by action. Tabs added here are remembered until the
 * server confirms them, so that they can be sent again after a lost connection. InitializeTabBar()
 * has to come first, as it connects the shared object.
 */
#include "whiteboard/tabs/whiteboardswitch.h"

#include "base/delimited.h"
#include "base/writing.h"

#include <QScopedValueRollback>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

const QString tabSlot = u"tab10000"_s; // followed by the tab's id
const QString usualPermission = u"1:f,2:r,3:rw"_s;

// Nobody reads it, but the others write it too.
QString permissionOf(int id)
{
    // Zero is even and gets the first text; 3 and 9 get the second, 5 and 7 the third.
    if (id % 2 == 0)
        return u"1:f,2:d,3:rw"_s;
    return id % 3 == 0 ? u"1:d,2:r,3:f"_s : u"1:d,2:rw,3:r"_s;
}

// "somePath" is what a tab has for a path while its document is still on its way.
bool hasContent(const TabItem& tab) { return !tab.contentPath.isEmpty() && tab.contentPath != "somePath"_L1; }

bool holdTheSame(const TabItem& one, const TabItem& other)
{
    // A path that is still missing on one side is no difference, since the upload may have ended
    // in between.
    return one.contentType == other.contentType &&
           (one.contentPath == other.contentPath || !hasContent(one) || !hasContent(other));
}

} // namespace

WhiteboardSwitch::WhiteboardSwitch(BoardHost& host, Scheduler& scheduler, TextOf textOf)
    : m_host(host), m_scheduler(scheduler), m_textOf(std::move(textOf)), m_show(scheduler, [this] { show(); })
{}

void WhiteboardSwitch::InitializeTabBar()
{
    // The old state goes even when there is no connection, which leaves an empty bar.
    disconnectFso();
    if (!m_host.isConnected())
        return;
    m_tabs = m_host.sharedObject(u"tabCreation_Fso"_s);
    m_tabs->onSync = [this](const rtmp::Sync& sync) { FsoTabUpdateSyncHandle(sync); };
}

void WhiteboardSwitch::disconnectFso()
{
    m_tabs.reset();
    // The selected id is saved before the list is emptied. A second disconnect in a row finds no
    // tabs and leaves the saved id alone. m_addedHere is kept on purpose: addLostTabs() needs it
    // after the next connection.
    if (tabCount() > 0)
        m_leftId = selectedId();
    m_firstTimeFso = true;
    m_hasNoTabs = false;
    m_selectLater.cancel();
    m_sent = {};
    m_deletedHere.clear();
    m_nextId = m_selectedTab = 0;
    arrMasterCollection.assign({});
    raise<TabCountChange>();
}

void WhiteboardSwitch::createTabWithFso(QString label, const QString& type, const QString& identifier,
                                        const QString& path, const QString& version, const QString& width,
                                        const QString& height)
{
    // An empty first sync sets m_hasNoTabs, and with it the first tab may be made.
    if (m_firstTimeFso && !m_hasNoTabs)
        return; // nobody knows yet which ids are taken
    const QString defaultTabName = m_textOf(u"TabWb"_s);
    // Ids count from zero and labels from one: the tab with id 0 gets the number 1.
    if (label.isEmpty() || label == defaultTabName)
        label = defaultTabName + u' ' + QString::number(m_nextId + 1);
    const TabItem tab{m_nextId, delimited::plain(label), 0xFFFFFF, type, path, identifier, version, width,
                      height,   m_host.userId()};
    m_addedHere.push_back(tab);
    // The tab is not listed yet, so the refresh in send() does nothing. addNewTab() then lists it
    // and moves m_nextId on.
    send(tab, u"a"_s, permissionOf(tab.uniqueId));
    addNewTab(tab);
}

// What was added on a line that was dead already has reached nobody.
bool WhiteboardSwitch::addLostTabs()
{
    // The list is taken out first, because the loop fills it anew with what is sent again. Without
    // the right to write, the lost tabs are dropped.
    const std::vector<TabItem> added = std::exchange(m_addedHere, {});
    if (!m_host.HasWrittingControl())
        return false;
    for (TabItem tab : added) {
        if (const auto known = stored(tab.uniqueId)) {
            // A stored tab with the same content means that this one did arrive, and a deleted one
            // is not brought back. Otherwise somebody else took the id: if tab 3 is taken and 5 is
            // next, ours becomes 5, and m_leftId follows if it was 3.
            if (known->isDeleted || holdTheSame(*known, tab))
                continue;
            raise(LostTabMoved{tab.uniqueId, m_nextId});
            m_leftId = m_leftId == tab.uniqueId ? m_nextId : m_leftId;
            tab.uniqueId = m_nextId;
        }
        tab.userId = m_host.userId();
        m_addedHere.push_back(tab);
        send(tab, u"a"_s, permissionOf(tab.uniqueId));
        addNewTab(tab);
    }
    // addNewTab() has selected each tab in turn, so the one he was on is selected again. If it is
    // no longer listed, the index is -1 and nothing happens.
    if (!m_addedHere.empty())
        selectTab(arrMasterCollection.indexOf(m_leftId)); // he had gone on to another one
    return !m_addedHere.empty();
}

void WhiteboardSwitch::selectTab(int index)
{
    // Choosing the tab that is already selected sends nothing.
    if (index < 0 || index >= tabCount() || index == m_selectedTab)
        return;
    const TabItem tab = arrMasterCollection.at(index);
    send(tab, u"s"_s, usualPermission);
    showTheSelectedTab(tab.uniqueId);
}

int WhiteboardSwitch::selectedId() const
{
    return m_selectedTab < tabCount() ? arrMasterCollection.at(m_selectedTab).uniqueId : -1;
}

void WhiteboardSwitch::removeTabFromFso(int id)
{
    // An id of -1 means the selected tab.
    const int index = arrMasterCollection.indexOf(id == -1 ? selectedId() : id);
    if (index < 0)
        return;
    TabItem tab = arrMasterCollection.at(index);
    tab.contentIdentifier = u"none"_s;
    send(tab, u"d"_s, usualPermission);
    // The id is remembered until the server returns the deletion, so that a sync which still holds
    // the tab cannot bring it back meanwhile.
    m_deletedHere.insert(tab.uniqueId);
    // A tab that was deleted again must not be sent anew after a reconnection.
    std::erase_if(m_addedHere, [&](const TabItem& added) { return added.uniqueId == tab.uniqueId; });
    removeTab(tab.uniqueId, false);
}

void WhiteboardSwitch::send(TabItem tab, const QString& code, const QString& permission)
{
    tab.userId = m_host.userId();
    refresh(tab);
    // Set before the call, since ownAction() compares what comes back with it to recognise the
    // latest action.
    m_sent = {tab.uniqueId, tab.uniqueId, code};
    m_host.call(u"TabCreation.vantel7_0.PlotTabFso"_s, tabCall(tab, m_sent, permission));
}

void WhiteboardSwitch::addNewTab(const TabItem& tab)
{
    if (arrMasterCollection.indexOf(tab.uniqueId) < 0) {
        arrMasterCollection.insert(tab);
        // The next id stays above each listed one: if 4 is next and somebody adds 6, it becomes 7.
        m_nextId = std::max(m_nextId, tab.uniqueId + 1);
        raise<TabCountChange>();
    } else {
        refresh(tab); // two users took the same id, and the later tab is the one
    }
    showTheSelectedTab(tab.uniqueId);
    if (tabCount() > 1)
        raise<EnableWbButton>();
    else
        raise<DisableWbButton>();
}

// Every action writes the whole tab, and who joins later sees what was written last.
bool WhiteboardSwitch::refresh(const TabItem& tab)
{
    const int index = arrMasterCollection.indexOf(tab.uniqueId);
    // The result tells whether the tab was listed and differs. The comparison includes who wrote
    // it last.
    if (index < 0 || arrMasterCollection.at(index) == tab)
        return false;
    arrMasterCollection.replace(index, tab);
    return true;
}

void WhiteboardSwitch::showTheSelectedTab(int id)
{
    const int index = arrMasterCollection.indexOf(id);
    if (index < 0)
        return;
    m_selectedTab = index;
    // Changes that come from the server are shown through m_show, the user's own at once.
    if (m_isFollowing)
        m_show.ask();
    else
        show();
}

void WhiteboardSwitch::show()
{
    // Between asking and showing, the list may have shrunk, so the row is checked again.
    if (m_selectedTab >= tabCount())
        return; // it is gone again
    objSelectedTab = arrMasterCollection.at(m_selectedTab);
    // Only the copy that is shown gets the new label; the list keeps the stored one.
    if (objSelectedTab.label.compare("whiteboard 0"_L1, Qt::CaseInsensitive) == 0)
        objSelectedTab.label = u"Whiteboard 1"_s; // people count from one
    raise<TabClick>();
}

// The tab behind a removed one takes its place, or the one before when there is none.
void WhiteboardSwitch::removeTab(int id, bool fromSync)
{
    const int index = arrMasterCollection.indexOf(id);
    if (index < 0)
        return;
    arrMasterCollection.removeAt(index);
    // With row 2 of four selected, removing row 1 moves the selection to 1, which is the same tab.
    // Removing row 2 leaves it at 2, now the tab behind. If row 3 is selected and removed, it
    // falls back to 2.
    if (index < m_selectedTab || m_selectedTab == tabCount())
        m_selectedTab = std::max(0, m_selectedTab - 1);
    deleteTabUniqueId = id;
    raise<TabCountChange>();
    if (tabCount() == 0) {
        // Only the client that deleted the last tab makes a new one, or each client would add its
        // own.
        if (!fromSync)
            createTabWithFso();
        return;
    }
    if (tabCount() == 1)
        raise<DisableWbButton>();
    raise<TabCrossClick>();
    showTheSelectedTab(arrMasterCollection.at(m_selectedTab).uniqueId);
    if (fromSync)
        return;
    // The row is read when the time is up, so what is told is the selection of that moment.
    // disconnectFso() cancels it.
    m_selectLater = m_scheduler.after(100ms, [this] {
        if (m_selectedTab < tabCount())
            send(arrMasterCollection.at(m_selectedTab), u"s"_s, usualPermission);
        else
            createTabWithFso(); // somebody else has deleted the rest meanwhile
    });
}

void WhiteboardSwitch::FsoTabUpdateSyncHandle(const rtmp::Sync& sync)
{
    if (sync.changes.empty()) { // not every server begins a class with a tab
        // m_firstTimeFso stays set, so the next sync with content still goes through firstSync().
        m_hasNoTabs = m_firstTimeFso;
        return;
    }
    if (m_firstTimeFso) {
        firstSync(sync);
        return;
    }
    const bool isAction = std::ranges::any_of(
        sync.changes, [](const rtmp::SlotChange& change) { return change.slot == "tabselected"_L1; });
    // A sync without "tabselected" carries no action and is ignored.
    if (!isAction)
        return;
    // The named action is the last one, so the others are applied before it.
    for (const auto& change : sync.changes) {
        if (change.slot.startsWith(tabSlot))
            untoldAction(change.slot);
    }
    laterSync();
}

// A server may tell several actions together, and then only the last one by its name.
void WhiteboardSwitch::untoldAction(const QString& slot)
{
    const auto tab = readTab(m_tabs->value(slot).toText());
    // The tab that "tabselected" names is left to laterSync().
    if (!tab || tab->uniqueId == readTabAction(m_tabs->value(u"tabselected"_s).toText()).actedOn)
        return;
    const QScopedValueRollback following(m_isFollowing, true);
    if (tab->isDeleted) {
        m_deletedHere.remove(tab->uniqueId);
        // This does nothing if the tab is not listed.
        removeTab(tab->uniqueId, true);
    } else if (arrMasterCollection.indexOf(tab->uniqueId) < 0 && !m_deletedHere.contains(tab->uniqueId)) {
        addNewTab(*tab);
    }
}

// Deleted tabs keep their slots, so that no id is given twice.
void WhiteboardSwitch::firstSync(const rtmp::Sync& sync)
{
    std::map<int, TabItem> tabs; // there may be thousands: they show together
    for (const auto& change : sync.changes) {
        auto tab =
            change.slot.startsWith(tabSlot) ? readTab(m_tabs->value(change.slot).toText()) : std::nullopt;
        // Deleted tabs count here too, before they are skipped.
        if (tab)
            m_nextId = std::max(m_nextId, tab->uniqueId + 1);
        if (!tab || tab->isDeleted)
            continue;
        if (tab->label == "WhiteBoard 0"_L1)
            tab->label = u"WhiteBoard 1"_s;
        tabs.insert_or_assign(tab->uniqueId, *tab);
    }
    arrMasterCollection.assign(tabs);
    raise<TabCountChange>();
    // One slot is "tabselected", the others are taken for tabs: five slots make 4 the next id at
    // least, even if a tab could not be read.
    m_nextId = std::max(m_nextId, int(sync.changes.size()) - 1);
    m_firstTimeFso = false;
    if (tabCount() > 1)
        raise<EnableWbButton>();
    else
        raise<DisableWbButton>();
    // Tabs that were sent again have already settled the selection; otherwise the one the server
    // names is shown.
    if (!addLostTabs())
        showFirst(readTabAction(m_tabs->value(u"tabselected"_s).toText()).selected);
}

// Who deleted the selected tab may be gone before he could tell which one comes next. The others are on its
// neighbour.
void WhiteboardSwitch::showFirst(int selected)
{
    if (tabCount() == 0)
        return;
    int index = 0;
    // Stops at the first id that is not below the wanted one, or at the last tab: with 0, 2 and 5,
    // both 3 and 9 show 5.
    while (index < tabCount() - 1 && arrMasterCollection.at(index).uniqueId < selected)
        ++index;
    showTheSelectedTab(arrMasterCollection.at(index).uniqueId);
}

void WhiteboardSwitch::laterSync()
{
    const TabAction action = readTabAction(m_tabs->value(u"tabselected"_s).toText());
    auto tab = stored(action.actedOn);
    if (!tab)
        return;
    const bool isOwn = tab->userId == m_host.userId();
    // keepContent() stands before isOwn because it also repairs the tab for the steps below,
    // whoever wrote it. Only the one who wrote it sends the completed tab, so that it is told
    // once. All this comes before any refresh, which would overwrite the known path.
    if (action.code != "a"_L1 && keepContent(*tab) && isOwn) { // those who join later have to get it, too
        m_host.call(u"TabCreation.vantel7_0.PlotTabFso"_s,
                    tabCall(*tab, {tab->uniqueId, selectedId(), u"cd"_s}, usualPermission));
    }
    const QScopedValueRollback following(m_isFollowing, true);
    // An own "cd" goes the way of the others, since only there missing content is filled in.
    if (isOwn && action.code != "cd"_L1)
        ownAction(action, *tab);
    else
        othersAction(action, *tab);
}

// Who acts on a tab in the moment in which its upload ends writes it without the address.
bool WhiteboardSwitch::keepContent(TabItem& tab) const
{
    const int index = arrMasterCollection.indexOf(tab.uniqueId);
    if (index < 0 || hasContent(tab))
        return false;
    const TabItem& known = arrMasterCollection.at(index);
    // A path is carried over only between tabs of the same type, and never to a plain whiteboard.
    if (!hasContent(known) || known.contentType != tab.contentType || tab.contentType == "wb"_L1)
        return false;
    tab.contentPath = known.contentPath;
    tab.contentVer = known.contentVer;
    return true;
}

void WhiteboardSwitch::ownAction(const TabAction& action, const StoredTab& tab)
{
    // Any own action that comes back on this tab shows that the server has it.
    std::erase_if(m_addedHere, [&](const TabItem& added) { return added.uniqueId == action.actedOn; });
    const bool isListed = arrMasterCollection.indexOf(action.actedOn) >= 0;
    if (action.code == "d"_L1) {
        m_deletedHere.remove(action.actedOn);
        removeTab(action.actedOn, true);
    } else if (action.code == "a"_L1 && !isListed && !m_deletedHere.contains(action.actedOn)) {
        addNewTab(tab);
    } else {
        const bool isNews = refresh(tab);
        // Only the answer to the latest action may move the selection. If he chose tab 2 and then
        // 4, the late answer for 2 differs from m_sent and does not pull him back.
        if (action == m_sent && (isNews || arrMasterCollection.indexOf(action.selected) != m_selectedTab))
            showTheSelectedTab(action.selected);
    }
}

void WhiteboardSwitch::othersAction(const TabAction& action, const StoredTab& tab)
{
    if (action.code == "a"_L1) {
        tellUserAction(tab);
        TabItem added = tab;
        added.backgroundColor = 0xFFFFFF;
        addNewTab(added);
    } else if (action.code == "s"_L1) {
        refresh(tab);
        showTheSelectedTab(action.selected);
    } else if (action.code == "d"_L1) {
        removeTab(action.actedOn, true);
    } else if (action.code == "r"_L1) {
        refresh(tab);
        objSelectedTab = tab;
        raise<TabRenamed>();
    } else if (action.code == "c"_L1) {
        refresh(tab);
        objSelectedTab = tab;
        raise<TabColorChange>();
    } else if (action.code == "cd"_L1) {
        onTheFlyUploadComplete(tab);
    }
}

void WhiteboardSwitch::onTheFlyUploadComplete(const TabItem& tab)
{
    const int index = arrMasterCollection.indexOf(tab.uniqueId);
    // A tab that already has its content is left alone, so a repeated "cd" changes nothing.
    if (index < 0 || hasContent(arrMasterCollection.at(index)))
        return;
    // Label and identifier stay as listed; only colour, type, path and version come from the
    // message.
    objSelectedTab = arrMasterCollection.at(index);
    objSelectedTab.backgroundColor = tab.backgroundColor;
    objSelectedTab.contentType = tab.contentType;
    objSelectedTab.contentPath = tab.contentPath;
    objSelectedTab.contentVer = tab.contentVer;
    arrMasterCollection.replace(index, objSelectedTab);
    raise<ForceUploadCompletion>();
}

void WhiteboardSwitch::tellUserAction(const StoredTab& tab)
{
    const QString name = m_host.nameOf(tab.userId);
    // A document is announced only while its upload is still running, and nothing is said of a
    // user without a name.
    if (name.isNull() || (tab.contentType != "wb"_L1 && tab.contentPath != "somePath"_L1))
        return;
    const auto tell = [this](const QString& text) {
        wbCurrentUserAction = text;
        if (onUserAction)
            onUserAction();
    };
    tell(isolated(name) + u' ' +
         m_textOf(tab.contentType == "wb"_L1 ? u"wbTabCreated"_s : u"wbUploadStarted"_s));
    // The message is emptied after two seconds, and the listener is called again for that.
    m_clearUserAction = m_scheduler.after(2s, [tell] { tell({}); });
}

std::optional<StoredTab> WhiteboardSwitch::stored(int id) const
{
    // This needs the shared object, which is there because both callers run within a sync.
    return readTab(m_tabs->value(tabSlot + QString::number(id)).toText());
}
