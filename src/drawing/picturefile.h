#pragma once

#include <QImage>

namespace drawing {

// A still picture out of a file from the web. One that has many more pixels than are `enough` is read at a
// half, a quarter … of its size.
struct PictureFile
{
    QImage image; // null when it is none
    QSize size;   // as the file says
};
// Where the picture will fill a box, that decides whether one that lies on its side is turned.
PictureFile readPicture(const QByteArray& file, QSize enough, QSizeF box = {});

QSize sizeOf(const QByteArray& begun); // of a picture's file; empty while too little of it is there

bool isEnough(QSize size, QSize wanted);
QSize half(QSize size);
QSize reduced(QSize size, QSize enough); // halved as often as it still is enough

} // namespace drawing
