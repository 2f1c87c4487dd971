/*
 * Cuts paths down to a rectangle after turning their curves into polygons. Fills are cut as closed
 * polygons, one side of the area after the other, while outlines are cut piece by piece, so that
 * no line appears along the edges. Both measure by the same four side functions, which are
 * negative outside.
 */
#include "display/clipping.h"

#include <algorithm>
#include <functional>

namespace display {

namespace {

// Curves become lines that stay within a small part of a pixel from them.
QList<QPolygonF> polygonsOf(const QPainterPath& path)
{
    // Flattening at double size and scaling back halves the deviation from the curve.
    constexpr double fine = 2;
    QList<QPolygonF> polygons = path.toSubpathPolygons(QTransform::fromScale(fine, fine));
    for (QPolygonF& polygon : polygons) {
        for (QPointF& point : polygon)
            point /= fine;
    }
    return polygons;
}

// A side of the area: how far a point lies inside it.
using Side = std::function<double(QPointF)>;

std::array<Side, 4> sidesOf(const QRectF& area)
{
    return {[=](QPointF point) { return point.x() - area.left(); },
            [=](QPointF point) { return area.right() - point.x(); },
            [=](QPointF point) { return point.y() - area.top(); },
            [=](QPointF point) { return area.bottom() - point.y(); }};
}

// The two distances have opposite signs. With 3 inside and -1 outside the crossing lies 3 / 4 of
// the way; from outside inwards, with -1 and 3, it lies 1 / 4 of the way.
QPointF crossing(QPointF from, QPointF to, double inside, double outside)
{
    return from + (to - from) * (inside / (inside - outside));
}

// Walks the edges, beginning with the one from the last point to the first. An edge that changes
// sides adds its crossing, and a point on the side itself counts as inside. A polygon wholly
// outside comes back empty.
QPolygonF cutAt(const Side& side, const QPolygonF& polygon)
{
    QPolygonF kept;
    for (qsizetype i = 0; i < polygon.size(); ++i) {
        const QPointF from = polygon[i == 0 ? polygon.size() - 1 : i - 1], to = polygon[i];
        const double before = side(from), now = side(to);
        if ((before < 0) != (now < 0))
            kept << crossing(from, to, before, now);
        if (now >= 0)
            kept << to;
    }
    return kept;
}

std::optional<QLineF> cut(QLineF line, const std::array<Side, 4>& sides)
{
    // Each side sees what the earlier ones left. In an area from 0 to 10 the line (-4,8) to (4,16)
    // first becomes (0,12) to (4,16) and is then dropped at the bottom.
    for (const Side& side : sides) {
        const double start = side(line.p1()), end = side(line.p2());
        if (start < 0 && end < 0)
            return {};
        // Used only if one end is outside; for a line parallel to the side the division may be by
        // zero.
        const QPointF edge = crossing(line.p1(), line.p2(), start, end);
        if (start < 0)
            line.setP1(edge);
        else if (end < 0)
            line.setP2(edge);
    }
    return line;
}

} // namespace

QPainterPath clippedFill(const QPainterPath& path, const QRectF& area)
{
    QPainterPath clipped;
    clipped.setFillRule(path.fillRule());
    for (QPolygonF polygon : polygonsOf(path)) {
        for (const Side& side : sidesOf(area))
            polygon = cutAt(side, polygon);
        clipped.addPolygon(polygon);
        clipped.closeSubpath();
    }
    return clipped;
}

QPainterPath clippedLine(const QPainterPath& path, const QRectF& area)
{
    const auto sides = sidesOf(area);
    QPainterPath clipped;
    const auto add = [&](QPointF from, QPointF to) {
        const auto line = cut({from, to}, sides);
        if (!line)
            return;
        // A new subpath begins only where the line was interrupted. Pieces that meet stay
        // connected, so the painter draws their joint.
        if (clipped.isEmpty() || clipped.currentPosition() != line->p1())
            clipped.moveTo(line->p1());
        clipped.lineTo(line->p2());
    };
    for (const QPolygonF& points : polygonsOf(path)) {
        for (qsizetype i = 1; i < points.size(); ++i)
            add(points[i - 1], points[i]);
        if (points.size() > 2 && points.isClosed())
            add(points[0], points[1]); // again, for the joint where it closes
    }
    return clipped;
}

} // namespace display
