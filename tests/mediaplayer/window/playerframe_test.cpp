#include "mediaplayer/window/playerframe.h"

#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace mediaplayer;
using namespace Qt::StringLiterals;

namespace {

class PlayerFrameTest : public testing::Test
{
protected:
    PlayerFrameTest()
    {
        box.setSurroundings({1000, 700});
        box.place({100, 100, 480, 400});
        grasp();
    }
    void grasp()
    {
        frame.setMovable(true);
        frame.startDrag();
        frame.drag({10, 10});
        frame.drag({60, 10});
    }
    ManualScheduler time;
    LiteWindowBox box{time};
    const EventTarget window;
    PlayerFrame frame{box, window};
};

} // namespace

// His writing control was taken back, or the class was lost, while his finger was on the window.
TEST_F(PlayerFrameTest, whoMayNoLongerMoveTheWindowLetsItGo)
{
    const std::function<void()> ends[] = {[this] { frame.setMovable(false); }, [this] { frame.reset(); }};
    for (const auto& end : ends) {
        grasp();
        EXPECT_EQ(box.opacity(), 0.65);
        end();
        frame.drag({60, 10});
        EXPECT_FALSE(frame.stopDrag()) << "nobody else has seen it move";
        EXPECT_EQ(box.rectangle().left(), 100);
        EXPECT_EQ(box.opacity(), 1);
    }
}

TEST_F(PlayerFrameTest, aWindowThatSomebodyMaximizesMeanwhileKeepsItsPlace)
{
    box.maximizeWindow();
    time.advance(1s);
    EXPECT_FALSE(frame.stopDrag());
}

TEST_F(PlayerFrameTest, aWindowThatIsPushedOnItsWayBackStaysWhereEverybodySeesIt)
{
    frame.setMovable(false);
    frame.setMovable(true);
    box.maximizeWindow();
    time.advance(1s);
    frame.setMaximized(false);
    time.advance(100ms); // it is still getting smaller
    grasp();
    EXPECT_TRUE(frame.stopDrag());
    time.advance(1s);
    const QRectF place = box.rectangle();
    frame.moveTo(frame.place());
    EXPECT_LT((box.rectangle().topLeft() - place.topLeft()).manhattanLength(), 1);
}

TEST_F(PlayerFrameTest, aWindowThatIsPushedAsideGetsSmallerForEverybody)
{
    frame.setMovable(false);
    frame.setMovable(true);
    LiteWindowBox otherBox{time};
    PlayerFrame other{otherBox, window};
    for (LiteWindowBox* each : {&box, &otherBox}) {
        each->setSurroundings({1250, 1000}); // the board: 1000 wide
        each->place({{4, 4}, QSizeF(1000, 800)});
    }
    const struct
    {
        const char* why;
        QPointF by;
        QRectF place;
    } rows[] = {
        {"there is room on the left", {500, 0}, {504, 4, 500, 400}},
        {"and above", {0, 692}, {504, 696, 375, 300}},
        {"it comes back as it went", {-400, -642}, {104, 54, 900, 720}},
        {"there is room on the right", {-600, 0}, {4, 54, 500, 400}},
        {"its controls can always be reached", {-900, 2000}, {4, 740, 320, 256}},
    };
    for (const auto& row : rows) {
        frame.startDrag();
        const QPointF finger = box.rectangle().center();
        const auto dragTo = [&](const QPointF& place) { frame.drag(place - box.rectangle().topLeft()); };
        dragTo(finger);
        dragTo(finger + row.by / 2);
        dragTo(finger + row.by);
        EXPECT_TRUE(frame.stopDrag());
        EXPECT_EQ(box.rectangle(), row.place) << row.why;
        other.moveTo(frame.place());
        EXPECT_NEAR(otherBox.rectangle().x(), row.place.x(), 1) << row.why;
        EXPECT_NEAR(otherBox.rectangle().width(), row.place.width(), 1) << row.why;
    }
    box.setSurroundings({625, 500}); // the tablet was turned
    EXPECT_EQ(box.rectangle().bottomRight(), QPointF(324, 496));
}

TEST_F(PlayerFrameTest, leavesTheButtonsOfTheBoardFreeHoweverTheTabletIsTurned)
{
    frame.reset();
    for (const QSizeF size : {QSizeF(800, 1250), QSizeF(1250, 800), QSizeF(800, 1250)}) {
        box.setSurroundings(size);
        EXPECT_EQ(box.rectangle(), QRectF(4, 24, size.width() - 250, 0.8 * size.height()));
    }
    box.maximizeWindow();
    time.advance(1s);
    box.setSurroundings({1250, 800});
    box.restoreWindow();
    time.advance(1s);
    EXPECT_EQ(box.rectangle(), QRectF(4, 24, 1000, 640));
}

TEST_F(PlayerFrameTest, waitsForItsPlaceUntilTheClassroomHasASize)
{
    frame.reset();
    const QRectF before = box.rectangle();
    box.setSurroundings({});
    frame.moveTo(u"0.5~0.5"_s);
    EXPECT_EQ(box.rectangle(), before);
    box.setSurroundings({1250, 1000});
    EXPECT_EQ(box.rectangle().topLeft(), QPointF(625, 500));
}
