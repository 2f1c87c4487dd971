#pragma once

#include <QRectF>
#include <vector>

namespace recording {

// Where the cameras of a past class stand: in cells of one size, row by row, two columns from two on. The
// same number of them always looks the same, whoever came and went before.
std::vector<QRectF> tileLayout(int count, QSizeF area, bool isWide);

// While one fills the window, the others stand in a strip at its right edge.
QRectF bigTile(QSizeF area, bool hasStrip);
QRectF stripTile(int index, QSizeF area);

} // namespace recording
