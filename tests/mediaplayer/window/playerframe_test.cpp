#include "mediaplayer/window/playerframe.h"

#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace mediaplayer;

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
