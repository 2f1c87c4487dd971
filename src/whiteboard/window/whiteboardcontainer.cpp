#include "whiteboard/window/whiteboardcontainer.h"

using namespace Qt::StringLiterals;

WhiteBoardContainer::WhiteBoardContainer(BoardHost& host, Scheduler& scheduler, TextOf textOf)
    : m_textOf(std::move(textOf)), m_workspace(std::make_shared<WorkSpace>(host, scheduler, m_view))
{
    m_view.contentSize = m_workspace->size();
    m_view.onScroll = [this] { emit scrolled(); };
    m_workspace->gestures().AllowAutoScroll = false; // the others see the pointer where it taps
    m_workspace->on<ShapeSynced>(m_life, [this] {
        if (std::exchange(m_wasLoading, false))
            emit changed();
    });
    // A stroke whose author vanished must not keep the tabs closed for ever.
    m_workspace->on<WorkspaceInUse>(m_life, [this, &scheduler] { m_inUse = scheduler.after(1s, [] {}); });
    m_workspace->on<WorkspaceNotInUse>(m_life, [this] { m_inUse.cancel(); });
}

void WhiteBoardContainer::connectToTab(const TabItem& tab)
{
    if (tab.uniqueId != m_currentTab) {
        m_workspace->removeStageEventListeners();
        m_workspace->clear();
        m_inUse.cancel();
        History::Stacks& stacks = m_workspace->history().stacks;
        if (m_drawnTab != none)
            m_parked.insert(m_drawnTab, std::move(stacks));
        stacks = m_parked.take(tab.uniqueId);
        m_currentTab = m_drawnTab = tab.uniqueId;
        m_view.name = u"content_"_s + QString::number(tab.uniqueId);
        m_view.scrollTo({});
        m_workspace->history().raiseRedoUndoEvents();
        m_workspace->setBackgroundColor(tab.backgroundColor);
        m_workspace->createSyncMethod(quint32(tab.uniqueId));
        m_wasLoading = true;
    }
    showContent(tab);
    if (m_hasDocument)
        m_workspace->host().writeLogs(3301, {tab.contentType, tab.contentPath, m_view.name});
}

// TODO: the presentation and the document player lie beneath the shapes, as the canvas's lowest children.
void WhiteBoardContainer::showContent(const TabItem& tab)
{
    m_workspace->ContentType = tab.contentType;
    m_message.clear();
    m_isError = false;
    m_hasDocument = false;
    if (tab.contentType != "wb"_L1) {
        m_isError = tab.contentPath == "Error"_L1;
        if (tab.contentPath == "somePath"_L1)
            m_message = m_textOf(u"wbUploading"_s);
        else if (m_isError)
            m_message = m_textOf(u"DVErrConv"_s);
        else
            m_hasDocument = !tab.contentPath.isEmpty();
    }
    emit changed();
}

void WhiteBoardContainer::onTheFlyUploadComplete(const TabItem& tab)
{
    if (tab.uniqueId != m_currentTab)
        return;
    showContent(tab);
    if (m_isError)
        m_workspace->host().writeLogs(3313);
}

void WhiteBoardContainer::tabColorChange(const TabItem& tab)
{
    if (tab.uniqueId == m_drawnTab) // others take their colour when they are chosen
        m_workspace->setBackgroundColor(tab.backgroundColor);
}

void WhiteBoardContainer::forgetTab(int id)
{
    m_parked.remove(id);
    if (id == m_drawnTab)
        m_currentTab = m_drawnTab = none; // nothing of it is parked when the next one comes
}

void WhiteBoardContainer::disconnectFso()
{
    m_workspace->disconnectFso();
    m_currentTab = none;
    emit changed();
}

void WhiteBoardContainer::showPointersOn(display::TreeItem* item)
{
    m_workspace->shapeContext().showCursor = [item = QPointer(item)](const display::NodePtr& picture) {
        if (item)
            item->showCursor(picture);
    };
}

void WhiteBoardContainer::viewChanged(qreal x, qreal y, qreal width, qreal height)
{
    m_view.scrollPosition = {x, y};
    m_view.size = {width, height};
}
