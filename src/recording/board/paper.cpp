/*
 * Reads places and sizes from records and, on a slide, turns parts of it into places on the paper,
 * with pens' points left as recorded until toPaper is asked, so that they outlast a change of the
 * paper's size.
 */
#include "recording/board/paper.h"

#include "drawing/ratios.h"

#include <algorithm>
#include <cmath>

namespace recording {

namespace {

double kept(double value) { return std::clamp(value, -farAway, farAway); } // what a record tells may be huge

} // namespace

QPointF Paper::point(const EventRecord& record, const char* x, const char* y)
{
    return {kept(record.number(x)), kept(record.number(y))};
}

QPointF Paper::pointOf(const EventRecord& record) const
{
    return isScaled ? point(record, "nsx", "nsy") : point(record, "sx", "sy");
}

QPointF Paper::toPaper(QPointF recorded) const
{
    return isScaled ? QPointF(kept(recorded.x() * size.width()), kept(recorded.y() * size.height()))
                    : recorded;
}

QPointF Paper::centreOf(const EventRecord& record) const
{
    return isScaled ? toPaper(point(record, "rcx", "rcy")) : point(record, "cx", "cy");
}

QSizeF Paper::sizeOf(const EventRecord& record) const
{
    if (!isScaled) {
        const QPointF size = point(record, "w", "h");
        return {size.x(), size.y()};
    }
    const QPointF size = toPaper(point(record, "nex", "ney") - point(record, "nsx", "nsy"));
    // A figure may be drawn towards the left or top: from (0.75, 0.5) to (0.25, 0.75) on 1600 by
    // 1200 gives (-800, 300), hence 800 by 300.
    return {std::abs(size.x()), std::abs(size.y())};
}

} // namespace recording
