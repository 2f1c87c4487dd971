#pragma once

#include "display/treeitem.h"
#include "whiteboard/tabs/tabitem.h"
#include "whiteboard/window/contentsources.h"
#include "whiteboard/window/documenttab.h"
#include "whiteboard/window/presentationtab.h"
#include "whiteboard/workspace/workspace.h"

#include <QtQml/qqmlregistration.h>

// Shows the selected tab: the one canvas, moved to it, within a scrolled view, and beneath its shapes the
// slides or pages that the tab holds.
class WhiteBoardContainer final : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the whiteboard has one")
    Q_PROPERTY(display::Tree canvas READ canvas CONSTANT)
    Q_PROPERTY(QSizeF canvasSize READ canvasSize NOTIFY canvasResized)
    Q_PROPERTY(bool isCanvasShown READ isCanvasShown NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString message READ message NOTIFY changed)
    Q_PROPERTY(bool isError READ isError NOTIFY changed)
    Q_PROPERTY(QPointF scrollPosition READ scrollPosition NOTIFY scrolled)
    // Of a tab with content.
    Q_PROPERTY(SlideLoadContainerMob* slides READ slides NOTIFY contentChanged) // none without a presentation
    Q_PROPERTY(ButtonContainerComp* pageBar READ pageBar CONSTANT)
    Q_PROPERTY(bool isContentLoading READ isContentLoading NOTIFY changed)
    Q_PROPERTY(QString missing READ missing NOTIFY changed) // what could not be had, for people
public:
    using TextOf = std::function<QString(const QString& key)>;
    // Without sources tabs show only their shapes.
    WhiteBoardContainer(BoardHost& host, Scheduler& scheduler, TextOf textOf,
                        std::shared_ptr<const ContentSources> sources = {});
    ~WhiteBoardContainer() override;

    void connectToTab(const TabItem& tab);
    void onTheFlyUploadComplete(const TabItem& tab); // the content of a tab has arrived, or failed
    void tabColorChange(const TabItem& tab);
    void forgetTab(int id); // it was deleted: what could be undone there goes
    void disconnectFso();   // the next connectToTab() begins anew, also with the same tab
    void closeTabsListComp();
    void writingControlChanged(bool mayWrite);

    WorkSpace& workspace() { return *m_workspace; }
    bool workspaceInUse() const { return m_inUse.active(); } // somebody else is drawing

    display::Tree canvas() const { return {m_workspace}; }
    QSizeF canvasSize() const { return m_view.contentSize; }
    bool isCanvasShown() const { return m_drawnTab != none && m_message.isEmpty(); }
    bool isLoading() const { return m_currentTab != none && isCanvasShown() && m_workspace->isLoading; }
    QString message() const;
    bool isError() const { return m_isError || m_endsEarly.active(); }
    QPointF scrollPosition() const { return m_view.scrollPosition; }
    Q_INVOKABLE void showPointersOn(display::TreeItem* item); // the tools' pictures under a mouse
    Q_INVOKABLE void viewChanged(qreal x, qreal y, qreal width, qreal height); // by the user or the window
    Q_INVOKABLE void touchBegan() { m_views.touchBegan(m_currentTab); }
    Q_INVOKABLE void scrolledByHand();
    Q_INVOKABLE void scrollWasCutShort(); // he has pressed something that leads elsewhere

    SlideLoadContainerMob* slides() const
    {
        return m_presentation ? m_presentation->player().get() : nullptr;
    }
    ButtonContainerComp* pageBar() { return &m_pageBar; }
    bool isContentLoading() const;
    QString missing() const;
    Q_INVOKABLE void loadContentAgain();

signals:
    void changed();
    void contentChanged();
    void canvasResized();
    void scrolled(); // by the canvas

private:
    static constexpr int none = -2;
    using Place = std::pair<int, int>; // a tab and a slide: each has a history of its own

    void showContent(const TabItem& tab);
    void open(const TabItem& tab);
    PlayerSettings playerSettings(const ContentHosts& hosts) const;
    void openSlides(const TabItem& tab);
    void openPages(const TabItem& tab);
    void takeTool(const QString& tool);
    void dropContent();
    void forgetPick(); // of a slide that waits until nobody draws
    void goTo(const Place& place);
    void hearViews();
    void catchUp(); // with what the class sees
    void followView();
    void touchEnded();
    TabView view() const;
    void setInUse(bool inUse); // somebody else is drawing, or no more

    Scheduler& m_scheduler;
    TextOf m_textOf;
    std::shared_ptr<const ContentSources> m_sources;
    BoardView m_view;
    std::shared_ptr<WorkSpace> m_workspace;
    int m_currentTab = none;
    int m_drawnTab = none; // stays in sight, and can be undone, while the connection is down
    QString m_title;
    QString m_contentPath; // of what lies beneath the shapes
    Place m_place{none, 0};
    std::map<Place, History::Stacks> m_parked; // of the places that are not shown
    QString m_message;
    bool m_isError = false;
    bool m_wasLoading = false;

    TabViews m_views;
    ButtonContainerComp m_pageBar;
    std::unique_ptr<PresentationTab> m_presentation;
    std::unique_ptr<DocumentTab> m_document;
    Timer m_inUse;
    Timer m_endTouch;
    Timer m_endsEarly; // a conversion that has failed halfway; said for a moment
    Lifetime m_life;
};
