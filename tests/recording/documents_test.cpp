#include "recording/documents/configuration.h"
#include "recording/documents/session.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

Session session(const char* text)
{
    const auto root = XmlNode::read(text, XmlNode::Kept);
    EXPECT_TRUE(root);
    return Session::read(*root);
}

TEST(RecordingDocuments, tellWhereThingsLie)
{
    const auto root = XmlNode::read(R"(<c><httpbasepath>http://docs/</httpbasepath>
        <rs><n k="K1" h="http://old" r="rtmp://old"/><n k="K1" h="http://new" r="rtmp://new"/></rs></c>)");
    const auto configuration = Configuration::read(*root);
    EXPECT_EQ(configuration.documents, u"http://docs/"_s);
    EXPECT_EQ(configuration.streams, QString());
    EXPECT_EQ(configuration.shareServers.value(u"K1"_s).streams, u"rtmp://new"_s);

    const auto list = Resource::readAll(*XmlNode::read(
        R"(<r><resourse name="session" path="a.xml" type="xml"/><resourse name="p" path="b" type="png"/></r>)"));
    ASSERT_EQ(list.size(), 2u);
    EXPECT_EQ(list[0].path, u"a.xml"_s);
    EXPECT_TRUE(list[1].isPicture);
}

TEST(RecordingDocuments, showOneTabAtAnyTime)
{
    // The second one follows at once, the third after a gap, and the last one stays.
    const Session read = session(R"(<s et="130000"><t t="0" et="60000"/><t t="60000" et="90000"/>
        <t t="100000" et="110000"/></s>)");
    const std::pair<int, int> expected[] = {{0, 0},      {59'999, 0},  {60'000, 1}, {89'999, 1},
                                            {95'000, 2}, {125'000, 2}, {130'001, 2}};
    for (const auto& [time, tab] : expected)
        EXPECT_EQ(read.tabAt(Time(time)), tab) << time;
    EXPECT_EQ(session("<s/>").tabAt(Time(0)), -1);
}

TEST(RecordingDocuments, knowHowLongAClassTookThatDoesntSayIt)
{
    const struct
    {
        const char* session;
        int length;
    } rows[] = {
        {R"(<s><t t="0" et="60000"/><t t="60000" et="90000"/></s>)", 90'000},
        {R"(<s et=""><t t="0"/><t t="60000"><s s="x" t="80000"/></t></s>)", 80'000},
        {R"(<s et="70000"><t t="0"/><t t="60000" et="90000"/></s>)", 70'000},
    };
    for (const auto& row : rows) {
        const Session read = session(row.session);
        EXPECT_EQ(read.length, Time(row.length)) << row.session;
        EXPECT_EQ(read.tabAt(Time(59'000)), 0) << row.session;
        EXPECT_EQ(read.tabAt(Time(60'000)), 1) << row.session;
    }
}

TEST(RecordingDocuments, knowKindsOfTabs)
{
    const Session read =
        session(R"(<s cType="True" iz="no" sessiontype="Chat"><t scl=""/><t src="a" tt="PPTX" scl=""/>
        <t src=" a&#10;" tt=""/></s>)");
    EXPECT_TRUE(read.hasNewerSlides);
    EXPECT_FALSE(read.isZoomed);
    EXPECT_EQ(read.kind, Session::Video);
    EXPECT_EQ(read.tabs[0].content, Tab::Board);
    EXPECT_FALSE(read.tabs[0].isScaled);
    EXPECT_EQ(read.tabs[1].content, Tab::Presentation);
    EXPECT_TRUE(read.tabs[1].isScaled);
    EXPECT_EQ(read.tabs[2].content, Tab::Document);
    EXPECT_EQ(read.tabs[2].source, u"a"_s);
}

TEST(RecordingDocuments, orderRecordsByTime)
{
    const Session read =
        session(R"(<s><t><s s="late" t="5000"/><s s="early" t="3000" n="x" d=""/><s s="same" t="3000"/>
        <s s="none" t="soon"/></t></s>)");
    QStringList kinds;
    for (const EventRecord& record : read.tabs[0].records)
        kinds << record.kind();
    EXPECT_EQ(kinds.join(u' '), u"none early same late"_s);
    EXPECT_TRUE(read.tabs[0].records[1].has("d"));
    EXPECT_FALSE(read.tabs[0].records[2].has("d"));
}

TEST(RecordingDocuments, giveTextAsItWasWritten)
{
    const Session read =
        session("<s><t><s>a &lt;b&gt;c&lt;/b&gt;</s><s><p><span>a</span> <span>b</span></p></s></t></s>");
    EXPECT_EQ(read.tabs[0].records[0].content(), u"a <b>c</b>"_s);
    EXPECT_EQ(read.tabs[0].records[1].content(), u"<s><p><span>a</span> <span>b</span></p></s>"_s);
}

} // namespace
