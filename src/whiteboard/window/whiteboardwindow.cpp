#include "whiteboard/window/whiteboardwindow.h"

using namespace Qt::StringLiterals;

WhiteboardWindow::WhiteboardWindow(std::unique_ptr<BoardHost> host, Surroundings surroundings)
    : m_host(std::move(host)), m_around(std::move(surroundings)),
      m_board(*m_host, m_around.scheduler, m_around.textOf, m_around.content),
      m_tools(m_board.workspace().shapeContext()), m_tabs(*m_host, m_around.scheduler, m_around.textOf)
{
    hearTabs();
    hearTools();
    hearCanvas();
    hearTitle();
    writingControlChanged(m_host->HasWrittingControl());
}

QUrl WhiteboardWindow::view() const { return QUrl(u"qrc:/Classroom/Whiteboard/WhiteboardView.qml"_s); }
QUrl WhiteboardWindow::titleView() const
{
    return QUrl(u"qrc:/Classroom/Whiteboard/WhiteboardTitleBar.qml"_s);
}
QUrl WhiteboardWindow::toolbarView() const { return QUrl(u"qrc:/Classroom/Whiteboard/DrawingToolbar.qml"_s); }

void WhiteboardWindow::hearTabs()
{
    m_tabs.on<TabClick>(this, [this] {
        const TabItem& tab = m_tabs.objSelectedTab;
        m_title.titleText = tab.label;
        m_title.setContentType(tab.contentType);
        m_board.connectToTab(tab);
        closeCallOut();
    });
    m_tabs.on<LostTabMoved>(
        this, [this](const LostTabMoved& tab) { m_board.workspace().lostTabGoesTo(tab.id, tab.newId); });
    m_tabs.on<ForceUploadCompletion>(this, [this] { m_board.onTheFlyUploadComplete(m_tabs.objSelectedTab); });
    m_tabs.on<TabColorChange>(this, [this] { m_board.tabColorChange(m_tabs.objSelectedTab); });
    m_tabs.on<TabCrossClick>(this, [this] { m_board.forgetTab(m_tabs.deleteTabUniqueId); });
    m_tabs.on<TabRenamed>(this, [this] {
        if (m_tabs.objSelectedTab.uniqueId != m_tabs.selectedId())
            return; // the title is that of the tab in sight
        m_title.titleText = m_tabs.objSelectedTab.label;
        m_title.update();
    });
    m_tabs.on<TabCountChange>(this, [this] {
        m_title.txtTablistNum = QString::number(std::max(1, m_tabs.tabCount()));
        m_title.update();
        emit tabsChanged();
    });
    const auto allowDelete = [this](bool allowed) {
        m_title.isDeleteEnabled = allowed;
        m_title.update();
    };
    m_tabs.on<EnableWbButton>(this, [allowDelete] { allowDelete(true); });
    m_tabs.on<DisableWbButton>(this, [allowDelete] { allowDelete(false); });
    m_tabs.onUserAction = [this] { emit tabsChanged(); };
}

void WhiteboardWindow::hearTools()
{
    WorkSpace& canvas = m_board.workspace();
    m_tools.on<SelectedToolEvent>(this, [this, &canvas] {
        canvas.ShapeLineColor = m_tools.ToolLineColor();
        canvas.ShapeLineSize = quint32(m_tools.ToolLineSize());
        canvas.toolChange();
    });
    m_tools.on<FreehandColorEvent>(this,
                                   [this, &canvas] { canvas.ShapeLineColor = m_tools.ToolLineColor(); });
    m_tools.on<FreehandLineSize>(this,
                                 [this, &canvas] { canvas.ShapeLineSize = quint32(m_tools.ToolLineSize()); });
}

void WhiteboardWindow::hearCanvas()
{
    WorkSpace& canvas = m_board.workspace();
    canvas.on<MouseDownEvt>(this, [this] {
        m_around.takeKeyboard();
        raise<BoardTouched>();
    });
    canvas.on<ShapeSynced>(this, [this](const ShapeSynced& sync) {
        raise<BoardRead>();
        if (sync.isNews)
            raise<BoardChanged>();
    });
    canvas.on<WbToolChange>(this, [this] { m_tools.toolChangedElsewhere(); });
    canvas.on<UndoEvent>(this, [this] { updateUndo(); });
    canvas.on<RedoEvent>(this, [this] { updateUndo(); });
}

void WhiteboardWindow::hearTitle()
{
    m_title.on<AddWB>(this, [this] { addWB(); });
    m_title.on<DeleteWB>(this, [this] { deleteWB(); });
    m_title.on<TabListPressed>(this, [this](const TabListPressed& button) { toggleCallOut(button.x); });
    m_title.on<UndoPressed>(this, [this] {
        m_host->writeLogs(4000);
        if (m_title.isUndoButtonSelected)
            m_board.workspace().history().undoOperation();
    });
    m_title.on<RedoPressed>(this, [this] {
        m_host->writeLogs(4001);
        if (m_title.isRedoButtonSelected)
            m_board.workspace().history().redoOperation();
    });
}

void WhiteboardWindow::addWB()
{
    if (m_board.workspaceInUse())
        m_around.tell(m_around.textOf(u"TabPlzWaitAnotherOpr"_s));
    else
        m_tabs.btnPlusClickHandler();
}

void WhiteboardWindow::deleteWB()
{
    if (m_board.workspaceInUse()) {
        m_around.tell(m_around.textOf(u"TabSomeWorkAlready"_s));
        return;
    }
    m_tabToDelete = m_tabs.selectedId();
    m_around.askToDelete(m_around.textOf(u"TabAreYouSure"_s) + u' ' + m_title.titleText + u" ?"_s);
}

void WhiteboardWindow::removeTabFromFso()
{
    const int tab = std::exchange(m_tabToDelete, -1);
    if (!m_host->HasWrittingControl())
        return; // it was taken away while he was asked, and the server would refuse
    m_tabs.removeTabFromFso(tab);
    m_host->writeLogs(3504);
}

void WhiteboardWindow::addContent(const LibraryFile& file)
{
    m_tabs.createTabWithFso(file.label, u'.' + file.type, u"none"_s, file.path, file.version, file.width,
                            file.height);
}

void WhiteboardWindow::renderImage(const LibraryFile& file)
{
    m_board.workspace().edits().renderImage(file.path);
    m_tools.toolChange(u"select"_s);
}

void WhiteboardWindow::toggleCallOut(qreal x)
{
    m_host->writeLogs(3505);
    m_board.workspace().selection().clear();
    if (m_isCallOutOpen) {
        closeCallOut();
        return;
    }
    m_callOutX = x;
    showCallOut(true);
}

void WhiteboardWindow::showCallOut(bool open)
{
    if (std::exchange(m_isCallOutOpen, open) == open)
        return;
    m_title.isTabButtonSelected = open;
    m_title.update();
    emit tabsChanged();
}

void WhiteboardWindow::closeCallOut() { showCallOut(false); }

void WhiteboardWindow::pickTab(int index)
{
    if (index < 0 || index >= m_tabs.tabCount())
        return;
    if (index != m_tabs.selectedTab()) {
        const TabItem& tab = m_tabs.arrMasterCollection.at(index);
        m_host->writeLogs(3506, {QString::number(tab.uniqueId), tab.label, tab.contentType});
    }
    m_tabs.selectTab(index);
    closeCallOut();
}

void WhiteboardWindow::pickTool(const QString& tool, const QString& label)
{
    if (tool == m_tools.tool())
        return;
    m_host->writeLogs(label, {tool});
    m_tools.toolChange(tool);
}

QString WhiteboardWindow::iconFor(const QString& contentType) const
{
    return WhiteboardTitle::iconFor(contentType.toLower());
}

void WhiteboardWindow::connectionLost()
{
    m_board.disconnectFso();
    m_tabs.disconnectFso();
    closeCallOut();
}

void WhiteboardWindow::writingControlChanged(bool mayWrite)
{
    m_board.workspace().toolChange(); // ends what he was doing
    m_tools.writing_changeHandler(mayWrite);
    m_title.HasWritingControl = mayWrite;
    setTabListEnabled(mayWrite);
    m_board.writingControlChanged(mayWrite);
    updateUndo();
    if (!mayWrite)
        closeCallOut();
}

void WhiteboardWindow::setTabListEnabled(bool on)
{
    m_title.isTabListEnabled = on;
    m_title.update();
}

void WhiteboardWindow::updateUndo()
{
    const WorkSpace& canvas = m_board.workspace();
    const bool mayWrite = m_host->HasWrittingControl();
    m_title.isUndoButtonSelected = canvas.UndoPossible() && mayWrite;
    m_title.isRedoButtonSelected = canvas.RedoPossible() && mayWrite;
    m_title.update();
}
