#pragma once

#include <QPointF>
#include <QString>
#include <vector>

namespace practice {

// What somebody writes on a board with the pen: the points of each stroke, a little slanted. Letters that
// nobody has needed so far stay blank.
std::vector<std::vector<QPointF>> handwriting(const QString& text, QPointF corner, double height);

} // namespace practice
