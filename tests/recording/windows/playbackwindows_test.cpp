/*
 * Presses, drags and docks the playback windows as a user would and compares the resulting
 * rectangles. A box is docked in the side panel, floating, maximized, or a small bar in the bottom
 * row, and the tests walk between these states while the room changes its size. Moves take time,
 * so the helpers let the clock run until they are over.
 */
#include "recording/windows/playbackwindows.h"

#include "shell/texts.h"

#include <gtest/gtest.h>

using namespace recording;
using namespace Qt::StringLiterals;

namespace {

constexpr double barHeight = PlaybackWindows::barHeight;

class PlaybackWindowsTest : public testing::Test
{
protected:
    // With this room the docked boxes, 280 wide, begin at x = 1024 - 280 = 744.
    PlaybackWindowsTest() { windows.setRoom({1024, 650}); }
    void settle() { time.advance(2s); }
    void pop(WindowBox& box)
    {
        box.pressPop();
        box.clickPop();
        settle();
    }
    void minimize(WindowBox& box)
    {
        box.pressMinimize();
        box.clickMinimize();
        settle();
    }
    void tapBar(WindowBox& box)
    {
        // The bar is pressed 10 inside its corner wherever it stands now, so this also works after
        // the row has moved.
        box.pressTitle(box.rectangle().x() + 10, box.rectangle().y() + 10);
        box.releaseTitle();
        box.clickTitle();
        settle();
    }

    ManualScheduler time;
    PlaybackWindows windows{time, Texts::bundle(), true};
    // These refer to the boxes of windows and are therefore declared after it.
    WindowBox &chat = *windows.chat(), &video = *windows.video(), &movie = *windows.movie(),
              &media = *windows.mediaPlayer();
};

} // namespace

TEST_F(PlaybackWindowsTest, standInThePanelUntilTheirButtonsHideThem)
{
    EXPECT_EQ(video.rectangle(), QRectF(744, 0, 280, 190));
    EXPECT_EQ(chat.rectangle(), QRectF(744, 190, 280, 460));
    windows.btnVideo_clickHandler();
    EXPECT_FALSE(video.isShown());
    // The box that remains takes the whole height: the 190 of the video and its own 460 make 650.
    EXPECT_EQ(chat.rectangle(), QRectF(744, 0, 280, 650));
    windows.btnchat_clickHandler();
    EXPECT_EQ(windows.panelWidth(), 0) << "the board gets all the room";
    windows.btnVideo_clickHandler();
    windows.btnchat_clickHandler();
    EXPECT_EQ(chat.rectangle(), QRectF(744, 190, 280, 460));
}

TEST_F(PlaybackWindowsTest, hideTheChatWhereverItIs)
{
    pop(chat);
    // The first pass hides the floating chat, the second the chat as a bar. In both cases it
    // returns to its floating place, so being small does not outlast being hidden.
    for (const bool isSmall : {false, true}) {
        if (isSmall)
            minimize(chat);
        windows.btnchat_clickHandler();
        settle();
        EXPECT_FALSE(chat.isShown());
        EXPECT_TRUE(windows.isChatOff());
        windows.btnchat_clickHandler();
        EXPECT_TRUE(chat.isShown());
        EXPECT_FALSE(windows.isChatOff());
        EXPECT_EQ(chat.rectangle(), QRectF(350, 100, 300, 460));
    }
}

TEST_F(PlaybackWindowsTest, floatWhereTheyWereBefore)
{
    pop(chat);
    EXPECT_EQ(chat.rectangle(), QRectF(350, 100, 300, 460));
    EXPECT_EQ(chat.opacity(), 1);
    chat.pressTitle(360, 110);
    // The press was 10 right of and 10 below the corner, so dragging to (160, 60) puts the corner
    // at (150, 50). Docking in between must not lose this place.
    chat.dragTitle(160, 60);
    chat.releaseTitle();
    pop(chat);
    EXPECT_EQ(chat.rectangle(), QRectF(744, 190, 280, 460));
    pop(chat);
    EXPECT_EQ(chat.rectangle(), QRectF(150, 50, 300, 460));
}

TEST_F(PlaybackWindowsTest, goBackToTheirPlacesForAReplay)
{
    windows.btnVideo_clickHandler();
    minimize(chat);
    // Opening again without end() keeps what the user has arranged. Only the end() that follows
    // makes the next opening a fresh start.
    windows.open({}); // of another tab
    EXPECT_TRUE(chat.isMinimized());
    windows.end();
    windows.open({});
    settle();
    EXPECT_EQ(video.rectangle(), QRectF(744, 0, 280, 190));
    EXPECT_EQ(chat.rectangle(), QRectF(744, 190, 280, 460));
    EXPECT_FALSE(chat.isMinimized());
    EXPECT_FALSE(windows.isVideoOff());
}

TEST_F(PlaybackWindowsTest, leaveThePanelToBecomeSmall)
{
    minimize(chat);
    EXPECT_EQ(chat.rectangle(), QRectF(5, 650 - barHeight, 150, barHeight));
    windows.setRoom({1366, 900});
    EXPECT_EQ(chat.rectangle(), QRectF(5, 900 - barHeight, 150, barHeight));
    // The chat was docked before it became small, yet its bar opens it as a floating box.
    tapBar(chat);
    EXPECT_EQ(chat.rectangle(), QRectF(350, 100, 300, 460));
    EXPECT_FALSE(chat.isPoppedIn());
}

TEST_F(PlaybackWindowsTest, closeTheirRowWhenOneOfThemLeavesIt)
{
    windows.showMovie(true, {60, 50, 400, 300});
    windows.showMediaPlayer(true, LiteWindowBox::Normal);
    minimize(chat);
    minimize(movie);
    minimize(media);
    // Bars are 150 wide and start at 5, in the order in which they were made small: 5, 155, 305.
    EXPECT_EQ(movie.rectangle().x(), 155);
    EXPECT_EQ(media.rectangle().x(), 305);
    tapBar(chat);
    EXPECT_EQ(movie.rectangle().x(), 5);
    EXPECT_EQ(media.rectangle().x(), 155);
    minimize(chat);
    // A bar that comes back joins the end of the row and does not reclaim its old place.
    EXPECT_EQ(chat.rectangle().x(), 305);
    windows.showMovie(false, {}); // the film is over
    settle();
    EXPECT_EQ(media.rectangle().x(), 5);
    EXPECT_EQ(chat.rectangle().x(), 155);
}

TEST_F(PlaybackWindowsTest, neverCoverTheBarsOfOthers)
{
    windows.showMediaPlayer(true, LiteWindowBox::Maximized);
    settle();
    minimize(chat);
    // A maximized box gives up the height of the row as long as another box has its bar there.
    EXPECT_EQ(media.rectangle(), QRectF(0, 0, 1024, 650 - barHeight));
    tapBar(chat);
    EXPECT_EQ(media.rectangle(), QRectF(0, 0, 1024, 650));
    minimize(media);
    minimize(chat);
    tapBar(media);
    // The player was maximized before it became small and is so again, but the chat's bar is still
    // there and keeps its strip free.
    EXPECT_EQ(media.rectangle(), QRectF(0, 0, 1024, 650 - barHeight)) << "as it was before";
    EXPECT_GT(media.order(), chat.order()) << "who taps its bar wants to see it";
    EXPECT_EQ(chat.rectangle().x(), 5);
}

TEST_F(PlaybackWindowsTest, followWhatTheClassSaw)
{
    EXPECT_FALSE(media.isShown());
    windows.showMediaPlayer(true, LiteWindowBox::Maximized);
    settle();
    EXPECT_EQ(media.rectangle(), QRectF(0, 0, 1024, 650));
    windows.showMediaPlayer(true, LiteWindowBox::Normal);
    settle();
    EXPECT_EQ(media.rectangle(), QRectF(100, 50, 640, 480));
    windows.showMovie(true, {60, 50, 400, 300});
    EXPECT_EQ(movie.rectangle().topLeft(), QPointF(60, 50));
    // The one shown last lies on top.
    EXPECT_GT(movie.order(), media.order());
}

// Only what floats can go into its button.
TEST_F(PlaybackWindowsTest, theVideoComesBackOutOfItsButton)
{
    pop(video);
    for (const bool isLarge : {false, true}) {
        if (isLarge)
            video.maximizeWindow();
        settle();
        // The place is read after everything has settled, once floating and once maximized, and
        // has to be the same after hiding and showing.
        const QRectF place = video.rectangle();
        windows.btnVideo_clickHandler();
        settle();
        EXPECT_FALSE(video.isShown());
        windows.btnVideo_clickHandler();
        settle();
        EXPECT_TRUE(video.isShown());
        EXPECT_EQ(video.rectangle(), place);
    }
    video.restoreWindow();
    settle();
    // Neither being maximized nor being hidden has overwritten the floating place.
    EXPECT_EQ(video.rectangle(), QRectF(40, 100, 300, 250));
}

TEST_F(PlaybackWindowsTest, leaveTheirLargeStateWhenTheyAreDocked)
{
    windows.showMediaPlayer(true, LiteWindowBox::Maximized);
    settle();
    pop(media);
    const QRectF docked(744, 0, 280, 190);
    EXPECT_EQ(media.rectangle(), docked);
    // A box that still counted as maximized would be laid out anew when the row changes, and so
    // leave the dock.
    minimize(chat); // the row of bars changes
    EXPECT_EQ(media.rectangle(), docked);

    media.clickMaximize();
    settle();
    EXPECT_EQ(media.rectangle(), QRectF(0, 0, 1024, 650 - barHeight));
    media.clickMaximize();
    settle();
    EXPECT_EQ(media.rectangle(), QRectF(100, 50, 640, 480)) << "where it floated before";
    EXPECT_TRUE(media.isResizable());
    media.pressTitle(300, 100);
    // Moving by 20 both ways shows that the box floats again and follows the finger from (100, 50)
    // to (120, 70).
    media.dragTitle(320, 120);
    media.releaseTitle();
    EXPECT_EQ(media.rectangle(), QRectF(120, 70, 640, 480));
}

TEST_F(PlaybackWindowsTest, showFilmsWholeHoweverSmallTheTabletIs)
{
    // The board is the room without the panel. In the room 720 wide it has 440, so the box must be
    // wider than 0.9 * 440 = 396; where the board is wider than 640, the limit is 576.
    const auto standsWhole = [this](const WindowBox& box) {
        const QRectF board(0, 0, windows.room().width() - windows.panelWidth(), windows.room().height());
        return board.contains(box.rectangle()) &&
               box.rectangle().width() > 0.9 * std::min(640., board.width());
    };
    windows.showMediaPlayer(true, LiteWindowBox::Normal);
    settle();
    // At x = 300 a film of 640 reaches 940, beyond the 744 of the first board. In the last room
    // the board has 1366 - 280 = 1086 and the film fits where the class had it.
    windows.showMovie(true, {300, 250, 640, 450});
    for (const QSizeF& room : {QSizeF(1024, 650), QSizeF(720, 1100), QSizeF(800, 480), QSizeF(1366, 900)}) {
        windows.setRoom(room);
        settle();
        EXPECT_TRUE(standsWhole(media)) << room.width();
        EXPECT_TRUE(standsWhole(movie)) << room.width();
    }
    EXPECT_EQ(movie.rectangle().topLeft(), QPointF(300, 250)) << "there is room again";
    movie.pressTitle(310, 260);
    movie.dragTitle(900, 300);
    movie.releaseTitle();
    const QRectF own = movie.rectangle();
    // Hiding both docked boxes widens the board and lays it out anew, but a film that the user has
    // moved stays where it is.
    windows.btnchat_clickHandler();
    windows.btnVideo_clickHandler();
    EXPECT_EQ(movie.rectangle(), own) << "where this user has moved it";
}

TEST_F(PlaybackWindowsTest, areSeenWholeOnASmallTabletAndOnOneThatWasTurned)
{
    const auto standsWhole = [this](const WindowBox& box) {
        return QRectF({}, windows.room()).contains(box.rectangle()) && box.rectangle().width() == 300;
    };
    // The chat's usual place ends at 350 + 300 = 650, past the width of 600. It has to move in and
    // keep its width of 300.
    windows.setRoom({600, 850});
    pop(chat);
    EXPECT_TRUE(standsWhole(chat)) << "out of the panel";
    pop(chat);
    minimize(chat);
    tapBar(chat);
    EXPECT_TRUE(standsWhole(chat)) << "out of its bar";

    windows.setRoom({1366, 600});
    chat.pressTitle(chat.rectangle().x() + 10, 110);
    // This puts the left edge at 1040 and the right one at 1340, still inside 1366 but far outside
    // 600. The room is turned once while the chat floats and once while it is a bar.
    chat.dragTitle(1050, 110);
    chat.releaseTitle();
    windows.setRoom({600, 1366});
    EXPECT_TRUE(standsWhole(chat));
    windows.setRoom({1366, 600});
    minimize(chat);
    windows.setRoom({600, 1366});
    tapBar(chat);
    EXPECT_TRUE(standsWhole(chat));
}

TEST_F(PlaybackWindowsTest, bringThePlayerBackAsLargeAsItWas)
{
    windows.showMediaPlayer(true, LiteWindowBox::Normal);
    settle();
    pop(media);
    minimize(media);
    tapBar(media);
    // The player was docked before it became small. It must not come back with the size of the
    // dock.
    EXPECT_EQ(media.rectangle(), QRectF(100, 50, 640, 480));
}

TEST_F(PlaybackWindowsTest, comeBackWithinReach)
{
    windows.setRoom({1366, 880});
    pop(chat);
    chat.pressTitle(360, 110);
    // The left edge goes to 1260, so the chat already hangs over the side at 1366. It may do so
    // again after the turn, but at least 96 of it stay in reach.
    chat.dragTitle(1270, 110);
    chat.releaseTitle();
    minimize(chat);
    windows.setRoom({1024, 1200}); // the tablet was turned
    tapBar(chat);
    EXPECT_EQ(chat.rectangle(), QRectF(1024 - 96, 100, 300, 460));

    // The left edge is all that is seen of it.
    chat.pressEdge(WindowBox::Left);
    chat.dragEdge(-200, 10);
    chat.releaseEdge();
    chat.pressEdge(WindowBox::Left);
    chat.dragEdge(300, 10);
    chat.releaseEdge();
    // Pulling the left edge inwards stops in time to keep those 96 visible.
    EXPECT_LE(chat.rectangle().x(), 1024 - 96);
    chat.pressEdge(WindowBox::Top);
    chat.dragEdge(10, -500);
    chat.releaseEdge();
    EXPECT_EQ(chat.rectangle().y(), 0);
    // Only the top edge moves, as far as 0; the bottom stays at 100 + 460 = 560.
    EXPECT_EQ(chat.rectangle().bottom(), 560);
}

TEST_F(PlaybackWindowsTest, reachTheirRowAlthoughItClosesUpMeanwhile)
{
    windows.showMovie(true, {60, 50, 400, 300});
    minimize(chat);
    movie.pressMinimize();
    movie.clickMinimize();
    // The film is still on its way to the second place in the row when the chat leaves. It has to
    // arrive at the first one, x = 5.
    time.advance(200ms);
    tapBar(chat);
    EXPECT_EQ(movie.rectangle(), QRectF(5, 650 - barHeight, 150, barHeight));
}

TEST_F(PlaybackWindowsTest, stayDockedUnderTheOtherFinger)
{
    pop(chat);
    chat.pressTitle(360, 110);
    chat.dragTitle(400, 200);
    // The box is docked while its title is still held. The rest of that drag, and later that of an
    // edge, must neither move it nor leave it translucent.
    pop(chat);
    const QRectF docked(744, 190, 280, 460);
    chat.dragTitle(500, 300);
    chat.releaseTitle();
    EXPECT_EQ(chat.rectangle(), docked);
    EXPECT_EQ(chat.opacity(), 1);
    pop(chat);
    chat.pressEdge(WindowBox::Left);
    chat.dragEdge(-100, 10);
    pop(chat);
    chat.releaseEdge();
    EXPECT_EQ(chat.rectangle(), docked);
}

TEST_F(PlaybackWindowsTest, keepTheVideoAsLargeAsItWasWhileItIsInItsButton)
{
    pop(video);
    windows.btnVideo_clickHandler();
    settle();
    // The room is turned while the video is hidden. Its place ends at 340 by 350, which fits both
    // ways, so nothing may change.
    windows.setRoom({650, 1024});
    windows.btnVideo_clickHandler();
    settle();
    EXPECT_EQ(video.rectangle(), QRectF(40, 100, 300, 250));
}
