#include "drawing/strokes.h"

#include "base/numbers.h"
#include "drawing/ratios.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace drawing {

namespace {

// Part 0 or 1 of an entry "x:y". Nothing between the marks is 0; a missing part or other text is no number.
double readCoordinate(QStringView entry, int part)
{
    for (; part > 0; --part) {
        const qsizetype colon = entry.indexOf(u':');
        if (colon < 0)
            return qQNaN();
        entry = entry.sliced(colon + 1);
    }
    const qsizetype end = entry.indexOf(u':');
    const QStringView text = end < 0 ? entry : entry.first(end);
    return text.isEmpty() ? 0 : readNumber(text).value_or(qQNaN());
}

} // namespace

display::Line strokeLine(const QString& type, double width, double rgb)
{
    width = std::min(width, widestLine);
    if (type == "hl"_L1)
        return {width, display::colour(rgb, 0.2), Qt::FlatCap, Qt::RoundJoin};
    return {width, display::colour(rgb)};
}

display::Line growingLine(const QString& type, double width, double rgb)
{
    width = std::min(width, widestLine);
    if (type == "hl"_L1)
        return {width, display::colour(rgb, 0.1), Qt::FlatCap, Qt::BevelJoin};
    return {width, display::colour(rgb)};
}

// Entries "x:y;" in drawing order; what stands after the last semicolon is no entry. Nobody draws more than
// `most` points in one stroke, and of more than that some are left out.
std::vector<QPointF> storedPoints(QStringView ratios, QSizeF box, bool replaceMissing)
{
    const QStringView list = ratios::field(ratios, 4);
    constexpr qsizetype most = 20000;
    const qsizetype count = list.count(u';');
    const qsizetype step = 1 + count / most;
    std::vector<QPointF> points;
    points.reserve(size_t(count / step + 1));
    qsizetype from = 0;
    for (qsizetype i = 0; i < count; ++i) {
        const qsizetype end = list.indexOf(u';', from);
        const QStringView entry = list.sliced(from, end - from);
        from = end + 1;
        if (i % step > 0)
            continue;
        double x = readCoordinate(entry, 0);
        double y = readCoordinate(entry, 1);
        if (replaceMissing && std::isnan(x))
            x = 0;
        else if (replaceMissing && std::isnan(y))
            y = 0;
        const QPointF point(x * box.width(), y * box.height());
        if (isOnPaper(point))
            points.push_back(point);
    }
    return points;
}

} // namespace drawing
