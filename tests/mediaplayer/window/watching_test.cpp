#include "viewer.h"

#include <gmock/gmock.h>

namespace {

class Watching : public testing::Test
{
protected:
    ~Watching() override { time.settle(); }
    void wait(Scheduler::Duration duration) { time.advance(duration); }

    ManualScheduler time;
    practice::PracticeRoom room{time};
    Viewer petra{time, room, room.presenterLink(), {}};
    Viewer ann{time, room, room.attendeeLink(), u"Ann"_s};
};

} // namespace

TEST_F(Watching, everybodySeesTheFilmOfThePresenter)
{
    wait(1s);
    petra.open("Volcanoes");
    wait(5s);
    EXPECT_NEAR(petra.place(), 4.6, 0.4);
    ASSERT_TRUE(ann.player.isOpen());
    EXPECT_NEAR(ann.place(), petra.place(), 0.2);
    EXPECT_TRUE(ann.frame.isShown());
    EXPECT_FALSE(ann.isPaused());

    petra.screen().changePlayPause(true);
    wait(1s);
    EXPECT_TRUE(ann.isPaused());
    EXPECT_NEAR(ann.place(), petra.place(), 0.2);
}
