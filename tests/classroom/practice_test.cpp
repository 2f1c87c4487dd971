/*
 * Plays whole visits to a class against the practice server: meeting, waiting for the start,
 * extending, reconnecting, ending and leaving. Each test enters through a link, acts on the view
 * or on the second person, advances the shared clock and then looks at both the program and the
 * lesson on the server.
 */
#include "tests/classroom/practicevisit.h"

TEST_F(AtThePracticeClassroom, twoPeopleMeet)
{
    enter(room.presenterLink());
    ASSERT_EQ(view().state(), VirtualClassView::Running);
    EXPECT_EQ(room.lesson().state(), practice::Lesson::State::Live);
    ben.join(room.attendeeLink(), u"Ben"_s);
    outside.time.advance(1s);
    const auto& others = *ControlsLayer::getInstance().participantColl;
    // Stops the test here if nobody arrived, since the next line reads the first entry. The count
    // leaves out the user himself.
    ASSERT_EQ(others.count(), 1);
    EXPECT_EQ(others.at(0).record(u"userInfo").text(u"userName"), "Ben");
}

TEST_F(AtThePracticeClassroom, anEarlyAttendeeEntersAtTheStart)
{
    addLesson(5min);
    enter(room.attendeeLink());
    EXPECT_EQ(view().state(), VirtualClassView::Waiting);
    // Entering has already used three seconds, so five more minutes lead past the start.
    outside.time.advance(5min);
    EXPECT_EQ(view().state(), VirtualClassView::Running);
}

TEST_F(AtThePracticeClassroom, thePresenterTakesMoreTime)
{
    enter(room.presenterLink());
    // Read before the change, to compare with the length plus 10 minutes that choice 2 must give.
    const auto length = room.lesson().length();
    view().bar()->tapSessionTime();
    ASSERT_TRUE(view().extendTime()->isOpen());
    view().extendTime()->pickExtension(2);
    view().extendTime()->save();
    EXPECT_FALSE(view().extendTime()->isOpen());
    outside.time.advance(1s);
    EXPECT_EQ(room.lesson().length(), length + 10min);
    EXPECT_EQ(GlobalInfo::getInstance().sessionExtensionLimit, 50);
}

TEST_F(AtThePracticeClassroom, aLostConnectionComesBack)
{
    enter(room.presenterLink());
    // Counted after the first entry. Each round must return to this number, so a listener left
    // over from a reconnection shows up in that round.
    const int listeners = ControlsLayer::getInstance().listenerCount();
    for (int time = 0; time < 3; ++time) {
        room.dropConnections(room.lesson().plan().presenter);
        outside.time.advance(1s);
        EXPECT_TRUE(program.notices.isShown());
        EXPECT_FALSE(view().container()->isEnabled());
        // One second after the drop the notice is up and the view is blocked; ten more seconds
        // must be enough to reconnect.
        outside.time.advance(10s);
        EXPECT_FALSE(program.notices.isShown());
        EXPECT_TRUE(view().container()->isEnabled());
        EXPECT_EQ(view().state(), VirtualClassView::Running);
        EXPECT_EQ(ControlsLayer::getInstance().listenerCount(), listeners);
    }
}

TEST_F(AtThePracticeClassroom, thePresenterEndsTheClassForEverybody)
{
    enter(room.presenterLink());
    QStringList heard;
    // Set before Ben joins, so that no call to him is missed.
    ben.onCall = [&](const QString& method, const ValueList&) { heard.append(method); };
    ben.join(room.attendeeLink(), u"Ben"_s);
    outside.time.advance(1s);
    view().btnEndSession_clickHandler();
    program.alert.pressSecond();
    outside.time.advance(1s);
    // The view is gone once the class is left, so the checks turn to the program, the room and
    // what Ben heard.
    EXPECT_EQ(program.timesLeft, 1);
    EXPECT_EQ(room.lesson().state(), practice::Lesson::State::Over);
    EXPECT_TRUE(heard.contains(u"SessionEnd"_s));
}

TEST_F(AtThePracticeClassroom, anAttendeeLeavesWhenTheClassRunsOut)
{
    enter(room.attendeeLink());
    // Counted from now, though the user came in seconds ago, so the end is surely passed.
    outside.time.advance(room.lesson().length() + 5s);
    EXPECT_EQ(program.timesLeft, 1);
    EXPECT_FALSE(program.alert.isOpen());
}

TEST_F(AtThePracticeClassroom, aHundredVisitsLeaveNothingBehind)
{
    for (int visit = 0; visit < 100; ++visit) {
        // Even visits are the presenter's and odd ones an attendee's, 50 of each.
        enter(visit % 2 ? room.attendeeLink() : room.presenterLink());
        ASSERT_EQ(view().state(), VirtualClassView::Running) << visit;
        view().exitClassHandler();
        // Lets the scheduler destroy the view that was just left; until then its listeners could
        // still be counted.
        outside.time.advance(1s);
        ASSERT_EQ(program.application.dispatcher.listenerCount(), 0);
        ASSERT_EQ(program.application.listenerCount(), 0);
    }
    EXPECT_EQ(program.timesLeft, 100);
}
