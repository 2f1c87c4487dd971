#include "skins/typefaces.h"
#include "tests/support/scripts.h"

#include "display/writable.h"

#include <QCoreApplication>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

QFont sized(int size)
{
    QFont font(Typefaces::text());
    font.setPixelSize(size);
    return font;
}

} // namespace

TEST(Typefaces, showAnHonestTextAtOnce)
{
    Typefaces typefaces;
    for (const int size : {12, 15}) {
        const QString words = u"Hello, नमस्ते, مرحبا, 你好, Γειά 😀"_s;
        EXPECT_EQ(typefaces.shown(words, sized(size), 0), words);
    }
}

TEST(Typefaces, findFontsForManyScriptsInManyTurns)
{
    Typefaces typefaces;
    const QString words = letterOfEachScript(), before = u"…"_s;
    int turns = 0;
    QObject::connect(&typefaces, &Typefaces::turned, [&] { ++turns; });
    EXPECT_EQ(typefaces.shown(words, sized(15), 0), before);
    EXPECT_EQ(typefaces.shown(u"ab"_s, sized(15), 0),
              u"ab"_s); // who writes letters that are there waits for nobody
    for (int i = 0; i < 100 && typefaces.shown(words, sized(15), 0) == before; ++i)
        QCoreApplication::processEvents();
    EXPECT_NE(typefaces.shown(words, sized(15), 0), before);
    EXPECT_GT(turns, 10);
    EXPECT_EQ(typefaces.shown(words, sized(12), 0), before); // another size has fonts of its own
}

// Qt would open every font for them, and stop the client meanwhile.
TEST(Typefaces, showBoxesForLettersThatNoFontCanWrite)
{
    const bool isWritable = display::isWritable(QChar::Script_Thaana);
    const QString words = u"a ދިވެހި 12"_s;
    EXPECT_EQ(Typefaces().shown(words, sized(15), 0), isWritable ? words : u"a □□□ 12"_s);
}
