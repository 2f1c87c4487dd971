#include "drawing/pictures.h"

#include <QSet>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// A board may hold thousands of them. With a picture of its own for each they took all memory.
TEST(Stamps, ofAllSizesShareAFewPictures)
{
    QSet<qint64> pictures;
    for (int side = 10; side < 120; ++side) {
        const QRectF box(-side / 2., -30, side, 60);
        const drawing::Operations operations = drawing::stamp(u"winkSmiley"_s, box);
        ASSERT_EQ(operations.size(), 1u);
        const auto& picture = std::get<display::Picture>(operations.front());
        EXPECT_EQ(picture.box, box);
        EXPECT_GE(picture.image.width(), 2 * side);
        EXPECT_LT(picture.image.width(), 3 * side + 2);
        pictures.insert(picture.image.cacheKey());
    }
    EXPECT_LT(pictures.size(), 12);
    EXPECT_TRUE(drawing::stamp(u"noSmiley"_s, {0, 0, 50, 50}).empty());
}
