#include "whiteboard/shapes/figures.h"

#include <algorithm>
#include <cmath>

namespace polygons {

using Corners = std::vector<QPointF>;

const PolygonKind rectangle{u"rectangle", [](double, double) {
                                return Corners{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
                            }};
const PolygonKind rhombus{u"rhombus", [](double, double) {
                              return Corners{{0.5, 0}, {1, 0.5}, {0.5, 1}, {0, 0.5}};
                          }};
const PolygonKind pentagon{u"pentagon", [](double, double) {
                               return Corners{{0.5, 0}, {1, 0.4}, {0.75, 1}, {0.25, 1}, {0, 0.4}};
                           }};
// p: where the apex stands on the top edge
const PolygonKind triangle{u"triangle", [](double p, double) { return Corners{{p, 0}, {0, 1}, {1, 1}}; }};
// p: how far the top edge is set in on both sides
const PolygonKind trapezium{u"trapezium", [](double p, double) {
                                return Corners{{p, 0}, {1 - p, 0}, {1, 1}, {0, 1}};
                            }};
// p: the slant
const PolygonKind parallelogram{u"parallelogram", [](double p, double) {
                                    return Corners{{p, 0}, {1, 0}, {1 - p, 1}, {0, 1}};
                                }};
// q: how far the shoulders lie below the top and above the bottom; p is only carried along
const PolygonKind hexagon{u"hexagon", [](double, double q) {
                              return Corners{{0.5, 0}, {0, q}, {0, 1 - q}, {0.5, 1}, {1, 1 - q}, {1, q}};
                          }};
// Arrows: one proportion tells where the base of the head stands, the other how far the shaft lies in from
// the sides; upright arrows have them exchanged.
const PolygonKind rightArrow{
    u"rightarrow", [](double p, double q) {
        return Corners{{0, q}, {p, q}, {p, 0}, {1, 0.5}, {p, 1}, {p, 1 - q}, {0, 1 - q}};
    }};
const PolygonKind leftArrow{
    u"leftarrow", [](double p, double q) {
        return Corners{{0, 0.5}, {p, 0}, {p, q}, {1, q}, {1, 1 - q}, {p, 1 - q}, {p, 1}};
    }};
const PolygonKind downArrow{
    u"downarrow", [](double p, double q) {
        return Corners{{p, 0}, {1 - p, 0}, {1 - p, q}, {1, q}, {0.5, 1}, {0, q}, {p, q}};
    }};
const PolygonKind upArrow{
    u"uparrow", [](double p, double q) {
        return Corners{{0.5, 0}, {1, q}, {1 - p, q}, {1 - p, 1}, {p, 1}, {p, q}, {0, q}};
    }};

} // namespace polygons

void PolygonShape::DrawShape()
{
    QPolygonF corners;
    for (const QPointF& corner : m_kind.corners(ratioX, ratioY))
        corners << inBox(corner.x(), corner.y());
    QPainterPath path;
    path.addPolygon(corners);
    path.closeSubpath();
    draw(display::Figure{path, outline(), filling()});
}

void EllipseShape::DrawShape()
{
    QPainterPath path;
    path.addEllipse(box().normalized());
    draw(display::Figure{path, outline(), filling()});
}

void GraphShape::DrawShape()
{
    QPainterPath paper;
    paper.addRect(box());
    draw(display::Figure{paper, {}, display::colour(0xFFFFFF, 0)});

    const QPointF start = inBox(0, 0);
    const QPointF end = inBox(1, 1);
    const double left = std::trunc(std::min(start.x(), end.x()));
    const double right = std::trunc(std::max(start.x(), end.x()));
    const double top = std::trunc(std::min(start.y(), end.y()));
    const double bottom = std::trunc(std::max(start.y(), end.y()));
    constexpr int gap = 5;
    constexpr int most = 4000; // lines each way, whatever size a record asks for

    const auto drawLines = [&](double from, double to, auto addLine) {
        QPainterPath faint;
        QPainterPath strong; // each tenth line
        for (int i = 0; from + i * gap < to && i < most; ++i)
            addLine(i % 10 == 9 ? strong : faint, from + i * gap);
        const double colour = shapeInfo->shapeLineColor;
        for (const auto& [lines, opacity] : {std::pair(faint, 0.2), std::pair(strong, 0.5)})
            draw(display::Figure{lines, display::Line{1, display::colour(colour, opacity), Qt::FlatCap}});
    };
    drawLines(left, right, [&](QPainterPath& lines, double x) {
        lines.moveTo(x, top);
        lines.lineTo(x, bottom);
    });
    drawLines(top, bottom, [&](QPainterPath& lines, double y) {
        lines.moveTo(left, y);
        lines.lineTo(right, y);
    });
}

void LineShape::DrawShape()
{
    display::Line line = outline();
    line.colour = display::colour(shapeInfo->shapeLineColor);
    draw(display::Ink{{inBox(0, 0), inBox(1, 1)}, line});
}
