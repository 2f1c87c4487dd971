#include "tests/whiteboard/support/boardstory.h"

#include "drawing/ratios.h"
#include "practice/board/sampler.h"

#include <gtest/gtest.h>
#include <random>

using namespace Qt::StringLiterals;

namespace {

struct Strokes : TwoBoards
{
    void annIsLostWhileDrawing()
    {
        ann.take(u"freehand"_s);
        ann.finger.press({100, 100}, true);
        ann.finger.move({100, 100}, true);
        ann.finger.move({200, 150}, true);
        all.time.settle();
        ann.host.connected = false;
    }
};

} // namespace

STORY(TwoBoards, showAStrokeWhileItGrows)
{
    const QString name = u"1_"_s + QString::number(WorkSpace::uniqueNameIncrementer);
    ann.take(u"freehand"_s);
    ann.finger.press({100, 100}, true);
    ann.finger.move({101, 101}, true);
    ann.finger.move({200, 150}, true);
    const auto ink = [](const Board& board, const QString& surfaceName) {
        const auto surface = board.canvas->child(surfaceName);
        return surface ? std::get<display::Ink>(surface->drawing()[0]).points.back() : QPointF();
    };
    EXPECT_EQ(ink(ann, u"dummyShape_"_s + name), QPointF(200, 150)) << "before anything was sent";
    all.time.settle();
    EXPECT_EQ(ink(ben, u"dummyFreehand_"_s + name), QPointF(200, 150));

    Board cleo(all, u"3"_s); // joins in the middle
    all.time.settle();
    EXPECT_EQ(ink(cleo, u"dummyFreehand_"_s + name), QPointF(200, 150));

    ann.finger.move({300, 100}, true);
    ann.finger.release({300, 100}, true);
    settle();
    EXPECT_NE(ann.shapes(), QString());
    EXPECT_EQ(ann.shapes(), ben.shapes());
    EXPECT_EQ(ann.shapes(), cleo.shapes());
    EXPECT_FALSE(ben.canvas->child(u"dummyFreehand_"_s + name));
}

// Too quick for more than one move.
STORY(TwoBoards, keepAFlick)
{
    const QPointF ends[] = {{160, 100}, {100, 170}, {160, 170}};
    for (const QPointF end : ends) {
        ann.take(u"freehand"_s);
        ann.finger.press({100, 100}, true);
        ann.finger.move(end, true);
        ann.finger.release(end, true);
        settle();
        const auto stroke = ann.canvas->shapes().onCanvas().back();
        const auto& points = std::get<display::Ink>(stroke->drawing()[0]).points;
        EXPECT_EQ(points.back() - points.front(), end - QPointF(100, 100));
        EXPECT_EQ(ann.shapes(), ben.shapes());
    }
}

STORY(TwoBoards, endAStrokeWhereItLeavesTheBoard)
{
    ann.take(u"freehand"_s);
    ann.finger.press({700, 100}, true);
    ann.finger.move({700, 100}, true);
    ann.finger.move({750, 150}, true);
    ann.finger.move({810, 100}, true, false); // there the next window begins
    EXPECT_EQ(ann.canvas->shapes().onCanvas().size(), 1u);
    ann.finger.move({750, 300}, true);
    ann.finger.release({750, 300}, true);
    settle();
    const auto stroke = ben.canvas->shapes().onCanvas().at(0);
    const auto& points = std::get<display::Ink>(stroke->drawing()[0]).points;
    EXPECT_EQ(points.back() - points.front(), QPointF(110, 0));
    EXPECT_EQ(ann.shapes(), ben.shapes());
}

TEST_F(Strokes, finishTheStrokeOfWhoVanishes)
{
    annIsLostWhileDrawing();
    all.write(all.storage.leave(u"1"_s));
    settle();
    Board late(all, u"3"_s);
    settle();
    EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 1u);
    EXPECT_EQ(ben.shapes(), late.shapes());
}

STORY(TwoBoards, moveDeleteAndBringBackAShape)
{
    ann.draw({{100, 100}, {150, 150}, {200, 100}});
    const QString first = ann.shapes();
    ann.take(u"select"_s);
    ann.drag({{101, 101}, {301, 251}}); // by its beginning
    settle();
    ann.take(u"select"_s);
    const QString moved = ann.shapes();
    EXPECT_NE(moved, first);
    EXPECT_EQ(ben.shapes(), moved);

    ben.take(u"del"_s);
    ben.tap({301, 251});
    settle();
    EXPECT_EQ(ann.shapes(), QString());
    ben.canvas->history().undoOperation();
    settle();
    EXPECT_EQ(ann.shapes(), moved);

    ann.canvas->history().undoOperation();
    settle();
    ann.take(u"select"_s);
    EXPECT_EQ(ann.shapes(), first);
    EXPECT_EQ(ben.shapes(), first);
    EXPECT_TRUE(ann.canvas->RedoPossible());
    ann.draw({{500, 500}, {550, 500}});
    EXPECT_FALSE(ann.canvas->RedoPossible());
}

STORY(TwoBoards, moveAndDeleteTextThatSomebodyElseWrote)
{
    for (const QString& type : {u"text"_s, u"rectangle"_s}) {
        ShapeRecord text{.userId = u"9"_s, .parentId = u"content_3"_s, .type = type, .uniqueName = u"9_1"_s};
        text.start = u"100:100"_s;
        text.end = u"300:140"_s;
        text.shapeRatios = ratios::generate(u"rectangle"_s, {100, 100}, {300, 140}, {{1600, 1600}}) +
                           ratios::mark + u"Hello"_s;
        all.write(all.storage.write(text, u"addTimeStamp"_s));
        settle();
        const QPointF before = ben.canvas->shapes().find(u"9_1"_s)->position();
        ann.take(u"select"_s);
        ann.drag({{200, 120}, {210, 120}, {230, 150}});
        settle();
        EXPECT_EQ(ben.canvas->shapes().find(u"9_1"_s)->position(), before + QPointF(30, 30));
        insist([&] { return !ann.canvas->selection().names().isEmpty(); }, [&] { ann.tap({230, 150}); });
        ann.press(Qt::Key_Delete);
        settle();
        EXPECT_EQ(ben.shapes(), QString());
    }
}

// Also when the others are somebody else's.
STORY(TwoBoards, leaveBeneathTheOthersWhatTheyMoveOrBringBack)
{
    QStringList order;
    for (const int y : {100, 150, 200}) {
        Board& board = y == 100 ? ann : ben;
        board.draw({{100, double(y)}, {200, 300.0 - y}});
        order.append(board.canvas->shapes().onCanvas().back()->name());
        settle();
    }
    for (const double y : {151, 101}) { // the one in the middle, then the lowest
        ann.take(u"select"_s);
        ann.drag({{101, y}, {111, y}, {121, y + 30}});
        settle();
    }
    ann.take(u"del"_s);
    ann.tap({121, 131});
    ann.canvas->history().undoOperation();
    settle();
    for (const Board* board : {&ann, &ben}) {
        ASSERT_EQ(board->canvas->shapes().onCanvas().size(), 3u);
        for (size_t i = 0; i < 3; ++i)
            EXPECT_EQ(board->canvas->shapes().onCanvas()[i]->name(), order[qsizetype(i)]);
    }
}

// The place that the shape had when it was pressed belongs to another one by now.
STORY(TwoBoards, putAPressedShapeBackInOrderAlsoAfterAnotherToolWasTaken)
{
    for (const int y : {100, 200, 300}) {
        ann.draw({{100.0, double(y)}, {200.0, double(y)}});
        settle();
    }
    ann.take(u"select"_s);
    ann.finger.press({150, 201}, true);
    ben.take(u"del"_s);
    ben.tap({150, 101});
    settle();
    ann.take(u"select"_s); // with the other hand
    ann.finger.release({150, 201}, true);
    EXPECT_EQ(ann.canvas->shapes().onCanvas().size(), 2u);
    EXPECT_EQ(ann.shapes(), ben.shapes());
}

STORY(TwoBoards, moveAGroupByAnyOfItsMembers)
{
    all.write(practice::sampler(all.storage, 3, {}));
    settle();
    const auto centreOfGroup = [](const Board& board) {
        const auto shapes = board.canvas->shapes().onCanvas();
        const auto group = std::find_if(shapes.begin(), shapes.end(), [](const ShapePtr& shape) {
            return shape->shapeInfo->shapeType == "group"_L1;
        });
        EXPECT_EQ(BoardShapes::membersOf(**group).size(), 2u);
        return (*group)->position();
    };
    const QPointF before = centreOfGroup(ben);
    ann.drag({{825, 585}, {900, 600}, {925, 685}});
    all.time.advance(1s);
    EXPECT_EQ(ann.canvas->selection().SelectedShapeType, u"group"_s);
    settle();
    EXPECT_NEAR(centreOfGroup(ben).x(), before.x() + 100, 1);
    EXPECT_NEAR(centreOfGroup(ben).y(), before.y() + 100, 1);
    ann.take(u"select"_s);
    EXPECT_EQ(ann.shapes(), ben.shapes());
    ann.canvas->history().undoOperation();
    settle();
    EXPECT_EQ(centreOfGroup(ben), before);
}

// Its new box leaves the line out, so that it has another centre to turn about.
STORY(TwoBoards, moveATurnedGroupWithoutAJump)
{
    const auto store = [&](const QString& type, const QString& name, QPointF start, QPointF end,
                           const QString& group) {
        ShapeRecord record{.userId = u"9"_s, .parentId = u"content_3"_s, .type = type, .uniqueName = name};
        record.start = pointText(start);
        record.end = pointText(end);
        record.rotation = type == "group"_L1 ? 90 : 0;
        record.groupName = group;
        all.write(all.storage.write(record, u"addTimeStamp"_s));
    };
    store(u"group"_s, u"9_1"_s, {300, 300}, {700, 400}, u"noGroup"_s);
    store(u"rectangle"_s, u"9_2"_s, {-190, -40}, {-90, 40}, u"9_1"_s);
    store(u"line"_s, u"9_3"_s, {-90, 0}, {190, 0}, u"9_1"_s);
    settle();
    const auto corner = [&] {
        const ShapePtr group = ben.canvas->shapes().find(u"9_1"_s);
        return group->transform().map(group->child(u"9_2"_s)->position());
    };
    EXPECT_EQ(corner(), QPointF(500, 210));
    ann.take(u"select"_s);
    ann.drag({{500, 210}, {530, 210}, {540, 250}});
    settle();
    EXPECT_EQ(corner(), QPointF(540, 250));
}

// A group's record says nothing of its members, and each board builds it empty.
STORY(TwoBoards, keepTheMembersOfAGroupThatMovesWithOthers)
{
    all.write(practice::sampler(all.storage, 3, {}));
    ann.draw({{720, 500}, {740, 505}});
    settle();
    const QString before = ben.shapes();
    ann.take(u"select"_s);
    ann.drag({{700, 480}, {1050, 670}});
    ASSERT_EQ(ann.canvas->selection().names().size(), 2);
    ann.drag({{722, 502}, {732, 502}, {742, 532}});
    settle();
    const auto members = [](const Board& board) {
        size_t count = 0;
        for (const ShapePtr& shape : board.canvas->shapes().onCanvas())
            count += BoardShapes::membersOf(*shape).size();
        return count;
    };
    EXPECT_EQ(members(ann), 2u);
    EXPECT_EQ(members(ben), 2u);
    ann.canvas->history().undoOperation();
    settle();
    ann.take(u"select"_s);
    EXPECT_EQ(ann.shapes(), before);
    EXPECT_EQ(ben.shapes(), before);

    ann.tap({825, 585});
    ann.press(Qt::Key_Delete);
    ann.canvas->history().undoOperation();
    settle();
    const QString back = ben.shapes();
    ann.drag({{825, 585}, {900, 600}, {925, 685}});
    settle();
    EXPECT_EQ(members(ben), 2u);
    EXPECT_NE(ben.shapes(), back);
    ann.canvas->history().undoOperation();
    settle();
    EXPECT_EQ(ben.shapes(), back);
}

STORY(TwoBoards, moveWhatIsFramedTogether)
{
    ann.draw({{100, 100}, {150, 150}});
    ann.draw({{200, 100}, {250, 150}});
    ann.take(u"select"_s);
    ann.drag({{70, 70}, {300, 200}});
    EXPECT_EQ(ann.canvas->selection().SelectedShapeType, u"many"_s);
    ann.canvas->history().redoOperation(); // there is nothing
    EXPECT_EQ(ann.canvas->selection().names().size(), 2);
    const auto shapes = ann.canvas->shapes().onCanvas();
    const QPointF first = shapes[0]->position(), second = shapes[1]->position();
    ann.drag({{101, 101}, {111, 101}, {121, 131}});
    settle();
    const auto moved = ben.canvas->shapes().onCanvas();
    EXPECT_EQ(moved[0]->position(), first + QPointF(20, 30));
    EXPECT_EQ(moved[1]->position(), second + QPointF(20, 30));

    // An undo by the other hand selects them again while the next frame is drawn around nothing.
    ann.finger.press({600, 600}, true);
    ann.finger.move({700, 700}, true);
    ann.canvas->history().undoOperation();
    ann.finger.release({700, 700}, true);
    ann.take(u"select"_s);
    settle();
    EXPECT_EQ(ann.shapes(), ben.shapes()) << "no frame stays behind";
}

// Control is taken away, or the other hand takes another tool, while the finger drags.
STORY(TwoBoards, leaveShapesWhereTheyWereWhenADragIsGivenUp)
{
    ann.draw({{1300, 1300}, {1350, 1350}});
    ann.draw({{1400, 1300}, {1450, 1350}});
    all.write(practice::sampler(all.storage, 3, {}));
    settle();
    const QPointF single(1301, 1301), member(825, 585);
    for (const bool together : {false, true}) {
        for (const QPointF from : {single, member}) {
            SCOPED_TRACE(testing::Message() << together << ' ' << from.x());
            ann.take(u"select"_s);
            if (together)
                ann.drag({{1280, 1280}, {1500, 1400}});
            ASSERT_EQ(ann.canvas->selection().names().size(), together ? 2 : 0);
            ann.finger.press(from, true);
            ann.finger.move(from + QPointF(50, 50), true);
            ann.host.mayWrite = false;
            ann.take(u"select"_s);
            all.calls.clear();
            ann.finger.move(from + QPointF(80, 80), true);
            EXPECT_EQ(ann.shapes(), ben.shapes());
            ann.finger.release(from + QPointF(80, 80), true);
            settle();
            EXPECT_TRUE(all.calls.empty());
            EXPECT_EQ(ann.shapes(), ben.shapes());
            ann.host.mayWrite = true;
        }
    }
}

STORY(TwoBoards, giveUpADragWhenTheWheelTurns)
{
    ann.draw({{100, 100}, {150, 150}});
    ann.take(u"select"_s);
    ann.finger.press({101, 101}, false);
    ann.finger.move({200, 200}, false);
    ann.finger.wheel({200, 200}, {0, 1});
    ann.finger.move({300, 300}, false);
    ann.finger.release({300, 300}, false);
    settle();
    ann.take(u"select"_s);
    EXPECT_EQ(ann.canvas->shapes().onCanvas()[0]->position(), QPointF(125, 125));
    EXPECT_EQ(ann.shapes(), ben.shapes());
}

STORY(TwoBoards, moveAShapeThatTheControlKeyHasTakenOutOfSeveral)
{
    ann.draw({{100, 100}, {150, 150}});
    ann.draw({{200, 100}, {250, 150}});
    ann.take(u"select"_s);
    ann.drag({{70, 70}, {300, 200}});
    ann.press(Qt::Key_Control);
    ann.drag({{101, 101}, {111, 101}, {121, 131}});
    settle();
    const auto moved = ben.canvas->shapes().onCanvas();
    EXPECT_EQ(moved[0]->position(), QPointF(145, 155));
    EXPECT_EQ(moved[1]->position(), QPointF(225, 125));
    ann.take(u"select"_s);
    EXPECT_EQ(ann.shapes(), ben.shapes());
}

STORY(TwoBoards, keepShapesAtTheirPlaceOfASlideThatChangesItsSize)
{
    all.write(practice::sampler(all.storage, 3, {}));
    settle();
    ann.canvas->ContentType = u".pptx"_s;
    ann.take(u"select"_s);
    const auto box = [](const ShapeObjectInfo& info) {
        return QRectF(*info.startPoint, *info.endPoint)
            .normalized(); // a mirrored sample tells its other corner
    };
    const auto places = [&] {
        std::map<QString, QRectF> found;
        for (const ShapePtr& shape : ann.canvas->shapes().onCanvas()) {
            if (isStroke(shape->shapeInfo->shapeType))
                continue; // the sampled ones are drawn beside their box
            found[shape->name()] = box(*shape->shapeInfo);
            for (const ShapePtr& member : BoardShapes::membersOf(*shape))
                found[member->name()] = box(*member->shapeInfo);
        }
        return found;
    };
    const auto before = places();
    all.calls.clear();
    ann.canvas->resize({800, 400});
    const auto small = places();
    ASSERT_EQ(small.size(), before.size());
    for (const auto& [name, was] : before) {
        EXPECT_NEAR(small.at(name).x(), was.x() / 2, 1.5) << name.toStdString();
        EXPECT_NEAR(small.at(name).bottom(), was.bottom() / 4, 1.5) << name.toStdString();
    }
    EXPECT_TRUE(ann.canvas->selection().selected().empty());
    settle();
    EXPECT_TRUE(all.calls.empty());
}

STORY(TwoBoards, takeNothingFromWhoMayNotWrite)
{
    ann.draw({{100, 100}, {150, 150}});
    settle();
    all.calls.clear();
    ben.host.mayWrite = false;
    ben.draw({{0, 0}, {50, 50}});
    ben.take(u"select"_s);
    ben.drag({{101, 101}, {300, 300}});
    ben.take(u"del"_s);
    ben.tap({101, 101});
    EXPECT_FALSE(ben.finger.press({500, 500}, true)) << "the touch is left to the view, which scrolls";
    settle();
    EXPECT_TRUE(all.calls.empty());
    EXPECT_EQ(ben.shapes(), ann.shapes());
}

STORY(TwoBoards, loseOnlyTheShapeThatIsTapped)
{
    for (const int x : {100, 200, 300})
        ann.draw({{double(x), 100}, {x + 50.0, 150}});
    ann.take(u"del"_s);
    ann.drag({{50, 50}, {200, 100}, {700, 700}});
    EXPECT_EQ(ann.canvas->shapes().onCanvas().size(), 0u);
    ann.canvas->history().undoOperation(); // which selects nothing while this tool is in the hand
    ann.tap({201, 101});
    settle();
    EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 2u);
    ann.press(Qt::Key_Delete);
    ann.drag({{100, 100}, {200, 100}, {700, 700}}); // a frame that begins on a shape
    settle();
    EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 0u);
}

// Whatever lies above a pointer or a growing stroke has to be painted anew with each of its steps.
TEST_F(Strokes, keepWhatMovesAboveTheirShapes)
{
    ben.take(u"pointer"_s);
    ben.tap({700, 500});
    ann.take(u"pointer"_s);
    ann.tap({600, 400});
    settle();
    for (int i = 0; i < 3; ++i)
        ann.draw({{100, 100.0 + i}, {150, 150}});
    settle();
    for (const Board* board : {&ann, &ben}) {
        const auto& children = board->canvas->children();
        EXPECT_TRUE(std::is_partitioned(children.begin(), children.end(),
                                        [](const display::NodePtr& child) { return !child->isRestless; }));
    }
}

// The server notices a lost line late, and ends the stroke when its author is back already.
TEST_F(Strokes, finishAStrokeWhoseAuthorIsBack)
{
    annIsLostWhileDrawing();
    Board again(all, u"1"_s);
    settle();
    all.write(all.storage.leave(u"1"_s));
    settle();
    EXPECT_EQ(again.picture(), ben.picture());
    again.take(u"del"_s);
    again.tap({150, 125});
    settle();
    EXPECT_EQ(again.picture(), ben.picture());
    EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 0u);
}

// The program starts anew, but the user keeps his id and the tab his shapes.
STORY(TwoBoards, neverGiveANameAgain)
{
    ann.draw({{100, 100}, {150, 150}});
    ann.draw({{100, 200}, {150, 250}});
    ann.take(u"del"_s);
    ann.tap({101, 101});
    settle();
    const quint32 used = std::exchange(WorkSpace::uniqueNameIncrementer, 1);
    const Board again(all, u"1"_s);
    settle();
    EXPECT_GE(WorkSpace::uniqueNameIncrementer, used);
}

// Nor when he draws before the tab has told what lies on it, also if he was as fast as anybody can be.
TEST_F(Strokes, takeNoNameThatIsNotKnownYet)
{
    for (int i = 0; i < 10; ++i)
        ann.draw({{100, 100.0 + 10 * i}, {150, 105.0 + 10 * i}});
    settle();
    WorkSpace::uniqueNameIncrementer = 1;
    Board again(all, u"1"_s);
    again.draw({{100, 400}, {150, 450}});
    settle();
    WorkSpace::uniqueNameIncrementer = 1;
    Board onceMore(all, u"1"_s);
    onceMore.draw({{100, 500}, {150, 550}});
    settle();
    EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 12u);
    EXPECT_EQ(onceMore.shapes(), ben.shapes());
}

// Somebody gives his shapes the names that come next.
TEST_F(Strokes, takeNoNameThatSomebodyElseHasGiven)
{
    for (const QString& name : {u"1_999999999"_s, u"1_1000000000"_s, u"1_1000000002"_s}) {
        ShapeRecord shape;
        shape.userId = u"2"_s;
        shape.parentId = u"content_3"_s;
        shape.type = u"rectangle"_s;
        shape.uniqueName = name;
        shape.start = u"10:10"_s;
        shape.end = u"60:60"_s;
        shape.shapeRatios = ratios::generate(shape.type, {10, 10}, {60, 60}, {{1600, 1600}});
        all.write(all.storage.write(shape, u"addTimeStamp"_s));
    }
    for (int visit = 0; visit < 2; ++visit) {
        WorkSpace::uniqueNameIncrementer = 1;
        Board again(all, u"1"_s);
        settle();
        for (int i = 0; i < 3; ++i)
            again.draw({{100, 100.0 + 100 * i}, {150, 150.0 + 100 * i}});
        settle();
    }
    EXPECT_EQ(ben.canvas->shapes().onCanvas().size(), 9u);
}

// Three people draw, move, frame, delete, undo and redo at the same time, over all kinds of shapes. They
// write in one text together, and an older client dissolves their groups and brings shapes to the front.
TEST(Boards, endAlikeWhateverTheirUsersDo)
{
    for (unsigned seed = 1; seed <= 4; ++seed) {
        practice::MemoryClass all;
        if (seed % 2 == 0)
            takeHabits(all.habits);
        all.write(practice::sampler(all.storage, 3, {}));
        Board ann(all, u"1"_s), ben(all, u"2"_s), cleo(all, u"3"_s);
        Board dan(all, u"5"_s); // looks at another tab now and then
        all.time.advance(1s);
        std::mt19937 chance(seed);
        const auto upTo = [&](int limit) { return int(chance() % unsigned(limit)); };
        const auto somewhere = [&] { return QPointF(upTo(1200), upTo(900)); };
        Board* const boards[] = {&ann, &ben, &cleo};
        for (int edit = 0; edit < 500; ++edit) {
            Board& board = *boards[upTo(3)];
            const QPointF from = somewhere();
            const int reach = upTo(4) ? 100 : 500; // frames around one shape or many
            const QPointF to = from + QPointF(upTo(2 * reach) - reach, upTo(2 * reach) - reach);
            const int keys[] = {Qt::Key_Control, Qt::Key_Escape, Qt::Key_Delete};
            switch (upTo(24)) {
            case 0:
            case 1:
            case 2:
                board.canvas->ShapeLineColor = upTo(0xFFFFFF);
                board.canvas->ShapeLineSize = quint32(2 + upTo(28));
                board.draw({from, somewhere(), somewhere(), to});
                break;
            case 3:
                board.take(u"del"_s);
                board.tap(from);
                break;
            case 4:
                board.canvas->history().undoOperation();
                break;
            case 5:
                board.canvas->history().redoOperation();
                break;
            case 6:
                board.press(keys[upTo(3)]);
                break;
            case 7:
                board.releaseControl();
                break;
            case 8:
                board.finger.press(from, true); // and stays there
                break;
            case 9:
                board.finger.wheel(from, {0, 1});
                break;
            case 10:
                board.command(upTo(2) ? Qt::Key_C : Qt::Key_X);
                break;
            case 11:
                board.command(Qt::Key_V);
                break;
            case 12:
            case 13: // into a text box
                board.take(u"select"_s);
                for (const ShapePtr& shape : board.canvas->shapes().onCanvas()) {
                    if (shape->shapeInfo->shapeType.startsWith("text"_L1) && upTo(2)) {
                        board.tap(shape->position() + QPointF(5, 5));
                        board.tap(shape->position() + QPointF(5, 5));
                        break;
                    }
                }
                board.type(u"x² "_s);
                break;
            case 14: // several, slowly
                board.take(u"select"_s);
                board.drag({from, to});
                if (const auto framed = board.canvas->selection().selected(); !framed.empty()) {
                    board.finger.press(framed.back()->position(), true);
                    board.finger.move(from, true);
                }
                break;
            case 15:
                board.finger.move(from, true);
                break;
            case 16:
                board.finger.release(from, true);
                break;
            case 17:
                for (const ShapePtr& shape : board.canvas->shapes().onCanvas()) {
                    if (shape->shapeInfo->shapeType == "group"_L1 && upTo(2)) {
                        dissolve(all, *shape);
                        break;
                    }
                }
                break;
            case 18: { // both have their carets in one text, and one may empty it
                const auto shapes = board.canvas->shapes().onCanvas();
                const auto text = std::find_if(shapes.begin(), shapes.end(), [](const ShapePtr& shape) {
                    return shape->shapeInfo->shapeType.startsWith("text"_L1);
                });
                if (text == shapes.end())
                    break;
                for (Board* writer : {&board, boards[upTo(3)]}) {
                    writer->take(u"select"_s);
                    writer->tap((*text)->position() + QPointF(5, 5));
                    writer->tap((*text)->position() + QPointF(5, 5));
                    if (upTo(3) == 0)
                        writer->command(Qt::Key_A);
                    writer->press(Qt::Key_Delete);
                    writer->type(upTo(2) ? u"y"_s : QString());
                }
                break;
            }
            case 19:
                if (const auto shapes = board.canvas->shapes().onCanvas(); !shapes.empty())
                    bringToFront(all, *shapes[size_t(upTo(int(shapes.size())))]);
                break;
            default:
                board.take(u"select"_s);
                board.drag({from, (from + to) / 2, to}); // a shape, or a frame around some
                const auto framed = board.canvas->shapes().find(board.canvas->selection().names().value(0));
                const QPointF grip = framed ? framed->position() : to;
                board.drag({grip, grip + QPointF(30, 20)});
            }
            if (upTo(3) == 0)
                all.time.advance(std::chrono::milliseconds(upTo(100)));
            if (upTo(20) == 0)
                dan.open(dan.view.name == "content_3"_L1 ? 4 : 3);
        }
        dan.open(3);
        for (Board* board : boards) {
            board->finger.release({}, true);
            board->keyboard.focus(nullptr);
            board->take(u"select"_s);
        }
        all.time.advance(1s);
        Board late(all, u"4"_s);
        all.time.advance(1s);
        const QImage picture = ann.picture();
        for (Board* board : {&ben, &cleo, &dan, &late}) {
            ASSERT_EQ(board->shapes().toStdString(), ann.shapes().toStdString())
                << "seed " << seed << ", user " << board->host.userId().toStdString();
            ASSERT_EQ(board->picture(), picture);
        }
        EXPECT_GT(ann.canvas->shapes().onCanvas().size(), 20u);
    }
}
