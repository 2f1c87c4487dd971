/*
 * Builds the pointer's picture as a node whose origin is the hot spot. picture() chooses the
 * drawing by cursorName and passes on the colour, size or angle it needs. A name without a branch
 * gives a node with nothing drawn.
 */
#include "whiteboard/shapes/actioncursors.h"

#include "drawing/pointers.h"
#include "skins/ipadembededicon.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using display::Figure;
using display::Line;
using display::Node;

Line thin(const QColor& colour, double width = 1) { return {width, colour, Qt::FlatCap, Qt::MiterJoin}; }

QPainterPath polyline(const QPolygonF& points)
{
    QPainterPath path;
    path.addPolygon(points);
    return path;
}

void drawMoveCross(Node& cursor)
{
    QPainterPath middle;
    middle.addEllipse(QPointF(), 3, 3);
    cursor.draw(Figure{middle, thin(Qt::white)});
    for (int side = 0; side < 4; ++side) {
        // The left head turned in quarters: for side 1 its tip goes from (-9, 0) to (0, -9).
        const auto head = QTransform().rotate(90 * side).map(polyline({{-5, 4}, {-9, 0}, {-5, -4}}));
        cursor.draw(Figure{head, thin(Qt::white), Qt::black});
    }
}

void drawPenDot(Node& cursor, double lineColour, int size)
{
    // Sizes up to 5 keep a radius of 2, so the dot stays visible. Above that the division is
    // whole: 7 gives 3.
    const double radius = size <= 5 ? 2 : size / 2;
    QPainterPath dot;
    dot.addEllipse(QPointF(), radius, radius);
    // -1 stands for no colour and gives a white dot with a black edge.
    const bool hasColour = lineColour != -1;
    const QColor colour = display::colour(lineColour);
    cursor.draw(Figure{dot, thin(hasColour ? colour : Qt::black), hasColour ? colour : QColor(Qt::white)});
}

void drawDeleteCross(Node& cursor, double lineColour)
{
    QPainterPath tip = polyline({{0, 0}, {7, 0}, {0, 7}});
    // Without this the outline would lack the side from (0, 7) back to the hot spot.
    tip.closeSubpath();
    cursor.draw(Figure{tip, thin(display::colour(lineColour))});
    QPainterPath cross = polyline({{4, 4}, {10, 10}});
    cross.addPath(polyline({{10, 4}, {4, 10}}));
    cursor.draw(Figure{cross, thin(Qt::red, 3)});
}

} // namespace

display::NodePtr ActionCursors::picture() const
{
    const auto cursor = std::make_shared<Node>(cursorName);
    // It lies right at the pointer and must not catch input meant for what is below.
    cursor->takesInput = false;
    if (cursorName == "shapeOverCursor"_L1) {
        cursor->setRotation(rotationAngle);
        drawMoveCross(*cursor);
    } else if (cursorName == "freehand"_L1) {
        drawPenDot(*cursor, toolLineColor, toolLineSize);
    } else if (cursorName == "del"_L1) {
        drawDeleteCross(*cursor, toolLineColor);
    } else if (cursorName == "pointer"_L1) {
        cursor->setScale(1.2, 1.2);
        cursor->draw(drawing::pointerArrow(defaultUserColor));
    } else if (cursorName == "handstop"_L1) {
        cursor->draw(display::Picture{IPadEmbededIcon::image(u"handCursorClass"_s), {0, 0, 26, 26}});
    }
    return cursor;
}
