#include "tests/whiteboard/support/boardstory.h"

#include "display/tiledpicture.h"
#include "drawing/ratios.h"
#include "text/markup.h"
#include "whiteboard/shapes/enhancedtext.h"
#include "whiteboard/shapes/textlanguage.h"

#include <QInputMethodEvent>
#include <gmock/gmock.h>

using namespace Qt::StringLiterals;

namespace {

// Two people, and a text box of somebody whose client can make one.
struct Texts : TwoBoards
{
    const QString name = u"9_1"_s;

    void write(const QString& type, const QString& text, QPointF start = {100, 100}, QPointF end = {400, 140})
    {
        ShapeRecord record{.userId = u"9"_s, .parentId = u"content_3"_s, .type = type, .uniqueName = name};
        record.start = pointText(start);
        record.end = pointText(end);
        record.lineSize = 20;
        record.shapeRatios = u"0~&~0~&~0~&~0~&~"_s + text;
        all.write(all.storage.write(record, u"addTimeStamp"_s));
        settle();
    }
    // The first tap selects a rich box, the second one writes.
    void edit(Board& board, QPointF at = {380, 115})
    {
        insist([&] { return board.keyboard.textInput() != nullptr; },
               [&] {
                   board.take(u"select"_s);
                   board.tap(at);
                   settle(); // the release is reported a moment later
                   board.tap(at);
               });
    }
    std::string read(const Board& board) const { return content(board).toStdString(); }
    QString content(const Board& board) const
    {
        const auto shape = board.canvas->shapes().find(name);
        if (!shape)
            return u"no box"_s;
        const QString content = ratios::field(shape->shapeInfo->shapeRatios, 4).toString();
        return shape->shapeInfo->shapeType == "text"_L1 ? text::plainText(text::readOrPlain(content))
                                                        : content;
    }
    void expectAlike()
    {
        settle();
        ann.take(u"select"_s);
        ben.take(u"select"_s);
        ann.keyboard.focus(nullptr);
        ben.keyboard.focus(nullptr);
        settle();
        EXPECT_EQ(ann.shapes().toStdString(), ben.shapes().toStdString());
        EXPECT_TRUE(ann.picture() == ben.picture());
    }
};

} // namespace

STORY(Texts, arriveAsTheyAreWritten)
{
    write(u"text"_s, u"<TextFlow><p><span>5 m</span></p></TextFlow>"_s);
    edit(ann);
    ann.press(Qt::Key_End);
    ann.type(u"² & ~&~ مرحبا <b> 😀"_s);
    settle();
    EXPECT_EQ(read(ben), "5 m² & ~&~ مرحبا <b> 😀");
    expectAlike();
}

TEST_F(Texts, goOnBeingWrittenWhileSomebodyElseWritesThere)
{
    write(u"text"_s, u"<p>one two</p>"_s);
    edit(ann);
    edit(ben);
    ann.press(Qt::Key_End);
    ben.press(Qt::Key_Home);
    for (const QChar letter : u"abc"_s) {
        ann.type(letter);
        settle();
        ben.type(letter.toUpper());
        settle();
    }
    EXPECT_EQ(read(ann), "ABCone twoabc");
    EXPECT_EQ(read(ben), "ABCone twoabc");
    ann.type(u"x"_s); // at the same moment: the server's order decides
    ben.type(u"y"_s);
    settle();
    EXPECT_EQ(read(ann), read(ben));
    EXPECT_NE(ann.keyboard.textInput(), nullptr);
    all.calls.clear();
    settle();
    EXPECT_TRUE(all.calls.empty()) << "nobody answers what he only sees";
    expectAlike();
}

STORY(Texts, areNotToldWhenTheyAreOnlyLookedAt)
{
    write(u"text"_s, u"<p unknown='kept'>one</p>"_s);
    all.calls.clear();
    edit(ann);
    ann.press(Qt::Key_Left);
    settle();
    EXPECT_TRUE(all.calls.empty());
    expectAlike();
}

STORY(Texts, keepTheirKeysFromTheBoard)
{
    write(u"text"_s, u"<p>one</p>"_s);
    ann.draw({{600, 600}, {700, 700}});
    edit(ann);
    ann.press(Qt::Key_End);
    ann.press(Qt::Key_Delete);
    ann.press(Qt::Key_Control);
    EXPECT_TRUE(ann.press(Qt::Key_Z));
    EXPECT_TRUE(ann.press(Qt::Key_D));
    ann.releaseControl();
    EXPECT_FALSE(ann.press(Qt::Key_Back)) << "leaves the class";
    EXPECT_EQ(ann.canvas->shapes().onCanvas().size(), 2u);
    EXPECT_TRUE(ann.press(Qt::Key_Escape));
    EXPECT_EQ(ann.keyboard.textInput(), nullptr);
    ann.type(u"x"_s);
    settle();
    EXPECT_EQ(read(ben), "one");
}

STORY(Texts, disappearWhenTheyAreLeftEmptyAndComeBack)
{
    write(u"text"_s, u"<p>one</p>"_s);
    edit(ann);
    ann.press(Qt::Key_Control);
    ann.press(Qt::Key_A);
    ann.releaseControl();
    ann.press(Qt::Key_Delete);
    all.time.advance(1s);
    EXPECT_TRUE(isSilent || read(ben) == "");
    settle();
    ann.tap({700, 700});
    settle();
    EXPECT_EQ(read(ann), "no box");
    EXPECT_EQ(read(ben), "no box");
    ann.canvas->history().undoOperation();
    settle();
    EXPECT_EQ(read(ben), "one");
    expectAlike();
}

STORY(Texts, comeBackWithAllThatWasWrittenBeforeTheyWereEmptied)
{
    const auto leave = [&] {
        settle();
        ann.tap({900, 700});
        settle();
    };
    for (const QString& type : {u"text"_s, u"textLanguage"_s}) {
        for (const bool isLeftBetween : {true, false}) {
            write(type, type == "text"_L1 ? u"<p>one</p>"_s : u"one~#~n~#~n~#~n"_s);
            edit(ann);
            ann.press(Qt::Key_End);
            ann.type(u" two"_s);
            all.time.advance(300ms);
            if (isLeftBetween) {
                leave();
                edit(ann);
            }
            ann.command(Qt::Key_A);
            ann.press(Qt::Key_Delete);
            leave();
            EXPECT_EQ(read(ben), "no box");
            ann.canvas->history().undoOperation();
            settle();
            EXPECT_THAT(read(ben), testing::StartsWith("one two")) << type.toStdString() << isLeftBetween;
        }
    }
}

STORY(Texts, thatCantBeReadStayWithWhoeverWroteThem)
{
    write(u"text"_s, u"<p>one"_s);
    all.calls.clear();
    edit(ann);
    ann.type(u"x"_s);
    ann.tap({700, 700});
    settle();
    EXPECT_TRUE(all.calls.empty());
    EXPECT_EQ(ratios::field(ann.canvas->shapes().find(name)->shapeInfo->shapeRatios, 4), u"<p>one"_s);
}

// Whoever undoes his own move must not undo what others have written meanwhile.
STORY(Texts, stayAsTheyAreWhenTheirMoveIsTakenBack)
{
    const auto markup = [](const QString& text) {
        return u"<TextFlow><p><span>%1</span></p></TextFlow>"_s.arg(text);
    };
    write(u"text"_s, markup(u"old"_s));
    const QPointF first = ben.canvas->shapes().find(name)->position();
    ann.take(u"select"_s);
    ann.drag({{380, 115}, {390, 115}, {410, 145}});
    settle();
    edit(ben, {400, 145});
    ben.press(Qt::Key_End);
    ben.type(u" and new"_s);
    ben.take(u"select"_s);
    settle();
    for (int i = 0; i < 2; ++i) {
        ann.canvas->history().undoOperation();
        settle();
        EXPECT_EQ(read(ben), "old and new");
        EXPECT_EQ(ben.canvas->shapes().find(name)->position(), first);
        ann.canvas->history().redoOperation();
        settle();
        EXPECT_EQ(read(ben), "old and new");
        EXPECT_EQ(ben.canvas->shapes().find(name)->position(), first + QPointF(30, 30));
    }
    expectAlike();
}

TEST_F(Texts, outliveWhatSomebodyElseWritesIntoThemMeanwhile)
{
    for (const QString& other : {u"<TextFlow><p>"_s, QString(12'000, u'W')}) {
        write(u"text"_s, u"<TextFlow><p><span>mine</span></p></TextFlow>"_s);
        edit(ann);
        ann.press(Qt::Key_End);
        write(u"text"_s,
              other.startsWith(u'W') ? u"<TextFlow><p><span>%1</span></p></TextFlow>"_s.arg(other) : other);
        ann.type(u"!"_s);
        ann.take(u"select"_s);
        settle();
        EXPECT_EQ(read(ben), other.startsWith(u'W') ? other.toStdString() : "mine!");
    }
}

TEST_F(Texts, growWithWhatIsWritten)
{
    write(u"text"_s, u"<p>one</p>"_s);
    const double before = ben.canvas->shapes().find(name)->shapeHeight;
    edit(ann);
    ann.press(Qt::Key_Return);
    ann.type(u"two"_s);
    settle();
    const ShapePtr box = ben.canvas->shapes().find(name);
    EXPECT_GT(box->shapeHeight, before * 1.4);
    EXPECT_EQ(box->position().y() - box->shapeHeight / 2, 100);
    EXPECT_EQ(box->shapeInfo->endPoint->y(), 100 + box->shapeHeight);
    const ShapePtr own = ann.canvas->shapes().find(name);
    EXPECT_NEAR(own->child(u"outerBorder"_s)->bounds().height(), own->shapeHeight, 4);

    write(u"text"_s, u"<p>one</p>"_s, {100, 100}, {2000, 140}); // wider than a board
    const ShapePtr narrow = ben.canvas->shapes().find(name);
    EXPECT_EQ(narrow->position().x() - narrow->shapeWidth / 2, 100);
    expectAlike();
}

TEST_F(Texts, growWithLettersThatAreComposed)
{
    write(u"text"_s, u"<p>one</p>"_s, {100, 100}, {200, 140});
    edit(ann, {150, 115});
    const auto height = [&] { return ann.canvas->shapes().find(name)->shapeHeight; };
    const auto compose = [&](const QString& letters, const QString& written) {
        QInputMethodEvent event(letters, {});
        event.setCommitString(written);
        ann.keyboard.textInput()->inputMethod(event);
    };
    const double line = height();
    all.calls.clear();
    compose(u"ni hao wo shi"_s, {});
    EXPECT_GT(height(), line);
    settle();
    EXPECT_TRUE(all.calls.empty());
    compose({}, {});
    EXPECT_EQ(height(), line);
    expectAlike();
}

STORY(Texts, areMovedByADragAlsoWhenSelected)
{
    write(u"text"_s, u"<p>one</p>"_s);
    ann.take(u"select"_s);
    ann.tap({380, 115});
    settle();
    ann.drag({{380, 115}, {400, 200}, {480, 215}});
    settle();
    EXPECT_EQ(ben.canvas->shapes().find(name)->shapeInfo->startPoint->x(), 200);
    EXPECT_EQ(read(ben), "one");
    expectAlike();
}

STORY(Texts, keepTheMarginsThatAnotherClientGaveThem)
{
    write(u"text"_s, u"<TextFlow xmlns='urn:text' paddingTop='4'><p>one</p></TextFlow>"_s);
    edit(ann);
    ann.press(Qt::Key_End);
    ann.type(u"two"_s);
    settle();
    EXPECT_EQ(read(ben), "onetwo");
    EXPECT_THAT(ben.shapes().toStdString(), testing::HasSubstr("xmlns=\"urn:text\" paddingTop=\"4\">"));
    expectAlike();
}

STORY(Texts, takeFormatsFromKeys)
{
    write(u"text"_s, u"<p>one</p>"_s);
    edit(ann);
    ann.press(Qt::Key_End);
    const auto held = [&](int key, Qt::KeyboardModifiers modifiers) {
        ann.keyboard.press(key, {}, modifiers);
    };
    held(Qt::Key_B, Qt::ControlModifier);
    ann.type(u"two"_s);
    held(Qt::Key_B, Qt::ControlModifier | Qt::ShiftModifier);
    held(Qt::Key_U, Qt::ControlModifier | Qt::ShiftModifier);
    held(Qt::Key_BracketRight, Qt::ControlModifier);
    ann.type(u"3"_s);
    settle();
    const auto flow = text::read(ratios::field(ben.canvas->shapes().find(name)->shapeInfo->shapeRatios, 4));
    ASSERT_TRUE(flow);
    const text::Paragraph& spans = flow->paragraphs.front();
    ASSERT_EQ(spans.size(), 3u);
    EXPECT_EQ(spans[1].text, u"twoβ"_s);
    EXPECT_EQ(spans[1].format.bold, true);
    EXPECT_EQ(spans[2].format.underline, true);
    EXPECT_EQ(spans[2].format.size, 21);
    expectAlike();
}

// Elsewhere a shape of somebody else is brought into view.
STORY(Texts, stayInViewWhileTheyAreWritten)
{
    write(u"text"_s, u"<p>one two</p>"_s);
    edit(ann);
    ben.draw({{1400, 1400}, {1450, 1450}});
    settle();
    EXPECT_EQ(ann.view.scrollPosition, QPointF());
    ann.press(Qt::Key_Escape);
    ben.draw({{1400, 1400}, {1450, 1450}});
    const bool wasSilent = isSilent;
    settle();
    EXPECT_TRUE(wasSilent || ann.view.scrollPosition != QPointF());
}

STORY(Texts, areMarkedByTheHighlighterAndNotBeyond)
{
    write(u"text"_s, u"<p>one two</p>"_s);
    edit(ann);
    const auto box = std::dynamic_pointer_cast<EnhancedText>(ann.canvas->shapes().find(name));
    const auto spans = [&] { return text::read(box->TextData())->paragraphs.front(); };
    const auto marked = [](const text::Span& span) {
        return span.format.background && span.format.background->colour == 0x00FF66;
    };
    box->updateFormatting(u"highlighter"_s, true);
    const QPointF start(112, 120), end(152, 120); // over "one"
    ann.drag({start, (start + end) / 2, end});
    ASSERT_GE(spans().size(), 2u);
    EXPECT_TRUE(marked(spans()[0]));
    EXPECT_TRUE(spans()[0].text.startsWith(u"one"_s));
    EXPECT_FALSE(marked(spans()[1]));
    ann.type(u"!"_s);
    EXPECT_FALSE(marked(spans()[1]));
    EXPECT_TRUE(spans()[1].text.startsWith(u'!'));

    box->insertSpecialSymbol(u"221A"_s);
    settle();
    EXPECT_THAT(read(ben), testing::HasSubstr("!√"));
}

STORY(Texts, turnTheirDirectionTogether)
{
    write(u"text"_s, u"<p>one</p>"_s);
    ann.canvas->shapeContext().changeWrittingDirection = [&](const QString& direction) {
        ann.canvas->shapeContext().WritingDirection = direction;
        ann.canvas->shapeContext().events.raise<DirectionChanged>();
    };
    edit(ann);
    ann.press(Qt::Key_F3);
    ann.type(u"x"_s);
    settle();
    EXPECT_TRUE(
        text::read(ratios::field(ben.canvas->shapes().find(name)->shapeInfo->shapeRatios, 4))->rightToLeft);
}

TEST_F(Texts, ofThePlainKindAreWrittenAtOnce)
{
    write(u"textLanguage"_s, u"one~#~n~#~n~#~n"_s);
    ann.take(u"select"_s);
    ann.tap({300, 110});
    ann.press(Qt::Key_End);
    ann.type(u" m²~#~"_s);
    ann.press(Qt::Key_Control);
    ann.press(Qt::Key_B);
    ann.releaseControl();
    settle();
    EXPECT_EQ(read(ben), "one m^2∼#~~#~b~#~n~#~n");
    EXPECT_EQ(read(ann), read(ben));
    ann.type(u"!"_s);
    ann.press(Qt::Key_Escape);
    ann.type(u"?"_s);
    settle();
    EXPECT_THAT(read(ben), testing::StartsWith("one m^2∼#~!"));
    expectAlike();
}

// What would part the record is written with signs that look alike.
TEST_F(Texts, ofThePlainKindShowTheirWriterWhatTheOthersRead)
{
    write(u"textLanguage"_s, u"x~#~n~#~n~#~n"_s);
    edit(ann);
    const auto open = [&] { return std::make_unique<display::TiledPicture>(ann.canvas, [] {}); };
    const auto look = [](display::TiledPicture& screen) {
        screen.update({0, 0, 256, 256});
        return screen.tile({0, 0}).copy();
    };
    auto screen = open();
    ann.type(u"²"_s);
    look(*screen);
    settle();
    EXPECT_EQ(read(ben), "x^2~#~n~#~n~#~n");
    const QImage shown = look(*screen);
    screen.reset();
    screen = open();
    EXPECT_TRUE(shown == look(*screen));
}

TEST_F(Texts, ofThePlainKindAreMovedByTheirSquareAndDeletedWhenLeftEmpty)
{
    write(u"textLanguage"_s, u"one~#~n~#~n~#~n"_s);
    ann.take(u"select"_s);
    ann.tap({300, 110});
    ann.drag({{390, 90}, {420, 120}, {440, 140}});
    settle();
    EXPECT_EQ(*ben.canvas->shapes().find(name)->shapeInfo->startPoint, QPointF(150, 150));
    for (int i = 0; i < 3; ++i)
        ann.press(Qt::Key_Backspace);
    settle();
    ann.tap({900, 700});
    settle();
    EXPECT_EQ(read(ann), "no box");
    EXPECT_EQ(read(ben), "no box");
}

// Plain boxes tell what was written after a moment without a key, and go a moment after they were left empty.
STORY(Texts, ofThePlainKindAreWholeForTheOthersWhenTheTabIsLeftAtOnce)
{
    write(u"textLanguage"_s, u"one~#~n~#~n~#~n"_s);
    ann.take(u"select"_s);
    ann.tap({300, 110});
    ann.press(Qt::Key_End);
    ann.type(u" two"_s);
    ann.open(4);
    settle();
    EXPECT_THAT(read(ben), testing::StartsWith("one two"));

    ann.open(3);
    settle();
    ann.tap({300, 110});
    ann.command(Qt::Key_A);
    ann.press(Qt::Key_Delete);
    settle();
    ann.open(4);
    settle();
    EXPECT_EQ(read(ben), "no box");
}

STORY(Texts, areDeletedByTheToolForIt)
{
    for (const QString& type : {u"text"_s, u"textLanguage"_s, u"text"_s}) {
        write(type, u"one"_s);
        ann.take(u"del"_s);
        ann.tap({300, 110});
        settle();
        EXPECT_EQ(read(ann), "no box") << type.toStdString() << all.calls.size();
        EXPECT_EQ(read(ben), "no box") << type.toStdString();
        ann.canvas->history().undoOperation();
        settle();
        EXPECT_THAT(read(ben), testing::StartsWith("one")) << type.toStdString();
        ann.tap({300, 110});
        settle();
    }
}

STORY(Texts, ofThePlainKindAreNeverSelectedWithoutShowingIt)
{
    write(u"textLanguage"_s, u"one~#~n~#~n~#~n"_s);
    ann.take(u"select"_s);
    ann.drag({{50, 50}, {300, 100}, {500, 200}}); // a frame around it
    ann.press(Qt::Key_Delete);
    ann.tap({300, 110});
    settle();
    ann.tap({900, 700});
    settle();
    ann.press(Qt::Key_Delete);
    settle();
    EXPECT_EQ(read(ben), "one~#~n~#~n~#~n");
}

STORY(Texts, ofThePlainKindLetGoOfWhoMayNotWriteAnyMore)
{
    write(u"textLanguage"_s, u"one~#~n~#~n~#~n"_s);
    ann.take(u"select"_s);
    ann.tap({300, 110});
    const ShapePtr box = ann.canvas->shapes().find(name);
    ASSERT_TRUE(box->child(u"dragger"_s)->isVisible() && ann.keyboard.textInput());
    ann.host.mayWrite = false;
    ann.take(u"select"_s);
    EXPECT_FALSE(box->child(u"dragger"_s)->isVisible() || ann.keyboard.focused());
}

TEST_F(Texts, reachTheOthersThoughTheirWriterMayNotGoOn)
{
    for (const QString& type : {u"text"_s, u"textLanguage"_s}) {
        write(type, type == "text"_L1 ? u"<p>one</p>"_s : u"one~#~n~#~n~#~n"_s);
        edit(ann);
        ann.press(Qt::Key_End);
        ann.type(u" two"_s);
        ann.host.mayWrite = false;
        ann.take(u"select"_s);
        ann.type(u" three"_s);
        settle();
        EXPECT_THAT(read(ben), testing::AnyOf("one two", "one two~#~n~#~n~#~n"));
        expectAlike();
        ann.host.mayWrite = true;
    }
}

STORY(Texts, ofThePlainKindAreNoLongerBoldAfterTheSecondKey)
{
    write(u"textLanguage"_s, u"x~#~n~#~n~#~n"_s);
    ann.take(u"select"_s);
    ann.tap({300, 110});
    ann.press(Qt::Key_Backspace);
    ann.command(Qt::Key_B);
    ann.command(Qt::Key_B);
    ann.type(u"y"_s);
    settle();
    EXPECT_EQ(read(ben), "y~#~n~#~n~#~n");
}

STORY(Texts, belongToWhoMayWrite)
{
    for (const QString& type : {u"text"_s, u"textLanguage"_s}) {
        write(type, u"one"_s);
        all.calls.clear();
        ben.host.mayWrite = false;
        edit(ben, {300, 110});
        ben.type(u"x"_s);
        ben.drag({{390, 90}, {500, 500}});
        ben.take(u"del"_s);
        ben.tap({300, 110});
        settle();
        EXPECT_TRUE(all.calls.empty()) << type.toStdString();
        ben.host.mayWrite = true;
    }
}
