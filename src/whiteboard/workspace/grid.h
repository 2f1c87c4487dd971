#pragma once

#include "base/scheduler.h"

class Canvas;
struct ShapeRecord;

// Graph paper over the whole canvas, for everybody.
class Grid
{
public:
    explicit Grid(Canvas& canvas) : m_canvas(canvas) {}

    void createGridOnWorkspace(); // shows it, or takes it away
    void recognizeGrid(const ShapeRecord& record);
    void forget() { m_showLater.cancel(); } // the tab is left

private:
    Canvas& m_canvas;
    Timer m_showLater;
};
