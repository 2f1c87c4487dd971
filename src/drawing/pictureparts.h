#pragma once

#include <QByteArray>

namespace drawing {

// What the file of a still picture is, by its first bytes. Empty for any other: drawings such as SVG are made
// of as many pieces as somebody likes, and can name further files to load.
QByteArray formatOf(const QByteArray& file);

// The same picture without what else its file says. Qt's reader keeps all of that, and a comment of a few
// bytes can unfold to megabytes. The file may be cut off anywhere.
QByteArray withoutRemarks(const QByteArray& file);

} // namespace drawing
