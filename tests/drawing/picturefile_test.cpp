#include "drawing/picturefile.h"

#include <QBuffer>
#include <QColorSpace>
#include <QImageReader>
#include <QtEndian>
#include <ctime>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <zlib.h>

namespace {

QByteArray number(quint32 value)
{
    QByteArray bytes(4, '\0');
    qToBigEndian(value, bytes.data());
    return bytes;
}

QByteArray chunk(const QByteArray& named)
{
    const auto* const bytes = reinterpret_cast<const Bytef*>(named.constData());
    return number(quint32(named.size() - 4)) + named + number(quint32(crc32(0, bytes, uInt(named.size()))));
}

QByteArray jpegPart(char kind, const QByteArray& content)
{
    QByteArray length(2, '\0');
    qToBigEndian(quint16(content.size() + 2), length.data());
    return '\xFF' + (kind + length) + content;
}

QByteArray fileOf(const QImage& image, const char* format)
{
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, format);
    return buffer.data();
}

QImage sample(QImage::Format format)
{
    QImage image(40, 30, QImage::Format_ARGB32);
    for (int i = 0; i < 40 * 30; ++i)
        image.setPixel(i % 40, i / 40, qRgba(6 * (i % 40), 8 * (i / 40), 99, 255 - i % 40));
    return image.convertToFormat(format);
}

// Nothing but zeros, a little at a time: the test itself may not take the memory that it measures.
QByteArray packedZeros(qint64 count)
{
    z_stream stream{};
    deflateInit(&stream, Z_BEST_SPEED);
    QByteArray zeros(1 << 16, '\0'), room(1 << 16, '\0'), packed;
    for (int state = Z_OK; state == Z_OK; packed += room.first(room.size() - stream.avail_out)) {
        if (stream.avail_in == 0) {
            stream.next_in = reinterpret_cast<Bytef*>(zeros.data());
            stream.avail_in = uInt(std::min<qint64>(count, zeros.size()));
            count -= stream.avail_in;
        }
        stream.next_out = reinterpret_cast<Bytef*>(room.data());
        stream.avail_out = uInt(room.size());
        state = deflate(&stream, count == 0 ? Z_FINISH : Z_NO_FLUSH);
    }
    deflateEnd(&stream);
    return packed;
}

long mostMemory() // in MB, so far
{
    rusage used;
    getrusage(RUSAGE_SELF, &used);
    return used.ru_maxrss >> 10;
}

} // namespace

// It is unpacked as a whole, and 70 kB can hold as much as may be.
TEST(PictureFile, takesAnInterlacedPictureOnlyOnceIntoMemory)
{
    constexpr int side = 2800, bytesOfPixel = 8;
    constexpr int passes[][2] = {{8, 8}, {8, 8}, {4, 8}, {4, 4}, {2, 4}, {2, 2}, {1, 2}}; // steps to the next
    qint64 size = 0;
    for (const auto& [x, y] : passes)
        size += qint64(side / y) * (1 + side / x * bytesOfPixel);
    const QByteArray form = QByteArray::fromHex("1006000001"); // 16 bits, with alpha, interlaced
    const QByteArray file = QByteArray::fromHex("89504e470d0a1a0a") +
                            chunk("IHDR" + number(side) + number(side) + form) +
                            chunk("IDAT" + packedZeros(size)) + chunk("IEND");
    const long before = mostMemory();
    const auto picture = drawing::readPicture(file, {200, 150});
    EXPECT_EQ(picture.size, QSize(side, side));
    EXPECT_EQ(picture.image.size(), QSize(350, 350));
    EXPECT_LT(mostMemory() - before, 90);
}

// A few kilobytes could take gigabytes, minutes, or a log of any length.
TEST(PictureFile, leavesOutWhatOnlyTakesMemoryAndTime)
{
    const QImage image = sample(QImage::Format_RGB32);
    const QByteArray png = fileOf(image, "PNG"), jpeg = fileOf(image, "JPEG");
    const QByteArray packed = QByteArray("\0\0", 2) + qCompress(QByteArray(7'000'000, 'x')).sliced(4);
    const qsizetype pixels = png.indexOf("IDAT") - 4, end = png.indexOf("IEND") - 4;
    const auto inserted = [](QByteArray file, qsizetype at, const QByteArray& part, int times) {
        return file.insert(at, part.repeated(times));
    };
    const struct
    {
        const char* why;
        QByteArray file, picture;
    } rows[] = {
        {"packed comments", inserted(png, pixels, chunk("zTXta" + packed), 20), png},
        {"packed comments at the end", inserted(png, end, chunk("zTXta" + packed), 20), png},
        {"a packed profile", inserted(png, pixels, chunk("iCCPa" + packed), 20), png},
        {"broken pieces", inserted(png, pixels, number(1) + "gAMAx1234", 100'000), png},
        {"countless comments", inserted(jpeg, 2, jpegPart('\xFE', "a"), 300'000), jpeg},
        {"comments at the end", inserted(jpeg, jpeg.size() - 2, jpegPart('\xFE', "a"), 300'000), jpeg},
        {"a film behind it", jpeg + QByteArray("\xFF\xDA").repeated(200), jpeg},
        {"what cameras tell", inserted(jpeg, 2, jpegPart('\xE1', QByteArray(60'000, 'x')), 200), jpeg},
    };
    const long before = mostMemory();
    const std::clock_t begin = std::clock();
    for (const auto& row : rows) {
        EXPECT_EQ(drawing::readPicture(row.file, {40, 30}).image,
                  drawing::readPicture(row.picture, {40, 30}).image)
            << row.why;
        drawing::sizeOf(row.file);
    }
    const QByteArray drawingFile = "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'>" +
                                   QByteArray("<rect width='1' height='1'/>").repeated(300'000) + "</svg>";
    EXPECT_TRUE(drawing::readPicture(drawingFile, {40, 30}).image.isNull());
    EXPECT_LT(mostMemory() - before, 50);
    EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, 2); // of which a busy machine needs little
}

TEST(PictureFile, isNoneWhoseContentIsLargerThanItSays)
{
    const auto gif = [](const char* side) {
        return QByteArray::fromHex("47494638396101000100800000000000ffffff" // one pixel
                                   "21fe02616200"                           // "ab"
                                   "2c00000000" +
                                   QByteArray(side).repeated(2) + "00024401003b");
    };
    EXPECT_EQ(drawing::readPicture(gif("0100"), {40, 30}).size, QSize(1, 1));
    EXPECT_EQ(drawing::readPicture(gif("ffff"), {40, 30}).size, QSize());
}

// It would take 1.5 GB. Its remarks hold the beginning of a small one in a single pass, where a mark seems to
// lead that has no length.
TEST(PictureFile, isNoneThatComesInSeveralPassesAndIsTooLargeForThat)
{
    const QByteArray photograph = fileOf(sample(QImage::Format_RGB32), "JPEG");
    const auto withFrame = [&](const char* frame) { // its kind, and its size
        return QByteArray(photograph).replace(photograph.indexOf("\xFF\xC0"), 9, QByteArray::fromHex(frame));
    };
    EXPECT_EQ(drawing::sizeOf(withFrame("ffc00011083db83db8")), QSize(15800, 15800)) << "row by row";
    EXPECT_EQ(drawing::sizeOf(withFrame("ffc200110813881388")), QSize(5000, 5000));
    const QByteArray large = withFrame("ffc20011083db83db8");
    EXPECT_EQ(drawing::sizeOf(large), QSize());

    const auto small = QByteArray::fromHex("ffc00011080010001003000000000000000000ffda000c03");
    for (const char* mark : {"ff", "ff01", "ffd0"}) {
        QByteArray tricky = large;
        tricky.insert(2, QByteArray::fromHex(mark) + jpegPart('\xFE', QByteArray(1000, '\0')) +
                             jpegPart('\xFE', QByteArray(65'533, '\0')));
        const qsizetype end = 4 + qFromBigEndian<quint16>(tricky.constData() + 4); // if it had one
        tricky.replace(end, small.size(), small);
        EXPECT_EQ(drawing::sizeOf(tricky), QSize()) << mark;
    }
}

TEST(PictureFile, looksAsItsReaderAloneWouldShowIt)
{
    QImage profiled = sample(QImage::Format_RGB32);
    profiled.setColorSpace(QColorSpace(QColorSpace::AdobeRgb));
    profiled.setText("Description", "a meadow");
    QByteArray turned = fileOf(profiled, "JPEG");
    turned.insert(2, jpegPart('\xE1', QByteArray::fromHex("457869660000" // stored on its side
                                                          "49492a0008000000"
                                                          "0100120103000100000006000000"
                                                          "00000000")));
    const struct
    {
        const char* why;
        QByteArray file;
        QSize size;
    } rows[] = {
        {"a colour profile", fileOf(profiled, "PNG"), {40, 30}},
        {"a palette with transparency", fileOf(sample(QImage::Format_Indexed8), "PNG"), {40, 30}},
        {"transparency", fileOf(sample(QImage::Format_ARGB32), "PNG"), {40, 30}},
        {"16 bits", fileOf(sample(QImage::Format_RGBA64), "PNG"), {40, 30}},
        {"grey", fileOf(sample(QImage::Format_Grayscale16), "PNG"), {40, 30}},
        {"a photograph", fileOf(profiled, "JPEG"), {40, 30}},
        {"a photograph of grey", fileOf(sample(QImage::Format_Grayscale8), "JPEG"), {40, 30}},
        {"a photograph that was turned", turned, {30, 40}},
        {"a bitmap", fileOf(profiled, "BMP"), {40, 30}},
    };
    for (const auto& row : rows) {
        QBuffer buffer;
        buffer.setData(row.file);
        QImageReader reader(&buffer);
        reader.setAutoTransform(true);
        QImage expected = reader.read();
        expected.convertTo(expected.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                                      : QImage::Format_RGB32);
        expected.setColorSpace({}); // painting doesn't go by it
        const drawing::PictureFile read = drawing::readPicture(row.file, {40, 40});
        EXPECT_EQ(read.image, expected) << row.why;
        EXPECT_EQ(read.size, row.size) << row.why;
        EXPECT_EQ(drawing::sizeOf(row.file), row.size) << row.why;
    }
}
