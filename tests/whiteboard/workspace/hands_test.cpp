// What others do while a hand is at work, and what undo takes back of it afterwards.

#include "tests/whiteboard/support/boardstory.h"

#include "drawing/ratios.h"
#include "whiteboard/shapes/textlanguage.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::StartsWith;
using testing::UnorderedElementsAreArray;

namespace {

// Plays what two users, ann and ben, do to the same shapes, with records from a third hand put in
// by store(). A story lays shapes down, lets a finger or a key of one board work while somebody
// else changes the same shape, and then often undoes and redoes. What one board does reaches the
// other with settle(), so a check before it shows what a board knows by itself. places(), names()
// and text() read Ben's board, so a deed of Ann's counts there only once it has reached him.
struct Hands : TwoBoards
{
    // As somebody else's client writes it.
    ShapeRecord store(const QString& type, const QString& name, QPointF start, QPointF end,
                      const QString& text = {}, const QString& group = u"noGroup"_s)
    {
        ShapeRecord record{.userId = u"9"_s, .parentId = u"content_3"_s, .type = type, .uniqueName = name};
        record.start = pointText(start);
        record.end = pointText(end);
        // The ratios are reckoned as for a rectangle, whatever the type, and the text follows
        // behind one more mark; text() finds it there as field 4. For hl and eraser the same place
        // holds the points of the stroke.
        record.shapeRatios =
            ratios::generate(u"rectangle"_s, start, end, {{1600, 1600}}) + ratios::mark + text;
        record.lineSize = 20;
        record.groupName = group;
        all.write(all.storage.write(record, u"addTimeStamp"_s));
        // The clock moves on after each record, so that records stored one after another don't
        // share a moment.
        all.time.advance(100ms);
        return record;
    }
    void storeSquares()
    {
        // Squares of 100 with gaps of 100: 9_1 is 100:100 200:200, 9_2 is 300:100 400:200 and 9_3
        // is 500:100 600:200.
        for (int i = 0; i < 3; ++i)
            store(u"rectangle"_s, u"9_%1"_s.arg(i + 1), {100 + 200.0 * i, 100}, {200 + 200.0 * i, 200});
    }
    void storeGroup()
    {
        // The members are placed from the centre of the group, here 500:400. So 9_2 shows at
        // 310:310 410:390 and 9_3 at 590:410 690:490, which is where they must be once the group
        // is dissolved.
        store(u"group"_s, u"9_1"_s, {300, 300}, {700, 500});
        store(u"rectangle"_s, u"9_2"_s, {-190, -90}, {-90, -10}, {}, u"9_1"_s);
        store(u"rectangle"_s, u"9_3"_s, {90, 10}, {190, 90}, {}, u"9_1"_s);
    }
    // Everybody sees the same, and so does who comes now.
    void expectAlike()
    {
        settle();
        for (Board* board : {&ann, &ben}) {
            // A selection or an open caret would show on one board and not on a fresh one, so both
            // lay their work down first. Whoever goes on with another tool afterwards has to take
            // it again.
            board->take(u"select"_s);
            board->keyboard.focus(nullptr);
        }
        settle();
        // This board has seen none of the steps and knows only what is stored. A shape that is
        // displaced on one screen without a record of it therefore differs from this one.
        Board late(all, u"3"_s);
        settle();
        for (Board* board : {&ann, &ben}) {
            EXPECT_EQ(board->shapes().toStdString(), late.shapes().toStdString());
            EXPECT_TRUE(board->picture() == late.picture());
        }
    }
    std::vector<std::string> places() const // of all boxes, as Ben sees them
    {
        std::vector<std::string> found;
        // The lowest shape comes first, so ElementsAre on the result checks the order of the
        // layers as well.
        for (const ShapePtr& shape : ben.canvas->shapes().onCanvas()) {
            const ShapeObjectInfo& info = *shape->shapeInfo;
            found.push_back((pointText(*info.startPoint) + u' ' + pointText(*info.endPoint)).toStdString());
        }
        return found;
    }
    std::vector<std::string> names() const
    {
        std::vector<std::string> found;
        for (const ShapePtr& shape : ben.canvas->shapes().onCanvas())
            found.push_back(shape->name().toStdString());
        return found;
    }
    std::string text(const QString& name) const
    {
        const ShapePtr shape = ben.canvas->shapes().find(name);
        // The words "no box" keep a missing shape apart from a box whose text is empty.
        return shape ? ratios::field(shape->shapeInfo->shapeRatios, 4).toString().toStdString() : "no box";
    }
};

} // namespace

TEST_F(Hands, keepWhatTheyDragWhateverOthersDoToIt)
{
    // Ann's finger goes from 110:110 to 210:210, so all she holds moves by 100:100. Ben's own move
    // of 200 downwards is lost under hers, a deleted square stays away, and the enlarged one,
    // 100:100 300:300, keeps its new size and ends at 200:200 400:400.
    const struct
    {
        std::string deed;
        std::vector<std::string> ends;
    } rows[] = {
        {"move", {"200:200 300:300", "400:200 500:300", "600:200 700:300"}},
        {"delete", {"400:200 500:300", "600:200 700:300"}},
        {"enlarge", {"200:200 400:400", "400:200 500:300", "600:200 700:300"}},
    };
    for (const auto& [deed, ends] : rows) {
        SCOPED_TRACE(deed);
        // Storing under the same names puts the squares back where they were, also the one deleted
        // in the round before.
        storeSquares();
        ann.take(u"select"_s);
        // The frame encloses all three squares, so the next press on one of them drags them
        // together.
        ann.drag({{50, 50}, {650, 250}});
        ASSERT_EQ(ann.canvas->selection().names().size(), 3);
        ann.finger.press({110, 110}, true);
        ann.finger.move({150, 150}, true);
        if (deed == "move") {
            ben.take(u"select"_s);
            ben.drag({{150, 150}, {150, 160}, {150, 350}});
        } else if (deed == "delete") {
            ben.take(u"del"_s);
            ben.tap({150, 150});
        } else {
            store(u"rectangle"_s, u"9_1"_s, {100, 100}, {300, 300});
        }
        settle();
        // position() is the centre: 150:150 plus the 40:40 that the finger has gone so far. It
        // holds in all three rounds, so neither the deletion nor the new size touches the square
        // before the finger lets go.
        EXPECT_EQ(ann.canvas->shapes().find(u"9_1"_s)->position(), QPointF(190, 190)) << "the finger has it";
        ann.finger.move({210, 210}, true);
        ann.finger.release({210, 210}, true);
        settle();
        EXPECT_THAT(places(), UnorderedElementsAreArray(ends));
        expectAlike();
        ann.canvas->history().undoOperation();
        settle();
        // Only the two squares that nobody else touched are named, since what becomes of 9_1
        // differs from round to round.
        EXPECT_THAT(places(), IsSupersetOf({"300:100 400:200", "500:100 600:200"}));
        expectAlike();
    }
}

TEST_F(Hands, leaveNothingDisplacedThatNobodyHearsOf)
{
    storeSquares();
    ann.take(u"select"_s);
    ann.drag({{110, 110}, {111, 111}}); // a tap that slips
    expectAlike();
    ann.drag({{50, 50}, {650, 250}});
    // The same slip of a pixel, now with three squares selected. If Ann's board kept the pixel to
    // itself, it would differ from the late one.
    ann.drag({{110, 110}, {111, 109}});
    expectAlike();

    ann.drag({{50, 50}, {650, 250}}); // the other hand takes an older step back
    ann.finger.press({110, 110}, true);
    ann.finger.move({190, 190}, true);
    // The undo comes while the finger is still down. The later move to 290:290 must not carry the
    // squares along any more, so they are expected at their stored places and not 180 further on.
    ann.canvas->history().undoOperation();
    ann.finger.move({290, 290}, true);
    ann.finger.release({290, 290}, true);
    expectAlike();
    EXPECT_THAT(places(), ElementsAre("100:100 200:200", "300:100 400:200", "500:100 600:200"));

    // The names 9_1 to 9_3 are used again, so the group and its members take the place of the
    // squares.
    storeGroup();
    ann.finger.press({350, 350}, true);
    ann.finger.move({400, 450}, true);
    // The group vanishes under the finger after it has gone 50:100. Its members stay where the
    // stored group had them, and the release must not add the way of the finger.
    dissolve(all, *ben.canvas->shapes().find(u"9_1"_s));
    settle();
    ann.finger.release({400, 450}, true);
    expectAlike();
    EXPECT_THAT(places(), ElementsAre("310:310 410:390", "590:410 690:490"));
}

STORY(Hands, pasteWhileTheyDraw)
{
    ann.draw({{50, 50}, {90, 90}});
    // Copying takes what is selected, so the story goes on only with a selection; the tap is
    // handed over together with the condition that it has to fulfil.
    insist([&] { return !ann.canvas->selection().names().isEmpty(); },
           [&] {
               ann.take(u"select"_s);
               ann.tap({51, 51});
               settle();
           });
    ann.command(Qt::Key_C);
    ann.take(u"freehand"_s);
    ann.finger.press({100, 100}, true);
    ann.finger.move({101, 100}, true);
    ann.finger.move({200, 200}, true);
    // The paste falls into the middle of a stroke. It must neither end the stroke nor split it,
    // which makes three shapes: the first stroke, its copy and the one still being drawn.
    ann.command(Qt::Key_V);
    ann.finger.move({300, 200}, true);
    ann.finger.release({300, 200}, true);
    settle();
    EXPECT_EQ(ann.canvas->shapes().onCanvas().size(), 3u);
    EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 3u);
}

// Another one empties the box, or deletes it, while the caret is in it.
TEST_F(Hands, goOnWritingInABoxThatSomebodyElseEmpties)
{
    for (const QString& type : {u"textLanguage"_s, u"text"_s}) {
        for (const bool deletes : {false, true}) {
            for (const bool writes : {true, false}) {
                SCOPED_TRACE(testing::Message() << type.toStdString() << deletes << writes);
                const QString markup = u"<TextFlow><p><span>one</span></p></TextFlow>"_s;
                // The two kinds keep their text differently, one as markup and the other as plain
                // fields, so each round stores the form that belongs to its type.
                store(type, u"9_1"_s, {100, 100}, {400, 140},
                      type == "text"_L1 ? markup : u"one~#~n~#~n~#~n"_s);
                for (Board* board : {&ann, &ben}) {
                    board->take(u"select"_s);
                    board->tap({250, 115});
                    settle();
                    board->tap({250, 115});
                    ASSERT_TRUE(board->keyboard.textInput());
                }
                if (deletes) {
                    ben.take(u"del"_s);
                    ben.tap({250, 115});
                } else {
                    // Ben empties the box and then leaves it with a tap on a free place, while
                    // Ann's caret is still in it.
                    ben.command(Qt::Key_A);
                    ben.press(Qt::Key_Delete);
                    settle();
                    ben.tap({900, 700});
                }
                settle();
                // Whatever Ben did, Ann's caret stays, and she can go on writing.
                ASSERT_TRUE(ann.keyboard.textInput());
                ann.command(Qt::Key_A);
                if (writes)
                    ann.type(u"two"_s);
                ann.tap({900, 700});
                expectAlike();
                // What Ann writes brings the box back even if Ben had deleted it. If she leaves it
                // empty, it is gone for everybody, also where Ben had only emptied it.
                EXPECT_THAT(text(u"9_1"_s), HasSubstr(writes ? "two" : "no box"));
                EXPECT_EQ(ann.canvas->UndoPossible(), false);
                // The next round uses the same name on the same board, so nothing of this one may
                // be left to undo or redo.
                ann.canvas->history().stacks = {};
            }
        }
    }
}

TEST_F(Hands, dragAPlainTextInWhichSomebodyElseWrites)
{
    store(u"textLanguage"_s, u"9_1"_s, {100, 100}, {400, 140}, u"one~#~n~#~n~#~n"_s);
    ann.take(u"select"_s);
    ann.tap({250, 115});
    // This point is above the box, which begins at 100. It is on the square by which a text is
    // dragged; a press inside the box would go to the text.
    ann.finger.press({390, 90}, true);
    ann.finger.move({400, 90}, true);
    ben.take(u"select"_s);
    ben.tap({250, 115});
    ben.press(Qt::Key_End);
    ben.type(u" two"_s);
    settle();
    // From 390:90 to 440:140 the finger goes 50:50, so the box ends at 150:150 and has Ben's words
    // too. Only the start is compared, as the size of such a box can follow its text.
    ann.finger.move({440, 140}, true);
    ann.finger.release({440, 140}, true);
    expectAlike();
    EXPECT_THAT(text(u"9_1"_s), StartsWith("one two"));
    EXPECT_THAT(places(), ElementsAre(StartsWith("150:150 ")));
    ann.canvas->history().undoOperation();
    expectAlike();
    EXPECT_THAT(places(), ElementsAre(StartsWith("100:100 ")));
}

TEST_F(Hands, withdrawTheTouchOfAPalm)
{
    storeSquares();
    for (const QString& tool : {u"freehand"_s, u"select"_s, u"del"_s}) {
        SCOPED_TRACE(tool.toStdString());
        ann.take(tool);
        // The first point is free, between two squares and above them; the second is in 9_1. So a
        // touch is withdrawn that began something new and one that took hold of a shape.
        for (const QPointF at : {QPointF(250, 90), QPointF(110, 110)}) {
            if (tool == "del"_L1 && at.x() < 200)
                continue; // it deletes what it touches
            ann.finger.press(at, true);
            ann.finger.move(at + QPointF(1, 3), true);
            settle();
            ann.finger.withdraw();
            expectAlike();
            EXPECT_THAT(names(), ElementsAre("9_1", "9_2", "9_3"));
            EXPECT_FALSE(ann.canvas->UndoPossible());
            // expectAlike() has put the select tool into Ann's hand, so the tool of this round is
            // taken again for the second point.
            ann.take(tool);
        }
    }
}

TEST_F(Hands, takeBackTheirOwnMoveOnly)
{
    store(u"rectangle"_s, u"9_1"_s, {100, 100}, {200, 200});
    ann.take(u"select"_s);
    ann.drag({{110, 110}, {120, 110}, {160, 160}});
    settle();
    store(u"rectangle"_s, u"9_1"_s, {150, 150}, {550, 450}); // somebody enlarges it
    // The undo takes back the way, not the old record: 50:50 is subtracted from 150:150 550:450,
    // which gives 100:100 500:400. Restoring the record from before the drag would lose the new
    // size.
    ann.canvas->history().undoOperation();
    settle();
    EXPECT_THAT(places(), ElementsAre("100:100 500:400"));
    ann.canvas->history().redoOperation();
    settle();
    EXPECT_THAT(places(), ElementsAre("150:150 550:450"));
    expectAlike();
}

// Both drag the same shape, and one of them takes his move back.
TEST_F(Hands, leaveWithinReachWhatSomebodyElseHasMovedAsWell)
{
    store(u"rectangle"_s, u"9_1"_s, {100, 400}, {200, 500});
    // Ann's way leads to 700:400 800:500, Ben's from there to 100:600 200:700. Each starts at the
    // centre as it is now, so the second drag depends on settle() having brought the first one
    // over.
    for (const auto& [board, way] : {std::pair(&ann, QPointF(600, 0)), {&ben, {-600, 200}}}) {
        const QPointF there = ben.canvas->shapes().find(u"9_1"_s)->position();
        board->take(u"select"_s);
        board->drag({there, there + way / 2, there + way});
        settle();
    }
    ASSERT_THAT(places(), ElementsAre("100:600 200:700"));
    ann.canvas->history().undoOperation();
    settle();
    // Taking Ann's 600 off would put the shape at -500:600, where no finger gets at it. It stops
    // at the left edge instead, and only 100 of the way is undone.
    EXPECT_THAT(places(), ElementsAre("0:600 100:700"));
    ann.canvas->history().redoOperation();
    settle();
    // The redo gives back the 100 that were really taken, not the full 600.
    EXPECT_THAT(places(), ElementsAre("100:600 200:700"));
    expectAlike();
}

// The finger leads one of them to the edge, and the other one goes beyond it.
TEST_F(Hands, keepTogetherWhatTheyMovedTogetherBeyondAnEdge)
{
    store(u"rectangle"_s, u"9_1"_s, {100, 400}, {200, 500});
    store(u"rectangle"_s, u"9_2"_s, {400, 400}, {500, 500});
    ann.take(u"select"_s);
    ann.drag({{50, 350}, {300, 450}, {550, 550}}); // a frame around both
    // The finger holds 9_2 and goes 400 to the left, which brings that one to the edge at 0. 9_1
    // keeps its distance of 300 and so lies beyond the edge.
    ann.drag({{450, 450}, {300, 450}, {50, 450}});
    settle();
    const auto moved = places();
    ASSERT_THAT(moved, ElementsAre("-300:400 -200:500", "0:400 100:500"));
    ann.canvas->history().undoOperation();
    settle();
    EXPECT_THAT(places(), ElementsAre("100:400 200:500", "400:400 500:500"));
    ann.canvas->history().redoOperation();
    settle();
    // The redo has to lead 9_1 beyond the edge again. Holding each shape at the edge by itself
    // would push the two on top of each other.
    EXPECT_EQ(places(), moved);
    expectAlike();
}

TEST_F(Hands, takeBackTheMoveOfAGroupThatIsNoneAnyMore)
{
    storeGroup();
    ann.take(u"select"_s);
    ann.drag({{350, 350}, {360, 350}, {450, 450}});
    settle();
    // Ann's step was made with the group 9_1, which is gone afterwards. The move of 100:100 had
    // brought its centre to 600:500, so the members now stand by themselves at 410:410 and
    // 690:510.
    dissolve(all, *ben.canvas->shapes().find(u"9_1"_s));
    settle();
    const auto dissolved = places();
    EXPECT_THAT(dissolved, ElementsAre("410:410 510:490", "690:510 790:590"));
    // Undo and redo must reach the former members, since nothing called 9_1 is left to be moved.
    ann.canvas->history().undoOperation();
    settle();
    EXPECT_THAT(places(), ElementsAre("310:310 410:390", "590:410 690:490"));
    ann.canvas->history().redoOperation();
    settle();
    EXPECT_EQ(places(), dissolved);
    expectAlike();
}

// A rectangle lies under handwriting. Deleted by mistake, it comes back there, and moves there.
TEST_F(Hands, leaveAShapeBeneathTheOthersWhatTheyTakeBack)
{
    store(u"rectangle"_s, u"9_1"_s, {100, 100}, {500, 500});
    ben.draw({{200, 200}, {300, 300}});
    settle();
    // The order is read and not written out, because Ben's board chooses the name of his stroke.
    const auto inOrder = names();
    ASSERT_EQ(inOrder.size(), 2u);
    ann.take(u"del"_s);
    // This point is in the rectangle but away from the stroke, which ends at 300:300.
    ann.tap({450, 450});
    settle();
    History& history = ann.canvas->history();
    history.undoOperation();
    // Checked on Ann's own board before settle(): the rectangle must not first appear on top and
    // sink when the answer comes.
    EXPECT_EQ(ann.canvas->shapes().onCanvas()[0]->name(), u"9_1"_s) << "at once";
    expectAlike();
    EXPECT_EQ(names(), inOrder);
    ann.drag({{450, 450}, {460, 450}, {460, 460}});
    settle();
    history.undoOperation();
    // Undo and redo follow each other without a settle(), so the second begins before the first
    // has come back.
    history.redoOperation();
    expectAlike();
    EXPECT_EQ(names(), inOrder);
}

// Who returns to a tab sees it at once, and the server's answer knows nothing yet of what he draws there.
TEST_F(Hands, takeBackWhatWasDrawnRightAfterTheReturnToATab)
{
    ann.draw({{50, 50}, {90, 90}});
    settle();
    ann.open(4);
    settle();
    Lifetime life;
    ann.canvas->on<ShapeSynced>(life, [&] { ann.canvas->history().tabWasRead(); }); // as the window does it
    // The steps of this tab are put aside while another one is open and given back after the
    // return, so that undo finds the right ones.
    const History::Stacks before = std::exchange(ann.canvas->history().stacks, {});
    ann.open(3);
    ann.canvas->history().stacks = before;
    // No settle() stands between opening the tab and this stroke. The reading of the tab ends only
    // afterwards, and tabWasRead() must leave the new step in the history.
    ann.draw({{100, 100}, {200, 200}});
    settle();
    ann.canvas->history().undoOperation();
    // Ben still sees both strokes, as the undo hasn't reached him yet.
    EXPECT_THAT(places(), ElementsAre("50:50 90:90", "100:100 200:200"));
    settle();
    EXPECT_THAT(places(), ElementsAre("50:50 90:90"));
    expectAlike();
}

TEST_F(Hands, takeBackAllThatTheyDidBeforeTheyLookedElsewhere)
{
    Lifetime life;
    History& history = ann.canvas->history();
    ann.canvas->on<ShapeSynced>(life, [&] { history.tabWasRead(); }); // as the window does it
    ann.draw({{50, 50}, {90, 90}});
    ann.take(u"del"_s);
    ann.tap({70, 70});
    settle();
    const History::Stacks before = std::exchange(history.stacks, {});
    ann.open(4);
    settle();
    history.stacks = before;
    ann.open(3);
    settle();
    // Two steps are left, the stroke and its deletion. The first undo brings the stroke back, the
    // second removes it, and then nothing remains to be undone.
    history.undoOperation();
    settle();
    EXPECT_THAT(places(), ElementsAre("50:50 90:90"));
    history.undoOperation();
    settle();
    EXPECT_THAT(places(), ElementsAre());
    EXPECT_FALSE(ann.canvas->UndoPossible());
    expectAlike();
}

// Older clients show a stroke for "done" and "update" alone.
TEST_F(Hands, bringBackTheMarksOfHighlighterAndEraser)
{
    for (const QString& type : {u"hl"_s, u"eraser"_s}) {
        // The points run from corner to corner, so the stroke passes through the centre, 150:150,
        // where the tap has to hit it.
        store(type, u"9_1"_s, {100, 100}, {200, 200}, u"-0.5:-0.5;0.5:0.5;"_s);
        // The third argument of a call is the action, as in the call that write() makes in
        // moveAndBringBackATextWithASquareSign. It is looked up anew each time, since every deed
        // adds calls.
        const auto lastAction = [&] { return all.calls.back().second[2].toText(); };
        ann.take(u"del"_s);
        ann.tap({150, 150});
        settle();
        ASSERT_EQ(lastAction(), u"delete"_s);
        ann.canvas->history().undoOperation();
        settle();
        EXPECT_EQ(lastAction(), u"done"_s);
        EXPECT_THAT(places(), ElementsAre("100:100 200:200"));
    }
}

// Older clients write the mark that parts a record as it was typed.
// He drew on an empty tab and left it before anybody noticed that the line was dead.
TEST_F(Hands, seeOnReturnThatNobodyHasGotWhatTheyDrew)
{
    // The stroke is drawn without a connection and never stored. On the return the tab is read
    // again, and what is stored decides, so the stroke must not linger on Ann's board alone.
    ann.host.connected = false;
    ann.draw({{100, 100}, {200, 200}});
    ann.open(4);
    ann.host.connected = true;
    ann.open(3);
    settle();
    EXPECT_THAT(ann.canvas->shapes().onCanvas(), testing::IsEmpty());
    expectAlike();
}

TEST_F(Hands, moveAndBringBackATextWithASquareSign)
{
    store(u"textLanguage"_s, u"9_1"_s, {100, 100}, {400, 140}, {});
    const ShapeRecord record = *all.storage.shape(3, u"9_1"_s);
    const auto write = [&](const QString& type, const QString& text) {
        ShapeRecord raw = record;
        raw.type = type;
        raw.shapeRatios =
            ratios::generate(u"rectangle"_s, {100, 100}, {400, 140}, {{1600, 1600}}) + ratios::mark + u"@"_s;
        // The record is written with @ in place of the text, and the text is put in afterwards. So
        // its ² gets into the record bare, just like the marks between the fields. No other field
        // may contain an @, because replace() changes each one.
        const QString sent = writeRecord(raw).replace(u'@', text);
        all.write(all.storage.call(
            u"TabCreation.vantel7_0.PlotShapesFso"_s,
            {sent, raw.uniqueName, u"addTimeStamp"_s, type, u""_s, u"9"_s, raw.parentId, u""_s, u""_s},
            u"9"_s));
        settle();
    };
    for (const QString& type : {u"textLanguage"_s, u"text"_s}) {
        SCOPED_TRACE(type.toStdString());
        write(type,
              type == "text"_L1 ? u"<TextFlow><p><span>5 m²</span></p></TextFlow>"_s : u"5 m²~#~n~#~n~#~n"_s);
        ann.take(u"select"_s);
        ben.take(u"select"_s);
        if (type == "text"_L1) { // both at the same moment
            ann.drag({{300, 115}, {310, 115}, {330, 145}});
            // Ann drags by 30:30 and Ben by 50:0 before either hears of the other. Which of them
            // wins isn't asked, only that all boards agree.
            ben.drag({{300, 115}, {310, 115}, {350, 115}});
            expectAlike();
        }
        ann.take(u"del"_s);
        // This point is in the box as stored, 100:100 400:140, and also in the one that Ben's drag
        // leaves, 150:100 450:140.
        ann.tap({355, 125});
        settle();
        EXPECT_EQ(text(u"9_1"_s), "no box");
        ann.canvas->history().undoOperation();
        expectAlike();
    }
}

// The program was started anew, and counts its names from the beginning on each tab that it hasn't read.
TEST_F(Hands, pasteOntoAnotherTabWhatTheyCopied)
{
    ann.draw({{100, 100}, {150, 150}});
    ann.draw({{200, 100}, {250, 150}});
    ann.take(u"select"_s);
    ann.drag({{50, 50}, {400, 300}});
    ann.command(Qt::Key_C);
    settle();
    for (const ShapePtr& shape : ann.canvas->shapes().onCanvas()) {
        // Tab 4 gets rectangles under the very names that Ann's strokes have on tab 3. A paste
        // that used those names again would overwrite them.
        ShapeRecord other = recordOf(*shape->shapeInfo, u"1"_s);
        other.parentId = u"content_4"_s;
        other.type = u"rectangle"_s;
        other.start = u"700:700"_s;
        other.end = u"900:900"_s;
        all.write(all.storage.write(other, u"addTimeStamp"_s));
    }
    ann.open(4);
    ben.open(4);
    settle();
    ann.command(Qt::Key_V);
    settle();
    // Both rectangles are still there, and the copies lie 10:10 from their originals.
    EXPECT_THAT(places(),
                ElementsAre("700:700 900:900", "700:700 900:900", "110:110 160:160", "210:110 260:160"));
}

TEST_F(Hands, deleteAPlacedFilmLikeAnyShape)
{
    ann.canvas->edits().renderImage(u"http://host/film.swf"_s);
    settle();
    ASSERT_EQ(names().size(), 1u);
    ann.take(u"del"_s);
    ann.tap({200, 200});
    settle();
    // Ben's board is asked, so the film has to be gone for others too and not only where it was
    // tapped.
    EXPECT_EQ(names().size(), 0u);
}

// The box is higher than its one line.
TEST_F(Hands, findAPlainTextInTheWholeOfItsBox)
{
    store(u"rectangle"_s, u"9_2"_s, {500, 100}, {600, 300});
    store(u"textLanguage"_s, u"9_1"_s, {100, 100}, {400, 300}, u"one~#~n~#~n~#~n"_s);
    // Stored after the text, this one lies above it at first, so that the text being last below
    // shows that the tap has raised it.
    store(u"rectangle"_s, u"9_3"_s, {300, 50}, {500, 90});
    ann.take(u"select"_s);
    // The tap is near the lower end of the box, far below its only line.
    ann.tap({250, 280});
    ASSERT_TRUE(ann.keyboard.textInput());
    EXPECT_EQ(ann.canvas->shapes().onCanvas().back()->name(), u"9_1"_s) << "raised at once";
    ann.tap({390, 290});
    ann.type(u"!"_s);
    settle();
    EXPECT_THAT(text(u"9_1"_s), StartsWith("one!")) << "the caret was put at the nearest place";
    QString cursor;
    ann.canvas->shapeContext().showCursor = [&](const display::NodePtr& shown) {
        cursor = shown ? shown->name() : u"none"_s;
    };
    // A move with the finger up only hovers. The point also touches the lower edge of 9_3, and the
    // square of the selected text has to win there.
    ann.finger.move({390, 90}, false); // the square by which it is dragged
    EXPECT_EQ(cursor, u"shapeOverCursor"_s);
    ann.finger.move({390, 290}, false);
    EXPECT_EQ(cursor, u"none"_s);
    const double before = ann.canvas->shapes().find(u"9_1"_s)->shapeHeight;
    for (int i = 0; i < 12; ++i)
        ann.press(Qt::Key_Return);
    // There has been no settle() since the keys, so the box must grow on Ann's own board without
    // waiting for an answer.
    EXPECT_GT(ann.canvas->shapes().find(u"9_1"_s)->shapeHeight, before) << "before anybody is told";
    expectAlike();
    ann.take(u"del"_s);
    // The same low point again: the eraser tool has to find the box where the select tool did.
    ann.tap({250, 280});
    settle();
    EXPECT_THAT(names(), ElementsAre("9_2", "9_3"));
}
