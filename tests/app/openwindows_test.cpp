// Windows over windows, on a tablet that is turned while its servers come and go.

#include "people/chat/chatcontainer.h"
#include "practice/classmate/pen.h"
#include "session/controlslayer.h"
#include "tests/app/tablet.h"
#include "whiteboard/window/whiteboardwindow.h"

#include <random>

using namespace Qt::StringLiterals;
using practice::PracticeRoom;

namespace {

// Petra holds this tablet. Ben is there too, and shows his camera and his screen.
struct BusyClass : Tablet
{
    BusyClass()
    {
        tap(text(u"DVEnterClsLnk"_s));
        wait(600ms);
        enterClass();
        ben.offers = practice::Classmate::Offers::Accept;
        bringBen();
    }
    void bringBen()
    {
        if (ben.isIn())
            return;
        ben.join(room.attendeeLink(), u"Ben"_s);
        wait(2s);
        room.grant(u"Ben"_s, u"video"_s);
        wait(1s);
    }
    VirtualClassView& view() { return *program.liveClass(); }
    ClassroomPanels& panels() { return view().container()->panels; }

    people::ChatContainer& chat()
    {
        return *qobject_cast<people::ChatContainer*>(panels().chatContainer->object());
    }
    void enlargeChat()
    {
        panels().chatContainer.clickToggle();
        wait(1s);
    }
    // Ben has written something on the board, and Petra puts her caret there.
    void openText()
    {
        room.grant(u"Ben"_s, u"writing"_s);
        wait(500ms);
        practice::Pen(ben).write(u"Once upon a time"_s, {100, 100}, {500, 140});
        wait(1s);
        const LiteWindowBox& board = panels().wbContainer;
        const QPoint words =
            board.rectangle().topLeft().toPoint() + QPoint(150, int(board.topBarHeight) + 112);
        QTest::mouseClick(window, Qt::LeftButton, {}, words);
        wait(1s);
    }
    std::string textOnBoard()
    {
        auto& board = *qobject_cast<WhiteboardWindow*>(panels().wbContainer->object());
        const auto shapes = board.board()->workspace().shapes().onCanvas();
        return shapes.empty() ? std::string() : shapes.front()->shapeInfo->shapeRatios.toStdString();
    }
    static QString receiver(const QString& name) { return text(u"DVChatWith"_s) + u' ' + name; }

    // A finger comes down in the middle of the control, and leaves it again before it lets go.
    bool isInReach(QQuickItem* button)
    {
        const QPoint middle = button->mapToScene({button->width() / 2, button->height() / 2}).toPoint();
        QTest::mousePress(window, Qt::LeftButton, {}, middle);
        const bool isPressed = button->property("pressed").toBool();
        QTest::mouseMove(window, {1, 1});
        QTest::mouseRelease(window, Qt::LeftButton, {}, {1, 1});
        return isPressed;
    }
    QStringList outOfReach()
    {
        QStringList names;
        const QList<QQuickItem*> all = buttons(window->contentItem());
        EXPECT_GT(all.size(), 12);
        for (QQuickItem* button : all) {
            if (!isInReach(button))
                names.append(button->property("text").toString());
        }
        return names;
    }
    static QList<QQuickItem*> buttons(QQuickItem* item)
    {
        if (!item->isVisible() || !item->isEnabled() || item->inherits("QQuickFlickable"))
            return {};
        if (item->inherits("QQuickAbstractButton"))
            return {item};
        QList<QQuickItem*> found;
        for (QQuickItem* child : item->childItems())
            found += buttons(child);
        return found;
    }

    practice::Classmate ben{time, {room.http(), room.connector()}};
};

// Taps this when it can be seen.
void tapIfShown(BusyClass& lesson, const QString& key)
{
    if (QQuickItem* const control = lesson.find(Tablet::text(key)))
        lesson.tap(control);
}

} // namespace

TEST(OpenWindows, takeNoWordsFromWhoeverWasWritingAndGiveThemToNobody)
{
    BusyClass lesson;
    QQuickItem* const invitation = lesson.find(Tablet::text(u"chatInputAll"_s));
    ASSERT_TRUE(invitation);
    lesson.tap(invitation);
    lesson.type(u"secret "_s);
    lesson.ben.shareScreen();
    lesson.wait(3s);
    ASSERT_TRUE(lesson.panels().objSSLayer.isMaximized());
    lesson.type(u"words"_s);
    lesson.press(Qt::Key_Return);
    lesson.ben.closeScreen();
    lesson.wait(2s);
    EXPECT_TRUE(lesson.shows(u"secret "_s));
}

// What comes by itself makes a large chat small, and small it is about the whole class.
TEST(OpenWindows, letNobodyElseReadWhatIsWrittenToOne)
{
    const auto film = [](BusyClass& lesson) {
        lesson.ben.showFilm(u"Tides"_s, u"rtmp://127.0.0.1/cfx/st/mp4:films/Tides"_s);
    };
    struct Case
    {
        const char* name;
        std::function<void(BusyClass&)> event;
        bool isScreenShared = false; // before
    };
    const Case cases[] = {
        {"a film", film},
        {"a screen that comes and goes",
         [](BusyClass& lesson) {
             lesson.ben.shareScreen();
             lesson.wait(3s);
             lesson.ben.closeScreen();
         }},
        {"the end of a screen", [](BusyClass& lesson) { lesson.ben.closeScreen(); }, true},
        {"a large video that comes and goes",
         [](BusyClass& lesson) {
             lesson.ben.arrangeVideos(u"max"_s, QString::number(lesson.ben.id()));
             lesson.wait(3s);
             lesson.ben.arrangeVideos(u"res"_s, QString::number(lesson.ben.id()));
         }},
        {"a film, over the list of people",
         [&](BusyClass& lesson) {
             lesson.tap(lesson.receiver(u"Ben"_s));
             film(lesson);
         }},
        {"a film, beneath a question",
         [&](BusyClass& lesson) {
             lesson.room.publishPoll(u"Ben"_s, {.id = 2});
             lesson.wait(2s);
             film(lesson);
             lesson.wait(2s);
             lesson.room.closePoll();
         }},
    };
    for (const auto& [name, event, isScreenShared] : cases) {
        SCOPED_TRACE(name);
        BusyClass lesson;
        lesson.openText();
        lesson.type(u", "_s);
        lesson.wait(1s);
        const std::string onBoard = lesson.textOnBoard();
        ASSERT_NE(onBoard.find(", "), std::string::npos);
        if (isScreenShared)
            lesson.ben.shareScreen();
        lesson.wait(3s);
        lesson.enlargeChat();
        lesson.tap(lesson.receiver(Tablet::text(u"chatEverybody"_s)));
        lesson.tap(u"Ben"_s);
        lesson.tap(Tablet::text(u"chatInput"_s) + u" Ben"_s);
        lesson.type(u"secret "_s);
        ASSERT_TRUE(lesson.shows(u"secret "_s));
        event(lesson);
        lesson.wait(3s);
        ASSERT_FALSE(lesson.panels().chatContainer.isMaximized());
        lesson.type(u"words"_s);
        lesson.press(Qt::Key_Return);
        lesson.wait(1s);
        EXPECT_EQ(lesson.textOnBoard(), onBoard);
        people::ChatContainer& chat = lesson.chat();
        EXPECT_EQ(chat.draft(), "");
        EXPECT_TRUE(chat.conversation()->messages().empty());
        chat.chooseReceiver(QString::number(lesson.ben.id()), u"Ben"_s);
        EXPECT_EQ(chat.draft(), "secret ");
    }
}

TEST(OpenWindows, writeToWhoeverWasChosenAndChooseNobodyElse)
{
    for (const bool byKeys : {false, true}) {
        SCOPED_TRACE(byKeys ? "by keys" : "by a finger");
        BusyClass lesson;
        lesson.enlargeChat();
        QQuickItem* opener = lesson.find(lesson.receiver(Tablet::text(u"chatEverybody"_s)));
        ASSERT_TRUE(opener);
        if (byKeys) {
            while (!opener->inherits("QQuickAbstractButton"))
                opener = opener->parentItem();
            opener->forceActiveFocus(Qt::TabFocusReason);
            lesson.press(Qt::Key_Space);
            lesson.press(Qt::Key_Tab); // everybody
            lesson.press(Qt::Key_Tab);
            lesson.press(Qt::Key_Space);
        } else {
            lesson.tap(Tablet::text(u"chatInputAll"_s));
            lesson.tap(opener);
            lesson.tap(u"Ben"_s);
        }
        lesson.type(u"a b c"_s);
        EXPECT_EQ(lesson.chat().property("receiver").toString(), QString::number(lesson.ben.id()));
        EXPECT_FALSE(lesson.chat().property("receiversShown").toBool());
        EXPECT_EQ(lesson.chat().draft(), "a b c");
    }
}

// The keyboard on the screen covers what was found for as long as somebody writes.
TEST(OpenWindows, putTheKeyboardAwayAfterASearch)
{
    BusyClass lesson;
    const auto isWriting = [&] {
        return bool(lesson.window->activeFocusItem()->flags() & QQuickItem::ItemAcceptsInputMethod);
    };
    lesson.tap(Tablet::text(u"libraryTitle"_s));
    lesson.wait(1s);
    for (const char* const end : {"Enter", "button", "elsewhere"}) {
        SCOPED_TRACE(end);
        const QPoint box(lesson.window->width() - 200, 37);
        QTest::mouseClick(lesson.window, Qt::LeftButton, {}, box);
        lesson.type(u"week"_s);
        EXPECT_TRUE(isWriting());
        if (end == "Enter"_L1)
            lesson.press(Qt::Key_Return);
        else if (end == "button"_L1)
            lesson.tap(Tablet::text(u"searchLabel"_s));
        else
            QTest::mouseClick(lesson.window, Qt::LeftButton, {}, {300, 37});
        lesson.wait(1s);
        EXPECT_FALSE(isWriting());
    }
    lesson.press(Qt::Key_Escape);
    EXPECT_FALSE(lesson.shows(Tablet::text(u"searchLabel"_s)));
}

TEST(OpenWindows, keepTheAttendeesWhereTheyAreWhenNoMoreCamerasCanBeGiven)
{
    BusyClass lesson;
    practice::Classmate cem{lesson.time, {lesson.room.http(), lesson.room.connector()}};
    cem.join(lesson.room.attendeeLink(), u"Cem"_s);
    lesson.wait(1s);
    lesson.tap(Tablet::text(u"LMTTAttList"_s));
    const QString camera = Tablet::text(u"giveVideo"_s) + u" Cem"_s;
    const auto place = [&] { return lesson.find(camera)->mapToScene({}); };
    ASSERT_TRUE(lesson.find(camera));
    const QPointF before = place();
    ControlsLayer::getInstance().dicVidCount = {{u"-1"_s, 5}};
    lesson.tap(camera);
    ASSERT_TRUE(lesson.shows(Tablet::text(u"DVLiveVidNotAllowed"_s)));
    EXPECT_EQ(place(), before) << "a second tap would take somebody else's";
}

TEST(OpenWindows, leaveEveryControlWithinReachInTheEnd)
{
    for (unsigned seed = 1; seed <= 5; ++seed) {
        std::mt19937 chance(seed);
        BusyClass lesson;
        QStringList story;
        const std::pair<const char*, std::function<void()>> steps[] = {
            {"largest", [&] { tapIfShown(lesson, u"maximize"_s); }},
            {"smaller", [&] { tapIfShown(lesson, u"restore"_s); }},
            {"messages", [&] { tapIfShown(lesson, u"chatTitle"_s); }},
            {"player", [&] { tapIfShown(lesson, u"mediaTitle"_s); }},
            {"film",
             [&] {
                 lesson.panels().mediaLayer->addFileFromContentLibrary(
                     {u"Tides"_s, u"flv"_s, u"http://os.storage.example/Tides.flv"_s});
             }},
            {"screen", [&] { lesson.ben.shareScreen(); }},
            {"no screen", [&] { lesson.ben.closeScreen(); }},
            {"large video", [&] { lesson.ben.arrangeVideos(u"max"_s, QString::number(lesson.ben.id())); }},
            {"small video", [&] { lesson.ben.arrangeVideos(u"res"_s, QString::number(lesson.ben.id())); }},
            {"turned", [&] { lesson.window->resize(lesson.window->size().transposed()); }},
            {"main server", [&] { lesson.room.takeAway(PracticeRoom::Server::Main, chance() % 2); }},
            {"streaming server",
             [&] { lesson.room.takeAway(PracticeRoom::Server::Streaming, chance() % 2); }},
        };
        for (int step = 0; step < 15; ++step) {
            const auto& [name, act] = steps[chance() % std::size(steps)];
            story.append(QString::fromLatin1(name));
            act();
            lesson.wait(Scheduler::Duration(chance() % 4000));
        }

        lesson.room.takeAway(PracticeRoom::Server::Main, false);
        lesson.room.takeAway(PracticeRoom::Server::Streaming, false);
        tapIfShown(lesson, u"tryLabel"_s);
        lesson.wait(15s);
        ASSERT_TRUE(lesson.program.liveClass()) << story.join(u", "_s).toStdString();
        lesson.bringBen();
        EXPECT_TRUE(lesson.ben.isIn() && lesson.view().container()->isEnabled())
            << story.join(u", "_s).toStdString();
        EXPECT_FALSE(lesson.program.notices()->isShown()) << story.join(u", "_s).toStdString();

        lesson.ben.closeScreen();
        lesson.ben.arrangeVideos(u"res"_s, QString::number(lesson.ben.id()));
        lesson.wait(2s);
        for (int window = 0; window < 3; ++window)
            tapIfShown(lesson, u"restore"_s);
        if (lesson.panels().mediaLayer.isShown())
            tapIfShown(lesson, u"mediaTitle"_s);
        lesson.wait(1s);
        const QStringList hidden = lesson.outOfReach();
        EXPECT_TRUE(hidden.isEmpty())
            << hidden.join(u", "_s).toStdString() << " after " << story.join(u", "_s).toStdString();
    }
}

TEST(OpenWindows, leaveEveryControlWithinReachOnASmallTablet)
{
    BusyClass lesson;
    lesson.view().container()->layout.iconArrow_clickHandler(); // the drawing tools come back
    lesson.wait(300ms);
    lesson.tap(Tablet::text(u"toolPen"_s));
    lesson.drag({200, 500}, 100);
    lesson.tap(Tablet::text(u"undoLabel"_s)); // so that the stroke can be drawn again
    for (const bool hasPages : {false, true}) {
        if (hasPages) {
            lesson.room.openFile(u"Mental arithmetic"_s);
            lesson.wait(2s);
            lesson.tap(Tablet::text(u"pageNext"_s));
        }
        for (const QSize& size : {QSize(600, 960), QSize(960, 600)}) {
            lesson.window->resize(size);
            lesson.wait(2s);
            EXPECT_EQ(lesson.outOfReach().join(u", "_s), QString()) << size.width() << ' ' << hasPages;
        }
    }
}

TEST(OpenWindows, writeNoTitleOverTheButtonsOfASmallTablet)
{
    BusyClass lesson;
    lesson.window->resize(600, 960);
    lesson.wait(2s);
    EXPECT_FALSE(lesson.shows(u"WhiteBoard 1"_s)) << "there is no room for it";
    lesson.window->resize(700, 960);
    lesson.wait(2s);
    QQuickItem* const title = lesson.find(u"WhiteBoard 1"_s);
    const QQuickItem* const first = lesson.find(Tablet::text(u"tabAddLabel"_s));
    ASSERT_TRUE(title && first);
    const QRect buttons(int(first->mapToScene({}).x()), 0, 250, 40);
    const auto bar = [&] { return lesson.window->grabWindow().copy(buttons); };
    const QImage before = bar();
    title->setProperty("text", u"The water cycle"_s);
    EXPECT_EQ(bar(), before);
}

TEST(OpenWindows, showNothingOfASharedScreenRoundALargeChat)
{
    BusyClass lesson;
    const auto edge = [&] {
        lesson.panels().chatContainer.maximizeWindow();
        lesson.wait(2s);
        return lesson.window->grabWindow().copy(0, 60, 3, lesson.window->height() - 120);
    };
    const QImage alone = edge();
    lesson.ben.shareScreen();
    lesson.wait(3s);
    ASSERT_TRUE(lesson.panels().objSSLayer.isMaximized());
    EXPECT_EQ(edge(), alone);
    EXPECT_TRUE(lesson.panels().chatContainer.isMaximized());
}

TEST(OpenWindows, letNoTapThroughALargeChatToTheFilmBelow)
{
    BusyClass lesson;
    lesson.panels().mediaLayer->addFileFromContentLibrary(
        {u"Tides"_s, u"flv"_s, u"http://os.storage.example/Tides.flv"_s});
    lesson.wait(2s);
    QQuickItem* const done = lesson.find(Tablet::text(u"mediaDone"_s));
    ASSERT_TRUE(done);
    lesson.panels().chatContainer.maximizeWindow();
    lesson.wait(2s);
    lesson.tap(done);
    EXPECT_TRUE(lesson.panels().mediaLayer.isShown());
    lesson.panels().chatContainer.restoreWindow();
    lesson.wait(2s);
    lesson.tap(done);
    EXPECT_FALSE(lesson.panels().mediaLayer.isShown());
}
