/*
 * Drives an Editor as a keyboard, a clipboard and an input method would, and compares the flow
 * that its Document then gives back. The fixture holds one document and one editor on it; a test
 * loads markup, selects by position, acts, and reads the result as plain text or as spans with
 * signs for their formats. Positions count UTF-16 units, and the end of a paragraph counts as one.
 * The tests of Document at the end check, mostly without an editor, that a flow survives being
 * laid out, written and read, and how wrapping and missing fonts affect the layout.
 */
#include "text/editor.h"
#include "text/markup.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QInputMethodEvent>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace text;

namespace {

struct Writing : testing::Test
{
    Document document;
    // The editor is built on the document, so it has to be declared after it: members are made in
    // this order and destroyed in the reverse one.
    Editor editor{document};

    void start(const QString& markup) { document.setFlow(readOrPlain(markup)); }
    bool key(int key, Qt::KeyboardModifiers held = {}) { return editor.press(key, {}, held); }
    // Sends one press for each UTF-16 unit, with the capital's code as the key, and expects the
    // editor to take it. A letter outside the basic plane would arrive as two halves.
    void type(const QString& text)
    {
        for (const QChar letter : text)
            EXPECT_TRUE(editor.press(letter.toUpper().unicode(), letter, {}));
    }
    std::string written() const { return plainText(document.flow()).toStdString(); }
    // Each span with the signs of its formats: "*" bold, "/" italic, "_" underline, "^" superscript.
    std::string looks() const
    {
        QString all;
        for (const Paragraph& paragraph : document.flow().paragraphs) {
            for (const Span& span : paragraph) {
                const Format& format = span.format;
                all += u'[' + QString(format.bold.value_or(false) ? u"*"_s : u""_s) +
                       (format.italic.value_or(false) ? u"/"_s : u""_s) +
                       (format.underline.value_or(false) ? u"_"_s : u""_s) +
                       (format.baseline == Format::Superscript ? u"^"_s : u""_s) + span.text + u']';
            }
        }
        return all.toStdString();
    }
};

} // namespace

TEST_F(Writing, takesTheKeysOfATextField)
{
    type(u"one two"_s);
    // Ctrl+Left goes from 7 to 4, before "two". Backspace takes the blank at 3, and the new text
    // lands between the words.
    key(Qt::Key_Left, Qt::ControlModifier);
    key(Qt::Key_Backspace);
    type(u", "_s);
    EXPECT_EQ(written(), "one, two");
    key(Qt::Key_End);
    key(Qt::Key_Return);
    type(u"x²"_s);
    key(Qt::Key_Return, Qt::ShiftModifier);
    key(Qt::Key_Tab);
    EXPECT_EQ(written(), "one, two\nx²\n\t");
    // Shift+End selects up to the end of the first line but not its break, so deleting leaves an
    // empty line and does not join it with the next.
    key(Qt::Key_Home, Qt::ControlModifier);
    key(Qt::Key_End, Qt::ShiftModifier);
    key(Qt::Key_Delete);
    EXPECT_EQ(written(), "\nx²\n\t");
    key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(written(), "one, two\nx²\n\t");
    key(Qt::Key_Y, Qt::ControlModifier);
    EXPECT_EQ(written(), "\nx²\n\t");
    type(u"one"_s);
    key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(written(), "\nx²\n\t"); // all that was typed in one go

    // A press with Alt that brings a text is written, while one with Ctrl is not, even though it
    // has a text too. False means that the editor has not taken the key.
    EXPECT_TRUE(editor.press(Qt::Key_twosuperior, u"²"_s, Qt::AltModifier)); // of a third level
    EXPECT_FALSE(editor.press(Qt::Key_D, u"d"_s, Qt::ControlModifier));
    EXPECT_FALSE(key(Qt::Key_Escape));
    EXPECT_FALSE(key(Qt::Key_Back));
}

TEST_F(Writing, movesTextThroughTheClipboard)
{
    start(u"<p>one <span fontWeight='bold'>two</span></p>"_s);
    // Positions 4 to 7 are the word "two", across the border of a span. The blank before it stays,
    // hence the one at the end of the result.
    editor.select(4, 7);
    key(Qt::Key_X, Qt::ControlModifier);
    EXPECT_EQ(QGuiApplication::clipboard()->text(), u"two"_s);
    editor.select(0, 0);
    key(Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(written(), "twoone ");
}

TEST_F(Writing, formatsWhatIsSelectedOrWrittenNext)
{
    start(u"<p>one two</p>"_s);
    editor.select(4, 7);
    editor.apply({.bold = true});
    EXPECT_EQ(looks(), "[one ][*two]");
    EXPECT_EQ(editor.format().bold, true);
    // "one " has no bold and "two" has, so a selection over both has no common answer and gives
    // nullopt.
    editor.select(0, 7);
    EXPECT_EQ(editor.format().bold, std::nullopt);
    // Nothing is selected here, so the format waits for the next letters. Both of them get it, and
    // the blank after them keeps its own looks.
    editor.select(3, 3);
    editor.apply({.baseline = Format::Superscript});
    type(u"st"_s);
    EXPECT_EQ(looks(), "[one][^st][ ][*two]");

    // The selection holds several looks. What is written after the deletion takes those of its
    // first letter: italic by now, but neither superscript nor bold.
    editor.select(0, editor.length());
    editor.apply({.italic = true});
    key(Qt::Key_Delete);
    type(u"new"_s); // looks like the beginning of what was there
    EXPECT_EQ(looks(), "[/new]");
}

// Whichever way letters come, they look like those that they replace, and on a line without any like those
// that were there.
TEST_F(Writing, goesOnInTheLooksOfWhatWasThere)
{
    // One event of an input method: the first text is still being composed, the second is final.
    // Either may be empty.
    const auto compose = [this](const QString& letters, const QString& written) {
        QInputMethodEvent event(letters, {});
        event.setCommitString(written);
        editor.inputMethod(event);
    };
    // Each row selects from anchor to position, acts, and names the looks expected. In the first,
    // 2 to 3 is just the break between "ab" and "cd", so the letter joins the lines. Where "ni"
    // becomes one sign, two events follow each other, and the bold of the replaced "cd" has to
    // last until the second. In the last, 0 to 3 covers an empty line, its break and "cd"; the
    // empty line has to remember the bold although it has no letter to carry it.
    const struct
    {
        QString before;
        int anchor, position;
        std::function<void()> act;
        std::string after;
    } rows[] = {
        {u"<p><span fontWeight='bold'>ab</span></p><p><span fontWeight='bold'>cd</span></p>"_s, 2, 3,
         [&] { type(u"x"_s); }, "[*abxcd]"}, // over the end of a line
        {u"<p>ab<span fontWeight='bold'>cd</span></p>"_s, 2, 4, [&] { compose({}, u"x"_s); }, "[ab][*x]"},
        {u"<p>ab<span fontWeight='bold'>cd</span></p>"_s, 2, 4,
         [&] {
             compose(u"ni"_s, {});
             compose({}, u"你"_s);
         },
         "[ab][*你]"},
        {u"<p>ab</p>"_s, 1, 1,
         [&] {
             editor.apply({.bold = true});
             compose({}, u"x"_s);
         },
         "[a][*x][b]"},
        {u"<p>ab</p>"_s, 0, 2,
         [&] {
             editor.apply({.bold = true});
             editor.cut();
             type(u"x"_s);
         },
         "[*x]"},
        {u"<p>ab</p><p>cd</p>"_s, 0, 2,
         [&] {
             editor.apply({.bold = true});
             key(Qt::Key_Delete);
             type(u"x"_s);
         },
         "[*x][cd]"},
        {u"<p></p><p>cd</p>"_s, 0, 3,
         [&] {
             editor.apply({.bold = true});
             EXPECT_EQ(editor.format(0, 1).bold, true);
             editor.select(0, 0);
             type(u"x"_s);
         },
         "[*x][*cd]"},
    };
    // All rows share one editor, so a format left waiting by one row must not show in the next.
    for (const auto& row : rows) {
        start(row.before);
        editor.select(row.anchor, row.position);
        row.act();
        EXPECT_EQ(looks(), row.after) << row.before.toStdString();
    }
}

TEST_F(Writing, takesBackEachActAtOnce)
{
    const struct
    {
        int anchor, position;
        std::function<void()> act;
        std::string after;
    } rows[] = {{3, 5, [&] { key(Qt::Key_Delete); }, "[ab][]"},
                {3, 5, [&] { editor.cut(); }, "[ab][]"},
                {0, 5, [&] { editor.apply({.bold = true}); }, "[*ab][*cd]"}};
    // One undo has to bring back everything, also where bold has changed two paragraphs, and one
    // redo has to repeat it. An empty paragraph still gives a span without text, which is why
    // deleting "cd" leaves "[]".
    for (const auto& row : rows) {
        start(u"<p>ab</p><p>cd</p>"_s);
        editor.select(row.anchor, row.position);
        row.act();
        EXPECT_EQ(looks(), row.after);
        key(Qt::Key_Z, Qt::ControlModifier);
        EXPECT_EQ(looks(), "[ab][cd]");
        key(Qt::Key_Y, Qt::ControlModifier);
        EXPECT_EQ(looks(), row.after);
    }
}

// As high as its letters at least. How much higher depends on the fonts of the machine: Qt takes another one
// where there are no letters.
TEST_F(Writing, showsItsCaretWhereNothingIsWritten)
{
    // A document without height counts as 0, which fails the lower bounds below.
    const auto height = [this] { return document.size().height() > 0 ? editor.caret(0).height() : 0; };
    start(u"<TextFlow fontSize='40'><p>a</p></TextFlow>"_s);
    editor.select(1, 1);
    key(Qt::Key_Backspace);
    EXPECT_GE(height(), 40);
    editor.apply({.bold = true});
    EXPECT_GE(height(), 40);
    // The empty line has to take the new size. A caret that kept the earlier 40 would fail the
    // upper bound.
    editor.follow(*read(u"<TextFlow fontSize='20'><p></p></TextFlow>"_s));
    EXPECT_LT(height(), 40);
    EXPECT_GE(height(), 20);
}

TEST_F(Writing, neverWritesOnALinkOrAPicture)
{
    start(u"<p><img source='a.png'/></p>"_s);
    // End puts the caret behind the picture. Tab, line break and letter must then share one new
    // span in the same paragraph, since Shift+Return does not begin another.
    key(Qt::Key_End);
    key(Qt::Key_Tab);
    key(Qt::Key_Return, Qt::ShiftModifier);
    type(u"x"_s);
    const Flow flow = document.flow();
    ASSERT_EQ(flow.paragraphs.front().size(), 2u);
    EXPECT_EQ(flow.paragraphs.front()[0].picture, u"a.png"_s);
    EXPECT_EQ(flow.paragraphs.front()[1].text, u"\t\nx"_s);
}

TEST_F(Writing, composesLettersBeforeTheyAreWritten)
{
    start(u"<p>ab</p>"_s);
    editor.select(1, 1);
    // Composed letters are shown but do not belong to the flow. Meanwhile shownCaret() gives a
    // number below -1 instead of a position.
    editor.inputMethod(QInputMethodEvent(u"ni"_s, {}));
    EXPECT_EQ(written(), "ab");
    EXPECT_LT(editor.shownCaret(), -1);
    QInputMethodEvent event;
    event.setCommitString(u"你"_s);
    editor.inputMethod(event);
    EXPECT_EQ(written(), "a你b");
    EXPECT_EQ(editor.shownCaret(), 2);
    // Replaces one letter starting one before the caret: the caret is at 2, so this is the letter
    // at 1.
    event.setCommitString(u"好"_s, -1, 1); // a keyboard that corrects the last letter
    editor.inputMethod(event);
    EXPECT_EQ(written(), "a好b");
    EXPECT_EQ(editor.inputMethodQuery(Qt::ImSurroundingText, {}), u"a好b"_s);
    // Reaches far beyond the text on both sides, so start and length have to be limited to what is
    // there.
    event.setCommitString({}, -1000, 1 << 30);
    editor.inputMethod(event);
    EXPECT_EQ(written(), "");
}

TEST_F(Writing, keepsCaretAndComposedLettersWhileSomebodyElseWrites)
{
    start(u"<p>one</p><p>three</p>"_s);
    // "three" begins at 4, so this selects "re". The other writer puts "two" and a break before
    // it, four positions, which moves the selection to 10 and 12.
    editor.select(6, 8);
    editor.follow(*read(u"<p>one</p><p>two</p><p><span fontWeight='bold'>three</span></p>"_s));
    EXPECT_EQ(written(), "one\ntwo\nthree");
    EXPECT_EQ(looks(), "[one][two][*three]");
    EXPECT_EQ(editor.anchor(), 10);
    EXPECT_EQ(editor.position(), 12);
    // What somebody else wrote must not be taken back by this editor's undo.
    EXPECT_FALSE(document.text().isUndoAvailable());

    editor.select(5, 5); // between "t" and "w", with changes on both sides
    // The five characters of ", and" come before the caret and move it from 5 to 10; what is added
    // to the last line does not count.
    editor.follow(*read(u"<p>one, and</p><p>two</p><p>three and four</p>"_s));
    EXPECT_EQ(editor.position(), 10);
    editor.follow(*read(u"<p>one</p><p>two</p><p><span fontWeight='bold'>three</span></p>"_s));

    const Flow lines = *read(u"<p>one</p><p><span fontWeight='bold'></span></p><p>three</p>"_s);
    editor.follow(lines);
    EXPECT_EQ(looks(), "[one][*][three]"); // the empty line is as high as for the others
    editor.follow(*read(u"<p>one</p><p>two</p><p>three</p>"_s));

    // Position 8 is the start of "three". When "two" shrinks to "2" this start moves to 6, and the
    // letters being composed have to be written there.
    editor.select(8, 8);
    editor.inputMethod(QInputMethodEvent(u"ni"_s, {}));
    editor.follow(*read(u"<p>one</p><p>2</p><p>three</p>"_s));
    QInputMethodEvent event;
    event.setCommitString(u"你"_s);
    editor.inputMethod(event);
    EXPECT_EQ(written(), "one\n2\n你three");
}

TEST(Document, bringsBackItsFlow)
{
    const QString markup =
        u"<TextFlow fontFamily='Arial' fontSize='20' direction='rtl' lineBreak='explicit' paddingTop='5'>"
        "<p>m&#178;<span color='#00ff66' backgroundColor='#00ff66' "
        "backgroundAlpha='0.5'>a<br/>b<tab/></span></p>"
        "<p><span fontSize='12.5' baselineShift='subscript'></span></p>"
        "<p><a href='http://x.org'>here</a><img source='a.png'/></p></TextFlow>"_s;
    // The checks on this first pass are needed because something lost here would be missing from
    // both flows compared below. The picture adds nothing to the plain text.
    const Flow once = Document(*read(markup)).flow();
    EXPECT_EQ(plainText(once), u"m²a\nb\t\n\nhere"_s);
    EXPECT_EQ(once.paragraphs[1].front().format.size, 12.5);
    EXPECT_EQ(once.paragraphs[2].front().link, u"http://x.org"_s);
    const Flow again = Document(*read(write(once))).flow();
    EXPECT_EQ(again, once) << write(again).toStdString() << '\n' << write(once).toStdString();
}

TEST(Document, wrapsAtItsWidthOrGrowsWithItsText)
{
    Document document(readOrPlain(u"one two three four five six seven eight nine ten"_s));
    document.setWidth(100);
    EXPECT_EQ(document.size().width(), 100);
    const double wrapped = document.size().height();
    document.setWraps(false);
    EXPECT_GT(document.size().width(), 200);
    // Less than half the height means that the text took more than two lines' worth at a width of
    // 100.
    EXPECT_LT(document.size().height(), wrapped / 2);
}

// Qt would open every font for them, again in each size, and stop the client meanwhile.
TEST(Document, looksForNoFontWhereNoneCanWriteTheLetters)
{
    // A message handler is a plain function pointer, so the lambda can capture nothing and counts
    // in a static. That outlives the test, hence the reset for a repeated run.
    static int refused;
    refused = 0;
    const auto before = qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& text) {
        refused += text.contains(u"OpenType support missing"_s);
    });
    const QString words = u"a ދިވެހި 1, (b) މި"_s;
    Document document({.paragraphs = {{{words, {}, {}, {}}}}, .format = {.size = 23}});
    EXPECT_GT(document.size().height(), 23);
    Editor editor(document);
    editor.select(0, 0);
    editor.insert(u"ދި"_s);
    EXPECT_GT(document.size().height(), 23);
    // The handler goes back before the counting is judged, so that later tests do not add to it.
    qInstallMessageHandler(before);
    EXPECT_LT(refused, 5);
    EXPECT_EQ(plainText(document.flow()), u"ދި"_s + words);
    // The inserted letters must join the span that was there, without a format that would split
    // them off.
    EXPECT_EQ(document.flow().paragraphs.front().size(), 1);
}
