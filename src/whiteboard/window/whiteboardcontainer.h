#pragma once

#include "display/treeitem.h"
#include "whiteboard/tabs/tabitem.h"
#include "whiteboard/workspace/workspace.h"

#include <QtQml/qqmlregistration.h>

// Shows the selected tab: the one canvas, moved to it, within a scrolled view.
class WhiteBoardContainer final : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the whiteboard has one")
    Q_PROPERTY(display::Tree canvas READ canvas CONSTANT)
    Q_PROPERTY(QSizeF canvasSize READ canvasSize NOTIFY changed)
    Q_PROPERTY(bool isCanvasShown READ isCanvasShown NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(bool hasDocument READ hasDocument NOTIFY changed)
    Q_PROPERTY(QString message READ message NOTIFY changed)
    Q_PROPERTY(bool isError READ isError NOTIFY changed)
    Q_PROPERTY(QPointF scrollPosition READ scrollPosition NOTIFY scrolled)
public:
    using TextOf = std::function<QString(const QString& key)>;
    WhiteBoardContainer(BoardHost& host, Scheduler& scheduler, TextOf textOf);

    void connectToTab(const TabItem& tab);
    void onTheFlyUploadComplete(const TabItem& tab); // the content of a tab has arrived, or failed
    void tabColorChange(const TabItem& tab);
    void forgetTab(int id); // it was deleted: what could be undone there goes
    void disconnectFso();   // the next connectToTab() begins anew, also with the same tab

    WorkSpace& workspace() { return *m_workspace; }
    bool workspaceInUse() const { return m_inUse.active(); } // somebody else is drawing

    display::Tree canvas() const { return {m_workspace}; }
    QSizeF canvasSize() const { return m_workspace->size(); }
    bool isCanvasShown() const { return m_drawnTab != none && m_message.isEmpty(); }
    bool isLoading() const { return m_currentTab != none && isCanvasShown() && m_workspace->isLoading; }
    bool hasDocument() const { return m_hasDocument; }
    const QString& message() const { return m_message; }
    bool isError() const { return m_isError; }
    QPointF scrollPosition() const { return m_view.scrollPosition; }
    Q_INVOKABLE void showPointersOn(display::TreeItem* item); // the tools' pictures under a mouse
    Q_INVOKABLE void viewChanged(qreal x, qreal y, qreal width, qreal height); // by the user or the window

signals:
    void changed();
    void scrolled(); // by the canvas

private:
    static constexpr int none = -2;
    void showContent(const TabItem& tab);

    TextOf m_textOf;
    BoardView m_view;
    std::shared_ptr<WorkSpace> m_workspace;
    int m_currentTab = none;
    int m_drawnTab = none;                // stays in sight, and can be undone, while the connection is down
    QHash<int, History::Stacks> m_parked; // of the tabs that are not shown
    QString m_message;
    bool m_isError = false;
    bool m_hasDocument = false;
    bool m_wasLoading = false;
    Timer m_inUse;
    Lifetime m_life;
};
