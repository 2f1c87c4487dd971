/*
 * Draws a triangle as large as the item, its tip on one edge and its base along the opposite one;
 * a change of any property schedules a repaint through the shared signal.
 */
#include "skins/calloutarrow.h"

#include <QPainter>

CallOutArrow::CallOutArrow(QQuickItem* parent) : QQuickPaintedItem(parent)
{
    setAntialiasing(true);
    connect(this, &CallOutArrow::changed, this, [this] { update(); });
}

void CallOutArrow::paint(QPainter* painter)
{
    // The round join reaches half the border's width past the tip, so the tip moves in by that
    // much: a border of 4 puts it 2 from the edge.
    const double half = m_borderThickness / 2;
    const QRectF box = boundingRect();
    const QPointF tips[]{{box.center().x(), box.top() + half},
                         {box.left() + half, box.center().y()},
                         {box.right() - half, box.center().y()},
                         {box.center().x(), box.bottom() - half}};
    // Each tip stands second of three points, so the open polyline below leaves the base without
    // an outline.
    const QPolygonF arrows[]{{{box.bottomLeft(), tips[0], box.bottomRight()}},
                             {{box.topRight(), tips[1], box.bottomRight()}},
                             {{box.topLeft(), tips[2], box.bottomLeft()}},
                             {{box.topLeft(), tips[3], box.topRight()}}};
    const int side = m_pointsTo == Qt::TopEdge     ? 0
                     : m_pointsTo == Qt::LeftEdge  ? 1
                     : m_pointsTo == Qt::RightEdge ? 2
                                                   : 3;
    painter->setPen(Qt::NoPen);
    painter->setBrush(m_color);
    painter->drawPolygon(arrows[side]);
    if (m_borderThickness > 0) {
        painter->setPen(QPen(m_borderColor, m_borderThickness, Qt::SolidLine, Qt::FlatCap, Qt::RoundJoin));
        painter->drawPolyline(arrows[side]);
    }
}
