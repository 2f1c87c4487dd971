#pragma once

#include <QPainterPath>

namespace display {

// What of a path shows in an area, for paths that reach far beyond it: a painter takes seconds for those.
// The cuts run along the edges of the area, so it should be larger than what is painted.
QPainterPath clippedFill(const QPainterPath& path, const QRectF& area);
QPainterPath clippedLine(const QPainterPath& path, const QRectF& area);

} // namespace display
