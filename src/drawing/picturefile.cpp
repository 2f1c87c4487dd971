#include "drawing/picturefile.h"

#include "drawing/pictureparts.h"

#include <QBuffer>
#include <QImageReader>
#include <QtEndian>
#include <algorithm>

namespace drawing {

namespace {

constexpr int largestSide = 3200; // twice a board; photographs have more, and nobody sees it

int byteAt(const QByteArray& file, qsizetype place) { return place < file.size() ? uchar(file[place]) : 0; }

// A photograph that comes in one pass is unpacked row by row. Any other is kept whole until its last pass,
// with two bytes for each colour of a pixel: 200 MB for the largest that is read.
bool hasOnePass(const QByteArray& photograph)
{
    const auto byte = [&](qsizetype place) { return byteAt(photograph, place); };
    constexpr int plain = 0xC0, plainWithMoreBits = 0xC1, restart = 0xD0, pass = 0xDA, filling = 0xFF;
    int colours = 0;
    for (qsizetype at = 2; byte(at) == 0xFF; at += 2 + 256 * byte(at + 2) + byte(at + 3)) {
        const int kind = byte(at + 1);
        if (kind == plain || kind == plainWithMoreBits)
            colours = byte(at + 9);
        else if (kind == pass)
            return colours > 0 && byte(at + 4) == colours;
        else if (kind < plain || (kind >= restart && kind < pass) || kind == filling)
            return false; // has no length, and would lead elsewhere than the reader goes
    }
    return false;
}

bool isInterlaced(const QByteArray& file) // of a PNG
{
    constexpr qsizetype place = 28;
    return formatOf(file) == "png" && file.size() > place && file[place] == 1;
}

QSize sizeInHead(const QByteArray& file) // of a PNG, also before its first pixels have come
{
    constexpr qsizetype place = 16;
    const auto side = [&](qsizetype at) { return qFromBigEndian<qint32>(file.constData() + at); };
    return file.size() < place + 8 ? QSize() : QSize(side(place), side(place + 4));
}

// The picture in a GIF may be larger than the file says, and is unpacked as a whole.
qint64 pixelsIn(const QByteArray& gif)
{
    const auto byte = [&](qsizetype place) { return byteAt(gif, place); };
    const auto side = [&](qsizetype place) { return qint64(byte(place) + 256 * byte(place + 1)); };
    constexpr qsizetype head = 13;
    const int palette = byte(10);
    qsizetype at = head + (palette & 0x80 ? 6 << (palette & 7) : 0);
    while (byte(at) == '!') { // a remark, in pieces up to an empty one
        at += 2;
        while (const int piece = byte(at++))
            at += piece;
    }
    return byte(at) == ',' ? side(at + 5) * side(at + 7) : 0;
}

// A file of a few bytes can claim any size, and have each pixel gone over any number of times.
qint64 mostPixels(const QByteArray& format, const QByteArray& file)
{
    constexpr qint64 most = 50'000'000;
    if (format != "jpeg")
        return format == "gif" && pixelsIn(file) > most ? 0 : most;
    constexpr qsizetype mostPasses = 100; // ten are usual
    if (file.count("\xFF\xDA") > mostPasses)
        return 0;
    return hasOnePass(file) ? 250'000'000 : 25'000'000;
}

// The reader gets to see only what makes the picture.
void open(QImageReader& reader, QBuffer& buffer, const QByteArray& file)
{
    buffer.setData(withoutRemarks(file));
    reader.setAutoDetectImageFormat(false);
    reader.setFormat(formatOf(file));
    reader.setDevice(&buffer);
}

// Empty for what is no picture, or would take too much.
QSize storedSize(const QImageReader& reader, const QByteArray& file)
{
    const QSize size = reader.format() == "png" ? sizeInHead(file) : reader.size();
    const bool isReadable = qint64(size.width()) * size.height() <= mostPixels(reader.format(), file);
    return isReadable ? size : QSize();
}

bool isOnItsSide(const QImageReader& reader)
{
    return reader.transformation() & QImageIOHandler::TransformationRotate90;
}

// Other clients show a photograph as it is stored, whatever its tag says, and give it a box for that.
bool isMadeFor(QSizeF box, QSizeF stored)
{
    const auto fits = [&](QSizeF picture) {
        constexpr double little = 0.05;
        return std::abs(picture.width() * box.height() - picture.height() * box.width()) <
               little * picture.width() * box.height();
    };
    return fits(stored) && !fits(stored.transposed());
}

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

QSize sizeOf(const QByteArray& begun)
{
    QBuffer buffer;
    QImageReader reader;
    open(reader, buffer, begun);
    const QSize stored = storedSize(reader, buffer.data());
    return isOnItsSide(reader) ? stored.transposed() : stored;
}

PictureFile readPicture(const QByteArray& file, QSize enough, QSizeF box)
{
    // What can't be unpacked row by row is kept whole, and once more as it will be shown.
    constexpr int mostMegabytes = 64;
    static const bool isLimited [[maybe_unused]] = (QImageReader::setAllocationLimit(mostMegabytes), true);
    QBuffer buffer;
    QImageReader reader;
    open(reader, buffer, file);
    const QSize whole = storedSize(reader, buffer.data());
    if (whole.isEmpty())
        return {};
    const bool isTurned = isOnItsSide(reader) && !isMadeFor(box, whole);
    reader.setAutoTransform(isTurned || !isOnItsSide(reader));
    const QSize size = reduced(whole, enough);
    const bool isWholeAtOnce = isInterlaced(file); // the reader would scale it in a second copy as large
    if (size != whole && !isWholeAtOnce)
        reader.setScaledSize(size); // photographs are read faster so
    QImage image = reader.read();
    // What painting is fastest with: it is done again for each step of a drag.
    image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    if (isWholeAtOnce && size != whole)
        image = image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return {image, isTurned ? whole.transposed() : whole};
}

} // namespace drawing
