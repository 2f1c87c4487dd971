#include "people/chat/chatmarkup.h"
#include "people/chat/chatrecord.h"
#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace people;
using namespace Qt::StringLiterals;

TEST(ChatMarkup, bringsOverWhatWasTyped)
{
    for (const QString& typed : {
             u"x² + y² = z²"_s,
             u"<img src=\"http://evil.example/a.png\">"_s,
             u"<p><b>bold</b></p><a href=\"http://x.org\">here</a>"_s,
             u"&lt; is a <, &amp;lt; is a &lt;, and &#178; is none"_s,
             u"see https://x.org/smiley/s2.png?a=1&b=2"_s,
             u";) :D :| 😀 👩‍🏫"_s,
             u"مرحبا Ann, كيف الحال؟"_s,
             u"two\nlines\n"_s,
             u"  spaces  "_s,
             QString(300, u'&'),
         }) {
        const ChatRecord sent{.senderId = u"7"_s, .senderName = u"Ann²"_s, .markup = markupOf(typed)};
        const ChatRecord read = ChatRecord::read(sent.text());
        EXPECT_EQ(convertIntoPlainText(read.markup), typed);
        EXPECT_EQ(read.senderName, "Ann2");
        EXPECT_EQ(read.type, "m");
    }
}

TEST(ChatMarkup, letsNobodyWriteOverTheWordsOfOthers)
{
    const QString pile = u"a"_s + QString(1000, QChar(0x301));
    EXPECT_EQ(convertIntoPlainText(markupOf(pile + u" b"_s)), pile.left(9) + u" b"_s);
    for (const QString& word : {u"Tiếng Việt"_s, u"בְּרֵאשִׁ֖ית"_s, u"หนึ่ง"_s, u"བསྒྲུབས"_s, u"မြန်မာ"_s, u"❤️"_s})
        EXPECT_EQ(convertIntoPlainText(markupOf(word)), word);
}

TEST(ChatMarkup, letsNobodyPushTheWordsOfOthersAway)
{
    const QString breaks = QString(1000, u'\n');
    EXPECT_EQ(convertIntoPlainText(markupOf(u"a"_s + breaks + u"b\n\nc"_s)), "a\n\n\nb\n\nc");
    EXPECT_EQ(convertIntoPlainText(u"<p>a</p>"_s + u"<p></p>"_s.repeated(1000) + markupOf(breaks + u'b')),
              "a\n\n\nb");
    const QString others =
        convertIntoPlainText(markupOf(u"a"_s + u"\u2028\u200b\n "_s.repeated(1000) + u'b'));
    EXPECT_EQ(others.count(u'\n') + others.count(QChar::LineSeparator), 3);
}

// Some servers add the place in the history, and some clients leave the mark in what people type.
TEST(ChatRecord, readsMarksInNamesAndMessages)
{
    const struct
    {
        const char* why;
        QString text, name, markup;
        double timeStamp;
    } rows[] = {
        {"as this client writes", u"²7²Ann²<p>hi</p>²-1²now²0²m²²²"_s, u"Ann"_s, u"<p>hi</p>"_s, 0},
        {"numbered", u"²7²Ann²<p>hi</p>²-1²now²0²m²²²5²"_s, u"Ann"_s, u"<p>hi</p>"_s, 5},
        {"a font", u"²7²Ann²<p>hi</p>²-1²now²0²m²255²12²"_s, u"Ann"_s, u"<p>hi</p>"_s, 0},
        {"in the message", u"²7²Ann²<p>is x² > x ?</p>²-1²now²0²m²²²5²"_s, u"Ann"_s, u"<p>is x² > x ?</p>"_s,
         5},
        {"not numbered", u"²7²Ann²<p>x²</p>²-1²now²0²m²²²"_s, u"Ann"_s, u"<p>x²</p>"_s, 0},
        {"two fields more", u"²7²Ann²<p>hi</p>²-1²now²0²m²²²8²5²"_s, u"Ann"_s, u"<p>hi</p>"_s, 5},
        {"and a mark", u"²7²Ann²<p>x²</p>²-1²now²0²m²²²8²5²"_s, u"Ann"_s, u"<p>x²</p>"_s, 5},
        {"in the name", u"²7²Ann²²<p>x²</p>²-1²now²0²m²²²5²"_s, u"Ann²"_s, u"<p>x²</p>"_s, 5},
    };
    for (const auto& row : rows) {
        const ChatRecord read = ChatRecord::read(row.text);
        EXPECT_EQ(read.senderId, "7") << row.why;
        EXPECT_EQ(read.senderName, row.name) << row.why;
        EXPECT_EQ(read.markup, row.markup) << row.why;
        EXPECT_EQ(read.receiverId, "-1") << row.why;
        EXPECT_EQ(read.type, "m") << row.why;
        EXPECT_EQ(read.timeStamp, row.timeStamp) << row.why;
    }
}

TEST(ChatMarkup, readsWhatOtherClientsWrite)
{
    const auto link = [](const char* address, const char* words) {
        return u"<a href=\"%1\" target=\"_blank\">%2</a>"_s.arg(QLatin1String(address), QLatin1String(words));
    };
    const auto smiley = [](int number) {
        return u"<img source=\"http://h/kestoext/smiley/s%1.png\" float=\"none\"/>"_s.arg(number);
    };
    const struct
    {
        const char* why;
        QString markup, text;
    } rows[] = {
        {"nothing", {}, {}},
        {"paragraphs are lines", u"<p><span>a</span></p><p>b</p>"_s, u"a\nb"_s},
        {"without a paragraph nothing is cut off", u"<span>abc</span>"_s, u"abc"_s},
        {"formats are left out", u"<p><span color=\"#FF0000\">red</span></p>"_s, u"red"_s},
        {"links show where they lead, and what stands between them stays",
         u"<p>see "_s + link("http://a.org/x", "here") + u" or "_s +
             link("https://b.org?a=1&amp;b=2", "there") + u"!</p>"_s,
         u"see a.org/x or b.org?a=1&b=2!"_s},
        {"pictures of smileys", u"<p>hi"_s + smiley(12) + smiley(1) + smiley(13) + u"</p>"_s, u"hi:[;)★"_s},
        {"whatever the path is called",
         u"<p><img src='http://h/smiley/s2.png'/><img id='a' href='/kestoext/smiley/s3.png'/></p>"_s,
         u":):D"_s},
        {"their bare codes", u"<p>smiley/s12 smiley/s8</p>"_s, u":[ :|"_s},
        {"no such smiley", u"<p>smiley/s17 smiley/s</p>"_s, u"smiley/s17 smiley/s"_s},
        {"a tab", u"<p>a<tab/>b</p>"_s, u"a b"_s},
        {"any other element is left out", u"<p>a<script>x</script></p>"_s, u"ax"_s},
        {"what is no markup is shown as it came", u"<p>a<a href=\"http://b"_s, u"<p>a<a href=\"http://b"_s},
    };
    for (const auto& row : rows)
        EXPECT_EQ(convertIntoPlainText(row.markup), row.text) << row.why;
}
