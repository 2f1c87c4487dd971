#pragma once

#include "base/scheduler.h"

class Canvas;
namespace display {
class Node;
}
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
    void drawOn(display::Node& grid) const;

    Canvas& m_canvas;
    Timer m_showLater;
};
