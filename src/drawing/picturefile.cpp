#include "drawing/picturefile.h"

#include <QBuffer>
#include <QImageReader>
#include <algorithm>

namespace drawing {

namespace {

constexpr int largestSide = 3200;         // twice a board; photographs have more, and nobody sees it
constexpr qint64 mostPixels = 50'000'000; // of a file that must be unpacked whole to be made smaller

} // namespace

bool isEnough(QSize size, QSize wanted)
{
    return size.width() >= wanted.width() && size.height() >= wanted.height();
}

QSize half(QSize size) { return QSize(size.width() / 2, size.height() / 2).expandedTo({1, 1}); }

QSize reduced(QSize size, QSize enough)
{
    while (std::max(size.width(), size.height()) > largestSide ||
           (size != half(size) && isEnough(half(size), enough)))
        size = half(size);
    return size;
}

PictureFile readPicture(const QByteArray& file, QSize enough)
{
    QBuffer buffer;
    buffer.setData(file);
    QImageReader reader(&buffer);
    reader.setDecideFormatFromContent(true);
    reader.setAutoTransform(true);
    // Drawings such as SVG can name further files to load.
    static const QList<QByteArray> pictures = {"png", "jpeg", "jpg", "gif", "bmp", "webp"};
    const QSize whole = reader.size();
    if (!pictures.contains(reader.format()) ||
        (!reader.format().startsWith("jp") && qint64(whole.width()) * whole.height() > mostPixels))
        return {};
    if (whole.isValid() && reduced(whole, enough) != whole)
        reader.setScaledSize(reduced(whole, enough)); // photographs are read faster so
    QImage image = reader.read();
    // What painting is fastest with: it is done again for each step of a drag.
    image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    if (!whole.isValid())
        return {image, image.size()};
    const bool isTurned = reader.transformation() & QImageIOHandler::TransformationRotate90;
    return {image, isTurned ? whole.transposed() : whole};
}

} // namespace drawing
