/*
 * Checks the way from markup to a Flow and back, and the limits set on a Flow before it is laid
 * out. read() gives nothing for markup it refuses, where readOrPlain() takes the whole input as
 * text; write() must give markup that read() turns into an equal flow. The tests of Flow call
 * cutAfter(), which shortens the flow in place and says whether it did. They pair ordinary texts
 * that must stay whole with ones that are costly for their fonts, scripts, directions or height,
 * and that must end well before the limit on characters.
 */
#include "text/document.h"
#include "text/markup.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using namespace text;

namespace {

Span plain(const QString& text) { return {text, {}, {}, {}}; }

// For the messages of failed tests.
QString told(const std::optional<Flow>& flow) { return flow ? write(*flow) : u"no markup"_s; }

} // namespace

TEST(Markup, readsWhatClientsWrite)
{
    const Format bold{.bold = true};
    // Only the paragraphs are compared, so formats of the root do not show here. Blanks between
    // elements vanish while those in a paragraph stay. An unknown reference such as "&nosuch;"
    // remains as text, and so does "&#0;", whereas a raw U+0001 is dropped.
    const struct
    {
        const char* why;
        QString markup;
        std::vector<Paragraph> paragraphs;
    } rows[] = {
        {"a chat message", u"<p><span>5 &lt; 6 &amp; 7</span></p>"_s, {{plain(u"5 < 6 & 7"_s)}}},
        {"two paragraphs, a root",
         u"<TextFlow><p>a</p><p><span>b</span></p></TextFlow>"_s,
         {{plain(u"a"_s)}, {plain(u"b"_s)}}},
        {"another root in a namespace", u"<x:Flow xmlns:x='y'><x:p>a</x:p></x:Flow>"_s, {{plain(u"a"_s)}}},
        {"blanks that indent elements", u"<TextFlow>\n  <p> a </p>\n</TextFlow>"_s, {{plain(u" a "_s)}}},
        {"formats of the paragraph and the span",
         u"<p fontWeight='bold'>a<span fontWeight='normal'>b</span></p>"_s,
         {{{u"a"_s, bold, {}, {}}, {u"b"_s, {.bold = false}, {}, {}}}}},
        {"where the lines stand",
         u"<TextFlow textAlign='start'><p textAlign='center'>a</p><p>b</p></TextFlow>"_s,
         {{{u"a"_s, {.alignment = Format::Centre}, {}, {}}}, {plain(u"b"_s)}}},
        {"unknown elements and attributes", u"<p x='1'><u><blink>a</blink>b</u></p>"_s, {{plain(u"ab"_s)}}},
        {"tabs, broken lines, references",
         u"<p>a<tab/>b<br/>m&#178; &#x1F600;</p>"_s,
         {{plain(u"a\tb\nm² 😀"_s)}}},
        {"a link and a picture",
         u"<p><a href=\"http://x.org/?a=1&amp;b=2\" target=\"_blank\">here</a><img source='smiley/s3.png'/></p>"_s,
         {{{u"here"_s, {}, u"http://x.org/?a=1&b=2"_s, {}}, {{}, {}, {}, u"smiley/s3.png"_s}}}},
        {"signs that nobody escaped",
         u"<p>a < b && c <3 &nosuch; &</p>"_s,
         {{plain(u"a < b && c <3 &nosuch; &"_s)}}},
        {"text without an element", u"hello"_s, {{plain(u"hello"_s)}}},
        {"an empty paragraph", u"<p></p><p/>"_s, {{}, {}}},
        {"the looks of what will be written", u"<p><span fontWeight='bold'/></p>"_s, {{{{}, bold, {}, {}}}}},
        {"characters that no text holds", u"<p>a&#0;&#xD800;\u0001b</p>"_s, {{plain(u"a&#0;&#xD800;b"_s)}}},
    };
    for (const auto& row : rows) {
        const auto flow = read(row.markup);
        // Has to be an ASSERT, as the next line looks into the flow.
        ASSERT_TRUE(flow) << row.why;
        EXPECT_EQ(flow->paragraphs, row.paragraphs) << row.why << ": " << told(flow).toStdString();
    }
}

TEST(Markup, refusesWhatIsNone)
{
    // The last one is 100000 elements deep and never closed, so it also shows that depth alone
    // does not bring the reader down.
    for (const QString& markup :
         {u"<p>a"_s, u"<p><span>a</p></span>"_s, u"</p>"_s, u"<p a>b</p>"_s, u"<p a='b>c</p>"_s, u"<p"_s,
          u"<!-- a"_s, u"<!DOCTYPE p SYSTEM 'file:///etc/passwd'><p>a</p>"_s, u"<b>"_s.repeated(100000)}) {
        EXPECT_EQ(read(markup), std::nullopt) << markup.left(60).toStdString();
        // Refused markup is not lost: all its signs come back as the text.
        EXPECT_EQ(plainText(readOrPlain(markup)), markup);
    }
}

TEST(Markup, bringsBackAllThatItWrites)
{
    // Italic is set to false and not left out, because the two differ: a span may switch off what
    // its paragraph has set. It has to come back as false.
    const Format all{.bold = true,
                     .italic = false,
                     .underline = true,
                     .colour = 0x00FF66,
                     .size = 12.5,
                     .family = u"A \"b\" & <c>"_s,
                     .baseline = Format::Subscript,
                     .background = Background{0x00FF66, 0.5}};
    // The flow holds what is easily lost: quotes and line breaks in a text, an empty paragraph, a
    // default background, and a picture without text.
    Flow flow{.paragraphs = {{{u"x² ~&~ <p>&amp; \"\t\n 😀 مرحبا"_s, all, {}, {}},
                              {u"red"_s, {.colour = 0xFF0000, .baseline = Format::Superscript}, {}, {}}},
                             {},
                             {{u"here"_s, {.background = Background{}}, u"http://x.org/²\""_s, {}},
                              {{}, {}, {}, u"a.png"_s}}},
              .format = {.size = 20, .family = u"Arial"_s},
              .rightToLeft = true,
              .wraps = false};
    flow.others = {{u"paddingTop"_s, u"5"_s}, {u"columnCount"_s, u"\"2\""_s}};
    const QString markup = write(flow);
    // Neither may stand in the markup as it is, though both have to be there again once it is
    // read.
    EXPECT_FALSE(markup.contains(u'²'));
    EXPECT_FALSE(markup.contains(u"~&~"_s));
    EXPECT_EQ(read(markup), flow) << markup.toStdString();
}

// Other clients have no margins of their own accord, and read nothing without their name space.
TEST(Markup, keepsWhatItsRootSaysToOthers)
{
    const struct
    {
        QString markup, others;
    } rows[] = {
        {u"<p/>"_s, u" paddingBottom=\"10\" paddingLeft=\"10\" paddingRight=\"10\" paddingTop=\"10\">"_s},
        {u"<a:TextFlow xmlns:a='urn:b' xmlns='urn:c' direction='ltr' a:paddingTop='5' x&='6'><a:p/></a:TextFlow>"_s,
         u" xmlns=\"urn:b\" paddingTop=\"5\">"_s},
    };
    // The text looked for runs up to the ">" of the root, so nothing further may follow. In the
    // second row the name space is the one bound to the root's own prefix, "urn:b", and not the
    // default "urn:c"; the prefix of paddingTop is gone.
    for (const auto& row : rows) {
        const QString written = write(*read(row.markup));
        EXPECT_THAT(written.toStdString(),
                    testing::HasSubstr("lineBreak=\"toFit\"" + row.others.toStdString()));
        // Writing has to settle after one round: reading the result must not add or change
        // anything.
        EXPECT_EQ(write(*read(written)), written);
    }
}

TEST(Flow, endsWhereItWouldTakeTooLongToLayItOut)
{
    // Gives each letter a span and a font family of its own.
    const auto fonts = [](int many) {
        Flow flow{.paragraphs = {{}}};
        for (int i = 0; i < many; ++i)
            flow.paragraphs[0].push_back({u"a"_s, {.family = u"Font %1"_s.arg(i)}, {}, {}});
        return flow;
    };
    // Both are within 10000 letters, so only the number of fonts can tell them apart.
    Flow usual = fonts(20), hostile = fonts(10000);
    // 3334 times three characters are 10002, two more than allowed. Plain text is cut exactly at
    // the limit.
    Flow plainText{.paragraphs = {{plain(u"ab "_s.repeated(3334))}}};
    EXPECT_FALSE(cutAfter(usual, 10000));
    EXPECT_TRUE(cutAfter(hostile, 10000));
    EXPECT_LT(hostile.paragraphs[0].size(), 100);
    EXPECT_TRUE(cutAfter(plainText, 10000));
    EXPECT_EQ(plainText.paragraphs[0][0].text.size(), 10000);
}

TEST(Flow, endsWhereItsScriptsWouldTakeTooLong)
{
    const auto lengthOf = [](const QString& text) {
        Flow flow{.paragraphs = {{plain(text)}}};
        cutAfter(flow, 10000);
        return flow.paragraphs[0][0].text.size();
    };
    for (const QString& line : {u"мама и папа = mother and father; "_s, u"私はテニスが好きです。"_s}) {
        // The division rounds down, so only whole lines are repeated and the text stays within
        // 6000 characters. Ordinary mixtures of scripts must pass uncut.
        const QString usual = line.repeated(6000 / line.size());
        EXPECT_EQ(lengthOf(usual), usual.size());
    }
    // Here the script changes with every letter, 10000 in all.
    EXPECT_LT(lengthOf(u"aα"_s.repeated(5000)), 3000);

    QString everyScript;
    std::set<QChar::Script> scripts;
    for (char32_t letter = 'a'; letter < 0x20000; ++letter) {
        // The second member of what insert() returns is true only for a script not met before.
        // Letters above 0xFFFF take two units, so the text is longer than the number of scripts.
        if (QChar::isLetter(letter) && scripts.insert(QChar::script(letter)).second)
            everyScript += QString::fromUcs4(&letter, 1);
    }
    EXPECT_GT(scripts.size(), 100);
    EXPECT_LT(lengthOf(everyScript), everyScript.size() / 2);
}

// Somebody has pasted them, and everybody should see them whole.
TEST(Flow, keepsLongLinesWithoutBlanks)
{
    // Each text ends below the limit of 10000, for example 900 times 11 characters, so a cut could
    // only come from the missing blanks.
    for (const QString& part : {u"https://example.org/a?b=123&"_s, u"12.5,0.004,"_s,
                                u"中文是世界上使用人数最多的语言"_s, u"ภาษาไทยเป็นภาษาที่มีระดับเสียง"_s}) {
        Flow flow{.paragraphs = {{plain(part.repeated(9900 / part.size()))}}, .format = {.size = 18}};
        EXPECT_FALSE(cutAfter(flow, 10000)) << part.toStdString();
    }
}

// A box may be narrow, and whoever comes later lays it out as well.
TEST(Flow, endsWhereItWouldTakeTooLongInANarrowColumn)
{
    // 3300 spans of one letter, no two of the same colour.
    const auto coloured = [] {
        Paragraph letters;
        for (quint32 i = 0; i < 3300; ++i)
            letters.push_back({u"a"_s, {.colour = i}, {}, {}});
        return letters;
    };
    // The bounds count UTF-16 units: a flag takes four, so 1300 of them are 325 flags.
    const struct
    {
        const char* why;
        Paragraph text;
        double size;
        qsizetype most; // letters that are laid out in a moment
    } rows[] = {
        {"letters as large as the board", {plain(u"a"_s.repeated(10000))}, 720, 2600},
        {"lines as high as the board", {plain(u"\n"_s.repeated(10000))}, 720, 2600},
        {"one word", {plain(u"a\u00A0"_s.repeated(5000))}, 20, 5200},
        {"a word of many directions", {plain(u"\u2067a\u2069"_s.repeated(3300))}, 20, 1700},
        {"a word of many looks", coloured(), 20, 1300},
        {"flags", {plain(u"🇩🇪"_s.repeated(2500))}, 20, 1300},
        {"small pictures", {plain(u"⚽"_s.repeated(10000))}, 20, 700},
    };
    for (const auto& row : rows) {
        Flow flow{.paragraphs = {row.text}, .format = {.size = row.size}};
        // The column is just 20 wider than the letter size, 740 or 40, so few letters fit on a
        // line.
        EXPECT_TRUE(cutAfter(flow, 10000, row.size + 20)) << row.why;
        EXPECT_LT(plainText(flow).size(), row.most) << row.why;
        Document document;
        // The width is set before the text, so that the shortened flow is laid out in the same
        // narrow column for which it was cut.
        document.setWidth(row.size + 20);
        document.setFlow(flow);
        EXPECT_LT(document.size().height(), 4e6) << row.why;
    }
}
