#include "recording/films/mediascene.h"
#include "recording/films/moviescene.h"
#include "recording/playback/startsoftabs.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

Session session(const QString& text)
{
    const auto root = XmlNode::read(text.toUtf8());
    EXPECT_TRUE(root) << text.toStdString();
    return Session::read(*root);
}

QString told(const MovieScene& scene, int second)
{
    if (!scene.isOn())
        return scene.isPlaying ? u"heard at %1"_s.arg(scene.placeAt(Time(second * 1000)).count() / 1000)
                               : u"none"_s;
    return u"%1 %2 at %3"_s.arg(scene.name, scene.isPlaying ? u"plays"_s : u"stands"_s)
        .arg(scene.placeAt(Time(second * 1000)).count() / 1000);
}

} // namespace

// Each row is what happened after a film had been opened at second 10 of the recording; it is looked at
// at 30.
TEST(MovieScene, standsWhereTheRecordsPutIt)
{
    const struct
    {
        const char* records;
        QString expected;
    } rows[] = {
        {"", u"A plays at 20"_s},
        {R"(<s s="vPlayer" n="A" a="h" k="5" t="15000"/>)", u"A stands at 5"_s},
        {R"(<s s="vPlayer" n="A" a="h" k="5" t="15000"/><s s="vPlayer" n="A" a="p" k="5" t="20000"/>)",
         u"A plays at 15"_s},
        {R"(<s s="vPlayer" n="A" a="k" k="100" t="20000"/>)", u"A plays at 110"_s},
        {R"(<s s="vPlayer" n="A" a="k" k="100" d="200" t="20000"/>)", u"A stands at 100"_s},
        {R"(<s s="vPlayer" n="A" a="k" k="100" d="200" st="playing" t="20000"/>)", u"A plays at 110"_s},
        {R"(<s s="vPlayer" n="A" a="z" k="100" t="20000"/>)", u"A plays at 20"_s},
        {R"(<s s="vPlayer" n="A" a="mi" k="10" t="20000"/>)", u"heard at 20"_s},
        {R"(<s s="vPlayer" n="A" a="c" k="10" t="20000"/>)", u"none"_s},
        {R"(<s s="vPlayer" n="B" u="b" a="d" st="paused" t="20000"/>)", u"B stands at 0"_s},
        {R"(<s s="vPlayer" n="B" u="b" a="d" t="20000"/><s s="vPlayer" n="A" a="c" t="21000"/>)",
         u"B plays at 10"_s},
        {R"(<s s="vPlayer" n="B" u="b" a="h" k="5" t="20000"/>)", u"B stands at 5"_s},
        {R"(<s s="vPlayer" n="B" u="b" a="d" t="15000"/><s s="vPlayer" n="A" a="p" k="7" t="20000"/>)",
         u"A plays at 17"_s},
        {R"(<s s="vPlayer" n="B" u="b" a="d" t="15000"/><s s="vPlayer" n="A" a="l" t="20000"/>)",
         u"A stands at 5"_s},
        {R"(<s s="vPlayer" n="A" a="mi" t="20000"/>)", u"heard at 20"_s},
        {R"(<s s="vPlayer" n="A" a="mi" t="20000"/><s s="vPlayer" n="A" a="p" k="12" t="22000"/>)",
         u"A plays at 20"_s},
        {R"(<s s="vPlayer" n="" a="d" t="20000"/><s s="lv" n="L" a="d" t="20000"/>)", u"A plays at 20"_s},
    };
    for (const auto& row : rows) {
        const Session read = session(u"<r et='60000'><t>%1%2</t></r>"_s.arg(
            QLatin1String(R"(<s s="vPlayer" n="A" u="a" a="d" t="10000"/>)"), QLatin1String(row.records)));
        MovieScene scene;
        for (const EventRecord& record : read.tabs[0].records)
            scene.apply(record);
        EXPECT_EQ(told(scene, 30), row.expected) << row.records;
        EXPECT_EQ(scene.address, scene.name.toLower()) << row.records;
    }
}

TEST(MovieScene, goesOnInTheNextTabIfTheTabSaysSo)
{
    const Session read = session(uR"(<r et="90000">
        <t t="0" et="20000"><s s="vPlayer" n="A" u="http://a" a="d" t="10000"/></t>
        <t t="20000" et="40000" vs="vPlayer" vn="A" vu="http://a" va="d" k="3"/>
        <t t="40000" et="60000"/>
        <t t="60000" et="90000" vs="vPlayer" vn="B" vu="*http://b" va="d" k="7"/></r>)"_s);
    StartsOfTabs<MovieScene> starts;
    EXPECT_EQ(told(starts.of(read, 1), 30), u"A plays at 20"_s);
    EXPECT_EQ(told(starts.of(read, 2), 50), u"none"_s);
    EXPECT_EQ(told(starts.of(read, 3), 70), u"B plays at 17"_s);
    EXPECT_EQ(starts.of(read, 3).address, u"http://b"_s);
    EXPECT_EQ(starts.of(read, 3).box, QRectF(200, 200, 600, 450));
}

// A tab tells what was done last with a film, also when that ended it.
TEST(MovieScene, staysClosedInTheNextTab)
{
    const Session read = session(uR"(<r et="90000">
        <t t="0" et="20000" vs="vPlayer" vn="A" vu="http://a" va="c" k="3" st="playing"/>
        <t t="20000" et="40000"><s s="vPlayer" n="A" u="http://a" a="d" t="21000"/><s s="vPlayer" n="A" a="c" t="30000"/></t>
        <t t="40000" et="60000" vs="screen" vn="s" vu="http://s" va="d"/>
        <t t="60000" et="90000" vs="vPlayer" vn="A" vu="http://a" va="c" k="9" st="playing"/></r>)"_s);
    StartsOfTabs<MovieScene> starts;
    for (const int tab : {0, 2, 3})
        EXPECT_EQ(told(starts.of(read, tab), 80), u"none"_s) << tab;
}

TEST(MediaScene, staysClosedInTheNextTab)
{
    const struct
    {
        const char *last, *tab; // of what a film in the tab before was told, and what the next one repeats
        const char* expected;
    } rows[] = {
        {R"(mchange="del" mdel="Y" mURL="a")", R"(tmchange="del" tmdel="Y" tmURL="a")", ""},
        {R"(mchange="del" mdel="CL")", R"(tmchange="del" tmdel="CL" tmURL="a")", ""},
        {R"(mchange="del" mdel="Y" mURL="b")", R"(tmchange="del" tmdel="Y" tmURL="b")", "a"}, // another one
        {R"(mchange="action" maction="close")", R"(tmchange="action" tmaction="close" tmURL="a")", ""},
        {R"(mchange="action" maction="close")", R"(tmchange="state" tpstate="min" tmURL="a")", ""},
        {R"(mchange="action" maction="close")", R"(tmchange="action" tmaction="launch" tmURL="a")", "a"},
        {R"(mchange="vol" mvol="um")", R"(tmchange="vol" tmURL="a")", "a"},
        {R"(mchange="vol" mvol="um")", R"(tmchange="action" tmaction="close" tmURL="a")", ""},
    };
    for (const auto& row : rows) {
        const QString opened = u"<s s='mp' mchange='action' maction='launch' mURL='a' t='1'/>"_s;
        const Session read = session(u"<r et='9'><t et='5'>%1<s s='mp' %2 t='2'/></t><t t='5' %3/></r>"_s.arg(
            opened, QLatin1String(row.last), QLatin1String(row.tab)));
        StartsOfTabs<MediaScene> starts;
        EXPECT_EQ(starts.of(read, 1).address, QLatin1String(row.expected)) << row.tab;
    }
}

TEST(LiveScene, runsOnUntilItsOwnRecordEndsIt)
{
    const Session read = session(uR"(<r et="90000">
        <t t="0" et="20000"><s s="lv" n="L" u="http://l" a="d" t="10000"/></t>
        <t t="20000" et="40000" vs="vPlayer" vn="A" vu="http://a" va="d" k="3"/>
        <t t="40000" et="60000"><s s="lv" n="L" a="c" t="50000"/></t>
        <t t="60000" et="90000"/></r>)"_s);
    StartsOfTabs<LiveScene> starts;
    EXPECT_EQ(told(starts.of(read, 1), 30), u"L plays at 20"_s);
    EXPECT_EQ(told(starts.of(read, 2), 45), u"L plays at 35"_s);
    EXPECT_FALSE(starts.of(read, 3).isOn());
}

// The same for the shared media player: a file was launched at second 10, it is looked at at 30.
TEST(MediaScene, standsWhereTheRecordsPutIt)
{
    const struct
    {
        const char* records;
        QString expected;
    } rows[] = {
        {"", u"plays at 20"_s},
        {R"(<s s="mp" mchange="medAct" mstate="pause" t="15000"/>)", u"stands at 5"_s},
        {R"(<s s="mp" mchange="medAct" mstate="pause" t="15000"/><s s="mp" mchange="medAct" mstate="play" t="20000"/>)",
         u"plays at 15"_s},
        {R"(<s s="mp" mchange="medAct" mstate="play" mprog="50" t="20000"/>)", u"plays at 60"_s},
        {R"(<s s="mp" mchange="seek" mseek="100" t="20000"/>)", u"plays at 110"_s},
        {R"(<s s="mp" mchange="action" maction="end" t="20000"/>)", u"stands at 0"_s},
        {R"(<s s="mp" mchange="vol" mvol="m" t="20000"/>)", u"plays at 20, muted"_s},
        {R"(<s s="mp" mchange="del" mdel="y" mURL="a" t="20000"/>)", u"nothing"_s},
        {R"(<s s="mp" mchange="del" mdel="Y" mURL="b" t="20000"/>)", u"plays at 20"_s},
        {R"(<s s="mp" mchange="action" maction="close" t="20000"/>)", u"nothing"_s},
        {R"(<s s="mp" mchange="action" maction="close" t="20000"/><s s="mp" mchange="action" maction="open" mURL="a" mprog="10" t="21000"/>)",
         u"stands at 10"_s},
    };
    for (const auto& row : rows) {
        const Session read = session(u"<r et='60000'><t>%1%2</t></r>"_s.arg(
            QLatin1String(
                R"(<s s="mp" mchange="action" maction="launch" mstate="play" mtype="wp" mURL="a" t="10000"/>)"),
            QLatin1String(row.records)));
        MediaScene scene;
        for (const EventRecord& record : read.tabs[0].records)
            scene.apply(record);
        const QString told = !scene.isShown ? u"nothing"_s
                                            : u"%1 at %2%3"_s.arg(scene.isPlaying ? u"plays"_s : u"stands"_s)
                                                  .arg(scene.placeAt(Time(30000)).count() / 1000)
                                                  .arg(scene.isMuted ? u", muted"_s : QString());
        EXPECT_EQ(told, row.expected) << row.records;
    }
}
