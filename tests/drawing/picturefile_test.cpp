#include "drawing/picturefile.h"

#include <QtEndian>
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
