#pragma once

#include <QByteArray>
#include <QString>

namespace practice {

// Pictures that the practice classroom paints itself. Those with words need a QGuiApplication.
QByteArray portrait(const QString& name);                      // PNG, 160 x 160
QByteArray slide(const QString& title, int number, int count); // JPEG, 960 x 720
QByteArray page(const QString& title, int number, int count);  // JPEG, 595 x 842
QByteArray photo(const QString& name);                         // PNG, 320 x 240

} // namespace practice
