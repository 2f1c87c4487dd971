// A person with a finger and a keyboard, the real screens, and the practice classroom behind them.

#include "practice/classmate/pen.h"
#include "tests/app/tablet.h"
#include "tests/support/otherhabits.h"
#include "whiteboard/window/whiteboardwindow.h"

using namespace Qt::StringLiterals;

class RoadTo : public testing::TestWithParam<bool> // another school
{};
INSTANTIATE_TEST_SUITE_P(Schools, RoadTo, testing::Bool());

TEST_P(RoadTo, aClassLeadsFromTheHomeScreenAndBack)
{
    Tablet tablet;
    if (GetParam())
        takeHabits(tablet.room.school().habits);
    const auto& petra = *tablet.room.school().accounts().front();
    tablet.tap(Tablet::text("DVSignIn"));
    ASSERT_EQ(tablet.screen(), "LoginView");
    tablet.type(petra.login);
    QTest::keyClick(tablet.window, Qt::Key_Return);
    tablet.type("wrong");
    QTest::keyClick(tablet.window, Qt::Key_Return);
    tablet.wait(1s);
    ASSERT_EQ(tablet.screen(), "LoginView");
    QTest::keySequence(tablet.window, QKeySequence::SelectAll);
    tablet.type(petra.password);
    tablet.tap(Tablet::text("signInLabel"));
    tablet.wait(2s);
    ASSERT_EQ(tablet.screen(), "SessionListView");
    tablet.tap(Tablet::text("launchLabel"));
    tablet.wait(6s);
    ASSERT_EQ(tablet.screen(), "VirtualClassView");
    ASSERT_TRUE(tablet.program.liveClass());
    EXPECT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
    EXPECT_TRUE(tablet.shows("WhiteBoard 1"));

    tablet.room.endClass();
    tablet.wait(6s);
    EXPECT_EQ(tablet.screen(), "ClassLinkView");
    EXPECT_FALSE(tablet.program.liveClass());
}

TEST(Road, showsAFilmToTheClass)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.enterClass();
    tablet.program.liveClass()->container()->panels.mediaLayer->addFileFromContentLibrary(
        {"Tides", "flv", "http://os.storage.example/Tides.flv"});
    tablet.wait(4500ms);
    EXPECT_TRUE(tablet.shows("Tides"));
    EXPECT_TRUE(tablet.shows("00:00:04"));
    tablet.tap(Tablet::text("mediaDone"));
    EXPECT_FALSE(tablet.shows("Tides"));
    tablet.tap(Tablet::text("mediaTitle")); // and takes it back
    tablet.wait(1s);
    EXPECT_TRUE(tablet.shows("Tides"));
}

TEST(Road, letsAPupilInByALinkAndAName)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    ASSERT_EQ(tablet.screen(), "ClassLinkView");
    tablet.wait(600ms);
    tablet.type(tablet.room.attendeeLink());
    QTest::keyClick(tablet.window, Qt::Key_Return);
    tablet.wait(3s);
    tablet.type("Ann");
    QTest::keyClick(tablet.window, Qt::Key_Return);
    tablet.wait(6s);
    ASSERT_EQ(tablet.screen(), "VirtualClassView");
    EXPECT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
    ASSERT_TRUE(tablet.shows("WhiteBoard 1"));
    const auto bar = tablet.find("WhiteBoard 1")->parentItem()->childItems();
    const auto boards = std::find_if(bar.begin(), bar.end(), [](const QQuickItem* item) {
        return item->property("text") == Tablet::text("tabListLabel");
    });
    ASSERT_NE(boards, bar.end());
    EXPECT_LT((*boards)->property("contentItem").value<QQuickItem*>()->opacity(), 1); // he may not open them
    tablet.program.liveClass()->exitClassHandler(); // and the program ends at the same moment
}

TEST(Road, followsALinkThatTheSystemHandsOverWhileTheProgramRuns)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.enterClass();
    EXPECT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
}

TEST(Road, replacesTheLinkOfTheClassBefore)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.enterClass();
    tablet.room.endClass();
    tablet.wait(6s);
    ASSERT_EQ(tablet.screen(), "ClassLinkView");
    tablet.tap(tablet.room.presenterLink()); // it stands there still
    tablet.type("http://127.0.0.1/next");
    EXPECT_TRUE(tablet.shows("http://127.0.0.1/next"));
}

TEST(Road, opensAPastClassAndJumpsInIt)
{
    Tablet tablet;
    const auto& lesson = tablet.room.addPastClass(practice::pastlessons::quiz());
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    emit tablet.system.linkReceived("openclassroom-invites://" + tablet.room.recordingLink(lesson));
    tablet.wait(4s);
    ASSERT_EQ(tablet.screen(), "RecordingView");
    EXPECT_TRUE(tablet.shows("Times tables"));
    auto* const view =
        qobject_cast<recording::RecordingView*>(tablet.program.navigator()->activeView()->component());
    ASSERT_TRUE(view && view->recording());

    auto* const play = tablet.find("Pause");
    ASSERT_TRUE(play);
    const QPoint beside = play->mapToScene({play->width(), play->height() / 2}).toPoint();
    const auto touch = [&](int x) {
        QTest::mouseClick(tablet.window, Qt::LeftButton, {}, beside + QPoint(x, 0));
        tablet.wait(200ms);
        return view->recording()->currentTime();
    };
    const double there = touch(300);
    EXPECT_GT(there, 60'000);
    EXPECT_NEAR(touch(306), there + 200, 100); // the thumb itself, beside its middle
    for (const auto& [key, way] : {std::pair(Qt::Key_Right, 5000), std::pair(Qt::Key_Left, -5000)}) {
        const double before = view->recording()->currentTime();
        tablet.press(key);
        EXPECT_NEAR(view->recording()->currentTime(), before + way, 300);
    }
    tablet.tap("Leave");
    tablet.tap(Tablet::text("yesLabel"));
    EXPECT_EQ(tablet.screen(), "ClassLinkView");
}

TEST(Road, signsInWithASocialAccountThroughTheBrowser)
{
    Tablet tablet;
    tablet.tap(Tablet::text("socialAccountLabel"));
    ASSERT_EQ(tablet.system.opened.size(), 1);

    // The browser shows the network's page; its first link leads back to the program.
    QString page;
    tablet.room.http().sendDetached({.url = QUrl(tablet.system.opened.first())},
                                    [&](const HttpReply& reply) { page = QString::fromUtf8(reply.body); });
    tablet.wait(100ms);
    const auto link = QRegularExpression("href=\"([^\"]+)\"").match(page);
    ASSERT_TRUE(link.hasMatch()) << page.toStdString();
    emit tablet.system.linkReceived(link.captured(1).replace("&amp;", "&"));
    tablet.wait(2s);
    EXPECT_EQ(tablet.screen(), "SessionListView");
    EXPECT_TRUE(tablet.shows("Sam Rivers"));
}

TEST(Road, staysClosedToTheKeyboardTooWhileAnUpdateMustBeInstalled)
{
    Tablet tablet;
    tablet.program.application().update.offer("1.6.6", "2.0", true);
    tablet.wait(300ms);
    tablet.press(Qt::Key_Tab);
    tablet.press(Qt::Key_Space);
    EXPECT_EQ(tablet.screen(), "AppOptionsViewMVC");
    EXPECT_EQ(tablet.system.opened.size(), 1) << "the only button in reach installs";
}

TEST(Road, closesWhatStoodBeneathAnOfferedUpdateByKey)
{
    for (const bool isOfferedFirst : {true, false}) {
        Tablet tablet;
        AppUpdate& update = tablet.program.application().update;
        tablet.tap(Tablet::text("DVEnterClsLnk"));
        tablet.wait(600ms);
        if (isOfferedFirst)
            update.offer("1.6.6", "2.0", false);
        emit tablet.system.linkReceived("openclassroom-invites://" + tablet.room.presenterLink());
        tablet.wait(8s);
        const auto isAdvised = [&] {
            return tablet.program.liveClass()->bar()->property("echoAdviceShown").toBool();
        };
        ASSERT_TRUE(isAdvised());
        if (!isOfferedFirst)
            update.offer("1.6.6", "2.0", false);
        tablet.wait(300ms);
        tablet.press(Qt::Key_Escape);
        EXPECT_TRUE(isAdvised());
        tablet.tap(Tablet::text("btnCancel"));
        tablet.press(Qt::Key_Escape);
        EXPECT_FALSE(isAdvised()) << isOfferedFirst;
    }
}

// Android leaves the program when nobody takes the key.
TEST(Road, asksWhetherToLeaveTheClassWhateverHadTheKeyboard)
{
    Tablet tablet("android");
    IpadAlert& alert = *tablet.program.alert();
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    alert.show("A notice that stays while the screen below changes");
    tablet.enterClass();
    tablet.press(Qt::Key_Space);
    EXPECT_FALSE(alert.isOpen());
    tablet.tap(Tablet::text("okLabel")); // the advice about echo waited under the notice
    tablet.press(Qt::Key_Back);
    EXPECT_EQ(alert.parent_name, "vcEndSession");
    alert.removeComp();

    NotificatorManager& notices = *tablet.program.notices();
    notices.show("Lost", {});
    notices.updateMsg("Lost", {}, NotificatorManager::TryButton::Show);
    tablet.wait(300ms);
    tablet.tap(Tablet::text("tryLabel"));
    notices.hide();
    tablet.press(Qt::Key_Back);
    EXPECT_EQ(alert.parent_name, "vcEndSession");
}

TEST(Road, closesTheListOfTabsWhereverTheNextTapGoes)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.enterClass();
    VirtualClassContainer& classroom = *tablet.program.liveClass()->container();
    classroom.layout.iconArrow_clickHandler(); // the tools come back
    tablet.wait(300ms);
    ClassroomPanels& panels = classroom.panels;
    const auto* board = qobject_cast<WhiteboardWindow*>(panels.wbContainer->object());
    const QPointF chat = panels.chatContainer.rectangle().center();
    const std::pair<const char*, std::function<void()>> rows[] = {
        {"the button itself", [&] { tablet.tap(Tablet::text("tabListLabel")); }},
        {"the chat", [&] { QTest::mouseClick(tablet.window, Qt::LeftButton, {}, chat.toPoint()); }},
        {"a drawing tool", [&] { tablet.tap(Tablet::text("toolPen")); }},
        {"the attendees", [&] { tablet.tap(Tablet::text("LMTTAttList")); }},
    };
    for (const auto& [where, tap] : rows) {
        tablet.tap(Tablet::text("tabListLabel"));
        ASSERT_TRUE(board->isCallOutOpen()) << where;
        tap();
        EXPECT_FALSE(board->isCallOutOpen()) << where;
    }
}

TEST(Road, closesWhateverHangsOpen)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.enterClass();
    VirtualClassContainer& classroom = *tablet.program.liveClass()->container();
    auto* const board = qobject_cast<WhiteboardWindow*>(classroom.panels.wbContainer->object());
    classroom.layout.iconArrow_clickHandler(); // the tools come back
    tablet.wait(300ms);
    tablet.tap(Tablet::text("toolPen"));
    const auto isOpen = [&tablet] {
        for (const QQuickItem* layer : tablet.window->contentItem()->childItems()) {
            if (layer->inherits("QQuickOverlay"))
                return std::ranges::any_of(layer->childItems(), &QQuickItem::isVisible);
        }
        return false;
    };
    const QPoint beside(400, 600); // on the board
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"a stroke beside it", [&] { tablet.drag(beside, 40); }},
        {"a tap beside it", [&] { QTest::mouseClick(tablet.window, Qt::LeftButton, {}, beside); }},
        {"Escape", [&] { tablet.press(Qt::Key_Escape); }},
        {"Back", [&] { tablet.press(Qt::Key_Back); }},
        {"the turned screen", [&] { tablet.window->resize(tablet.window->size().transposed()); }},
        {"an alert", [&] { tablet.program.alert()->show("Wait."); }},
    };
    const auto strokes = [&] { return board->board()->workspace().shapes().onCanvas().size(); };
    size_t drawn = 0;
    for (const char* opener : {"tabListLabel", "toolColour", "LMTTAttList", "stInfo"}) {
        for (const auto& [what, close] : ways) {
            board->takeFocus();
            tablet.tap(Tablet::text(opener));
            EXPECT_TRUE(isOpen()) << opener;
            close();
            tablet.wait(200ms);
            EXPECT_FALSE(isOpen()) << opener << " and " << what;
            EXPECT_EQ(board->tools()->tool(), "freehand") << opener << " and " << what;
            drawn += what == ways[0].first;
            EXPECT_EQ(strokes(), drawn) << opener << " and " << what;
            tablet.program.alert()->removeComp();
            tablet.wait(200ms);
        }
    }
}

TEST(Road, showsTheCurrentTabWheneverTheListOpens)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.enterClass();
    for (int tab = 2; tab <= 9; ++tab)
        tablet.tap(Tablet::text("tabAddLabel"));
    for (const bool scrolled : {false, true}) {
        if (scrolled) {
            tablet.drag({300, 80}, 200);
            tablet.tap(Tablet::text("tabListLabel"));
        }
        tablet.tap(Tablet::text("tabListLabel"));
        tablet.window->grabWindow(); // the list gets its room with the next picture
        const auto* row = tablet.find("WhiteBoard 9");
        const QQuickItem* list = row;
        while (list && !list->inherits("QQuickListView"))
            list = list->parentItem();
        ASSERT_TRUE(list);
        EXPECT_TRUE(list->contains(row->mapToItem(list, {0, row->height() / 2}))) << scrolled;
    }
}

TEST(Road, scrollsTheBoardAcrossAndDownAtOnce)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.enterClass();
    QObject* window = tablet.program.liveClass()->container()->panels.wbContainer->object();
    auto* whiteboard = qobject_cast<WhiteboardWindow*>(window);
    ASSERT_TRUE(whiteboard);
    WhiteBoardContainer& board = *whiteboard->board();
    board.workspace().autoScroll().bringShapeToView({1200, 900}, {1300, 1000}, "rectangle");
    EXPECT_EQ(board.scrollPosition(), QPointF(800, 600));
    tablet.tap(Tablet::text("tabAddLabel"));
    EXPECT_EQ(board.scrollPosition(), QPointF()) << "a new tab begins at its corner";
}

TEST(Road, showsWhatIsBeingWrittenInATextThatIsWiderThanTheBoard)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.enterClass();
    practice::Classmate ben{tablet.time, {tablet.room.http(), tablet.room.connector()}};
    ben.join(tablet.room.attendeeLink(), u"Ben"_s);
    tablet.wait(1s);
    tablet.room.grant(u"Ben"_s, u"writing"_s);
    tablet.wait(1s);
    practice::Pen(ben).write(u"Once upon a time"_s, {100, 100}, {1300, 140});
    tablet.wait(3s);
    const LiteWindowBox& board = tablet.program.liveClass()->container()->panels.wbContainer;
    const QPoint words = board.rectangle().topLeft().toPoint() + QPoint(50, int(board.topBarHeight) + 112);
    QTest::mouseClick(tablet.window, Qt::LeftButton, {}, words);
    QTest::mouseDClick(tablet.window, Qt::LeftButton, {}, words);
    tablet.wait(1s);
    const auto caret = [] { return QGuiApplication::inputMethod()->cursorRectangle(); };
    tablet.press(Qt::Key_Home);
    const qreal begin = caret().x();
    tablet.press(Qt::Key_End);
    ASSERT_GT(caret().x(), begin + 50);
    for (int word = 0; word < 18; ++word) {
        tablet.type(u" there"_s);
        ASSERT_TRUE(board.rectangle().contains(caret())) << word;
    }
    tablet.press(Qt::Key_Home);
    EXPECT_TRUE(board.rectangle().contains(caret()));
}

// As when somebody else's client has made a video large and its owner has left.
TEST(Road, showsACameraThatComesOnWhileTheLargeVideoIsNobodys)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    tablet.enterClass();
    std::vector<std::unique_ptr<practice::Classmate>> pupils;
    for (const auto& name : {u"Ben"_s, u"Cem"_s, u"Dana"_s}) {
        auto& pupil = *pupils.emplace_back(std::make_unique<practice::Classmate>(
            tablet.time, practice::Classmate::Network{tablet.room.http(), tablet.room.connector()}));
        pupil.offers = practice::Classmate::Offers::Accept;
        pupil.join(tablet.room.attendeeLink(), name);
        tablet.wait(2s);
        pupils.front()->arrangeVideos(u"max"_s, u"987654"_s);
        tablet.wait(1s);
        tablet.room.grant(name, u"video"_s);
        tablet.wait(5s);
        EXPECT_TRUE(tablet.shows(name));
    }
}
