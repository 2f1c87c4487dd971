#include "drawing/figures.h"

#include <QPainter>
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

// A line every few pixels, in an area with whole numbers. It may be a document of hundreds of pages, so only
// those are drawn that come into the picture.
class GraphLines final : public display::Painted
{
public:
    GraphLines(const QRectF& area, const QColor& faint, const QColor& strong)
        : m_area(area), m_faint(faint), m_strong(strong)
    {}

    QRectF bounds() const override { return m_area.adjusted(-1, -1, 1, 1); }
    QString describe() const override
    {
        return QStringLiteral("graph lines %1 %2 in %3 to %4")
            .arg(m_faint.name(QColor::HexArgb), m_strong.name(QColor::HexArgb),
                 display::describe(m_area.topLeft()), display::describe(m_area.bottomRight()));
    }
    void paint(QPainter& painter, const QRectF& part) const override
    {
        const QRectF seen = m_area & part.adjusted(-1, -1, 1, 1);
        if (seen.isEmpty())
            return;
        QPainterPath faint, strong; // each tenth line
        const auto add = [&](double first, double from, double to, auto lineAt) {
            constexpr int gap = 5;
            for (int i = int(std::ceil((from - first) / gap)); first + i * gap <= to; ++i) {
                const QLineF line = lineAt(first + i * gap);
                QPainterPath& lines = i % 10 == 9 ? strong : faint;
                lines.moveTo(line.p1());
                lines.lineTo(line.p2());
            }
        };
        // No line of the grid lies on the last edge.
        add(m_area.left(), seen.left(), std::min(seen.right(), m_area.right() - 1),
            [&](double x) { return QLineF(x, seen.top(), x, seen.bottom()); });
        add(m_area.top(), seen.top(), std::min(seen.bottom(), m_area.bottom() - 1),
            [&](double y) { return QLineF(seen.left(), y, seen.right(), y); });
        painter.strokePath(faint, QPen(m_faint, 1, Qt::SolidLine, Qt::FlatCap));
        painter.strokePath(strong, QPen(m_strong, 1, Qt::SolidLine, Qt::FlatCap));
    }

private:
    QRectF m_area;
    QColor m_faint, m_strong;
};

QRectF cutToWhole(const QRectF& area)
{
    return {QPointF(std::trunc(area.left()), std::trunc(area.top())),
            QPointF(std::trunc(area.right()), std::trunc(area.bottom()))};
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
    QPainterPath paper;
    paper.addRect(box);
    QColor faint = look.line.colour, strong = faint;
    faint.setAlphaF(0.2F);
    strong.setAlphaF(0.5F);
    return {display::Figure{paper, {}, display::colour(0xFFFFFF, 0)},
            std::make_shared<GraphLines>(cutToWhole(box.normalized()), faint, strong)};
}

Figure figure(QStringView kind)
{
    static constexpr std::pair<QStringView, Figure> figures[] = {
        {u"rectangle", rectangle},
        {u"ellipse", ellipse},
        {u"rhombus", rhombus},
        {u"pentagon", pentagon},
        {u"triangle", triangle},
        {u"trapezium", trapezium},
        {u"parallelogram", parallelogram},
        {u"hexagon", hexagon},
        {u"rightarrow", rightArrow},
        {u"leftarrow", leftArrow},
        {u"uparrow", upArrow},
        {u"downarrow", downArrow},
        {u"cube", cube},
        {u"cylinder", cylinder},
        {u"cone", cone},
        {u"graph", graphPaper},
    };
    const auto found = std::ranges::find(figures, kind, &std::pair<QStringView, Figure>::first);
    return found == std::end(figures) ? nullptr : found->second;
}

Operations boardGrid(QSizeF size)
{
    return {std::make_shared<GraphLines>(cutToWhole({QPointF(), size}), display::colour(0x999999, 0.1),
                                         display::colour(0x999999, 0.3))};
}

} // namespace drawing
