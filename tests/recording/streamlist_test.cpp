#include "recording/voices/xmlparsed.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace recording;

// The same four streams, as recordings list them today and as they did once.
TEST(StreamList, readsBothFormsAlike)
{
    const char* const documents[] = {
        R"(<r et="70000"><m m="A" st="0" et="60000" d="60000"/><m m="B" st="10000" et="30000" d="20000" pm="A"/>
            <m m="C" st="10000" et="50000" d="40000" pm="A"/><m m="D" st="40000" et="70000" d="30000" pm="A,C"/></r>)",
        R"(<r st="70000"><m m="A" st="0" et="60000" d="60000"/>
            <m m="B,C" st="10000" et="30000,50000" d="20000,40000" pm="A"/>
            <m m="D" st="40000" et="70000" d="30000" pm="A,C"/></r>)",
        R"(<r st="70000"><m m="flv:A" st="0" et="60000" d="60000"/>
            <m m="mp4:B,flv:C" st="10000" et="30000,50000" d="20000,40000" pm="flv:A"/>
            <m m="D" st="40000" et="70000" d="30000" pm="flv:A,C"/></r>)",
        R"(<r et="70000"><m m="B" st="10000" et="30000" d="20000" pm="A"/><m m="D" st="40000" et="70000" pm=" A, C"/>
            <m m="C" st="10000" et="50000" pm="A "/><m m="A" st="0" et="60000" d="60000"/></r>)"};
    for (const char* document : documents) {
        const XMLParsed list = XMLParsed::ParseVideoInfoXML(*XmlNode::read(document));
        EXPECT_EQ(list.recDuration, Time(70000));
        const std::pair<int, QString> expected[] = {{5, u"A"_s},      {10, u"A B C"_s}, {35, u"A C"_s},
                                                    {40, u"A C D"_s}, {65, u"D"_s},     {71, u""_s}};
        for (const auto& [second, names] : expected) {
            QStringList running;
            for (const RecordedStream* stream : list.runningAt(Time(second * 1000)))
                running.append(stream->vidName);
            EXPECT_EQ(running.join(u' '), names) << document << second;
        }
        EXPECT_EQ(list.flvInfoCollection[1].kind, document == documents[2] ? u"mp4:"_s : u"flv:"_s);
    }
}
