#pragma once

#include "display/node.h"
#include "whiteboard/workspace/boardview.h"

#include <QRectF>

// Brings what others draw into view, and makes room below what this user writes.
class AutoScroll
{
public:
    AutoScroll(const display::Node& canvas, BoardView& view) : m_canvas(canvas), m_view(view) {}

    // Gives the number of directions in which it scrolled.
    int bringShapeToView(QPointF start, QPointF end, const QString& type);
    void giveSpaceToWrite(QPointF start, QPointF end);

private:
    QRectF inView(QPointF start, QPointF end) const; // as scroll positions
    const display::Node& m_canvas;
    BoardView& m_view;
};
