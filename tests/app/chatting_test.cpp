// A finger and the keyboard on the screen, in the chat of a class.

#include "base/writing.h"
#include "people/chat/chatcontainer.h"
#include "people/chat/chatmarkup.h"
#include "practice/classmate/classmate.h"
#include "tests/app/tablet.h"

#include <QInputMethodEvent>

namespace {

struct Chatting : Tablet
{
    explicit Chatting(const QString& os = {}) : Tablet(os)
    {
        qputenv("QML_NO_TOUCH_COMPRESSION", "1"); // or a finger's way depends on when the window is painted
        tap(text("DVEnterClsLnk"));
        wait(600ms);
        enterClass();
        ann.join(room.attendeeLink(), "Ann");
        wait(1s);
    }
    LiteWindowBox& frame() { return program.liveClass()->container()->panels.chatContainer; }
    people::ChatContainer& chat()
    {
        return *qobject_cast<people::ChatContainer*>(
            program.liveClass()->container()->panels.chatContainer->object());
    }
    void pull(const QPoint& from, int down)
    {
        QTest::touchEvent(window, finger.get()).press(0, from);
        constexpr int steps = 10;
        for (int i = 1; i <= steps; ++i) {
            QTest::touchEvent(window, finger.get()).move(0, from + QPoint(0, down * i / steps));
            wait(20ms);
        }
        QTest::touchEvent(window, finger.get()).release(0, from + QPoint(0, down));
        wait(200ms);
    }
    QQuickItem* list(const QString& words) const // in which they stand
    {
        QQuickItem* item = find(words);
        while (item && !item->inherits("QQuickListView"))
            item = item->parentItem();
        return item;
    }
    bool isSeen(const QString& words) const
    {
        const QQuickItem* const around = list(words);
        const QQuickItem* const line = find(words);
        return around && around->contains(line->mapToItem(around, {0, line->height() / 2}));
    }

    practice::Classmate ann{time, {room.http(), room.connector()}};
    const std::unique_ptr<QPointingDevice> finger{QTest::createTouchDevice()};
};

} // namespace

TEST(Chatting, letsAFingerReadFurtherUpWhileOthersWrite)
{
    Chatting tablet;
    for (int i = 1; i <= 25; ++i)
        tablet.ann.say("Line " + QString::number(i));
    tablet.wait(1s);
    ASSERT_TRUE(tablet.isSeen("Line 25"));
    tablet.list("Line 25")->setProperty("maximumFlickVelocity", 0); // a swing runs on the clock of the wall
    const QPoint middle = tablet.frame().rectangle().center().toPoint();
    tablet.pull(middle, 200);
    EXPECT_FALSE(tablet.isSeen("Line 25"));
    ASSERT_TRUE(tablet.isSeen("Line 18"));
    const auto place = [&] { return tablet.find("Line 18")->mapToScene({}).y(); };
    const double before = place();
    tablet.ann.say("and another");
    tablet.wait(1s);
    EXPECT_EQ(place(), before);
    tablet.tap(Tablet::text("chatNewer"));
    EXPECT_TRUE(tablet.isSeen("and another"));
    tablet.ann.say("and one more");
    tablet.wait(1s);
    EXPECT_TRUE(tablet.isSeen("and one more"));

    const QQuickItem* const list = tablet.list("and one more");
    tablet.pull(list->mapToScene({list->width() - 5, list->height() - 10}).toPoint(), -200); // the scroll bar
    tablet.ann.say("and the last one");
    tablet.wait(1s);
    EXPECT_FALSE(tablet.isSeen("and one more"));
}

TEST(Chatting, readsOnAboveTheOldestMessageWhenOlderOnesAreAskedFor)
{
    Chatting tablet;
    for (int i = 1; i <= 40; ++i)
        tablet.ann.say("Message " + QString::number(i));
    tablet.wait(1s);
    tablet.chat().chooseEverybody(); // begins with the newest page
    tablet.wait(1s);
    tablet.list("Message 40")->setProperty("maximumFlickVelocity", 0);
    for (int pulls = 0; pulls < 20 && !tablet.isSeen(Tablet::text("chatOlder")); ++pulls)
        tablet.pull(tablet.frame().rectangle().center().toPoint(), 200);
    ASSERT_TRUE(tablet.isSeen("Message 11"));
    tablet.tap(Tablet::text("chatOlder"));
    EXPECT_TRUE(tablet.isSeen("Message 11"));
    EXPECT_TRUE(tablet.isSeen("Message 10"));
    EXPECT_TRUE(tablet.isSeen("Message 8"));
}

TEST(Chatting, opensPrivateWordsByATapOnWhatTellsOfThem)
{
    Chatting tablet;
    const auto whisper = [&](const QString& words) {
        const QString own = QString::number(GlobalInfo::getInstance().UserID);
        const people::ChatRecord record{.senderId = QString::number(tablet.ann.id()),
                                        .senderName = "Ann",
                                        .markup = people::markupOf(words),
                                        .receiverId = own};
        tablet.ann.call("ChatManager.vantel7_0.SendPrivateChat", {record.text(), record.senderId, own, "m"});
        tablet.wait(1s);
    };
    whisper("I am lost");
    tablet.tap(isolated("Ann") + ' ' + Tablet::text("DVSendingMsgs"));
    tablet.wait(1s);
    EXPECT_TRUE(tablet.isSeen("I am lost"));
    EXPECT_FALSE(tablet.shows(Tablet::text("chatUnread")));
    tablet.frame().clickToggle();
    tablet.wait(1s);

    whisper("Which page?");
    tablet.wait(5s);
    tablet.tap(Tablet::text("chatUnread"));
    tablet.wait(1s);
    EXPECT_TRUE(tablet.isSeen("Which page?"));
    EXPECT_FALSE(tablet.shows(Tablet::text("chatUnread")));
}

TEST(Chatting, followsANewConversationWhateverWasReadBefore)
{
    Chatting tablet;
    tablet.frame().maximizeWindow();
    tablet.wait(1s);
    tablet.chat().chooseReceiver(QString::number(tablet.ann.id()), "Ann");
    for (int i = 1; i <= 40; ++i) {
        tablet.chat().setDraft("Line " + QString::number(i));
        tablet.chat().sendText();
    }
    tablet.wait(1s);
    ASSERT_TRUE(tablet.isSeen("Line 40"));
    tablet.list("Line 40")->setProperty("maximumFlickVelocity", 0);
    tablet.pull(tablet.frame().rectangle().center().toPoint(), 200);
    ASSERT_FALSE(tablet.isSeen("Line 40"));
    tablet.chat().chooseEverybody();
    for (int i = 1; i <= 40; ++i)
        tablet.ann.say("Word " + QString::number(i));
    tablet.wait(1s);
    EXPECT_TRUE(tablet.isSeen("Word 40"));
    EXPECT_FALSE(tablet.shows(Tablet::text("chatNewer")));
}

// The keyboard on the screen keeps the word that it composes until the next one begins.
TEST(Chatting, offersToSendTheFirstWordWhileItIsComposed)
{
    Chatting tablet;
    const auto canSend = [&] { return tablet.shows(Tablet::text("chatSend")); };
    tablet.tap(Tablet::text("chatInputAll"));
    EXPECT_FALSE(canSend());
    QInputMethodEvent composed("hello", {});
    QCoreApplication::sendEvent(QGuiApplication::focusObject(), &composed);
    EXPECT_TRUE(canSend());
}

// Android takes a key that nobody wants for the wish to leave.
TEST(Chatting, leavesTheKeysToWhatStandsAboveTheClass)
{
    Chatting tablet("android");
    tablet.tap(Tablet::text("libraryTitle"));
    tablet.wait(1s);
    ASSERT_TRUE(tablet.shows(Tablet::text("searchLabel")));
    emit QGuiApplication::inputMethod()->visibleChanged(); // the keyboard has gone after a search
    tablet.press(Qt::Key_Back);
    tablet.wait(500ms);
    EXPECT_FALSE(tablet.program.alert()->isOpen());
    EXPECT_FALSE(tablet.shows(Tablet::text("searchLabel")));
}
