#pragma once

#include "display/node.h"

#include <functional>

namespace display {

// Paints a node with all that it holds, at its place in its parent; at least what lies in `part` of the
// parent.
void paint(QPainter& painter, const Node& node, const QRectF& part);

using IsLate = std::function<bool()>;

// The same in steps, since a group holds as much as somebody puts into it. Goes on after the first `done`
// pieces that can be seen in the part, and tells whether it got to the end before it was late.
bool paint(QPainter& painter, const Node& node, const QRectF& part, int& done, const IsLate& isLate);

// Whether nothing can be seen through it in an area of its parent. Where that is hard to tell it says no.
bool hides(const Node& node, const QRectF& area);

// A node alone as a picture, `scale` pixels for each unit. `origin` is where the node's own origin lies in
// it.
QImage toImage(const Node& node, double scale = 1, QPoint* origin = nullptr);

} // namespace display
