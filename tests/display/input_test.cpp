#include "display/input.h"
#include "figures.h"

#include <gmock/gmock.h>

using namespace display;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A board of 200 x 200 with a shape that holds a knob, and a log of all that they hear.
struct Input : testing::Test
{
    NodePtr board = blockNode("board", {0, 0, 200, 200});
    NodePtr shape = blockNode("shape", {-30, -30, 60, 60});
    NodePtr knob = blockNode("knob", {-5, -5, 10, 10});
    std::vector<std::string> heard;
    Lifetime life;
    std::unique_ptr<PointerDispatcher> pointer;

    Input()
    {
        shape->setPosition({100, 100});
        board->add(shape);
        shape->add(knob);
        for (const NodePtr& node : {board, shape, knob}) {
            listen<PointerPressed>(*node);
            listen<PointerMoved>(*node);
            listen<PointerReleased>(*node);
            listen<RolledOver>(*node);
            listen<RolledOut>(*node);
        }
        pointer = std::make_unique<PointerDispatcher>(board);
    }
    template <class Event>
    void listen(Node& node)
    {
        node.on<Event>(life, [&] { heard.push_back(node.name().toStdString() + " " + Event::name); });
    }
    std::vector<std::string> take() { return std::exchange(heard, {}); }
};

} // namespace

TEST_F(Input, rollsATouchOverBeforeItsPressAndOutAfterItsRelease)
{
    pointer->press({100, 100}, true);
    EXPECT_THAT(take(), ElementsAre("board rollOver", "shape rollOver", "knob rollOver",
                                    "knob pointerPressed", "shape pointerPressed", "board pointerPressed"));
    pointer->release({100, 100}, true);
    EXPECT_THAT(take(), ElementsAre("knob pointerReleased", "shape pointerReleased", "board pointerReleased",
                                    "knob rollOut", "shape rollOut", "board rollOut"));
}

TEST_F(Input, risesUntilSomebodyStopsIt)
{
    Lifetime guard;
    shape->on<PointerPressed>(guard, [](const PointerPressed& event) { event.stop(); });
    pointer->move({100, 100}, false);
    take();
    EXPECT_TRUE(pointer->press({100, 100}, false));
    EXPECT_THAT(take(), ElementsAre("knob pointerPressed", "shape pointerPressed"));
    pointer->release({100, 100}, false);
    EXPECT_FALSE(pointer->press({10, 10}, false)) << "a press that nobody wants goes on to who scrolls";
}

TEST_F(Input, staysWithThePressedNodeUntilItIsGone)
{
    pointer->press({80, 100}, true);
    take();
    pointer->move({10, 10}, true);
    EXPECT_THAT(take(), ElementsAre("shape rollOut", "shape pointerMoved", "board pointerMoved"));
    board->remove(*shape); // another user's record replaced it
    pointer->release({10, 10}, true);
    EXPECT_THAT(take(), ElementsAre("board pointerReleased", "board rollOut"));
    pointer->release({10, 10}, true);
    EXPECT_THAT(take(), IsEmpty());

    board->add(shape);
    pointer->press({100, 100}, true);
    board->remove(*shape);
    take();
    pointer->release({900, 900}, true);
    EXPECT_THAT(take(), Contains("board pointerReleased")) << "beside everything";
}

TEST_F(Input, dragsANodeWithTheFingerAndKeepsTheGrip)
{
    board->setScale(2, 2);
    Lifetime grip;
    knob->on<PointerPressed>(grip, [&](const PointerPressed& event) { event.pointer.drag(shape); });
    pointer->press({102, 101}, true);
    pointer->move({142, 91}, true);
    EXPECT_EQ(shape->position(), QPointF(140, 90));
    EXPECT_TRUE(shape->snapshot());
    pointer->release({142, 91}, true);
    EXPECT_FALSE(shape->snapshot()) << "at rest it is painted exactly";
    pointer->move({10, 10}, true);
    EXPECT_EQ(shape->position(), QPointF(140, 90));
}

TEST_F(Input, aFingerMeetsAThinLineThatAMouseMisses)
{
    const auto line = std::make_shared<Node>("line");
    line->draw(Ink{{{0, 0}, {50, 0}}, {2, Qt::black}});
    line->setPosition({10, 20});
    board->add(line);
    listen<PointerPressed>(*line);
    const auto above = std::make_shared<Node>("above");
    above->draw(Ink{{{0, 0}, {50, 0}}, {2, Qt::black}});
    above->setPosition({10, 52});
    board->add(above);
    listen<PointerPressed>(*above);
    const struct
    {
        const char* why;
        QPointF point;
        bool touch;
        const char* first;
        double zoom = 1;
    } rows[] = {
        {"beside it with a mouse", {30, 26}, false, "board pointerPressed"},
        {"beside it with a finger", {30, 6}, true, "line pointerPressed"},
        {"between two, nearer to the lower one", {30, 35}, true, "line pointerPressed"},
        {"too far away", {30, 78}, true, "board pointerPressed"},
        {"a finger on something else means that", {100, 100}, true, "knob pointerPressed"},
        {"far away on the screen, where the board is shown larger",
         {30, 11},
         true,
         "board pointerPressed",
         4},
        {"near it on the screen, where the board is shown smaller",
         {30, 78},
         true,
         "above pointerPressed",
         0.5},
    };
    for (const auto& row : rows) {
        board->setScale(row.zoom, row.zoom);
        pointer->press(row.point, row.touch);
        const auto all = take();
        const auto pressed = std::find_if(all.begin(), all.end(), [](const std::string& event) {
            return event.ends_with("pointerPressed");
        });
        EXPECT_EQ(*pressed, row.first) << row.why;
        pointer->release(row.point, row.touch);
        take();
    }
}

TEST_F(Input, survivesThatAHandlerEmptiesTheBoard)
{
    Lifetime cleaner;
    knob->on<PointerPressed>(cleaner, [&] {
        board->removeChildren();
        shape.reset();
        knob.reset();
    });
    pointer->press({100, 100}, true);
    pointer->release({100, 100}, true);
    EXPECT_EQ(board->childCount(), 0);
}
