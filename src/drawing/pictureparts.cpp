#include "drawing/pictureparts.h"

#include <QtEndian>
#include <algorithm>
#include <utility>

namespace drawing {

namespace {

// Colours show as they are stored, so that their profiles are remarks, too.
QByteArray pngWithoutRemarks(const QByteArray& file)
{
    static constexpr QByteArrayView parts[] = {"IHDR", "PLTE", "tRNS", "IDAT", "IEND"}; // in their order
    constexpr qsizetype signature = 8, around = 12; // a part's length, name and check
    QByteArray kept = file.first(std::min(signature, file.size()));
    auto next = std::begin(parts);
    for (qsizetype at = signature; at + around <= file.size();) {
        const qsizetype length = around + qsizetype(qFromBigEndian<quint32>(file.constData() + at));
        const QByteArrayView part = QByteArrayView(file).sliced(at, std::min(length, file.size() - at));
        const auto found = std::find(next, std::end(parts), part.sliced(4, 4));
        if (found != std::end(parts)) {
            kept.append(part);
            next = *found == "IDAT" ? found : found + 1; // the pixels lie in many
        }
        at += part.size();
    }
    return kept;
}

QByteArray jpegWithoutRemarks(const QByteArray& file)
{
    enum {
        Temporary = 0x01,
        Restart = 0xD0,
        End = 0xD9,
        Jfif = 0xE0,
        Camera,
        Adobe = 0xEE,
        Last,
        Comment = 0xFE
    };
    QByteArray kept;
    qsizetype copied = 0;
    bool hasCamera = false; // which tells how it was held; the two others tell what the colours mean
    for (qsizetype at = 0; (at = file.indexOf('\xFF', at)) >= 0;) {
        qsizetype mark = at + 1; // any number of the same byte may stand before it
        while (mark < file.size() && file[mark] == '\xFF')
            ++mark;
        if (mark + 2 >= file.size())
            break;
        const int kind = uchar(file[mark]);
        if (kind == End) // a telephone may have added a film
            return kept.append(QByteArrayView(file).sliced(copied, mark + 1 - copied));
        if (kind <= Temporary || (kind >= Restart && kind < End)) { // a pixel's, or a mark without content
            at = mark + 1;
            continue;
        }
        const qsizetype end = mark + 1 + qFromBigEndian<quint16>(file.constData() + mark + 1);
        const bool isNeeded =
            kind == Jfif || kind == Adobe || (kind == Camera && !std::exchange(hasCamera, true));
        if (kind == Comment || (kind >= Jfif && kind <= Last && !isNeeded)) {
            kept.append(QByteArrayView(file).sliced(copied, at - copied));
            copied = std::min(end, file.size());
        }
        at = end;
    }
    return kept.append(QByteArrayView(file).sliced(copied));
}

} // namespace

QByteArray formatOf(const QByteArray& file)
{
    if (file.startsWith("\x89PNG\r\n\x1A\n"))
        return "png";
    if (file.startsWith("\xFF\xD8"))
        return "jpeg";
    if (file.startsWith("GIF8"))
        return "gif";
    if (file.startsWith("BM"))
        return "bmp";
    return file.startsWith("RIFF") && file.mid(8, 4) == "WEBP" ? "webp" : QByteArray();
}

QByteArray withoutRemarks(const QByteArray& file)
{
    const QByteArray format = formatOf(file);
    return format == "png" ? pngWithoutRemarks(file) : format == "jpeg" ? jpegWithoutRemarks(file) : file;
}

} // namespace drawing
