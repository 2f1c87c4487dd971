/*
 * Runs the whole client against a practice school in the same process and follows it from entering
 * a class to leaving it. PracticeClass holds the client and the room, Mate adds further attendees,
 * and mainWire and streamingWire are the two connections that a test can cut. Time is simulated:
 * enter only starts the way in, and the answers arrive while time.advance runs, so the state is
 * looked at after that. What the user would notice shows in isInClass, names, alert, notices and
 * timesLeft.
 */
#include "session/findingbandwidth.h"
#include "session/timercontainer.h"
#include "tests/session/practiceclass.h"

namespace {

// Joins as an attendee and lets a second pass while it is being built, so it is in the class when
// its declaration is done. Two in one declaration come in one after the other, which settles their
// order in the list.
struct Mate : practice::Classmate
{
    Mate(PracticeClass& test, const QString& name)
        : Classmate(test.time, {test.room.http(), test.room.connector()})
    {
        join(test.room.attendeeLink(), name);
        test.time.advance(1s);
    }
};

enum Broken { Main, Streaming, Both };

// Each of the two conditions names the part that spares its wire, so Both passes both and drops
// the main one first.
void breakWires(PracticeClass& test, Broken broken)
{
    if (broken != Streaming)
        test.mainWire.drop();
    if (broken != Main)
        test.streamingWire.drop();
}

} // namespace

TEST(PracticeClass, isFollowedFromTheJoinToTheEnd)
{
    PracticeClass test;
    test.enter(u"Petra"_s, true);
    test.time.advance(2s);
    ASSERT_TRUE(test.isInClass());
    EXPECT_TRUE(test.info.IsSessionOn);
    EXPECT_TRUE(test.info.HasVideoControl && test.info.HasAudioControl && test.info.HasWrittingControl());
    EXPECT_EQ(test.info.SFMSVal, "S1");

    Mate ann(test, u"Ann"_s), ben(test, u"Ben"_s);
    EXPECT_EQ(test.names(), QStringList({"Ann", "Ben"}));
    test.room.rename(u"Ben"_s, u"Benjamin"_s);
    test.time.settle();
    ann.leave();
    test.time.advance(1s);
    EXPECT_EQ(test.names(), QStringList("Benjamin"));

    // The alert is up within a second of the end, and three seconds later the client has left,
    // exactly once.
    test.room.endClass();
    test.time.advance(1s);
    EXPECT_EQ(test.alert.parent_name, "SessionEnd");
    test.time.advance(3s);
    EXPECT_EQ(test.timesLeft, 1);
}

TEST(PracticeClass, hasAShortVisitBeforeItsBeginInItsLog)
{
    PracticeClass test;
    // The class begins in 300 seconds and the visit lasts two, so it is over long before the
    // beginning.
    test.room.use(test.room.school().addLesson({.start = test.time.wallClock().addSecs(300)}));
    test.enter(u"Ann"_s);
    test.time.advance(2s);
    const QString log = u"rec_"_s + test.room.lesson().plan().code;
    test.leave();
    // Gives the last record time to arrive. It is then looked up on the server's side, as the
    // client is gone.
    test.time.advance(1s);
    EXPECT_TRUE(test.room.classroom().objects().newest(log).toText().contains("Ann"_L1));
}

TEST(PracticeClass, isLengthenedForEverybodyAndEndsWhenItsTimeIsOver)
{
    PracticeClass test;
    test.enter(u"Petra"_s, true);
    test.time.advance(2s);
    Mate ann(test, u"Ann"_s);
    std::map<QString, ValueList> told;
    ann.onCall = [&](const QString& method, const ValueList& arguments) { told[method] = arguments; };
    TimerContainer clock(test.services, test.controls);
    // Needs the times that the join has put into the state, so it can start only after the advance
    // above.
    clock.startTimeDisplay(test.info.SessionTime, test.info.SessionTotalTime);

    // 600 seconds are added to a class of 3600, which makes the 4200 that everybody is told. The
    // limit is counted in minutes: the ten used up leave 50.
    test.controls.SendTimerUpdate(u"600"_s);
    test.time.advance(1min);
    EXPECT_EQ(told[u"RecieveTimerUpdate"_s].at(1), Value(600));
    EXPECT_EQ(told[u"UpdateAllTimers"_s].at(1), Value("4200"));
    EXPECT_EQ(test.info.sessionExtensionLimit, 50);
    EXPECT_EQ(test.http.requests.size(), 1u);

    // Counted from enter, 69 minutes and 3 seconds have passed after this, just short of the 70
    // that the class now lasts. The next two minutes go past its end.
    test.time.advance(68min);
    EXPECT_EQ(test.timesLeft, 0);
    test.time.advance(2min);
    EXPECT_EQ(test.timesLeft, 1);
}

TEST(PracticeClass, isInStepThoughItsClockStartedLate)
{
    PracticeClass test;
    practice::Lesson& soon =
        test.room.school().addLesson({.title = u"Geometry"_s, .start = test.time.wallClock().addSecs(60)});
    test.room.use(soon);
    test.enter(u"Ann"_s);
    // 22 seconds and then 62 make 84 since enter. The class began at 60, so the clock has to show
    // 24 seconds, although it was started 38 seconds before the beginning.
    test.time.advance(22s); // the way to the streaming server was long
    TimerContainer clock(test.services, test.controls);
    clock.startTimeDisplay(test.info.SessionTime, test.info.SessionTotalTime);
    test.time.advance(62s);
    EXPECT_EQ(clock.strSessionTime(), "00:00:24");
}

TEST(PracticeClass, isHeldThoughItsClockRanAhead)
{
    PracticeClass test;
    practice::Lesson& soon = test.room.school().addLesson(
        {.title = u"Geometry"_s, .start = test.time.wallClock().addMSecs(60500)});
    test.room.use(soon);
    test.enter(u"Petra"_s, true);
    test.time.advance(400ms);
    ASSERT_TRUE(test.isInClass());
    TimerContainer clock(test.services, test.controls);
    clock.startTimeDisplay(test.info.SessionTime, test.info.SessionTotalTime);
    test.time.advance(2h);
    EXPECT_EQ(soon.state(), practice::Lesson::State::Over);
}

TEST(PracticeClass, signsOutWhenTheUserComesFromElsewhere)
{
    PracticeClass test;
    test.enter(u"Ann"_s);
    test.time.advance(2s);
    int left = 0;
    // The listener leaves the class while the event is still being raised, so the client has to
    // bear being taken down from inside its own call. A second event would make the count 2.
    test.controls.on<session::SessionEndedFMS>(test.life, [&] {
        ++left;
        test.leave(); // inside the server's call
    });
    test.room.secondLogin(u"Ann"_s);
    test.time.advance(1s);
    EXPECT_EQ(left, 1);
    EXPECT_EQ(test.alert.parent_name, "automaticSignOut");
}

TEST(PracticeClass, saysWhyItDoesNotLetIn)
{
    for (const auto& code : {u"0"_s, u"1"_s, u"2"_s, u"3"_s, u"4"_s, u"9"_s}) {
        PracticeClass test;
        test.room.refuseNext(code);
        QString refused;
        test.enter(u"Ann"_s);
        // No time has passed since enter, so the listener is there before the refusal arrives.
        test.main->on<FMSConnectionEvent>(test.life,
                                          [&](const auto& event) { refused = event.ncInfo->errorCode; });
        test.time.advance(1min);
        EXPECT_EQ(refused, code);
        EXPECT_FALSE(test.isInClass());
    }
}

TEST(PracticeClass, goesToTheStreamingServerThatItIsSentTo)
{
    PracticeClass test;
    test.room.redirectNext(u"elsewhere.test"_s);
    test.enter(u"Ann"_s);
    test.time.advance(2s);
    EXPECT_TRUE(test.isInClass());
    EXPECT_EQ(test.info.getFstStrmServerIP(), "elsewhere.test");
    // The redirect concerns the streaming side only. The main connection reports its one success
    // and no reconnect.
    EXPECT_EQ(test.mainReports, QStringList("success"));
}

TEST(PracticeClass, asksTheUserWhenTheServerStaysAway)
{
    PracticeClass test;
    test.enter(u"Ann"_s);
    test.time.advance(5s);
    // A copy of the server's answer, kept because the loop empties it on both wires so that nobody
    // accepts them any more. Both get this one back later.
    const auto accept = test.mainWire.onAccept;
    for (auto* wire : {&test.mainWire, &test.streamingWire}) {
        wire->onAccept = {};
        wire->drop();
    }
    test.time.advance(10min);
    EXPECT_TRUE(test.notices.canTry());
    EXPECT_FALSE(test.isInClass());

    test.mainWire.onAccept = test.streamingWire.onAccept = accept;
    test.time.advance(10s); // nobody has to tap
    EXPECT_TRUE(test.isInClass());
    EXPECT_FALSE(test.notices.isShown());
}

// On the way in, after a drop, and when the tablet is carried into another network.
TEST(PracticeClass, isReachedThroughEveryWall)
{
    // Walks through all walls by number, which holds as long as onlyTheLastTunnel stays the last
    // of them and their numbers run from 0 without gaps.
    constexpr int walls = int(practice::Wall::onlyTheLastTunnel) + 1;
    for (int from = 0; from < walls; ++from) {
        for (int to = 0; to < walls; ++to) {
            SCOPED_TRACE(testing::Message() << "wall " << from << ", then " << to);
            PracticeClass test;
            test.room.school().wall = practice::Wall(from);
            test.enter(u"Ann"_s);
            test.time.advance(5s);
            EXPECT_TRUE(test.isInClass());
            test.room.school().wall = practice::Wall(to);
            // The first drop makes the client find its way through the new wall after having come
            // through the old one. The second starts from a connection that already got through
            // the new one.
            for (int times = 0; times < 2; ++times) {
                test.mainWire.drop();
                test.time.advance(10s);
                EXPECT_TRUE(test.isInClass());
            }
        }
    }
}

TEST(PracticeClass, isEnteredThoughAConnectionBreaksOnTheWay)
{
    for (const Broken broken : {Main, Streaming, Both}) {
        // 50 moments for each of the three cases, from 0 to 392 ms, so the break falls on
        // different steps of the way in.
        for (auto moment = 0ms; moment < 400ms; moment += 8ms) {
            SCOPED_TRACE(u"part %1 after %2 ms"_s.arg(broken).arg(moment.count()).toStdString());
            PracticeClass test;
            test.enter(u"Ann"_s);
            test.time.advance(moment);
            breakWires(test, broken);
            test.time.advance(30s); // a handshake without an answer takes 20 seconds
            ASSERT_TRUE(test.isInClass());
        }
    }
}

// Whatever breaks and whenever: a while later the client is in the class as if nothing had been.
TEST(PracticeClass, comesBackWheneverAConnectionBreaks)
{
    for (const Broken broken : {Main, Streaming, Both}) {
        PracticeClass test;
        test.enter(u"Ann"_s);
        Mate ben(test, u"Ben"_s);
        test.time.advance(5s);
        ASSERT_TRUE(test.isInClass());
        // Taken before the first break. After each round the client must have the same id and as
        // many listeners as now: one left over per reconnect would show up in the very first
        // round.
        const int id = test.info.UserID;
        const int listeners = test.controls.listenerCount(), stateListeners = test.info.listenerCount();

        for (int round = 0; round < 50; ++round) {
            SCOPED_TRACE(u"part %1, round %2"_s.arg(broken).arg(round).toStdString());
            breakWires(test, broken);
            // The next blow falls at another moment: before the retry, inside the handshake or the join,
            // after it.
            test.time.advance(2900ms + round * round * 2ms);
            // The wait grows with the square of the round: 2900 ms in round 0, 2998 in round 7,
            // 3028 in round 8 and 7702 in round 49. The steps are finest around 3 seconds, where
            // the next attempt is due.
            breakWires(test, broken);
            test.time.advance(30s);

            ASSERT_TRUE(test.isInClass());
            ASSERT_EQ(test.info.UserID, id);
            ASSERT_EQ(test.names(), QStringList("Ben"));
            ASSERT_EQ(test.controls.listenerCount(), listeners);
            ASSERT_EQ(test.info.listenerCount(), stateListeners);
        }
        // Ben stayed through all rounds. That he now disappears shows that the list still follows
        // the server and isn't just a leftover.
        ben.leave();
        test.time.advance(1s);
        EXPECT_TRUE(test.names().isEmpty());
    }
}

TEST(PracticeClass, measuresItsConnectionAndFollowsIt)
{
    PracticeClass test;
    test.enter(u"Ann"_s);
    test.time.advance(2s);
    // Starts the measurement, whose figures are there 3 seconds later. The latency is checked only
    // after 5 more, when the streaming layer has its cm.
    test.controls.findingBandwidth = std::make_shared<FindingBandwidth>(test.services, test.controls);
    test.time.advance(3s);
    EXPECT_EQ(test.controls.getUpBandwidth(), 1500);
    EXPECT_GT(test.controls.getDownBandwidth(), 0);
    EXPECT_TRUE(test.figures.isReady);
    test.time.advance(5s);
    ASSERT_TRUE(test.streamingLayer.cm());
    EXPECT_EQ(test.streamingLayer.cm()->latency, 40); // there and back
    EXPECT_EQ(test.info.LatencyValue, 40);

    // Both wires are cut, and the client is back in the class within 10 seconds, but without the
    // old figures for the connection.
    test.streamingWire.drop();
    test.mainWire.drop();
    test.time.advance(10s);
    ASSERT_TRUE(test.isInClass());
    EXPECT_FALSE(test.streamingLayer.cm()); // until the classroom measures anew
}
