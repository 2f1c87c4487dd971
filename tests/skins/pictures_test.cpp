#include "skins/ipadembededicon.h"

#include <QFile>
#include <QImageReader>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(IPadEmbededIcon, hasAPictureForWhateverItNames)
{
    const struct
    {
        QString name, expected;
    } rows[] = {
        {IPadEmbededIcon::meterFor(499), u"btnFourGreen"_s},
        {IPadEmbededIcon::meterFor(500), u"btnThreeGreen"_s},
        {IPadEmbededIcon::meterFor(3000), u"btnTwoGreen"_s},
        {IPadEmbededIcon::meterFor(7000), u"btnOneGreen"_s},
        {IPadEmbededIcon::meterFor(10000), u"btnNoGreen"_s},
        {IPadEmbededIcon::tabIconFor(u"wb"_s), u"iconWb"_s},
        {IPadEmbededIcon::tabIconFor(u".DOCX"_s), u"iconDoc"_s},
        {IPadEmbededIcon::tabIconFor(u".xls"_s), u"iconXls"_s},
        {IPadEmbededIcon::tabIconFor(u".pdf"_s), u"iconPdf"_s},
        {IPadEmbededIcon::tabIconFor(u".PPSX"_s), u"iconPpt"_s},
        {IPadEmbededIcon::smileyFor(u"winkSmiley"_s), u"logoClass1"_s},
        {IPadEmbededIcon::smileyFor(u"clapSmiley"_s), u"logoClass16"_s},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(row.name, row.expected);
        EXPECT_FALSE(QImageReader(IPadEmbededIcon::file(row.name)).read().isNull()) << qPrintable(row.name);
    }
    EXPECT_EQ(IPadEmbededIcon::tabIconFor(u".txt"_s), QString());
    EXPECT_EQ(IPadEmbededIcon::smileyFor(u"line"_s), QString());
}
