#include "skins/ipadembededicon.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(IPadEmbededIcon, hasItsPictureForEachSmiley)
{
    EXPECT_EQ(IPadEmbededIcon::smileyFor(u"winkSmiley"_s), u"logoClass1"_s);
    EXPECT_EQ(IPadEmbededIcon::smileyFor(u"clapSmiley"_s), u"logoClass16"_s);
    EXPECT_EQ(IPadEmbededIcon::smileyFor(u"line"_s), QString());
    for (int number = 1; number <= 16; ++number)
        EXPECT_EQ(IPadEmbededIcon::image(u"logoClass%1"_s.arg(number)).size(), QSize(256, 256)) << number;
    EXPECT_TRUE(IPadEmbededIcon::image(u"logoClass17"_s).isNull());
}
