#include "live/rndhlist.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(RndHList, asksForRoomWhileThereIsSomethingToChoose)
{
    RndHList strip;
    Lifetime life;
    QStringList told;
    strip.on<IncreaseWidth>(life, [&] { told.append(u"more"_s); });
    strip.on<DecreaseWidth>(life, [&] { told.append(u"less"_s); });
    strip.on<ShowVideo>(life, [&](const ShowVideo& chosen) { told.append(chosen.userName); });

    strip.addNextElement(u"Ann"_s, u"1"_s);
    EXPECT_FALSE(strip.hasChoice());
    strip.addNextElement(u"Ben"_s, u"2"_s);
    strip.addNextElement(u"Cem"_s, u"3"_s);
    strip.removeElement(u"Ann"_s, u"2"_s); // nobody
    strip.removeElement(u"Ann"_s, u"1"_s);
    strip.choose(1); // the places have moved
    EXPECT_TRUE(strip.arrListImg.at(0).flag(u"enabled"));
    EXPECT_FALSE(strip.arrListImg.at(1).flag(u"enabled"));
    strip.removeElement(u"Ben"_s, u"2"_s);
    strip.removeElement(u"Cem"_s, u"3"_s);
    EXPECT_EQ(told.join(u' '), "more Cem less");
}
