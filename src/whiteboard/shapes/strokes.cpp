#include "whiteboard/shapes/strokes.h"

#include "base/numbers.h"
#include "whiteboard/workspace/ratios.h"

#include <cmath>

namespace {

// Part 0 or 1 of an entry "x:y". Nothing between the marks is 0; a missing part or other text is no number.
double readCoordinate(QStringView entry, int part)
{
    for (; part > 0; --part) {
        const qsizetype colon = entry.indexOf(u':');
        if (colon < 0)
            return ShapeObjectInfo::unset;
        entry = entry.sliced(colon + 1);
    }
    const qsizetype end = entry.indexOf(u':');
    const QStringView text = end < 0 ? entry : entry.first(end);
    return text.isEmpty() ? 0 : readNumber(text).value_or(ShapeObjectInfo::unset);
}

} // namespace

std::vector<QPointF> StrokeShape::convertRatioToPoints(bool replaceMissing) const
{
    const QStringView list = ratios::field(shapeInfo->shapeRatios, 4);
    std::vector<QPointF> points;
    points.reserve(size_t(list.count(u';')));
    qsizetype from = 0;
    for (qsizetype end = list.indexOf(u';'); end >= 0; end = list.indexOf(u';', from)) {
        const QStringView entry = list.sliced(from, end - from);
        from = end + 1;
        double x = readCoordinate(entry, 0);
        double y = readCoordinate(entry, 1);
        if (replaceMissing && std::isnan(x))
            x = 0;
        else if (replaceMissing && std::isnan(y))
            y = 0;
        const QPointF point(x * shapeWidth, y * shapeHeight);
        if (isOnPaper(point))
            points.push_back(point);
    }
    return points;
}

display::Line StrokeShape::ink(double opacity) const
{
    display::Line line = outline();
    line.colour = display::colour(shapeInfo->shapeLineColor, opacity);
    line.joints = Qt::RoundJoin;
    return line;
}

void FreehandShape::DrawShape()
{
    const auto points = convertRatioToPoints(true);
    if (points.size() > 1)
        draw(display::Ink{points, ink()});
}

void HighLighterShape::DrawShape()
{
    display::Line line = ink(0.2);
    line.ends = Qt::FlatCap;
    draw(display::Ink{convertRatioToPoints(false), line});
}

void EraserShape::DrawShape() { draw(display::Ink{convertRatioToPoints(false), ink()}); }
