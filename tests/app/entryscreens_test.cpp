// Fingers, keys and failures on the screens before a class.

#include "tests/app/tablet.h"

#include <QGuiApplication>
#include <QInputMethod>

namespace {

void signIn(Tablet& tablet)
{
    const auto& petra = *tablet.room.school().accounts().front();
    tablet.tap(Tablet::text("DVSignIn"));
    tablet.type(" " + petra.login + ' '); // as it comes from the clipboard
    tablet.press(Qt::Key_Return);
    tablet.type(petra.password);
    tablet.press(Qt::Key_Return);
    tablet.wait(2s);
    ASSERT_EQ(tablet.screen(), "SessionListView");
}

} // namespace

TEST(EntryScreens, turnThePagesOfTheClassListUnderAFinger)
{
    Tablet tablet;
    for (int i = 2; i <= 25; ++i) {
        tablet.room.school().addLesson({.title = QString("Class %1").arg(i),
                                        .presenter = "Ben Okafor",
                                        .start = tablet.time.wallClock().addDays(1)});
    }
    signIn(tablet);
    const QString live = Tablet::text("DVLiveAndUPCmngCls");
    ASSERT_TRUE(tablet.shows(live + " (1 - 10 of 25)"));

    tablet.drag({500, 740}, -500); // to the end of the page
    EXPECT_TRUE(tablet.shows(live + " (1 - 10 of 25)"));
    tablet.drag({500, 740}, -400);
    EXPECT_TRUE(tablet.shows(live + " (11 - 20 of 25)"));
    EXPECT_TRUE(tablet.shows("Class 11"));

    // The other tab has a page and a number of classes of its own.
    tablet.tap(Tablet::text("DVPastCls"));
    tablet.wait(2s);
    tablet.tap(live + " (11 - 20 of 25)");
    tablet.drag({500, 300}, 200);
    EXPECT_TRUE(tablet.shows(live + " (1 - 10 of 25)"));
    tablet.drag({500, 300}, 30); // too short for anything
    EXPECT_TRUE(tablet.shows(live + " (1 - 10 of 25)"));
}

TEST(EntryScreens, tellClassesApartOnASmallTablet)
{
    Tablet tablet;
    const QString title = "Mathematics for the second year";
    tablet.room.school().addLesson(
        {.title = title, .presenter = "Ben Okafor", .start = tablet.time.wallClock().addDays(9)});
    signIn(tablet);
    tablet.window->resize(600, 960);
    tablet.wait(200ms);
    const auto* const shown = tablet.find(title);
    ASSERT_TRUE(shown);
    EXPECT_FALSE(shown->property("truncated").toBool());

    // What is short stays on one line.
    const auto* const live = tablet.find(Tablet::text("liveNow"));
    const auto* const running = tablet.find(tablet.room.school().lessons().front()->plan().title);
    ASSERT_TRUE(live && running);
    EXPECT_GT(live->mapToScene({}).x(), running->mapToScene({running->width(), 0}).x());
}

// A keyboard on the screen takes half of it.
TEST(EntryScreens, showTheNameOfAFieldBesideTheKeyboardAndTheError)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVSignIn"));
    tablet.window->resize(960, 300);
    tablet.wait(200ms);
    const auto top = [&](const char* label) { return tablet.find(Tablet::text(label))->mapToScene({}).y(); };
    EXPECT_GE(top("userNameLabel"), 0);
    tablet.press(Qt::Key_Return); // to the next field
    EXPECT_GE(top("passwordLabel"), 0);
    EXPECT_LT(top("signInLabel"), 300);
    tablet.press(Qt::Key_Return);
    tablet.wait(200ms);
    const auto* const error = tablet.find(Tablet::text("DVChkUsrPass"));
    ASSERT_TRUE(error);
    EXPECT_GE(top("userNameLabel"), error->mapToScene({0, error->height()}).y());
}

TEST(EntryScreens, hearTheBackKeyWhereverTheKeyboardIs)
{
    Tablet tablet("android");
    tablet.tap(Tablet::text("DVSignIn"));
    tablet.press(Qt::Key_Back); // in the field of the user's name
    ASSERT_EQ(tablet.screen(), "AppOptionsViewMVC");
    tablet.tap(Tablet::text("DVSignIn"));
    emit QGuiApplication::inputMethod()->visibleChanged(); // the soft keyboard has gone
    tablet.press(Qt::Key_Back);
    ASSERT_EQ(tablet.screen(), "AppOptionsViewMVC");

    signIn(tablet);
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    ASSERT_TRUE(tablet.shows(Tablet::text("cancelLabel")));
    tablet.press(Qt::Key_Back);
    EXPECT_FALSE(tablet.shows(Tablet::text("cancelLabel")));
    EXPECT_FALSE(tablet.program.alert()->isOpen());
    tablet.press(Qt::Key_Back);
    EXPECT_EQ(tablet.program.alert()->message(), Tablet::text("DVAskSignOutMsg"));
    tablet.press(Qt::Key_Back);
    EXPECT_TRUE(tablet.program.alert()->isOpen());
    tablet.press(Qt::Key_Return);
    EXPECT_EQ(tablet.screen(), "LoginView");
    EXPECT_FALSE(tablet.system.hasQuit);
}

TEST(EntryScreens, takeTheNextLinkAfterAWrongOneWithoutATap)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    for (int i = 0; i < 2; ++i) {
        tablet.type("http://127.0.0.1/nothing");
        tablet.press(Qt::Key_Return);
        tablet.wait(1s);
        EXPECT_TRUE(tablet.shows(Tablet::text("DVInvalidClsLnk")));
    }
    tablet.type(tablet.room.attendeeLink());
    tablet.press(Qt::Key_Return);
    tablet.wait(3s);
    EXPECT_TRUE(tablet.shows(Tablet::text("enterName")));
}

TEST(EntryScreens, letATeacherIntoAClassByALinkOverHisList)
{
    Tablet tablet;
    signIn(tablet);
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.type("http://127.0.0.1/nothing");
    tablet.press(Qt::Key_Return);
    tablet.wait(1s);
    EXPECT_TRUE(tablet.shows(Tablet::text("DVInvalidClsLnk")));
    QTest::keySequence(tablet.window, QKeySequence::SelectAll);
    tablet.type(tablet.room.presenterLink());
    tablet.tap(Tablet::text("enterClass"));
    tablet.wait(8s);
    ASSERT_EQ(tablet.screen(), "VirtualClassView");
    EXPECT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
}

TEST(EntryScreens, stayUsableWhenNobodyAnswers)
{
    Tablet tablet;
    const auto problem = [&] { return tablet.shows(Tablet::text("DVClsErrorMsg")); };
    tablet.room.setSilent(true);
    tablet.tap(Tablet::text("DVSignIn"));
    tablet.tap(Tablet::text("DVForgotPwd") + "?");
    tablet.type("ann@school");
    tablet.press(Qt::Key_Return);
    tablet.wait(31s);
    EXPECT_TRUE(problem());
    tablet.tap(Tablet::text("backLabel"));
    tablet.type("ann@school");
    tablet.press(Qt::Key_Return);
    tablet.type("secret");
    tablet.press(Qt::Key_Return);
    EXPECT_FALSE(problem());
    tablet.wait(31s);
    EXPECT_TRUE(problem());
    tablet.tap(Tablet::text("backLabel"));
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.type(tablet.room.attendeeLink());
    tablet.press(Qt::Key_Return);
    tablet.wait(31s);
    EXPECT_TRUE(problem());

    tablet.room.setSilent(false);
    tablet.tap(Tablet::text("homeLabel"));
    signIn(tablet);
    tablet.room.setSilent(true);
    tablet.tap(Tablet::text("launchLabel"));
    tablet.wait(31s);
    EXPECT_EQ(tablet.program.alert()->message(), Tablet::text("DVClsErrorMsg"));
    tablet.tap(Tablet::text("continueLabel"));
    tablet.tap(Tablet::text("DVPastCls"));
    tablet.wait(31s);
    EXPECT_TRUE(problem());
    tablet.room.setSilent(false);
    tablet.tap(Tablet::text("refresh"));
    tablet.wait(2s);
    EXPECT_TRUE(tablet.shows(Tablet::text("classMsg3")));
}

TEST(EntryScreens, letAGuestWaitForAPermanentClass)
{
    Tablet tablet;
    auto& circle = tablet.room.school().addLesson(
        {.title = "Reading circle", .presenter = "Ben Okafor", .permanent = true});
    tablet.tap(Tablet::text("guestLabel"));
    tablet.wait(600ms);
    tablet.type("Gus");
    tablet.press(Qt::Key_Return);
    tablet.wait(2s);
    ASSERT_EQ(tablet.screen(), "SessionListView");
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.type(tablet.room.link(circle, false));
    tablet.press(Qt::Key_Return);
    tablet.wait(1s);
    ASSERT_EQ(tablet.screen(), "ParmaMsgView");
    tablet.tap(Tablet::text("backLabel"));
    tablet.wait(2s);
    ASSERT_EQ(tablet.screen(), "SessionListView");
    EXPECT_TRUE(tablet.shows("Gus"));

    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.type(tablet.room.link(circle, false));
    tablet.press(Qt::Key_Return);
    tablet.wait(1s);
    circle.open();
    tablet.tap(Tablet::text("tryLabel"));
    tablet.wait(8s);
    ASSERT_EQ(tablet.screen(), "VirtualClassView");
    EXPECT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
}
