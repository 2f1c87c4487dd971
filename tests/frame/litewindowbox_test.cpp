/*
 * Tests a window that can be maximized, minimized, restored and dragged, with its moves run on a
 * clock the test advances. The fixture writes down the name of each event it listens to, and a
 * test compares that list and the rectangle after each step. Taps on the button and direct calls
 * go different ways: the tap adds the "pre" events. The rectangle to return to is kept in
 * restoreCoordinates, which dragging changes as well.
 */
#include "frame/litewindowbox.h"

#include <gtest/gtest.h>

using namespace LiteWindowBoxEvent;

namespace {

class LiteWindowBoxTest : public testing::Test
{
protected:
    LiteWindowBoxTest()
    {
        box.onMaximize = {4, 4, 800, 700};
        // The tests count on this rectangle as the normal place, so changing it changes their
        // expected numbers.
        box.place({10, 20, 300, 200});
        hear<PreMaximize>();
        hear<PreRestore>();
        hear<Maximize>();
        hear<Restore>();
        hear<Minimize>();
        hear<MinimizeEffectEnd>();
        hear<MoveEffectEnd>();
        hear<MaximizeEffectEnd>();
        hear<RestoreEffectEnd>();
        hear<DragStart>();
        hear<DragEnd>();
    }
    template <class Event>
    void hear()
    {
        box.on<Event>(life, [this] { heard.append(QString::fromLatin1(Event::name)); });
    }
    // Hands out the names heard so far and empties the list, so the next check sees just what came
    // after this one.
    QString told() { return std::exchange(heard, {}).join(u' '); }
    void tapToggle()
    {
        box.pressToggle();
        box.clickToggle();
    }

    // The box is built with this scheduler, so it has to be declared first.
    ManualScheduler time;
    LiteWindowBox box{time};
    QStringList heard;
    // Goes with each handler. As the last member it is destroyed before the list that the handlers
    // write to.
    Lifetime life;
};

} // namespace

TEST_F(LiteWindowBoxTest, growsToItsPlaceAndComesBack)
{
    tapToggle();
    EXPECT_EQ(told(), "preMaximize maximize");
    EXPECT_EQ(box.currentWindowState(), "maximized");
    // Halfway through the move the width lies strictly between 300 and 800. At 400 ms the move
    // ends, and the end of maximizing is told one step of 16 ms later.
    time.advance(200ms);
    EXPECT_GT(box.rectangle().width(), 300);
    EXPECT_LT(box.rectangle().width(), 800);
    time.advance(200ms);
    EXPECT_EQ(told(), "moveEffectEnd");
    time.advance(16ms);
    EXPECT_EQ(told(), "maximizeEffectEnd");
    EXPECT_EQ(box.rectangle(), QRectF(4, 4, 800, 700));
    EXPECT_TRUE(box.isToggleSelected());

    tapToggle();
    time.advance(1s);
    EXPECT_EQ(told(), "preRestore restore moveEffectEnd restoreEffectEnd");
    EXPECT_EQ(box.rectangle(), QRectF(10, 20, 300, 200));
    EXPECT_FALSE(box.isToggleSelected());
}

TEST_F(LiteWindowBoxTest, maximizingAMaximizedWindowRestoresIt)
{
    box.maximizeWindow();
    time.advance(200ms);
    // The first growth never finishes, so no maximizeEffectEnd is told for it, while its
    // moveEffectEnd comes before the restore.
    box.maximizeWindow();
    time.advance(1s);
    EXPECT_EQ(box.rectangle(), QRectF(10, 20, 300, 200));
    // The second call stops the first move, which counts as its end.
    EXPECT_EQ(told(), "maximize moveEffectEnd restore moveEffectEnd restoreEffectEnd");
}

TEST_F(LiteWindowBoxTest, restoringANormalWindowOnlyMovesIt)
{
    // Restoring goes to these coordinates even from the normal state. As the state does not
    // change, no restore event is told.
    box.restoreCoordinates = {1, 2, 400, 300};
    box.restoreWindow();
    time.advance(1s);
    EXPECT_EQ(told(), "moveEffectEnd restoreEffectEnd");
    EXPECT_EQ(box.rectangle(), QRectF(1, 2, 400, 300));
}

TEST_F(LiteWindowBoxTest, endsWhereItsOwnerPlacesItMeanwhile)
{
    box.maximizeWindow();
    time.advance(200ms);
    // Placing the window in mid-move replaces the target. The 300 ms afterwards go past the time
    // at which the old move would have ended, and must not pull the window back.
    box.place({0, 0, 1000, 900});
    time.advance(300ms);
    EXPECT_EQ(box.rectangle(), QRectF(0, 0, 1000, 900));
}

TEST_F(LiteWindowBoxTest, leavesTheLayoutToAnOwnerWhoWantsIt)
{
    // The owner still hears the events, but the box leaves its rectangle alone.
    box.usePredefinedMethods = false;
    tapToggle();
    time.advance(1s);
    EXPECT_EQ(told(), "preMaximize maximize");
    EXPECT_EQ(box.rectangle(), QRectF(10, 20, 300, 200));
}

TEST_F(LiteWindowBoxTest, isDraggedByItsTitleAndStaysWhereItWasLeft)
{
    // The press is 5 to the right of and 5 below the corner at (10, 20). Dragging to (115, 65)
    // moves the window by (100, 40), so its corner ends at (110, 60).
    box.pressTitle(15, 25);
    EXPECT_EQ(box.opacity(), 0.65);
    box.dragTitle(115, 65);
    box.releaseTitle();
    EXPECT_EQ(told(), "dragStart dragEnd");
    EXPECT_EQ(box.opacity(), 1);
    EXPECT_EQ(box.rectangle(), QRectF(110, 60, 300, 200));
    EXPECT_EQ(box.restoreCoordinates, box.rectangle());

    box.maximizeWindow();
    time.advance(1s);
    // Empties the list, so that the events of growing do not count in the check below.
    told();
    box.pressTitle(15, 25);
    box.dragTitle(115, 65);
    box.releaseTitle();
    EXPECT_EQ(told(), "") << "a maximized window stays";
}

TEST_F(LiteWindowBoxTest, isNotLeftTranslucentWhenItGrowsUnderTheFinger)
{
    box.pressTitle(15, 25);
    // Maximizing takes the window from the finger. The later release must neither move it nor
    // leave it at the opacity of a drag.
    box.maximizeWindow();
    time.advance(1s);
    box.releaseTitle();
    EXPECT_EQ(box.opacity(), 1);
    EXPECT_EQ(box.rectangle(), box.onMaximize);
}

TEST_F(LiteWindowBoxTest, comesBackFromItsTitleBarToWhereItWas)
{
    box.onMinimize = {0, 700, 150, 20};
    box.minimizeWindow();
    time.advance(1s);
    EXPECT_EQ(box.rectangle(), box.onMinimize);
    EXPECT_EQ(told(), "minimize moveEffectEnd minimizeEffectEnd");
    // On a minimized window this call returns to the state before minimizing, here the normal one,
    // and does not maximize.
    box.maximizeWindow();
    time.advance(1s);
    EXPECT_EQ(box.rectangle(), QRectF(10, 20, 300, 200));

    // Three calls without any time between them: the state before minimizing counts, although the
    // window never reached its full size. The normal rectangle survives this as well.
    box.maximizeWindow();
    box.minimizeWindow();
    box.maximizeWindow();
    time.advance(1s);
    EXPECT_EQ(box.rectangle(), box.onMaximize) << "it was maximized before";
    box.restoreWindow();
    time.advance(1s);
    EXPECT_EQ(box.rectangle(), QRectF(10, 20, 300, 200));
}

TEST_F(LiteWindowBoxTest, staysWhereItCanBeGrasped)
{
    box.setSurroundings({800, 600});
    for (const QPointF far : {QPointF(-5000, -5000), QPointF(5000, 5000)}) {
        // Pressed relative to the present corner, because the second round begins where the first
        // one left the window.
        box.pressTitle(box.rectangle().x() + 5, box.rectangle().y() + 5);
        box.dragTitle(far.x(), far.y());
        box.releaseTitle();
        // Just the title strip matters, since the window is dragged by it: 48 of its width and its
        // full height have to stay in sight.
        const QRectF title(box.rectangle().topLeft(), QSizeF(box.rectangle().width(), box.topBarHeight));
        const QRectF seen = title.intersected({0, 0, 800, 600});
        EXPECT_GE(seen.width(), 48) << far.x();
        EXPECT_EQ(seen.height(), box.topBarHeight) << far.x();
    }
    // The window was last left at the lower right of 800 by 600. Smaller surroundings must bring
    // it back without a drag.
    box.setSurroundings({500, 400}); // the tablet was turned
    EXPECT_LT(box.rectangle().x(), 500 - 48);
    EXPECT_LE(box.rectangle().y(), 400 - box.topBarHeight);
}
