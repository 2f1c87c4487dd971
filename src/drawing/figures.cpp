#include "drawing/figures.h"

#include <algorithm>
#include <cmath>

namespace drawing {

namespace {

Operations polygon(const QRectF& box, const Look& look, const std::vector<QPointF>& fractions)
{
    QPolygonF corners;
    for (const QPointF& corner : fractions)
        corners << inBox(box, corner.x(), corner.y());
    QPainterPath path;
    path.addPolygon(corners);
    path.closeSubpath();
    return {display::Figure{path, look.line, look.fill}};
}

display::Figure ellipseIn(const QRectF& box, const Look& look)
{
    QPainterPath path;
    path.addEllipse(box.normalized());
    return {path, look.line, look.fill};
}

} // namespace

QPointF inBox(const QRectF& box, double across, double down)
{
    return {box.x() + across * box.width(), box.y() + down * box.height()};
}

Operations rectangle(const QRectF& box, const Look& look, const Proportions&)
{
    return polygon(box, look, {{0, 0}, {1, 0}, {1, 1}, {0, 1}});
}

Operations ellipse(const QRectF& box, const Look& look, const Proportions&) { return {ellipseIn(box, look)}; }

Operations rhombus(const QRectF& box, const Look& look, const Proportions&)
{
    return polygon(box, look, {{0.5, 0}, {1, 0.5}, {0.5, 1}, {0, 0.5}});
}

Operations pentagon(const QRectF& box, const Look& look, const Proportions&)
{
    return polygon(box, look, {{0.5, 0}, {1, 0.4}, {0.75, 1}, {0.25, 1}, {0, 0.4}});
}

Operations triangle(const QRectF& box, const Look& look, const Proportions& cut)
{
    return polygon(box, look, {{cut.p, 0}, {0, 1}, {1, 1}});
}

Operations trapezium(const QRectF& box, const Look& look, const Proportions& cut)
{
    return polygon(box, look, {{cut.p, 0}, {1 - cut.p, 0}, {1, 1}, {0, 1}});
}

Operations parallelogram(const QRectF& box, const Look& look, const Proportions& cut)
{
    return polygon(box, look, {{cut.p, 0}, {1, 0}, {1 - cut.p, 1}, {0, 1}});
}

Operations hexagon(const QRectF& box, const Look& look, const Proportions& cut)
{
    const double q = cut.q;
    return polygon(box, look, {{0.5, 0}, {0, q}, {0, 1 - q}, {0.5, 1}, {1, 1 - q}, {1, q}});
}

Operations rightArrow(const QRectF& box, const Look& look, const Proportions& cut)
{
    const auto [p, q] = cut;
    return polygon(box, look, {{0, q}, {p, q}, {p, 0}, {1, 0.5}, {p, 1}, {p, 1 - q}, {0, 1 - q}});
}

Operations leftArrow(const QRectF& box, const Look& look, const Proportions& cut)
{
    const auto [p, q] = cut;
    return polygon(box, look, {{0, 0.5}, {p, 0}, {p, q}, {1, q}, {1, 1 - q}, {p, 1 - q}, {p, 1}});
}

Operations downArrow(const QRectF& box, const Look& look, const Proportions& cut)
{
    const auto [p, q] = cut;
    return polygon(box, look, {{p, 0}, {1 - p, 0}, {1 - p, q}, {1, q}, {0.5, 1}, {0, q}, {p, q}});
}

Operations upArrow(const QRectF& box, const Look& look, const Proportions& cut)
{
    const auto [p, q] = cut;
    return polygon(box, look, {{0.5, 0}, {1, q}, {1 - p, q}, {1 - p, 1}, {p, 1}, {p, q}, {0, q}});
}

Operations cube(const QRectF& box, const Look& look, const Proportions& cut)
{
    const auto at = [&](double across, double down) { return inBox(box, across, down); };
    const auto [x, y] = cut;
    QPainterPath faces; // one path, so that no seam shows between them
    faces.addPolygon(QPolygonF{at(x, 0), at(1, 0), at(1 - x, y), at(0, y)});
    faces.addPolygon(QPolygonF{at(0, y), at(0, 1), at(1 - x, 1), at(1 - x, y)});
    faces.addPolygon(QPolygonF{at(1 - x, y), at(1, 0), at(1, 1 - y), at(1 - x, 1)});

    QPainterPath edges; // each once: drawn twice an edge looks bolder than the others
    edges.addPolygon(QPolygonF{at(x, 0), at(1, 0), at(1 - x, y), at(0, y)});
    edges.closeSubpath();
    edges.addPolygon(QPolygonF{at(0, y), at(0, 1), at(1 - x, 1), at(1 - x, y)});
    edges.addPolygon(QPolygonF{at(1, 0), at(1, 1 - y), at(1 - x, 1)});
    return {display::Figure{faces, {}, look.fill}, display::Figure{edges, look.line}};
}

Operations cylinder(const QRectF& box, const Look& look, const Proportions& cut)
{
    const double end = cut.q;
    const auto endFrom = [&](double top) {
        return ellipseIn(QRectF(inBox(box, 0, top), inBox(box, 1, top + end)), look);
    };
    QPainterPath body;
    body.addRect(QRectF(inBox(box, 0, end / 2), inBox(box, 1, 1 - end / 2)));
    QPainterPath sides;
    for (const double x : {0.0, 1.0}) {
        sides.moveTo(inBox(box, x, end / 2));
        sides.lineTo(inBox(box, x, 1 - end / 2));
    }
    return {endFrom(1 - end), display::Figure{body, {}, look.fill}, display::Figure{sides, look.line},
            endFrom(0)};
}

// The body is never filled: the whole base shows through it.
Operations cone(const QRectF& box, const Look& look, const Proportions& cut)
{
    const double height = cut.q;
    QPainterPath sides(inBox(box, 0, 1 - height / 2));
    sides.lineTo(inBox(box, 0.5, 0));
    sides.lineTo(inBox(box, 1, 1 - height / 2));
    return {ellipseIn(QRectF(inBox(box, 0, 1 - height), inBox(box, 1, 1)), look),
            display::Figure{sides, look.line, display::colour(0xFFFFFF, 0)}};
}

Operations graphPaper(const QRectF& box, const Look& look, const Proportions&)
{
    constexpr int gap = 5;
    constexpr int most = 4000; // lines each way, whatever size a record asks for
    QPainterPath paper;
    paper.addRect(box);
    Operations drawn{display::Figure{paper, {}, display::colour(0xFFFFFF, 0)}};

    const auto drawLines = [&](double from, double to, auto addLine) {
        QPainterPath faint;
        QPainterPath strong; // each tenth line
        for (int i = 0; from + i * gap < to && i < most; ++i)
            addLine(i % 10 == 9 ? strong : faint, from + i * gap);
        for (const auto& [lines, opacity] : {std::pair(faint, 0.2F), std::pair(strong, 0.5F)}) {
            QColor colour = look.line.colour;
            colour.setAlphaF(opacity);
            drawn.push_back(display::Figure{lines, display::Line{1, colour, Qt::FlatCap}});
        }
    };
    const QRectF area = box.normalized();
    const double left = std::trunc(area.left()), right = std::trunc(area.right());
    const double top = std::trunc(area.top()), bottom = std::trunc(area.bottom());
    drawLines(left, right, [&](QPainterPath& lines, double x) {
        lines.moveTo(x, top);
        lines.lineTo(x, bottom);
    });
    drawLines(top, bottom, [&](QPainterPath& lines, double y) {
        lines.moveTo(left, y);
        lines.lineTo(right, y);
    });
    return drawn;
}

Operations boardGrid(QSizeF size)
{
    constexpr int step = 5;
    constexpr int longest = 100'000; // long enough for a hundred pages
    QPainterPath weak, strong;       // every tenth line
    const auto add = [&](int count, QPointF from, QPointF to) {
        QPainterPath& path = (count + 1) % 10 == 0 ? strong : weak;
        path.moveTo(from);
        path.lineTo(to);
    };
    const int width = int(std::min<double>(size.width(), longest));
    const int height = int(std::min<double>(size.height(), longest));
    for (int i = 0; i * step < width; ++i)
        add(i, QPointF(i * step, 0), QPointF(i * step, height));
    for (int i = 0; i * step < height; ++i)
        add(i, QPointF(0, i * step), QPointF(width, i * step));
    return {display::Figure{weak, display::Line{1, display::colour(0x999999, 0.1)}},
            display::Figure{strong, display::Line{1, display::colour(0x999999, 0.3)}}};
}

} // namespace drawing
