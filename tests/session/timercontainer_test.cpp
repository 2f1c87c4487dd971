/*
 * Lets the clock of a class run on the test's time, from the countdown through the start to the
 * end, with the servers' side played by the test. startTimeDisplay() takes the class time in
 * milliseconds, negative before the start, and the length in seconds; count() then moves on second
 * by second. Calls from the server may shift the time or the end in between, and the tests compare
 * the display, the events and the calls sent back.
 */
#include "session/timercontainer.h"

#include "session/classtime.h"
#include "tests/session/testclass.h"

namespace {

struct ClockTest : TestClass
{
    explicit ClockTest(const QString& userType = u"p"_s) : TestClass(userType)
    {
        connect();
        join();
        info.IsSessionOn = false;
        info.on<SessionStarts>(life, [this] { ++starts; });
        clock.on<session::OpenExtendPopUp>(life, [this] { ++offers; });
    }
    // The first tick of a clock always counts as a second.
    void count(std::chrono::seconds seconds)
    {
        // So count(75s) advances 74.1 s, and a count(61s) after it the full 61 s. The flag is
        // never reset, not even for a second startTimeDisplay().
        time.advance(std::exchange(m_started, true) ? Scheduler::Duration(seconds) : seconds - 900ms);
    }
    int sent(const QString& call) { return int(mainServer().callNames().count(call)); }

    // Built before the constructor's body runs, so it is there when the client connects and joins.
    TimerContainer clock{services, controls};
    int starts = 0;
    int offers = 0;

private:
    bool m_started = false;
};

} // namespace

TEST(TimerContainer, countsDownStartsTheClassAndCountsUp)
{
    ClockTest test;
    int seconds = 0, minutes = 0;
    test.controls.on<session::EachSecond>(test.life, [&] { ++seconds; });
    test.controls.on<session::EachMinute>(test.life, [&] { ++minutes; });
    test.clock.startTimeDisplay(-75000, 3600);
    EXPECT_EQ(test.clock.strSessionTime(), "00:01:15");
    EXPECT_LE(test.classTime.timeInMilliSec(), -74000);

    test.count(75s);
    EXPECT_EQ(test.clock.strSessionTime(), "00:00:00");
    EXPECT_EQ(test.starts, 1);
    EXPECT_EQ(test.sent(u"LoginIntoSession"_s), 1);
    EXPECT_TRUE(test.info.IsSessionOn);
    EXPECT_EQ(test.sent(u"SyncAllTimers"_s), 2); // after a minute, and just before the start
    EXPECT_EQ(test.logged(), QStringList({"3400", "3200", "3201", "3403"}));

    test.count(61s);
    EXPECT_EQ(test.clock.strSessionTime(), "00:01:01");
    EXPECT_EQ(seconds, 136);
    EXPECT_EQ(minutes, 2);
    EXPECT_EQ(int(test.classTime.timeInMilliSec() / 1000), 61);
    // This is time that has passed and not seconds counted: 74.1 s and 61 s from -75 s make 60.1
    // s, while the display already shows 61.
    EXPECT_EQ(test.classTime.permaElapsedTimeInMilliSec(), 60100);
}

TEST(TimerContainer, joinsAClassThatRuns)
{
    // A presenter who arrives at zero starts the class, one who arrives at ten minutes finds it
    // started, and of the three only the attendee sends LoginIntoSession.
    const struct
    {
        QString type;
        double sessionTime;
        int starts, logins;
        QString text;
    } rows[] = {{u"p"_s, 600000, 0, 0, u"00:10:00"_s},
                {u"p"_s, 0, 1, 0, u"00:00:00"_s},
                {u"a"_s, 600000, 0, 1, u"00:10:00"_s}};
    for (const auto& row : rows) {
        ClockTest test(row.type);
        test.clock.startTimeDisplay(row.sessionTime, 3600);
        EXPECT_EQ(test.clock.strSessionTime(), row.text);
        EXPECT_EQ(test.starts, row.starts);
        EXPECT_EQ(test.sent(u"LoginIntoSession"_s), row.logins);
        EXPECT_TRUE(test.info.IsSessionOn);
    }
}

TEST(TimerContainer, offersThePresenterMoreTimeAndEndsTheClass)
{
    const struct
    {
        const char* why;
        QString type;
        bool permanent;
        int offers;
    } rows[] = {{"presenter", u"p"_s, false, 1},
                {"attendee", u"a"_s, false, 0},
                {"a class without an end", u"p"_s, true, 0}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        ClockTest test(row.type);
        test.info.setParmaClass(row.permanent);
        test.clock.startTimeDisplay(0, 3600);
        // With an end at 3600 the offer is due at 3300, five minutes before it, and the ending
        // begins at 3580, the last 20 seconds.
        test.count(3299s);
        EXPECT_EQ(test.offers, 0);
        test.count(1s);
        EXPECT_EQ(test.offers, row.offers);
        EXPECT_EQ(test.classTime.minutesLeft, row.offers ? 4 : 5);

        test.count(279s);
        EXPECT_FALSE(test.clock.ending());
        test.count(1s);
        EXPECT_EQ(test.clock.ending(), !row.permanent);
        EXPECT_EQ(test.clock.dimmed(), !row.permanent);
        test.count(1s);
        EXPECT_FALSE(test.clock.dimmed());

        EXPECT_EQ(test.sent(u"AutoSessionEnd"_s), 0);
        // Runs far past the end to show that the display stops there and that the call goes out
        // just once, for the permanent class too.
        test.count(1h);
        EXPECT_EQ(test.sent(u"AutoSessionEnd"_s), 1);
        EXPECT_EQ(test.clock.strSessionTime(), "01:00:00");
        EXPECT_EQ(test.timesLeft, 1);
    }
}

// Some servers pass on whatever anybody asks for.
TEST(TimerContainer, leavesTheTimeOfTheClassToItsPresenter)
{
    for (const QString& userType : {u"p"_s, u"a"_s}) {
        ClockTest test(userType);
        test.join({TestClass::person(8, u"Mallory"_s), TestClass::person(9, u"Petra"_s, u"p"_s)});
        test.info.sessionExtensionLimit = 60;
        test.clock.startTimeDisplay(60000, 3600);
        // A negative time is refused whoever sends it. If one counted, the class of 3600 s would
        // be over within the next two seconds.
        for (const int who : {7, 8, 9})
            test.mainServer().callClient(u"RecieveTimerUpdate"_s, {who, -3600});
        // These 60 minutes would fit the limit, so it is the sender's role that keeps them out.
        test.mainServer().callClient(u"RecieveTimerUpdate"_s, {8, 3600});
        test.count(2s);
        EXPECT_EQ(test.sent(u"AutoSessionEnd"_s), 0);
        EXPECT_EQ(test.info.sessionExtensionLimit, 60);
        test.mainServer().callClient(u"RecieveTimerUpdate"_s, {9, 600});
        EXPECT_EQ(test.info.sessionExtensionLimit, 50);
    }
}

TEST(TimerContainer, growsByTheExtensionsThatAreLeft)
{
    ClockTest test;
    test.info.sessionExtensionLimit = 60;
    test.clock.startTimeDisplay(3590000, 3600);
    test.count(1s);
    EXPECT_TRUE(test.clock.ending());
    // The end moves from 3600 to 4200, which leaves 609 s. Nobody with the id 8 has joined here,
    // and the update counts all the same.
    test.mainServer().callClient(u"RecieveTimerUpdate"_s, {8, 600});
    EXPECT_FALSE(test.clock.ending() || test.clock.dimmed());
    EXPECT_EQ(test.info.sessionExtensionLimit, 50);
    // 3300 s are 55 minutes and 50 are left: the request is refused as a whole and not cut to fit.
    test.mainServer().callClient(u"RecieveTimerUpdate"_s, {8, 3300}); // more than is left
    EXPECT_EQ(test.info.sessionExtensionLimit, 50);

    test.count(308s);
    EXPECT_EQ(test.offers, 0);
    test.count(1s); // five minutes before the new end
    EXPECT_EQ(test.offers, 1);

    // With -1 no offer comes at 4500, five minutes before the end that the next line moves to
    // 4800.
    test.clock.changeAlertTime(-1);
    test.clock.extendSessionTime(600);
    test.count(1h);
    EXPECT_EQ(test.offers, 1);
    EXPECT_EQ(test.clock.strSessionTime(), "01:20:00");
}

TEST(TimerContainer, putsOffTheReminderOfWhoExtendsTheClassInItsLastSeconds)
{
    ClockTest test;
    test.info.sessionExtensionLimit = 60;
    test.clock.startTimeDisplay(3590000, 3600);
    test.count(5s);
    test.clock.extendSessionTime(300); // five minutes before the new end is the old one
    // From 3595 to 3654: passing 3600 brings no offer yet, though the new end is then five minutes
    // away. It has come by 3894, before the end at 3900.
    test.count(59s);
    EXPECT_EQ(test.offers, 0);
    test.count(4min);
    EXPECT_EQ(test.offers, 1);
}

TEST(TimerContainer, keepsInStepWithTheServer)
{
    ClockTest test;
    test.clock.startTimeDisplay(-100000, 3600);
    // The arguments are the class time in milliseconds, the length in seconds as text, and the
    // server's own count. Times go down to the lower whole second: -1.5 s shows as 2 before the
    // start, and 125.4 s further on as 125 after it.
    test.mainServer().callClient(u"UpdateAllTimers"_s, {-1500, "3600", 77000});
    EXPECT_EQ(test.clock.strSessionTime(), "00:00:02");
    EXPECT_EQ(test.classTime.permaElapsedTimeInMilliSec(), 77000);
    test.count(2s);
    EXPECT_EQ(test.starts, 1);

    // Without a third argument the count moves on by the step in class time: from -1500 to 125400
    // is 126900, which makes 203900. The new length of 130 s is then five seconds away.
    test.mainServer().callClient(u"UpdateAllTimers"_s, {125400, "130"}); // the server's count goes on
    EXPECT_EQ(test.clock.strSessionTime(), "00:02:05");
    EXPECT_EQ(test.classTime.permaElapsedTimeInMilliSec(), 77000 + 125400 + 1500);
    test.count(5s);
    EXPECT_EQ(test.sent(u"AutoSessionEnd"_s), 1);
}

TEST(TimerContainer, datesRecordsAsTheServerCounts)
{
    ClockTest test;
    const auto now = [&] { return test.classTime.permaElapsedTimeInMilliSec(); };
    test.clock.startTimeDisplay(600000, 3600);
    test.time.advance(250ms);
    EXPECT_EQ(now(), 600250);
    EXPECT_TRUE(test.classTime.hasHappened(9000000)) << "nobody has told yet how the server counts";

    test.mainServer().callClient(u"UpdateAllTimers"_s, {600250, "3600", 9000000}); // since an earlier meeting
    EXPECT_EQ(now(), 9000000);
    EXPECT_FALSE(test.classTime.hasHappened(9100000));
    test.time.advance(1s);
    EXPECT_FALSE(test.classTime.hasHappened(9100000));
    // Only the wall clock jumps, which is how sleep looks to the client: 9001000 with 120 s and
    // 100 ms more is 9121100.
    test.time.setWallClock(test.time.wallClock().addSecs(120)); // it slept, and its connection is still there
    test.time.advance(100ms);
    EXPECT_TRUE(test.classTime.hasHappened(9100000));
    test.mainServer().callClient(u"UpdateAllTimers"_s, {721350, "3600", 9121100});
    EXPECT_FALSE(test.classTime.hasHappened(9200000));

    // The tablet sleeps for ten minutes, in which its own time stands still, and is back in the class.
    test.clock.connectionLost();
    // Class time goes from 721350 to 1200250, and these 478900 ms are added to 9121100. The sum
    // still dates records after connectionLost(), but hasHappened() no longer holds back a later
    // time.
    test.clock.startTimeDisplay(1200250, 3600);
    EXPECT_EQ(now(), 9600000);
    EXPECT_TRUE(test.classTime.hasHappened(9700000)) << "the server may count anew";
}

TEST(TimerContainer, isSetAnewAfterThePresentersTabletHasSlept)
{
    for (const QString& userType : {u"p"_s, u"a"_s}) {
        ClockTest test(userType);
        test.clock.startTimeDisplay(600000, 3600);
        test.count(10s);
        EXPECT_EQ(test.sent(u"SyncAllTimers"_s), 0);
        test.time.setWallClock(test.time.wallClock().addSecs(40));
        test.count(20s);
        EXPECT_EQ(test.sent(u"SyncAllTimers"_s), userType == "p"_L1) << qPrintable(userType);
    }
}

TEST(TimerContainer, stopsBlinkingWhenTheServerMovesTheEnd)
{
    ClockTest test;
    test.clock.startTimeDisplay(3590000, 3600);
    test.count(1s);
    EXPECT_TRUE(test.clock.ending() && test.clock.dimmed());
    test.mainServer().callClient(u"UpdateAllTimers"_s, {3591000, "4200"});
    // The tick after the update has to clear both, since with 608 s left no blinking would bring
    // the display back.
    test.count(1s);
    EXPECT_FALSE(test.clock.ending() || test.clock.dimmed());
}

TEST(TimerContainer, offersMoreTimeOnceWhenTheServerMovesTheClock)
{
    ClockTest test;
    test.clock.startTimeDisplay(3290000, 3600);
    // Jumps from 3290 over 3300, where the offer is due, so a clock that waited for exactly that
    // second would miss it.
    test.mainServer().callClient(u"UpdateAllTimers"_s, {3302000, "3600"});
    test.count(1s);
    EXPECT_EQ(test.offers, 1);
    // Back before 3300, so that the due second passes again without a second offer.
    test.mainServer().callClient(u"UpdateAllTimers"_s, {3299000, "3600"});
    test.count(10s);
    EXPECT_EQ(test.offers, 1);
}

TEST(TimerContainer, keepsTheChosenAlertWhenTheClassIsEnteredAgain)
{
    ClockTest test;
    test.clock.startTimeDisplay(0, 3600);
    test.clock.changeAlertTime(-1);
    test.clock.startTimeDisplay(3000000, 3600);
    // From 3000 to 3599, past 3300 and just short of the end: the second start must not bring the
    // offer back.
    test.count(599s);
    EXPECT_EQ(test.offers, 0);
}

TEST(TimerContainer, showsALongWaitInItsOwnWay)
{
    constexpr double wait = -(3 * 86400 + 4 * 3600 + 5 * 60 + 6) * 1000.0;
    {
        ClockTest presenter;
        presenter.clock.startTimeDisplay(wait, 3600);
        EXPECT_EQ(presenter.clock.strSessionTime(), "3 days / 04:05:06");
    }
    ClockTest attendee(u"a"_s);
    attendee.clock.startTimeDisplay(wait, 3600);
    EXPECT_EQ(attendee.clock.strDays(), "3");
    EXPECT_EQ(attendee.clock.strMinutes(), "05");
    EXPECT_FALSE(attendee.clock.isvGrpSvisible());
    attendee.clock.startTimeDisplay(-426000, 3600);
    // strMinutes() gave a bare "05" above, so the colon here comes from strSeconds().
    EXPECT_EQ(attendee.clock.strMinutes() + attendee.clock.strSeconds(), "07:06");
    EXPECT_TRUE(attendee.clock.isvGrpSvisible());
}

TEST(TimerContainer, saysOnlyThatTheTimeHasChangedWhenItHas)
{
    ClockTest test;
    test.clock.startTimeDisplay(60000, 3600);
    test.count(1s);
    int changes = 0;
    // Connected after the first, shortened count, so that ten full seconds follow.
    QObject::connect(&test.clock, &TimerContainer::changed, [&] { ++changes; });
    test.count(10s);
    EXPECT_EQ(changes, 10);
}
