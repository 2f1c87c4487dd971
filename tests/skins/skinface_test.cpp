#include "skins/skinface.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using enum SkinTable::State;

namespace {

// A layer as text, "#ffaaaaaa > #ff929496" from top to bottom; empty when the face lacks it.
QString layer(const QString& skin, SkinTable::State state, const QString& name,
              const QColor& chrome = SkinFace::plainChrome)
{
    for (const FaceLayer& layer : SkinFace::of(skin, state, chrome).layers)
        if (layer.name == name)
            return layer.paint.first().second.name(QColor::HexArgb) + u" > "_s +
                   layer.paint.last().second.name(QColor::HexArgb);
    return {};
}

TEST(SkinFace, changesWithTheStateOfItsControl)
{
    const struct
    {
        QString skin;
        SkinTable::State state;
        QString layer, paint;
    } rows[] = {
        {u"BtnBlueSkin"_s, Down, u"fill"_s, u"#ff1a5fa4 > #ff2f6fb7"_s},
        {u"BtnBlueSkin"_s, Up, u"shadow"_s, {}},
        {u"BtnBlueSkin"_s, Up, u"highlightStroke"_s, {}},
        {u"BtnGreenSkin"_s, Down, u"shadow"_s, u"#00494848 > #80494848"_s},
        {u"BtnGreenSkin"_s, Down, u"highlightStroke"_s, {}},
        {u"PreviousChatBtnSkin"_s, Down, u"fill"_s, u"#ffaaaaaa > #ff929496"_s},
        {u"PreviousChatBtnSkin"_s, Over, u"fill"_s, u"#ffbbbdbd > #ffffffff"_s},
        {u"LastBtnSkin"_s, UpAndSelected, u"fill"_s, u"#ffbbbdbd > #ff9fa0a1"_s},
        {u"LastBtnSkin"_s, OverAndSelected, u"fill"_s, u"#ffbbbdbd > #ff8e8f90"_s},
        {u"LastBtnSkin"_s, Down, u"shadow"_s, u"#00ffffff > #80ffffff"_s},
        {u"MiddleBtnBarSkin"_s, Down, u"shadow"_s, u"#80ffffff > #80ffffff"_s},
        {u"ChkBoxSkin"_s, DownAndSelected, u"fill"_s, u"#ffaaaaaa > #ff929496"_s},
        {u"ChkBoxSkin"_s, Down, u"shadow"_s, u"#00ffffff > #91ffffff"_s},
        {u"ChkBoxSkin"_s, Down, u"highlightStroke"_s, {}},
        {u"MultilineRadioButtonSkin"_s, OverAndSelected, u"fill"_s, u"#ffbbbdbd > #ff9fa0a1"_s},
        {u"PollButtonSkin"_s, Over, u"background"_s, u"#ff559ed5 > #ff559ed5"_s},
        {u"PollButtonSkin"_s, Down, u"dsfBg"_s, {}},
        {u"SparkRadioButtonSkin"_s, Up, u"fillId"_s, u"#ffe8e8e8 > #ffe8e8e8"_s},
        {u"SparkRadioButtonSkin"_s, Down, u"fillId"_s, u"#00e8e8e8 > #00e8e8e8"_s},
    };
    for (const auto& row : rows)
        EXPECT_EQ(layer(row.skin, row.state, row.layer), row.paint)
            << qPrintable(row.skin) << " " << row.state << " " << qPrintable(row.layer);
}

TEST(SkinFace, drawsTwoStrokesOnlyWhereItIsPressedIn)
{
    for (const auto state : {Up, Over, Disabled}) {
        EXPECT_EQ(layer(u"BtnGreenSkin"_s, state, u"hldownstroke1"_s), QString()) << state;
        EXPECT_NE(layer(u"FirstBtnBarSkin"_s, SkinTable::State(state + UpAndSelected), u"hldownstroke1"_s),
                  QString())
            << state;
    }
    EXPECT_NE(layer(u"BtnGreenSkin"_s, Down, u"hldownstroke2"_s), QString());
}

TEST(SkinFace, takesTheColourThatItsControlWantsToBe)
{
    const QColor leaf(0x66, 0xCC, 0);
    EXPECT_EQ(layer(u"ChkBoxSkin"_s, Down, u"fill"_s, leaf), u"#ff55aa00 > #ff499400"_s);
    EXPECT_EQ(layer(u"ChkBoxSkin"_s, Down, u"fill"_s, Qt::white), u"#ffd4d4d4 > #ffb6b9bb"_s);
    // A touch button is brighter above, and in one colour while it is pressed.
    EXPECT_EQ(layer(u"BtnDefaultSkin"_s, Up, u"fill"_s, leaf), u"#ffd1f0b3 > #ff66cc00"_s);
    EXPECT_EQ(layer(u"BtnDefaultSkin"_s, Down, u"fill"_s, leaf), u"#ff66cc00 > #ff66cc00"_s);
}

TEST(SkinFace, roundsOnlyTheEndsOfABar)
{
    EXPECT_EQ(SkinFace::of(u"FirstBtnBarSkin"_s, Up).round, Qt::LeftEdge);
    EXPECT_EQ(SkinFace::of(u"MiddleBtnBarSkin"_s, Up).round, Qt::Edges());
    EXPECT_EQ(SkinFace::of(u"LastBtnSkin"_s, Up).round, Qt::RightEdge);
}

} // namespace
