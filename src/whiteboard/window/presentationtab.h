#pragma once

#include "content/slides/slideloadcontainermob.h"
#include "whiteboard/workspace/workspace.h"

struct BoardView;

// A presentation beneath the shapes of a tab. The slide lies in its own size, and the whole canvas is scaled
// to the window, so that whatever is written on a slide keeps its place.
class PresentationTab
{
public:
    using Player = std::shared_ptr<SlideLoadContainerMob>;
    PresentationTab(WorkSpace& canvas, BoardView& view, Player player);
    ~PresentationTab();

    const Player& player() const { return m_player; }
    void putOnCanvas();
    void fit();   // into the view
    void place(); // as large as the slide has become
    void follow(const SlideChanges::Position& position);
    void followCanvas(); // its records have been read

private:
    void fillBoard();

    WorkSpace& m_canvas;
    BoardView& m_view;
    Player m_player;
    Lifetime m_life;
};
