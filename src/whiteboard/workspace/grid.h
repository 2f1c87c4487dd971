#pragma once

#include "base/scheduler.h"
#include "display/node.h"

class Canvas;
struct ShapeRecord;

// Graph paper over the whole canvas, for everybody.
class Grid
{
public:
    explicit Grid(Canvas& canvas) : m_canvas(canvas) {}

    void createGridOnWorkspace(); // shows it, or takes it away
    void fit();                   // the canvas has another size
    void recognizeGrid(const ShapeRecord& record);
    void forget() { m_showLater.cancel(); } // the tab is left

private:
    bool isShown() const;
    void draw();

    Canvas& m_canvas;
    display::NodePtr m_grid;
    Timer m_showLater;
};
