#pragma once

#include "display/operations.h"

namespace display {

// Paints a line with round ends, at least what lies in `part`. A general painter counts the edge pixels twice
// where two pieces of a line meet, which leaves dark knots in handwriting; here each pixel is covered once.
void paintInk(QPainter& painter, const Ink& ink, const QRectF& part);

} // namespace display
