#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"
#include "whiteboard/workspace/localstroke.h"

class WorkSpace;

// What the user's hand does on the canvas, by the tool in it: a stroke, a frame around shapes to select or to
// delete, or pointing at something. The hand tool leaves the touch to the view, which scrolls.
class Gestures
{
public:
    explicit Gestures(WorkSpace& canvas);

    void finish(); // what is going on, as if the user let go here
    void end();    // the tab is left: nothing goes on later
    void toolChange();
    bool controlPressed() const { return m_controlPressed; }
    bool AllowAutoScroll = true; // also tells the others where the pointer moves between taps

private:
    void mouseDownWorkSpace(const display::PointerPressed& event);
    void mouseMoveWorkSpace(const display::PointerMoved& event);
    void mouseUpWorkSpace();
    void mouseRollOverWorkSpace();
    void mouseRollOutWorkSpace();
    void keyDownWorkSpace(const display::KeyPressed& event);
    void keyUpWorkSpace(const display::KeyReleased& event);

    void beginMarquee();
    void drawMarquee();
    void endMarquee();
    std::vector<ShapePtr> shapesIn(const QRectF& frame) const;
    void sendPointer(QPointF start, QPointF end, quint32 index);
    void hidePointer();
    void escape();
    bool uses(QLatin1StringView tool) const;

    WorkSpace& m_canvas;
    LocalStroke m_stroke;
    display::NodePtr m_marquee;
    QPointF m_press, m_now; // on the canvas
    int m_pointerMoves = 0;
    bool m_isPointing = false; // the others see where
    bool m_byTouch = false;
    bool m_controlPressed = false;
    Lifetime m_life;
};
