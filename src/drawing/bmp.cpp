#include "drawing/bmp.h"

#include <QtEndian>

QImage readBmp(const QByteArray& file)
{
    constexpr qsizetype headers = 54;
    if (file.size() < headers || !file.startsWith("BM"))
        return {};
    const auto number = [&](qsizetype at) { return qFromLittleEndian<qint32>(file.constData() + at); };
    const auto pixels = qFromLittleEndian<quint32>(file.constData() + 10);
    const qint64 width = number(18);
    const qint64 height = number(22);
    const auto bits = qFromLittleEndian<quint16>(file.constData() + 28);
    const qint32 compression = number(30);
    if (bits != 24 || compression != 0 || width <= 0 || height <= 0)
        return {};
    const qint64 row = (width * 3 + 3) / 4 * 4;
    if (row > file.size() || pixels + row * height > file.size())
        return {};

    QImage image(int(width), int(height), QImage::Format_RGB32);
    if (image.isNull())
        return {};
    for (qint64 y = 0; y < height; ++y) {
        const auto* from = reinterpret_cast<const uchar*>(file.constData()) + pixels + row * (height - 1 - y);
        auto* to = reinterpret_cast<QRgb*>(image.scanLine(int(y)));
        for (qint64 x = 0; x < width; ++x, from += 3)
            to[x] = qRgb(from[2], from[1], from[0]);
    }
    return image;
}
