#pragma once

#include <QImage>

// A BMP file of 24 bits a pixel, uncompressed, rows from the bottom to the top. Nothing for any other file
// and for one that is shorter than it says.
QImage readBmp(const QByteArray& file);
