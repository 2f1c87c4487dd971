#pragma once

#include "display/operations.h"

namespace drawing {

// How wide a line can get, whatever a hostile record asks to paint.
inline constexpr double widestLine = 1000;

// The line of a finished stroke: "freehand", "hl" or "eraser". An eraser removes nothing but covers what lies
// beneath it with its own colour; what lies beneath a highlighter shines through.
display::Line strokeLine(const QString& type, double width, double rgb);
display::Line growingLine(const QString& type, double width, double rgb); // while it is being drawn

// The points of a finished stroke from its ratio string, where they are fractions of the box around the
// point (0, 0). What is no number counts as 0 or drops its point.
std::vector<QPointF> storedPoints(QStringView ratios, QSizeF box, bool replaceMissing);

} // namespace drawing
