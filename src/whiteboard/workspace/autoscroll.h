#pragma once

#include "display/node.h"
#include "whiteboard/workspace/boardview.h"

#include <QRectF>

// Brings into view what others draw and what this user places, and makes room below what he writes.
class AutoScroll
{
public:
    AutoScroll(const display::Node& canvas, BoardView& view) : m_canvas(canvas), m_view(view) {}

    // Gives the number of directions in which it scrolled.
    int bringShapeToView(QPointF start, QPointF end, const QString& type,
                         BoardView::Mover mover = BoardView::Others);
    void showPlaced(const QRectF& box); // by a command, perhaps where he doesn't look
    void giveSpaceToWrite(QPointF start, QPointF end);

private:
    QRectF inView(QPointF start, QPointF end) const; // as scroll positions
    const display::Node& m_canvas;
    BoardView& m_view;
};
