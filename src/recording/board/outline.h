#pragma once

#include <QPainterPath>
#include <vector>

namespace recording {

// How a recording tells the outline of a figure and the way of a pen: commands as numbers ("1,2,2"), and a
// list of coordinates ("0,0,10,5.5,20,0") of which each command takes as many as it needs. `unit` is what one
// in a coordinate stands for.
QPainterPath pathOf(QStringView commands, QStringView coordinates, QSizeF unit);
// The same as one line for each time that the pen comes down.
std::vector<std::vector<QPointF>> linesOf(QStringView commands, QStringView coordinates, QSizeF unit);

} // namespace recording
