// A film that a class watches while one of its pupils has a narrow line.

#include "viewer.h"

namespace {

class NarrowLine : public testing::Test
{
protected:
    NarrowLine()
    {
        ben.wire.narrow(62'500);
        time.advance(1s);
    }
    ~NarrowLine() override { time.settle(); }

    // Notes for how long somebody was far from the presenter and saw no sign of it.
    void watch(Scheduler::Duration duration)
    {
        std::map<Viewer*, Scheduler::Duration> since;
        for (const auto end = time.now() + duration; time.now() < end; time.advance(100ms)) {
            for (Viewer* each : all) {
                const bool isBeside = std::abs(each->place() - petra.place()) < 3;
                if (isBeside || each->screen().screen()->isBusy())
                    since[each] = time.now();
                longest = std::max(longest, time.now() - since.try_emplace(each, time.now()).first->second);
            }
        }
    }
    void expectTogether(const char* when)
    {
        for (Viewer* each : all) {
            EXPECT_NEAR(each->place(), petra.place(), 0.5) << when;
            EXPECT_EQ(each->isPaused(), petra.isPaused()) << when;
            EXPECT_FALSE(each->screen().screen()->isBusy()) << when;
        }
    }
    void begin()
    {
        petra.open("Tides");
        time.advance(1s);
        watch(4s);
    }

    ManualScheduler time;
    practice::PracticeRoom room{time};
    Viewer petra{time, room, room.presenterLink(), {}};
    Viewer ann{time, room, room.attendeeLink(), u"Ann"_s, 40ms};
    Viewer ben{time, room, room.attendeeLink(), u"Ben"_s, 40ms};
    std::vector<Viewer*> all{&petra, &ann, &ben};
    Scheduler::Duration longest{0};
};

} // namespace

TEST_F(NarrowLine, wherePresentersJumpNobodyIsLeftBehind)
{
    begin();
    for (const int place : {40, 10, 70, 20, 60, 5, 50, 30, 80, 15}) {
        petra.screen().seekTo(place);
        watch(place % 20 == 0 ? 1s : 7s);
    }
    watch(8s);
    expectTogether("a while after the last one");
    EXPECT_LE(longest, 1s);
}

// What the presenter's client tells meanwhile comes late, and then it is no longer so.
TEST_F(NarrowLine, thatIsSilentForSomeSecondsLeavesNobodyBehind)
{
    const struct
    {
        const char* why;
        std::function<void()> happens;
    } rows[] = {{"the film plays on", [] {}},
                {"her clock is set back", [this] { petra.clockError -= 5000; }},
                {"it is moved", [this] { petra.screen().seekTo(30); }},
                {"it is paused for a moment", [this] {
                     petra.screen().changePlayPause(true);
                     time.advance(1s);
                     petra.screen().changePlayPause(false);
                 }}};
    for (const auto& row : rows) {
        petra.open("Volcanoes");
        time.advance(6s);
        ann.wire.stall(5s);
        ben.wire.stall(5s);
        time.advance(1s);
        row.happens();
        watch(16s);
        expectTogether(row.why);
    }
}

// Her film stood still, and her clock was set back by as much.
TEST_F(NarrowLine, noClockLeavesAnybodyAheadOfThePresenter)
{
    petra.open("Volcanoes");
    time.advance(8s);
    petra.wire.stall(6s);
    petra.clockError -= 3000;
    time.advance(35s);
    expectTogether("a while after it");
}

TEST_F(NarrowLine, theLastSecondsAreSeenAgainByAll)
{
    begin();
    for (const char* when : {"the last seconds", "once more"}) {
        petra.screen().seekTo(95);
        watch(2s);
        petra.screen().shift(-0.3); // the others come to its end a moment before her
        while (!ann.isPaused())
            time.advance(20ms);
        ASSERT_FALSE(petra.isPaused());
        petra.screen().seekTo(80);
        watch(6s);
        EXPECT_FALSE(ann.isPaused()) << when;
        expectTogether(when);
    }
    EXPECT_LE(longest, 1s);
    petra.screen().seekTo(95);
    watch(8s);
    EXPECT_TRUE(petra.isPaused());
    expectTogether("at the end");
    petra.screen().changePlayPause(false);
    watch(6s);
    EXPECT_GT(petra.place(), 5);
    expectTogether("a second showing");
    EXPECT_LT(longest, 3s);
}

TEST_F(NarrowLine, whoseFilmIsLateSeesItsEndToo)
{
    begin();
    for (const char* when : {"the last seconds", "once more"}) {
        petra.screen().seekTo(91);
        double seen = 0;
        for (int i = 0; i < 120; ++i) {
            watch(100ms);
            seen = std::max(seen, ben.place());
        }
        EXPECT_GT(seen, 59) << when;
        EXPECT_TRUE(petra.isPaused());
        expectTogether(when);
        petra.screen().changePlayPause(false);
        watch(5s);
    }
    petra.screen().seekTo(91);
    while (!petra.isPaused())
        watch(100ms);
    watch(500ms);
    ASSERT_FALSE(ben.isPaused());
    petra.screen().seekTo(50);
    watch(5s);
    expectTogether("when it is moved meanwhile");
    EXPECT_LE(longest, 1s);
}

TEST_F(NarrowLine, whoStillWaitsForTheFilmWhenItIsPausedSeesWhereItStands)
{
    begin();
    petra.screen().seekTo(55); // just before a key frame
    watch(500ms);
    petra.screen().changePlayPause(true);
    watch(6s);
    expectTogether("paused");
    petra.screen().changePlayPause(false);
    watch(6s);
    expectTogether("and played on");
    EXPECT_LE(longest, 1s);
}

TEST_F(NarrowLine, whoIsALittleBehindWhenTheFilmIsPausedReadsItsTime)
{
    begin();
    ann.screen().shift(-2);
    time.advance(1s);
    petra.screen().changePlayPause(true);
    watch(2s);
    expectTogether("paused");
    EXPECT_EQ(ann.screen().controls()->currentTime(), petra.screen().controls()->currentTime());
}

// And whoever comes then doesn't begin where he is.
TEST_F(NarrowLine, whoEnlargesTheFilmWhileItIsLateCatchesUpAllTheSame)
{
    room.grant(u"Ben"_s, u"writing"_s);
    time.advance(1s);
    begin();
    petra.screen().seekTo(55);
    time.advance(400ms);
    petra.mate.leave(); // and tells no more where it is
    time.advance(1s);
    ASSERT_LT(ben.place(), ann.place() - 1);
    ben.screen().toggleMaximized();
    time.advance(1s);
    Viewer late(time, room, room.attendeeLink(), u"Dan"_s);
    time.advance(8s);
    EXPECT_NEAR(ben.place(), ann.place(), 0.5);
    EXPECT_NEAR(late.place(), ann.place(), 1); // he was told whole seconds
}

TEST_F(NarrowLine, whoeverComesLateIsWhereTheOthersAre)
{
    begin();
    const auto comes = [this](const char* when) {
        Viewer late(time, room, room.attendeeLink(), u"Dan"_s, 40ms);
        late.wire.narrow(62'500);
        time.advance(2s);
        all.push_back(&late);
        watch(12s);
        expectTogether(when);
        all.pop_back();
    };
    comes("in the middle");
    petra.screen().seekTo(97);
    time.advance(800ms);
    comes("in the last second");
    comes("after the end");
}
