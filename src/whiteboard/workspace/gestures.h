#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

class BoardShapes;
class Canvas;
class LocalStroke;
class RecordSender;
class RemotePointers;
class Selection;
class ShapeEdits;

// What the user's hand does on the canvas, by the tool in it: a stroke, a frame around shapes to select or to
// delete, or pointing at something. The hand tool leaves the touch to the view, which scrolls.
class Gestures
{
public:
    struct Uses
    {
        BoardShapes& shapes;
        RecordSender& sender;
        Selection& selection;
        ShapeEdits& edits;
        LocalStroke& stroke;
        RemotePointers& pointers;
    };
    Gestures(Canvas& canvas, const Uses& uses);

    void finish(); // what is going on, as if the user let go here
    void end();    // the tab is left: nothing goes on later
    void escape(); // the same, as if he had never begun, and the hand is free
    void toolChange();

private:
    void mouseDownWorkSpace(const display::PointerPressed& event);
    void mouseMoveWorkSpace(const display::PointerMoved& event);
    void mouseUpWorkSpace();
    void withdraw();
    void mouseRollOverWorkSpace();
    void mouseRollOutWorkSpace();

    void beginMarquee();
    void drawMarquee();
    void dropMarquee();
    void endMarquee();
    std::vector<ShapePtr> shapesIn(const QRectF& frame) const;
    void sendPointer(QPointF start, QPointF end, quint32 index);
    void movePointer();
    void pointSoon();
    void hidePointer();
    bool hasTool(QLatin1StringView tool) const;

    Canvas& m_canvas;
    Uses m_uses;
    display::NodePtr m_marquee;
    QPointF m_press, m_now; // on the canvas
    int m_pointerMoves = 0;
    bool m_isPointing = false; // the others see where
    Timer m_pointAgain;
    bool m_isHovered = false;
    bool m_tookShape = false; // the press
    bool m_byTouch = false;
    Lifetime m_life;
};
