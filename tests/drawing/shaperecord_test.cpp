#include "drawing/ratios.h"
#include "drawing/shaperecord.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(Ratios, tellCornersAndTheDataOfEachKind)
{
    const ratios::Frame canvas{{1600, 1600}};
    const ratios::Frame group{{200, 100}, true};
    const QString kept = u"0~&~0~&~0~&~0~&~0.25~&~0.75"_s;
    const struct
    {
        const char* type;
        ratios::Frame frame;
        QString earlier;
        QString fields; // behind the corners
    } rows[] = {
        {"rectangle", canvas, ratios::none, {}},
        {"triangle", canvas, ratios::none, u"~&~0.5"_s},
        {"triangle", canvas, kept, u"~&~0.250"_s},
        {"rightarrow", canvas, ratios::none, u"~&~0.6~&~0.2"_s},
        {"rightarrow", group, ratios::none, u"~&~0.7~&~0.2"_s},
        {"rightarrow", canvas, kept, u"~&~0.250~&~0.750"_s},
        {"rightarrow", canvas, u"0~&~0~&~0~&~0~&~wide"_s, u"~&~0.6~&~0.2"_s},
        {"freehand", canvas, u"0~&~0~&~0~&~0~&~0.12345:1;"_s, u"~&~0.12345:1;"_s},
        {"freehand", canvas, ratios::none, {}},
        {"text", canvas, ratios::none, u"~&~"_s},
        {"text", canvas, u"~&~~&~~&~~&~a~&~b"_s, u"~&~a"_s},
        {"textLanguage", canvas, ratios::none, u"~&~~#~n~#~n~#~n"_s},
        {"textLanguage", group, ratios::none, {}},
        {"winkSmiley", canvas, kept, u"~&~winkSmiley"_s},
    };
    for (const auto& row : rows) {
        const QString text = ratios::generate(row.type, {160, 320}, {480, 640}, row.frame, row.earlier);
        EXPECT_EQ(text.section(ratios::mark, 4), row.fields.mid(3)) << row.type;
        if (!row.frame.ofGroup) {
            EXPECT_TRUE(text.startsWith("0.100~&~0.200~&~0.300~&~0.400"_L1)) << row.type;
        }
    }
    EXPECT_EQ(ratios::generate(u"ellipse"_s, {0, 0}, {100, 50}, group), u"0.500~&~0.500~&~1.000~&~1.000"_s);
}

TEST(Ratios, writeStrokePointsThatEveryBoardCanRead)
{
    EXPECT_EQ(strokePoints({{0, 0}, {10, 20}}, {5, 10}, {10, 20}), u"-0.5000:-0.5000;0.5000:0.5000;"_s);
    EXPECT_EQ(strokePoints({{7, 0}, {7, 20}, {9, 20}}, {7, 10}, {0, 20}),
              u"0.0000:-0.5000;0.0000:0.5000;0.0000:0.5000;"_s)
        << "a stroke straight down";
    EXPECT_EQ(strokePoints({{7, 7}}, {7, 7}, {0, 0}), u"0.1000:0.1000;"_s);
}

TEST(ShapeRecord, travelsAndComesBack)
{
    const QString sent =
        u"²900²content_1²5²cube²900_5²900:100²1100:300²0.563~&~0.063~&~0.688~&~0.188~&~0.3~&~0.3²30²2²0²-1²"
        "noGroup²Empty²false²"_s;
    const auto record = readRecord(sent);
    ASSERT_TRUE(record);
    EXPECT_EQ(writeRecord(*record), sent);
    const auto stored = readStoredRecord(sent + u"addTimeStamp²1005²"_s);
    ASSERT_TRUE(stored);
    EXPECT_EQ(static_cast<const ShapeRecord&>(*stored), *record);
    EXPECT_EQ(stored->action, u"addTimeStamp"_s);
    EXPECT_EQ(stored->timeStamp, 1005);
}

TEST(ShapeRecord, survivesWhateverWasTypedOrSent)
{
    ShapeRecord record;
    record.type = u"text"_s;
    record.shapeRatios = u"0~&~0~&~1~&~1~&~20 m² ²"_s;
    EXPECT_EQ(readRecord(writeRecord(record))->shapeRatios, u"0~&~0~&~1~&~1~&~20 m&#178; &#178;"_s);
    record.type = u"textLanguage"_s;
    EXPECT_EQ(readRecord(writeRecord(record))->shapeRatios, u"0~&~0~&~1~&~1~&~20 m^2 ^2"_s);

    const auto older =
        readStoredRecord(u"²7²content_0²0²text²7_1²0:0²9:9²20 m² ²0²12²0²-1²noGroup²Empty²false²"
                         "update²44²"_s);
    EXPECT_EQ(older->shapeRatios, u"20 m² "_s);
    EXPECT_EQ(older->deleted, u"false"_s);
    EXPECT_EQ(older->timeStamp, 44);

    EXPECT_FALSE(readStoredRecord(u""_s));
    EXPECT_FALSE(readStoredRecord(u"hello"_s));
    const auto odd = readStoredRecord(u"²7²²-1²x²²a:b²²²²1e99²nan²²"_s);
    EXPECT_EQ(odd->index, 0xFFFFFFFFu);
    EXPECT_EQ(odd->lineSize, 0xFFFFFFFFu);
    EXPECT_EQ(odd->deleted, QString());
}
