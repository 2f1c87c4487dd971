#pragma once

#include "content/documents/buttoncontainercomp.h"
#include "content/documents/sparkcontentplayer.h"
#include "whiteboard/window/tabviews.h"

struct BoardView;
class WorkSpace;

// A document beneath the shapes of a tab, with its bar. Who may write turns the pages for everybody.
class DocumentTab
{
public:
    DocumentTab(WorkSpace& canvas, BoardView& view, TabViews& views, ButtonContainerComp& bar,
                std::unique_ptr<SparkContentPlayer> player, int tab);
    ~DocumentTab();

    SparkContentPlayer& player() { return *m_player; }
    void putOnCanvas();
    void viewMoved();     // by hand, or the window has another size
    void showWholePage(); // in the middle of the window, unless it is wider
    void followView(const TabView& shared);
    void followRotation(bool atOnce);
    TabView view() const; // as it stands
    bool isLoading() const { return m_player->getPlayerError() && !m_player->hasFailed(); }

    std::function<void()> onLaidOut; // its pages lie there now
    std::function<void()> onChanged; // the canvas has another size, or a page has come or is missing

private:
    void layOut();
    void resizePaper(QSizeF size);
    void makeRoom();
    void place();
    void hearBar();
    void zoomTo(double zoom);
    void scrollToPage(int page, double across);
    void turnPages(int angle, bool atOnce);
    double zoom() const;
    QSizeF seenPage() const;      // its size in the view, as it is turned
    double topOf(int page) const; // in the view, however its pages are turned
    double paperLength() const;   // likewise
    double withWholePage(double across) const;
    bool isLaidOut() const { return !m_player->getPlayerError() && m_player->getTotalSlides() > 0; }

    WorkSpace& m_canvas;
    BoardView& m_view;
    TabViews& m_views;
    ButtonContainerComp& m_bar;
    std::unique_ptr<SparkContentPlayer> m_player;
    const int m_tab;
    int m_angle = 0;
    QRectF m_reach; // of the paper and the pages on it, which can be wider, or longer when they are turned
    Lifetime m_life;
};
