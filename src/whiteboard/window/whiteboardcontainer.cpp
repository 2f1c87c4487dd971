#include "whiteboard/window/whiteboardcontainer.h"

#include "shell/texts.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr QSizeF boardSize(1600, 1600);

} // namespace

WhiteBoardContainer::WhiteBoardContainer(BoardHost& host, Scheduler& scheduler, TextOf textOf,
                                         std::shared_ptr<const ContentSources> sources)
    : m_scheduler(scheduler), m_textOf(std::move(textOf)), m_sources(std::move(sources)),
      m_workspace(std::make_shared<WorkSpace>(host, scheduler, m_view)), m_views(host, scheduler)
{
    m_view.contentSize = m_workspace->size();
    m_view.onScroll = [this] { emit scrolled(); };
    m_view.onResize = [this] { emit canvasResized(); };
    m_view.mayBeLed = [this] { return m_views.mayBeLed(); };
    m_workspace->on<ShapeSynced>(m_life, [this] {
        if (!std::exchange(m_wasLoading, false))
            return;
        m_workspace->history().tabWasRead();
        if (m_presentation)
            m_presentation->followCanvas();
        emit changed();
    });
    // A stroke whose author vanished must not keep the tabs closed for ever.
    m_workspace->on<WorkspaceInUse>(m_life, [this] {
        m_inUse = m_scheduler.after(1s, [this] { setInUse(false); });
        setInUse(true);
    });
    m_workspace->on<WorkspaceNotInUse>(m_life, [this] { setInUse(false); });
    m_workspace->on<display::HandDown>(m_life, [this] { touchBegan(); });
    m_workspace->on<display::HandUp>(m_life, [this] { touchEnded(); });
    m_workspace->slides().onSlide = [this](const SlideChanges::Position& position) {
        goTo({m_drawnTab, position.slide});
        if (m_presentation)
            m_presentation->follow(position);
    };
    hearViews();
}

// A touch that moved nothing fetches those who looked elsewhere by themselves, but not those whom the class's
// own strokes have led away: they would lose sight of what is being written.
void WhiteBoardContainer::hearViews()
{
    m_views.onFirstWord = [this] { catchUp(); };
    m_views.onChange = [this](int tab, TabViews::Change change) {
        if (tab != m_currentTab)
            return;
        if (change == TabViews::Change::Turned) {
            if (m_document)
                m_document->followRotation(false);
            if (m_view.movedBy == BoardView::Class)
                followView(); // pages that lie have their edges elsewhere
        } else if (change == TabViews::Change::Moved || m_view.movedBy == BoardView::User) {
            followView();
        }
    };
}

void WhiteBoardContainer::catchUp()
{
    if (m_document)
        m_document->followRotation(true);
    followView();
}

WhiteBoardContainer::~WhiteBoardContainer() = default;

void WhiteBoardContainer::setInUse(bool inUse)
{
    if (!inUse)
        m_inUse.cancel();
    if (m_presentation)
        m_presentation->player()->setWorkspaceInUse(inUse);
}

void WhiteBoardContainer::connectToTab(const TabItem& tab)
{
    if (tab.uniqueId == m_currentTab) {
        showContent(tab);
        return;
    }
    m_views.touchIsLost();
    m_workspace->removeStageEventListeners();
    m_workspace->clear();
    setInUse(false);
    if (tab.uniqueId != m_drawnTab) {
        dropContent();
        m_view.scrollTo({}, BoardView::Class);
        goTo({tab.uniqueId, 0});
    }
    m_currentTab = m_drawnTab = tab.uniqueId;
    m_title = tab.label;
    m_view.name = u"content_"_s + QString::number(tab.uniqueId);
    showContent(tab);
    m_workspace->createSyncMethod(quint32(tab.uniqueId));
    m_wasLoading = true;
    m_views.join();
    followView();
}

// Undo takes back what was done here, and not on a slide that nobody sees.
void WhiteBoardContainer::goTo(const Place& place)
{
    if (place == m_place)
        return;
    History::Stacks& stacks = m_workspace->history().stacks;
    if (m_place.first != none)
        m_parked[m_place] = std::move(stacks);
    stacks = std::exchange(m_parked[place], {});
    m_parked.erase(place);
    m_place = place;
    m_workspace->history().raiseRedoUndoEvents();
}

void WhiteBoardContainer::showContent(const TabItem& tab)
{
    m_workspace->ContentType = tab.contentType;
    tabColorChange(tab);
    m_message.clear();
    const bool isPlain = tab.contentType == "wb"_L1 || tab.contentPath.isEmpty();
    m_isError = !isPlain && tab.contentPath == "Error"_L1;
    if (m_isError)
        m_message = m_textOf(u"DVErrConv"_s);
    else if (!isPlain && tab.contentPath == "somePath"_L1)
        m_message = m_textOf(u"wbUploading"_s);

    if (!isPlain && m_message.isEmpty() && m_sources) {
        open(tab);
    } else {
        dropContent();
        m_workspace->resize(boardSize);
        m_workspace->zoomTo(1);
        m_workspace->setPosition({});
        m_view.resizeContent(boardSize);
    }
    emit changed();
}

void WhiteBoardContainer::open(const TabItem& tab)
{
    if (tab.contentPath != m_contentPath) {
        dropContent();
        m_contentPath = tab.contentPath;
        m_workspace->host().writeLogs(3301, {tab.contentType, tab.contentPath, m_view.name});
        if (m_workspace->showsSlides())
            openSlides(tab);
        else
            openPages(tab);
        emit contentChanged();
    } else if (!m_workspace->child(u"PresentationPlayer"_s)) { // the connection was lost and found
        if (m_presentation)
            m_presentation->putOnCanvas();
        else
            m_document->putOnCanvas();
        if (m_document ? !m_document->isLoading() : !missing().isEmpty())
            loadContentAgain(); // what failed on the dead line
    }
}

PlayerSettings WhiteBoardContainer::playerSettings(const ContentHosts& hosts) const
{
    return {
        m_scheduler, m_sources->http, *m_sources->worker, hosts,
        [&host = m_workspace->host()](int code, const QStringList& fields) { host.writeLogs(code, fields); }};
}

void WhiteBoardContainer::openSlides(const TabItem& tab)
{
    const auto player = std::make_shared<SlideLoadContainerMob>(
        playerSettings(m_sources->slides),
        SlideLoadContainerMob::Document{m_sources->slides.inScheme(tab.contentPath), tab.contentVer,
                                        m_sources->imageEnding});
    connect(player.get(), &SlideLoadContainerMob::changed, this, &WhiteBoardContainer::changed);
    player->on<slides::Error>(m_life, [this] {
        if (missing().isEmpty()) // some of its slides are there, and no more will come
            m_endsEarly = m_scheduler.after(10s, [this] { emit changed(); });
        emit changed();
    });
    player->on<ContentAwaited>(m_life, [this](const ContentAwaited& event) { raise(event); });
    // A slide of other proportions may come under a pen that writes already.
    player->on<slides::ResizeSlide>(m_life, [this] {
        m_views.whenFree([this] {
            if (m_presentation)
                m_presentation->place();
        });
    });
    m_presentation = std::make_unique<PresentationTab>(*m_workspace, m_view, player);
    m_presentation->putOnCanvas();
    player->initPlayer(m_view.size);
    takeTool(u"select"_s);
}

void WhiteBoardContainer::openPages(const TabItem& tab)
{
    m_document = std::make_unique<DocumentTab>(
        *m_workspace, m_view, m_views, m_pageBar,
        std::make_unique<SparkContentPlayer>(playerSettings(m_sources->pages)), tab.uniqueId);
    m_document->onChanged = [this] { emit changed(); };
    m_document->onLaidOut = [this] { m_views.whenFree([this] { catchUp(); }); };
    m_document->putOnCanvas();
    m_document->player().on<ContentAwaited>(m_life, [this](const ContentAwaited& event) { raise(event); });
    m_document->player().loadXml(m_sources->documents.fileAddress(tab.contentPath));
    takeTool(u"handstop"_s);
}

// What people will want to do first with what they see now.
void WhiteBoardContainer::takeTool(const QString& tool)
{
    m_workspace->shapeContext().ShapeToDraw = tool;
    m_workspace->toolChange();
    m_workspace->raise<WbToolChange>();
}

void WhiteBoardContainer::dropContent()
{
    if (m_contentPath.isEmpty())
        return;
    m_contentPath.clear();
    m_endsEarly.cancel();
    raise(ContentAwaited{false});
    m_document.reset();
    m_pageBar.setShown(false);
    const auto player = m_presentation ? m_presentation->player() : nullptr;
    m_presentation.reset();
    emit contentChanged();
    m_scheduler.post([player] {}); // its view goes first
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
    if (tab.uniqueId != m_drawnTab)
        return; // others take their colour when they are chosen
    // Slides are made for white paper.
    m_workspace->setBackgroundColor(m_workspace->showsSlides() ? 0xFFFFFF : tab.backgroundColor);
}

void WhiteBoardContainer::forgetTab(int id)
{
    std::erase_if(m_parked, [id](const auto& parked) { return parked.first.first == id; });
    if (id != m_drawnTab)
        return;
    m_currentTab = m_drawnTab = none;
    m_place = {none, 0}; // nothing of it is parked when the next one comes
}

void WhiteBoardContainer::disconnectFso()
{
    m_workspace->disconnectFso();
    m_views.leave();
    closeTabsListComp();
    forgetPick();
    m_currentTab = none;
    emit changed();
}

void WhiteBoardContainer::closeTabsListComp()
{
    if (m_presentation)
        m_presentation->player()->closeList();
}

void WhiteBoardContainer::forgetPick()
{
    if (m_presentation)
        m_presentation->player()->forgetPick();
}

void WhiteBoardContainer::writingControlChanged(bool mayWrite)
{
    m_pageBar.setEnabled(mayWrite);
    if (mayWrite)
        return;
    closeTabsListComp();
    forgetPick();
    m_views.withdraw();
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
    const bool wasSeen = !m_view.size.isEmpty();
    const bool isResized = m_view.size != QSizeF(width, height), isNarrower = width < m_view.size.width();
    m_view.size = {width, height};
    if (wasSeen && std::exchange(m_view.scrollPosition, {x, y}) != QPointF(x, y))
        m_views.viewMoves();
    if (m_presentation && isResized)
        m_presentation->fit();
    if (m_document)
        m_document->viewMoved();
    if (!isResized || m_view.size.isEmpty())
        return;
    // The class was told before there was a view to place, or the tablet was turned.
    if (m_view.movedBy == BoardView::Class)
        m_views.whenFree([this] { followView(); });
    else if (m_document && isNarrower)
        m_views.whenFree([this] {
            if (m_document)
                m_document->showWholePage();
        });
}

void WhiteBoardContainer::followView()
{
    const auto shared = m_views.of(m_currentTab);
    if (!shared || m_presentation)
        return;
    if (m_document) {
        m_document->followView(*shared);
        return;
    }
    const QSizeF content = m_view.contentSize, room = content - m_view.size;
    m_view.scrollTo({std::clamp(shared->across * content.width(), 0.0, std::max(0.0, room.width())),
                     std::clamp(shared->down * content.height(), 0.0, std::max(0.0, room.height()))},
                    BoardView::Class);
}

TabView WhiteBoardContainer::view() const
{
    if (m_document)
        return m_document->view();
    return {m_view.scrollPosition.x() / m_view.contentSize.width(),
            m_view.scrollPosition.y() / m_view.contentSize.height()};
}

void WhiteBoardContainer::scrolledByHand()
{
    m_view.movedBy = BoardView::User;
    touchEnded();
}

// What leads elsewhere is done first.
void WhiteBoardContainer::scrollWasCutShort()
{
    m_endTouch = m_scheduler.after(0ms, [this] { m_views.touchEnded(m_currentTab, {}); });
}

// Who looks where the class does tells that place, and not his own: on a screen of another size it may lie a
// little beside it. Who was led away by what others draw tells nothing, or he would take them along.
void WhiteBoardContainer::touchEnded()
{
    if (m_currentTab == none || m_presentation || !m_workspace->host().HasWrittingControl() ||
        m_view.movedBy == BoardView::Others) {
        m_views.touchEnded(m_currentTab, {});
        return;
    }
    const auto shared = m_views.of(m_currentTab);
    const bool isTold = shared && (shared->page > 0 || !m_document);
    const TabView seen = isTold && m_view.movedBy == BoardView::Class ? *shared : view();
    m_view.movedBy = BoardView::Class;
    m_views.touchEnded(m_currentTab, seen);
}

QString WhiteBoardContainer::message() const
{
    return m_endsEarly.active() ? m_textOf(u"DVErrConv"_s) : m_message;
}

bool WhiteBoardContainer::isContentLoading() const
{
    return m_message.isEmpty() && ((m_presentation && m_presentation->player()->isLoading()) ||
                                   (m_document && m_document->isLoading()));
}

QString WhiteBoardContainer::missing() const
{
    if (!m_message.isEmpty())
        return {};
    if (m_presentation) {
        const SlideLoadContainerMob& player = *m_presentation->player();
        if (player.hasFailed())
            return m_textOf(u"DVErrConv"_s);
        return player.isSlideMissing() ? Texts::bundle().missingFile(m_title, m_sources->supportAddress)
                                       : QString();
    }
    if (!m_document)
        return {};
    if (m_document->player().hasFailed())
        return m_textOf(u"documentMissing"_s);
    const SparkContentPlayer& player = m_document->player();
    return player.isPageMissing() ? m_textOf(u"pageMissing"_s).arg(player.getCurrentPlayingSlide())
                                  : QString();
}

void WhiteBoardContainer::loadContentAgain()
{
    if (m_presentation)
        m_presentation->player()->loadAgain();
    else if (m_document)
        m_document->player().loadAgain();
    emit changed();
}
