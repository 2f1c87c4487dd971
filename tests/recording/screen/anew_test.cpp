#include "tests/recording/screen/wholeclass.h"

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

TEST(BeginAnew, bringsBackAFilmThatFailedOnce)
{
    Tablet tablet(practice::pastlessons::everything());
    tablet.open();
    tablet.room.lose(u"visitor"_s);
    tablet.recording.changeSliderValueHandler(43'000);
    tablet.time.advance(4s);
    const auto& movie = tablet.part<MoviePlayer>(u"movie"_s);
    ASSERT_TRUE(movie.film());
    EXPECT_TRUE(movie.film()->hasFailed());
    tablet.room.lose(u"visitor"_s, false);
    tablet.recording.changeSliderValueHandler(45'000);
    tablet.time.advance(6s);
    ASSERT_TRUE(movie.film());
    EXPECT_FALSE(movie.film()->hasFailed());
    EXPECT_FALSE(movie.film()->picture()->image().isNull());
}

// The server hangs up because nothing happens. Whoever comes back after a while notices nothing.
TEST(BeginAnew, keepsWhatStandsStillWhenTheServerHangsUp)
{
    Tablet tablet(practice::pastlessons::everything());
    tablet.open();
    tablet.standAt(123'000);
    const auto& share = tablet.part<SharedScreen>(u"share"_s);
    ASSERT_TRUE(share.isShown());
    for (int i = 0; i < 2; ++i) {
        tablet.room.idleOut();
        tablet.time.advance(10s);
        EXPECT_TRUE(share.isShown());
        ASSERT_TRUE(share.picture());
        EXPECT_FALSE(share.picture()->image().isNull());
        EXPECT_FALSE(tablet.recording.isBusy());
        EXPECT_EQ(tablet.recording.currentTime(), 123'000);
    }
    tablet.recording.playPauseClickHandler();
    tablet.time.advance(5s);
    EXPECT_GT(tablet.recording.currentTime(), 126'000);
    EXPECT_TRUE(share.isShown());
}

TEST(BeginAnew, standsStillAlsoAfterALostServerIsBack)
{
    Tablet tablet(practice::pastlessons::everything());
    tablet.open();
    tablet.standAt(123'000);
    tablet.room.closeRecorded();
    tablet.time.advance(3s);
    EXPECT_FALSE(tablet.recording.isUsable());
    tablet.room.closeRecorded(false);
    tablet.time.advance(10s);
    EXPECT_TRUE(tablet.recording.isUsable());
    EXPECT_FALSE(tablet.recording.isPlaying());
    EXPECT_EQ(tablet.recording.currentTime(), 123'000);
    const auto& share = tablet.part<SharedScreen>(u"share"_s);
    ASSERT_TRUE(share.picture());
    EXPECT_FALSE(share.picture()->image().isNull());
    tablet.recording.playPauseClickHandler();
    tablet.time.advance(3s);
    EXPECT_GT(tablet.recording.currentTime(), 125'000);
}

} // namespace
