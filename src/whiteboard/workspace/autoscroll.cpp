#include "whiteboard/workspace/autoscroll.h"

#include <algorithm>

int AutoScroll::bringShapeToView(QPointF start, QPointF end, const QString& type, BoardView::Mover mover)
{
    struct Direction
    {
        double from, to, position, shown, whole, before, behind;
    };
    if (m_view.size.isEmpty())
        return 0; // nobody sees it yet
    const QRectF box = inView(start, end);
    const bool isText = type == QLatin1StringView("text");
    const Direction across{
        box.left(), box.right(), m_view.scrollPosition.x(), m_view.size.width(), m_view.contentSize.width(),
        100,        400};
    const Direction down{box.top(),
                         box.bottom(),
                         m_view.scrollPosition.y(),
                         m_view.size.height(),
                         m_view.contentSize.height(),
                         isText ? 50.0 : 100,
                         isText ? 50.0 : 300};
    const auto target = [](const Direction& way) {
        const bool isBefore = way.from < way.position;
        if (!isBefore && way.to <= way.position + way.shown)
            return std::optional<double>();
        constexpr double edge = 10;
        const double room = std::max(0.0, way.shown - (way.to - way.from) - edge); // beside all of it
        const double wanted = way.from - std::min(isBefore ? way.before : way.behind, room);
        return std::optional(std::max(0.0, std::min(wanted, way.whole - way.shown)));
    };
    const auto x = target(across);
    const auto y = target(down);
    if (x || y)
        m_view.scrollTo({x.value_or(m_view.scrollPosition.x()), y.value_or(m_view.scrollPosition.y())},
                        mover);
    return int(x.has_value()) + int(y.has_value());
}

void AutoScroll::showPlaced(const QRectF& box)
{
    const QRectF there = inView(box.topLeft(), box.bottomRight()).normalized().adjusted(-1, -1, 1, 1);
    if (!there.intersects({m_view.scrollPosition, m_view.size}))
        bringShapeToView(box.topLeft(), box.bottomRight(), {}, BoardView::User);
}

QRectF AutoScroll::inView(QPointF start, QPointF end) const
{
    const QTransform toView = m_canvas.transform();
    return {toView.map(start), toView.map(end)};
}

void AutoScroll::giveSpaceToWrite(QPointF start, QPointF end)
{
    constexpr double room = 70;
    const double edge = m_view.scrollPosition.y() + m_view.size.height() - room;
    const double last = std::max(0.0, m_view.contentSize.height() - m_view.size.height());
    const QRectF box = inView(start, end).normalized();
    const bool isInSight = box.top() < edge + room; // nobody has turned back a page since
    if (isInSight && box.bottom() >= edge)
        m_view.scrollTo({m_view.scrollPosition.x(), std::min(m_view.scrollPosition.y() + room, last)},
                        BoardView::User);
}
