#pragma once

#include "base/scheduler.h"
#include "whiteboard/shapes/shapesouttercontainer.h"

#include <QRectF>

class AutoScroll;
class BoardShapes;
class Canvas;
class History;
class RecordSender;
class Records;
struct ShapeRecord;

// The stroke that this user is drawing. Its ink shows within the event that brings the point; the others get
// one record for each point, and the finished stroke becomes a shape.
class LocalStroke
{
public:
    struct Uses
    {
        BoardShapes& shapes;
        RecordSender& sender;
        Records& records;
        History& history;
        AutoScroll& autoScroll;
    };
    LocalStroke(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses) {}

    void press(QPointF point);
    void move(QPointF point);
    void release(QPointF last);
    void withdraw(); // what began as a stroke was none
    bool isDrawing() const { return m_surface != nullptr; }
    void forget() { m_giveSpace.cancel(); } // the tab is left, or the hand is on it again

private:
    void send(const QString& action, QPointF point);
    void add(QPointF point);
    void widen(QPointF point);
    ShapePtr finish();
    ShapeRecord record() const;

    Canvas& m_canvas;
    Uses m_uses;
    QString m_name; // its own from the press on: another shape may be pasted, the slide may change meanwhile
    quint32 m_index = 0;
    display::NodePtr m_surface;
    std::vector<QPointF> arrPointCollection;
    QPointF m_press, m_low, m_high; // the box of the stroke
    Timer m_giveSpace;
};
