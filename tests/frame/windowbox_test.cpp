/*
 * Tests a window box that shrinks to a bar, can be popped in and out, is resized by its edges,
 * previews its content above the bar and shows a loader. As input it gets the presses, clicks and
 * drags of a pointer, and time moves when the test says so. The fixture collects the names of the
 * events, which shows both their order and that nothing else was told. With usePredefinedMethods
 * off, the box reports minimizing but leaves it to its owner.
 */
#include "frame/windowbox.h"
#include "frame/windowboxevent.h"

#include <gtest/gtest.h>

using namespace WindowBoxEvent;
using namespace Qt::StringLiterals;

namespace {

class WindowBoxTest : public testing::Test
{
protected:
    WindowBoxTest()
    {
        box.place({100, 50, 600, 400});
        box.onMinimize = {5, 700, 150, 40};
        hear<PreMinimize>();
        hear<Minimize>();
        hear<MinimizeEffectEnd>();
        // This event is heard under the name "preRestore", as the expected list in the first test
        // shows.
        hear<RestorePressed>();
        hear<Restore>();
        hear<PrePopIn>();
        hear<PopIn>();
        hear<PrePopOut>();
        hear<PopOut>();
        hear<Cross>();
        hear<ResizeStart>();
        hear<ResizeEnd>();
        hear<SmallWindowHideEffectEnd>();
        hear<TryAgain>();
    }
    template <class Event>
    void hear()
    {
        box.on<Event>(life, [this](const Event&) { heard.append(QString::fromLatin1(Event::name)); });
    }
    QString told() { return std::exchange(heard, {}).join(u' '); }
    // Press and click both belong to a real tap and lead to preMinimize and minimize. Half a
    // second is enough for the effect to end.
    void minimize()
    {
        box.pressMinimize();
        box.clickMinimize();
        time.advance(500ms);
    }

    ManualScheduler time;
    WindowBox box{time};
    QStringList heard;
    Lifetime life;
};

} // namespace

TEST_F(WindowBoxTest, becomesABarAndComesBack)
{
    minimize();
    EXPECT_EQ(told(), "preMinimize minimize minimizeEffectEnd");
    EXPECT_EQ(box.rectangle(), box.onMinimize);

    // The point lies inside the bar, which covers x from 5 to 155 and y from 700 to 740.
    box.pressTitle(20, 710);
    box.releaseTitle();
    box.clickTitle();
    time.advance(500ms);
    EXPECT_EQ(told(), "preRestore restore");
    EXPECT_EQ(box.rectangle(), QRectF(100, 50, 600, 400));
}

TEST_F(WindowBoxTest, leavesItToItsOwnerToDockIt)
{
    box.pressPop();
    box.clickPop();
    EXPECT_TRUE(box.isPoppedIn());
    // From here on minimizing is announced but not carried out, so the window is not minimized and
    // its rectangle stays. Popping out and the cross are still told.
    box.usePredefinedMethods = false;
    minimize();
    EXPECT_FALSE(box.isMinimized());
    box.pressPop();
    box.clickPop();
    box.clickCross();
    EXPECT_EQ(told(), "prePopIn popIn preMinimize minimize prePopOut popOut cross");
    EXPECT_EQ(box.rectangle(), QRectF(100, 50, 600, 400));
}

// The edge that is not taken stays where it is.
TEST_F(WindowBoxTest, isResizedByItsEdgesWithinItsBounds)
{
    using enum WindowBox::Edge;
    // Pointer and band are relative to the window's corner, the result is not. From the left,
    // pointer 100 gives x 200 and width 500, with the right edge still at 700. Pointer 300 would
    // leave a width of 300, so the width stops at 400 and x at 300. The band is empty as soon as a
    // size is out of bounds, even if the corner breaks just one of them.
    const struct
    {
        const char* why;
        WindowBox::Edge edge;
        QPointF pointer;
        QRectF band, result;
    } rows[] = {
        {"wider", Right, {650, 10}, {0, 0, 650, 400}, {100, 50, 650, 400}},
        {"too narrow", Right, {350, 10}, {}, {100, 50, 400, 400}},
        {"too wide", Right, {800, 10}, {}, {100, 50, 700, 400}},
        {"from the left", Left, {100, 10}, {100, 0, 500, 400}, {200, 50, 500, 400}},
        {"too far from the left", Left, {300, 10}, {}, {300, 50, 400, 400}},
        {"from the top", Top, {10, -50}, {0, -50, 600, 450}, {100, 0, 600, 450}},
        {"higher", Bottom, {10, 500}, {0, 0, 600, 500}, {100, 50, 600, 500}},
        {"by the corner", BottomRight, {500, 350}, {0, 0, 500, 350}, {100, 50, 500, 350}},
        {"the corner beyond one bound", BottomRight, {500, 250}, {}, {100, 50, 500, 300}},
        {"touched only", Right, {600, 10}, {0, 0, 600, 400}, {100, 50, 600, 400}},
    };
    for (const auto& row : rows) {
        // Each row starts from the same rectangle, as the release in the row before has changed
        // it.
        box.place({100, 50, 600, 400});
        box.pressEdge(row.edge);
        box.dragEdge(row.pointer.x(), row.pointer.y());
        // The band has to be read before the release, which applies the size.
        EXPECT_EQ(box.band(), row.band) << row.why;
        box.releaseEdge();
        EXPECT_EQ(box.rectangle(), row.result) << row.why;
        EXPECT_EQ(box.restoreCoordinates, row.result) << row.why;
        EXPECT_EQ(told(), "resizeStart resizeEnd");
    }
    minimize();
    // The list below has no resizeStart, so the press on the edge was ignored.
    box.pressEdge(Right);
    EXPECT_EQ(told(), "preMinimize minimize minimizeEffectEnd") << "a bar has no edges to take";
}

TEST_F(WindowBoxTest, hasOneIconAtATime)
{
    box.setIconSource(u"https://h/logo.png"_s);
    box.setIconClass(u"chat"_s);
    // Joining both values proves two things at once: the new one is set and the other is empty.
    EXPECT_EQ(box.iconSource() + box.iconClass(), u"chat"_s);
    box.setIconSource(u"https://h/logo.png"_s);
    EXPECT_EQ(box.iconSource() + box.iconClass(), u"https://h/logo.png"_s);
}

TEST_F(WindowBoxTest, showsWhatIsInTheBarUnderTheMouse)
{
    // The preview is tested with this switch on, set before the window becomes a bar.
    box.allowSmallMinimizeWindow = true;
    minimize();
    told();
    box.hover(true);
    // The preview does not begin at once: after 890 ms it is still at 0, and 800 ms later it is
    // complete.
    time.advance(890ms);
    EXPECT_EQ(box.preview(), 0);
    time.advance(800ms);
    EXPECT_EQ(box.preview(), 1);
    box.hover(false);
    time.advance(1500ms);
    EXPECT_GT(box.preview(), 0);
    // Coming back while the preview fades brings it up again, and the end of hiding is not told
    // for the broken-off fade.
    box.hover(true); // again before it is gone
    time.advance(1s);
    EXPECT_EQ(box.preview(), 1);
    EXPECT_EQ(told(), "");
    box.hover(false);
    // Longer than the 1500 ms above, after which something was still to be seen.
    time.advance(2100ms);
    EXPECT_EQ(box.preview(), 0);
    EXPECT_EQ(told(), "smallWindowHideEffectEnd");

    box.hover(true);
    time.advance(2s);
    box.clickTitle();
    // Checked without moving the clock: a click on the bar removes the preview immediately, with
    // no fade.
    EXPECT_EQ(box.preview(), 0) << "the window itself is back";
}

TEST_F(WindowBoxTest, asksAgainForWhatCouldNotBeLoaded)
{
    WindowBoxLoader& loader = *box.loader();
    // Values are rounded and capped at 100, so 99.5 becomes 100 and 42.4 becomes 42. There is no
    // lower bound: -3 stays -3.
    for (const auto& [given, taken] : {std::pair(150., 100), {99.5, 100}, {42.4, 42}, {-3., -3}}) {
        loader.setPercentage(given);
        EXPECT_EQ(loader.percentage(), taken);
    }
    loader.setFailureReason(u"no answer"_s);
    loader.setFailState();
    // Called on the loader but heard from the box. The percentage was -3 after the loop and is
    // back at 0, while the reason for the failure is kept.
    loader.tryAgain();
    EXPECT_EQ(loader.state(), WindowBoxLoader::LoadingState);
    EXPECT_EQ(loader.percentage(), 0);
    EXPECT_EQ(loader.failureReason(), "no answer");
    EXPECT_EQ(told(), "tryAgain");
}
