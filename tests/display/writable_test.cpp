#include "display/writable.h"

#include <QString>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// The packages with which the program is built bring fonts for all of these.
TEST(Writable, isWhateverAFontKnows)
{
    for (const QChar letter : u"aя中अকਕકକகకಕകසខ"_s)
        EXPECT_TRUE(display::isWritable(letter.script())) << int(letter.unicode());
}
