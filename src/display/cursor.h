#pragma once

#include "display/node.h"

#include <QCursor>

namespace display {

// A picture as mouse pointer, its origin at the hot spot.
QCursor toCursor(const Node& picture, double pixelRatio);

} // namespace display
