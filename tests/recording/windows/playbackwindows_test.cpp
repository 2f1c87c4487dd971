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
        box.pressTitle(box.rectangle().x() + 10, box.rectangle().y() + 10);
        box.releaseTitle();
        box.clickTitle();
        settle();
    }

    ManualScheduler time;
    PlaybackWindows windows{time, Texts::bundle(), true};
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
    EXPECT_EQ(chat.rectangle(), QRectF(744, 0, 280, 650));
    windows.btnchat_clickHandler();
    EXPECT_EQ(windows.panelWidth(), 0) << "the board gets all the room";
    windows.btnVideo_clickHandler();
    windows.btnchat_clickHandler();
    EXPECT_EQ(chat.rectangle(), QRectF(744, 190, 280, 460));
}

TEST_F(PlaybackWindowsTest, floatWhereTheyWereBefore)
{
    pop(chat);
    EXPECT_EQ(chat.rectangle(), QRectF(350, 100, 300, 460));
    EXPECT_EQ(chat.opacity(), 1);
    chat.pressTitle(360, 110);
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
    EXPECT_EQ(movie.rectangle().x(), 155);
    EXPECT_EQ(media.rectangle().x(), 305);
    tapBar(chat);
    EXPECT_EQ(movie.rectangle().x(), 5);
    EXPECT_EQ(media.rectangle().x(), 155);
    minimize(chat);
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
    EXPECT_EQ(media.rectangle(), QRectF(0, 0, 1024, 650 - barHeight));
    tapBar(chat);
    EXPECT_EQ(media.rectangle(), QRectF(0, 0, 1024, 650));
    minimize(media);
    minimize(chat);
    tapBar(media);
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
    EXPECT_EQ(video.rectangle(), QRectF(40, 100, 300, 250));
}
