/*
 * Drags, taps and hovers over shapes on a board and checks what they tell the canvas, where they
 * end up in the stacking order and what their records hold. Handlers on the shapes write event
 * names into one log, and take() empties it, so an expectation sees just what came since the last
 * one. Time stands still until a test advances it, which matters because the report of a release
 * comes 50 ms after the pointer goes up. The second fixture puts a group with two members on the
 * same board.
 */
#include "samples.h"
#include "whiteboard/shapes/shapegroup.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A board where two squares lie, and a log of what the shapes tell the canvas.
struct Handling : testing::Test, Board
{
    // Names in order of arrival. " remove" is added if RemoveShape() holds at the moment of the
    // event, so the log also shows whether a shape was armed before or after it spoke.
    std::vector<std::string> told;
    // Binds the logging handlers, and lets a test take one of them off again by its event type.
    Lifetime life;
    // Middle at (150, 140), turned by 30 degrees, and lowest on the canvas, so a rise to index 1
    // can be told from its usual place 0.
    ShapePtr square;

    Handling()
    {
        // Shapes added without this flag count as made by the user and start with focus and
        // perhaps a frame, which would spoil the starting state of the tests.
        context->addingFromFso = true;
        square = listened(add({"rectangle", {100, 100}, {200, 180}, {}, 30}));
        listened(add({"rectangle", {400, 100}, {500, 180}}));
        context->addingFromFso = false;
    }
    ShapePtr listened(const ShapePtr& shape)
    {
        listen<ShapeSelected>(*shape);
        listen<ShapeUpdate>(*shape);
        listen<ShapeReleased>(*shape);
        listen<ClusterDrag>(*shape);
        return shape;
    }
    template <class Event>
    void listen(ShapesOutterContainer& shape)
    {
        shape.on<Event>(life, [this](const Event& event) {
            told.push_back(Event::name + (event.shape.RemoveShape() ? " remove" : std::string()));
        });
    }
    std::vector<std::string> take() { return std::exchange(told, {}); }
    void dragBy(QPointF way, QPointF from = {150, 140})
    {
        pointer.press(from, true);
        pointer.move(from + way, true);
        pointer.release(from + way, true);
        // Waits for the delayed shapeReleased, so that it lands in this drag's log and not in the
        // next one's.
        time.advance(50ms);
    }
};

} // namespace

TEST_F(Handling, aDraggedShapeFollowsOnTopAndWritesItsRecord)
{
    pointer.press({150, 140}, true);
    EXPECT_THAT(take(), ElementsAre("shapeSelected"));
    EXPECT_TRUE(context->iAmDoingSomething);
    EXPECT_EQ(square->opacity(), 0.5);
    // Of two shapes index 1 is the top. The release must bring back 0, or each touch would change
    // the order for good.
    EXPECT_EQ(canvas->indexOf(*square), 1);
    pointer.move({170, 150}, true);
    EXPECT_EQ(square->position(), QPointF(170, 150));
    pointer.release({170, 150}, true);
    EXPECT_THAT(take(), ElementsAre("shapeUpdate"));
    EXPECT_FALSE(context->iAmDoingSomething);
    EXPECT_EQ(square->opacity(), 1);
    EXPECT_EQ(canvas->indexOf(*square), 0);
    EXPECT_EQ(*square->shapeInfo->startPoint, QPointF(120, 110));
    EXPECT_EQ(*square->shapeInfo->endPoint, QPointF(220, 190));
    // The old record keeps the place from before the drag, and changeInXY holds the difference.
    EXPECT_EQ(*square->oldInfo->startPoint, QPointF(100, 100));
    EXPECT_EQ(square->changeInXY, QPointF(20, 10));
    // One millisecond short of the delay nothing may have come yet.
    time.advance(49ms);
    EXPECT_THAT(take(), IsEmpty());
    time.advance(1ms);
    EXPECT_THAT(take(), ElementsAre("shapeReleased"));
}

TEST_F(Handling, smallSlipsAreNoMove)
{
    const struct
    {
        QPointF way;
        // The limit is not the same both ways: 2 to the right is no move yet, but 2 to the left or
        // upwards is one.
        bool moves;
    } rows[] = {{{1, 1}, false},  {{2, 0}, false}, {{3, 0}, true},
                {{-1, 0}, false}, {{-2, 0}, true}, {{0, -2}, true}};
    for (const auto& row : rows) {
        // A round that counted as a move has written a new start, so position and start go back
        // before the next one, and each way is measured from the same place.
        square->setPosition({150, 140});
        *square->shapeInfo->startPoint = {100, 100};
        dragBy(row.way);
        const auto told = take();
        EXPECT_EQ(std::count(told.begin(), told.end(), "shapeUpdate"), row.moves)
            << row.way.x() << " " << row.way.y();
    }
}

TEST_F(Handling, whoMayNotWriteChangesNothing)
{
    mayWrite = false;
    square->shapeInfo->currentIndex = 7; // as the first load of a tab leaves it
    dragBy({50, 50});
    // Neither a selection nor an update is told, but the release still is, so whoever waits for
    // the end of a touch gets it.
    EXPECT_THAT(take(), ElementsAre("shapeReleased"));
    EXPECT_EQ(canvas->indexOf(*square), 0);
    EXPECT_EQ(square->position(), QPointF(150, 140));
}

TEST_F(Handling, aShapeIsPutDownAlsoWhenTheOtherHandTakesAnotherTool)
{
    pointer.press({150, 140}, true);
    pointer.move({170, 150}, true);
    // The tool changes between move and release. If the release were handled just for the select
    // tool, the shape would stay half transparent and on top.
    context->ShapeToDraw = "freehand";
    pointer.release({170, 150}, true);
    EXPECT_EQ(square->opacity(), 1);
    EXPECT_EQ(canvas->indexOf(*square), 0);
    // No shapeReleased here, because the clock has not moved since the release.
    EXPECT_THAT(take(), ElementsAre("shapeSelected", "shapeUpdate"));
}

TEST_F(Handling, theDeleteToolArmsBeforeItPresses)
{
    context->ShapeToDraw = "del";
    pointer.press({150, 140}, true);
    // The mark shows that RemoveShape() was already set when the canvas heard of the selection,
    // which is when it has to know.
    EXPECT_THAT(take(), ElementsAre("shapeSelected remove"));
    EXPECT_GT(square->blur(), 0);
    pointer.release({150, 140}, true);
    time.advance(50ms);
    // Letting go disarms the shape, and with this tool no release is reported even after the
    // delay.
    EXPECT_FALSE(square->RemoveShape());
    EXPECT_EQ(square->blur(), 0);
    EXPECT_THAT(take(), IsEmpty());
}

// Escape takes the select tool while the mouse still lies on the shape. The next press must only select it.
TEST_F(Handling, anotherToolDisarmsWhatTheDeleteToolArmed)
{
    context->ShapeToDraw = "del";
    // The pointer comes over the shape without a press and does not leave it again, so there is no
    // leaving that could undo the arming.
    pointer.move({150, 140}, false);
    context->ShapeToDraw = "select";
    pointer.press({150, 140}, false);
    EXPECT_THAT(take(), ElementsAre("shapeSelected"));
    pointer.release({150, 140}, false);
    EXPECT_EQ(square->blur(), 0);
}

TEST_F(Handling, highlighterStrokesStayWhereTheyMark)
{
    const ShapePtr mark = listened(add({"hl", {300, 300}, {400, 300}, "-0.5:0;0.5:0;", 0, 30}));
    dragBy({20, 20}, {350, 300});
    // There is no shapeUpdate in between, and the start point below is still the old one.
    EXPECT_THAT(take(), ElementsAre("shapeSelected", "shapeReleased"));
    EXPECT_EQ(*mark->shapeInfo->startPoint, QPointF(300, 300));
    mark->showAnchors();
    EXPECT_FALSE(mark->shapeInFocus);
}

// The canvas answers an update by building the shape anew, while the old one still runs its handler.
TEST_F(Handling, aReplacedShapeStillReportsItsRelease)
{
    std::weak_ptr<ShapesOutterContainer> old = square;
    // The logging handler goes first, so the log has no shapeUpdate. The shape added in its place
    // has no handlers, so the shapeReleased must come from the old one.
    square->off<ShapeUpdate>(life);
    square->on<ShapeUpdate>(life, [&] {
        canvas->remove(*square);
        // Canvas and fixture both let go of the shape in the middle of its own release. It has to
        // keep itself alive until the delayed report is out, and no longer, which the weak pointer
        // checks at the end.
        square = nullptr;
        add({"rectangle", {120, 110}, {220, 190}});
    });
    dragBy({20, 10});
    EXPECT_THAT(take(), ElementsAre("shapeSelected", "shapeReleased"));
    EXPECT_TRUE(old.expired());
}

TEST_F(Handling, tellsEachStepOfDraggingSeveral)
{
    context->clusterSelected = true;
    pointer.press({150, 140}, true);
    pointer.move({160, 140}, true);
    // Counted from the press and not from the last move: after (10, 0) the next step gives (20,
    // 5), not (10, 5).
    EXPECT_EQ(square->changeInXY, QPointF(10, 0));
    pointer.move({170, 145}, true);
    EXPECT_EQ(square->changeInXY, QPointF(20, 5));
    EXPECT_THAT(take(), ElementsAre("shapeSelected", "ClusterDrag", "ClusterDrag"));
    pointer.release({170, 145}, true);
    EXPECT_EQ(square->changeInXY, QPointF(20, 5));
}

TEST_F(Handling, aMovieIsSelectedAsSoonAsItIsTouched)
{
    mayWrite = false;
    context->ShapeToDraw = "del";
    listened(add({"content", {300, 300}, {400, 400}, "http://host/show.swf"}));
    listened(add({"content", {500, 300}, {600, 400}, "http://host/swf/a.png"}));
    pointer.move({350, 350}, false);
    pointer.move({550, 350}, false);
    // Two shapes were passed over and one spoke: "swf" counts at the end of an address, not as the
    // name of a folder. There is no " remove" either, although the delete tool is chosen.
    EXPECT_THAT(take(), ElementsAre("shapeSelected"));
}

TEST_F(Handling, aSelectedShapeShowsItsFrame)
{
    // The frame may be missing or just hidden; both count as none.
    const auto frameOf = [](const ShapePtr& shape) {
        const auto frame = shape->child("outerBorder");
        return frame && frame->isVisible();
    };
    EXPECT_FALSE(frameOf(square)) << "it came from the server";
    square->showAnchors();
    EXPECT_TRUE(frameOf(square) && square->shapeInFocus);
    square->hideAnchors();
    EXPECT_FALSE(frameOf(square) || square->shapeInFocus);

    const ShapePtr made = add({"ellipse", {0, 0}, {9, 9}});
    EXPECT_TRUE(frameOf(made) && made->shapeInFocus) << "this user made it with the select tool";
    const ShapePtr line = add({"line", {0, 0}, {9, 9}});
    // A line can have the focus but gets no frame.
    line->showAnchors();
    EXPECT_TRUE(!frameOf(line) && line->shapeInFocus);
}

TEST_F(Handling, theMoveCursorTurnsWithTheShape)
{
    std::vector<std::string> shown;
    context->showCursor = [&](const display::NodePtr& cursor) {
        // The angle is part of the name, so the 30 of the square must show up in its cursor. The
        // second move ends in the gap between the squares, where the cursor is taken away with a
        // null node.
        shown.push_back(cursor ? cursor->name().toStdString() + std::to_string(int(cursor->rotation()))
                               : "none");
    };
    pointer.move({150, 140}, false);
    pointer.move({300, 140}, false);
    EXPECT_THAT(shown, ElementsAre("shapeOverCursor30", "none"));
}

TEST(Cursors, thePensDotLiesWhereItDraws)
{
    // Odd and even sizes both matter, since rounding half a pixel would push the middle off the
    // origin for one of them.
    for (const int size : {2, 7, 30}) {
        const ActionCursors cursors{.cursorName = "freehand", .toolLineSize = size};
        EXPECT_EQ(cursors.picture()->bounds().center(), QPointF());
    }
}

namespace {

// The group's middle is (200, 350), and its members lie relative to that: left covers 160 to 200
// across and 325 to 375 down on the canvas, right covers 260 to 290 across.
struct Grouped : Handling
{
    std::shared_ptr<ShapeGroup> group;
    ShapePtr left, right;

    Grouped()
    {
        context->addingFromFso = true;
        group = std::static_pointer_cast<ShapeGroup>(add({"group", {100, 300}, {300, 400}}));
        left = member({-40, -25}, {0, 25});
        right = member({60, -25}, {90, 25});
        // Lies above the group, so that raising the group and putting it back make a visible
        // difference.
        add({"rectangle", {350, 300}, {360, 310}});
        context->addingFromFso = false;
    }
    ShapePtr member(QPointF start, QPointF end)
    {
        return listened(add({"rectangle", start, end, {}, 0, 2, 0, -1, group->name()}, group.get()));
    }
};

} // namespace

TEST_F(Grouped, aPressedMemberCarriesItsWholeGroup)
{
    EXPECT_EQ(canvas->hit({165, 340}), left);
    EXPECT_EQ(canvas->hit({230, 350}), nullptr) << "the group has no area of its own";
    const int place = canvas->indexOf(*group);
    const auto inOrder = group->children();
    Lifetime canvasLife;
    // Plays the canvas, which answers the selection of a member by selecting the group.
    left->on<ShapeSelected>(canvasLife, [this] { group->showAnchors(); });
    pointer.press({165, 340}, true);
    EXPECT_EQ(canvas->indexOf(*group), canvas->childCount() - 1);
    pointer.move({185, 350}, true);
    EXPECT_EQ(group->position(), QPointF(220, 360));
    EXPECT_EQ(group->opacity(), 1);
    pointer.release({185, 350}, true);
    time.advance(50ms);
    EXPECT_THAT(take(), ElementsAre("shapeSelected", "shapeUpdate", "shapeReleased"));
    EXPECT_EQ(canvas->indexOf(*group), place);
    EXPECT_EQ(group->children(), inOrder);
    EXPECT_EQ(*group->shapeInfo->startPoint, QPointF(120, 310));
    EXPECT_EQ(*group->shapeInfo->endPoint, QPointF(320, 410));
    // The record of a member is relative to the group, so moving the group must not touch it.
    EXPECT_EQ(*left->shapeInfo->startPoint, QPointF(-40, -25));

    dragBy({0.4, 0.4}, {185, 350});
    EXPECT_THAT(take(), ElementsAre("shapeSelected", "shapeReleased")) << "still in the same whole pixel";
}

// Members lie at fractions of pixels. Their half sizes must not add up to another pixel.
TEST_F(Grouped, aTapMovesNoMemberHoweverItLies)
{
    for (int i = 1; i < 400; ++i) {
        // Widths from about 0.1 to 44.6 keep the member between left and right, so the press in
        // its middle meets no other.
        const ShapePtr odd = member({11, -25}, {11 + i * 0.1117, 25});
        dragBy({0, 0}, group->position() + odd->position());
        ASSERT_THAT(take(), ElementsAre("shapeSelected", "shapeReleased")) << i;
        group->remove(*odd);
    }
}

TEST_F(Grouped, selectsAndRecordsByItsOwnRules)
{
    EXPECT_EQ(group->shapeInfo->groupName, "");
    EXPECT_EQ(group->oldInfo->groupName, "noGroup");
    EXPECT_EQ(group->oldInfo->shapeRatios, "");

    left->showAnchors();
    EXPECT_FALSE(left->shapeInFocus) << "a member follows its group";
    // Set by hand, to show that hiding the group's anchors also clears the focus of its members.
    left->shapeInFocus = true;
    group->showAnchors();
    group->hideAnchors();
    EXPECT_FALSE(group->shapeInFocus || left->shapeInFocus);
    EXPECT_EQ(canvas->hit({165, 340}), left);
}
