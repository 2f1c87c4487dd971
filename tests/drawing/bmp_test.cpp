#include "drawing/bmp.h"

#include <QBuffer>
#include <QtEndian>
#include <gtest/gtest.h>

TEST(Bmp, isReadOnlyWhenTheFileHoldsWhatItSays)
{
    QImage picture(3, 2, QImage::Format_RGB888);
    for (int i = 0; i < 6; ++i)
        picture.setPixel(i % 3, i / 3, qRgb(40 * i, 7, 200 - i));
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    picture.save(&file, "BMP");
    const QByteArray good = file.data();
    const QImage read = readBmp(good);
    ASSERT_EQ(read.size(), picture.size());
    EXPECT_EQ(read, picture.convertToFormat(QImage::Format_RGB32));

    const auto with = [&](int at, qint32 value) {
        QByteArray bad = good;
        qToLittleEndian(value, bad.data() + at);
        return bad;
    };
    const struct
    {
        const char* why;
        QByteArray file;
    } rows[] = {
        {"empty", {}},
        {"cut off", good.chopped(1)},
        {"only headers", good.first(54)},
        {"another signature", "XX" + good.mid(2)},
        {"32 bits a pixel", with(28, 32)},
        {"compressed", with(30, 1)},
        {"rows from the top down", with(22, -2)},
        {"no width", with(18, 0)},
        {"wider than the file", with(18, 0x7FFFFFFF)},
        {"pixels behind the end", with(10, -1)},
    };
    for (const auto& row : rows)
        EXPECT_TRUE(readBmp(row.file).isNull()) << row.why;
}
