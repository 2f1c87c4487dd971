#pragma once

#include "classroom/windows.h"
#include "whiteboard/tabs/whiteboardswitch.h"
#include "whiteboard/window/toolcontainer.h"
#include "whiteboard/window/whiteboardcontainer.h"
#include "whiteboard/window/whiteboardtitle.h"

class LiteWindowBox;

// The whiteboard as the classroom has it: the board, its tabs and its tools, joined with each other and with
// the title bar of the window.
class WhiteboardWindow final : public QObject, public IWhiteboard
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes its whiteboard")
    Q_PROPERTY(WhiteBoardContainer* board READ board CONSTANT)
    Q_PROPERTY(ToolContainer* tools READ tools CONSTANT)
    Q_PROPERTY(WhiteboardTitle* title READ title CONSTANT)
    Q_PROPERTY(QAbstractListModel* tabs READ tabs CONSTANT)
    Q_PROPERTY(int selectedTab READ selectedTab NOTIFY tabsChanged)
    Q_PROPERTY(bool isCallOutOpen READ isCallOutOpen NOTIFY tabsChanged)
    Q_PROPERTY(qreal callOutX READ callOutX NOTIFY tabsChanged)
    Q_PROPERTY(QString wbCurrentUserAction READ wbCurrentUserAction NOTIFY tabsChanged)
public:
    // What the window asks of the program around it.
    struct Surroundings
    {
        Scheduler& scheduler;
        std::function<QString(const QString& key)> textOf;
        std::function<void(const QString& text)> tell;            // an alert with one button
        std::function<void(const QString& question)> askToDelete; // answered by removeTabFromFso()
        std::function<void()> takeKeyboard;                       // the whiteboard has it from now on
        std::shared_ptr<const ContentSources> content = {};       // of tabs with slides or pages
    };
    WhiteboardWindow(std::unique_ptr<BoardHost> host, Surroundings surroundings);

    QUrl view() const override;
    QUrl titleView() const override;
    QUrl toolbarView() const override;
    QObject* object() override { return this; }

    void joined() override { m_tabs.InitializeTabBar(); }
    void connectionLost() override;
    void closeTabsListComp() override { m_board.closeTabsListComp(); }
    void removeTabFromFso() override;
    void addContent(const LibraryFile& file) override;
    void renderImage(const LibraryFile& file) override;
    void takeFocus() override { emit focusWanted(); }
    Q_INVOKABLE void closeCallOut() override;
    void setToolbarEnabled(bool on) override { m_tools.setBlocked(!on); }
    QString ShapeToDraw() const override { return m_tools.tool(); }
    void closeToolPopUps() override { m_tools.closePopUps(); }
    void writingControlChanged(bool mayWrite) override;
    void setTabListEnabled(bool on) override;

    WhiteBoardContainer* board() { return &m_board; }
    ToolContainer* tools() { return &m_tools; }
    WhiteboardTitle* title() { return &m_title; }
    QAbstractListModel* tabs() { return &m_tabs.arrMasterCollection; }
    int selectedTab() const { return m_tabs.selectedTab(); }
    bool isCallOutOpen() const { return m_isCallOutOpen; }
    qreal callOutX() const { return m_callOutX; } // where its tip points, on the screen
    const QString& wbCurrentUserAction() const { return m_tabs.wbCurrentUserAction; }
    Q_INVOKABLE void pickTab(int index);
    Q_INVOKABLE void pickTool(const QString& tool, const QString& label);
    Q_INVOKABLE QString iconFor(const QString& contentType) const;

signals:
    void tabsChanged();
    void focusWanted();

private:
    void hearTabs();
    void hearTools();
    void hearCanvas();
    void hearTitle();
    void showCallOut(bool open);
    void toggleCallOut(qreal x);
    void updateUndo();
    void addWB();
    void deleteWB();

    std::unique_ptr<BoardHost> m_host;
    Surroundings m_around;
    WhiteBoardContainer m_board;
    ToolContainer m_tools;
    WhiteboardSwitch m_tabs;
    WhiteboardTitle m_title;
    int m_tabToDelete = -1; // that the user was asked about; others may change the tabs before he answers
    bool m_isCallOutOpen = false;
    qreal m_callOutX = 0;
};

// For the code that puts a class together.
std::unique_ptr<IWhiteboard> makeWhiteboard(const WindowContext& context);
