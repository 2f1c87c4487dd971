#pragma once

#include "display/operations.h"

namespace recording {

// Formatted text in a box, laid out only when somebody sees it: a class may hold thousands of them. What the
// markup doesn't say of its size is written in `size`.
display::Operation richText(const QString& markup, const QRectF& box, double size);

} // namespace recording
