// One program for a whole day: what a class leaves behind must not hurt the next one, live or past.

#include "entry/sessionlistviewmediator.h"
#include "tests/app/tablet.h"

namespace {

struct Day : Tablet
{
    void signIn(const practice::Account& person)
    {
        ASSERT_EQ(screen(), "LoginView");
        const QString before =
            program.navigator()->activeView()->component()->property("userName").toString();
        if (!before.isEmpty())
            tap(before);
        for (const QString& words : {person.login, person.password}) {
            QTest::keySequence(window, QKeySequence::SelectAll);
            type(words);
            press(Qt::Key_Return);
        }
        wait(2s);
        ASSERT_EQ(screen(), "SessionListView");
        ASSERT_TRUE(shows(person.name()));
    }
    void goToClasses() // from the screen that a class leaves behind
    {
        tap(text("homeLabel"));
        tap(text("DVSignIn"));
        wait(2s);
        ASSERT_EQ(screen(), "SessionListView");
    }
    void holdClass()
    {
        tap(text("launchLabel"));
        wait(8s);
        ASSERT_EQ(screen(), "VirtualClassView");
        ASSERT_EQ(program.liveClass()->state(), VirtualClassView::Running);
        EXPECT_TRUE(shows("WhiteBoard 1"));
        if (shows(text("okLabel")))
            tap(text("okLabel")); // whoever is heard is told about echo
        tap(text("DVExitClass"));
        program.alert()->pressFirst();
        wait(1s);
        ASSERT_EQ(screen(), "ClassLinkView");
    }
    void seePastClass()
    {
        auto* list = qobject_cast<SessionListViewMediator*>(program.navigator()->activeView()->component());
        ASSERT_TRUE(list);
        tap(list->pages()->tabs().at(1));
        wait(2s);
        tap(text("viewRecordingLabel"));
        watch();
    }
    void watch()
    {
        wait(4s);
        ASSERT_EQ(screen(), "RecordingView");
        const auto* view =
            qobject_cast<recording::RecordingView*>(program.navigator()->activeView()->component());
        ASSERT_TRUE(view->recording());
        const double begun = view->recording()->currentTime();
        wait(2s);
        EXPECT_NEAR(view->recording()->currentTime(), begun + 2000, 200);
        tap("Leave");
        tap(text("yesLabel"));
        ASSERT_EQ(screen(), "ClassLinkView");
    }
};

} // namespace

TEST(Day, holdsClassesAndReplaysPastOnesForOnePersonAfterAnother)
{
    Day day;
    const auto& past = day.room.addPastClass(practice::pastlessons::quiz());
    const auto& ben = day.room.school().addAccount("Ben", "Okafor");
    day.room.school().addLesson({.title = "Drawing", .start = day.time.wallClock()}, &ben);
    day.tap(Tablet::text("DVSignIn"));
    day.signIn(*day.room.school().accounts().front());
    day.holdClass();
    day.goToClasses();
    day.seePastClass();
    day.goToClasses();
    day.holdClass();
    day.goToClasses();
    day.tap(Tablet::text("signOutLabel"));
    day.tap(Tablet::text("yesLabel"));
    day.signIn(ben);
    day.holdClass();
    emit day.system.linkReceived("openclassroom-invites://" + day.room.recordingLink(past));
    day.watch();
}

TEST(Day, letsPeopleShareATablet)
{
    Day day;
    const auto enterAsGuest = [&](const QString& name) {
        day.tap(Tablet::text("guestLabel"));
        EXPECT_TRUE(day.shows(Tablet::text("enterName"))); // from the first moment
        day.wait(600ms);
        day.type(name);
        day.press(Qt::Key_Return);
        day.wait(2s);
        ASSERT_EQ(day.screen(), "SessionListView");
    };
    // A teacher enters by a link over his list, and forgets to sign out.
    day.tap(Tablet::text("DVSignIn"));
    day.signIn(*day.room.school().accounts().front());
    day.tap(Tablet::text("DVEnterClsLnk"));
    day.type(day.room.presenterLink());
    day.tap(Tablet::text("enterClass"));
    day.wait(8s);
    ASSERT_EQ(day.screen(), "VirtualClassView");
    day.tap(Tablet::text("okLabel"));
    day.tap(Tablet::text("DVExitClass"));
    day.program.alert()->pressFirst();
    day.wait(1s);
    day.tap(Tablet::text("homeLabel"));

    enterAsGuest("Anna");
    day.tap(Tablet::text("DVEnterClsLnk"));
    EXPECT_FALSE(day.shows(day.room.presenterLink()));
    day.tap(Tablet::text("cancelLabel"));
    for (const QString name : {"Anna", "Ben"}) {
        if (name == "Ben")
            enterAsGuest(name);
        day.tap(Tablet::text("DVEnterClsLnk"));
        day.type(day.room.attendeeLink());
        day.tap(Tablet::text("enterClass"));
        day.wait(8s);
        ASSERT_EQ(day.screen(), "VirtualClassView");
        EXPECT_TRUE(day.room.findOnline(name)) << name.toStdString();
        day.tap(Tablet::text("DVExitClass"));
        day.program.alert()->pressFirst();
        day.wait(1s);
        day.tap(Tablet::text("homeLabel"));
        day.tap(Tablet::text("guestLabel")); // who is still the same
        day.wait(2s);
        day.tap(Tablet::text("signOutLabel"));
        day.tap(Tablet::text("yesLabel"));
        ASSERT_EQ(day.screen(), "AppOptionsViewMVC");
    }
}
