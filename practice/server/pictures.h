#pragma once

#include <QByteArray>
#include <QString>

namespace practice {

// Pictures that the practice classroom paints itself.
QByteArray portrait(const QString& name); // PNG, 160 x 160
QByteArray photo(const QString& name);    // PNG, 320 x 240

} // namespace practice
