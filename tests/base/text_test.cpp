#include "base/delimited.h"
#include "base/numbers.h"
#include "base/writing.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>

using namespace Qt::StringLiterals;

TEST(Numbers, areWrittenShortAndNeverWithExponent)
{
    const struct
    {
        double value;
        const char* text;
    } rows[] = {
        {100000, "100000"},
        {16777215, "16777215"},
        {12.5, "12.5"},
        {0.1, "0.1"},
        {-0.0, "0"},
        {-1, "-1"},
        {1e21, "1000000000000000000000"},
        {0.0000001, "0.0000001"},
        {std::nan(""), "NaN"},
        {INFINITY, "Infinity"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(numberText(row.value), row.text);
    EXPECT_EQ(numberText(0.0625, 3), "0.063"); // halves go up, whatever the C library thinks
    EXPECT_EQ(numberText(-0.5, 0), "-1");
    EXPECT_EQ(numberText(1.005, 2), "1.01");
    EXPECT_EQ(numberText(-0.00001, 3), "0.000");
    EXPECT_EQ(numberText(1767603600123, 3), "1767603600123.000");
}

TEST(Numbers, areReadOnlyWhereTheWholeTextIsOne)
{
    EXPECT_EQ(readNumber(u" 12.5 "), 12.5);
    EXPECT_EQ(readNumber(u"1e3"), 1000);
    for (const auto* text : {u"", u"12a", u"a", u"nan", u"inf", u"0x10", u"1,5"})
        EXPECT_FALSE(readNumber(text)) << QString::fromUtf16(text).toStdString();
    EXPECT_EQ(readInt(u"1e300"), std::numeric_limits<int>::max());
    EXPECT_EQ(readInt(u"-7.9"), -7);
    EXPECT_EQ(readInt(u"NaN", 3), 3);
}

TEST(Delimited, countsTheFieldsOfAFramedRecordFromOne)
{
    const delimited::Fields fields(delimited::frame({"7", "Algebra", "true"}));
    EXPECT_EQ(fields.integer(1), 7);
    EXPECT_EQ(fields.text(2), "Algebra");
    EXPECT_TRUE(fields.flag(3));
    EXPECT_EQ(fields.text(9), "");
    EXPECT_EQ(delimited::plain(QStringLiteral("m²")), "m2");
}

// A record of 8 MB cost every client of the class 200 MB, and a quarter of a second.
TEST(Delimited, isEmptyWhenItConsistsOfMarks)
{
    EXPECT_EQ(delimited::Fields(QString(5'000, delimited::mark)).count(), 5'001); // typed into a text
    EXPECT_EQ(delimited::Fields(QString(1'000'000, delimited::mark)).all(), QStringList{QString()});
}

TEST(Names, endWhereNobodyWouldReadOn)
{
    const auto repeated = [](const QString& text) { return text.repeated(5000); };
    for (const QString& name :
         {u"Petra Stone"_s, u"山田 はなこ (ハナコ) Hanako"_s, u"José Ñandú 🎓"_s, QString()})
        EXPECT_EQ(readName(name), name);
    EXPECT_EQ(readName(repeated(u"a"_s)), u"a"_s.repeated(200));
    EXPECT_EQ(readName(u"a"_s + repeated(u"🎓"_s)), u"a"_s + u"🎓"_s.repeated(99)); // no half of one
    EXPECT_EQ(readName(u"aαбאबกကა"_s), u"aαбאबก"_s); // each alphabet takes a font of its own
}
