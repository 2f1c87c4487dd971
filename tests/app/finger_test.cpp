// Hands on the glass of a tablet: they tap twice, and lean on it.

#include "base/delimited.h"
#include "practice/classmate/classmate.h"
#include "tests/app/tablet.h"
#include "tests/support/touchtime.h"
#include "whiteboard/window/whiteboardwindow.h"

using namespace Qt::StringLiterals;

namespace {

struct Hands : Tablet
{
    Hands()
    {
        qputenv("QML_NO_TOUCH_COMPRESSION", "1"); // or a finger's way depends on when the window is painted
        qApp->installEventFilter(&touches);
        tap(text(u"DVEnterClsLnk"_s));
        wait(600ms);
        enterClass();
        panels().wbContainer->object();
        program.liveClass()->container()->layout.iconArrow_clickHandler(); // the drawing tools come back
        wait(300ms);
    }
    ClassroomPanels& panels() { return program.liveClass()->container()->panels; }
    WhiteboardWindow& board() { return *qobject_cast<WhiteboardWindow*>(panels().wbContainer->object()); }
    size_t shapes() { return board().board()->workspace().shapes().onCanvas().size(); }
    void touch(const QPoint& point)
    {
        QTest::touchEvent(window, glass.get()).press(0, point);
        touches.now += 60;
        QTest::touchEvent(window, glass.get()).release(0, point);
        wait(100ms);
    }
    void touchTwice(const QString& key)
    {
        const QQuickItem* const control = find(text(key));
        ASSERT_TRUE(control) << key.toStdString();
        const QPoint point = control->mapToScene({control->width() / 2, control->height() / 2}).toPoint();
        touches.now += 2000;
        touch(point);
        touches.now += 150;
        touch(point);
    }

    TouchTime touches;
    const std::unique_ptr<QPointingDevice> glass{QTest::createTouchDevice()};
};

} // namespace

TEST(Hands, meanOneThingByADoubleTap)
{
    Hands hands;
    const int tabs = hands.board().tabs()->rowCount();
    hands.touchTwice(u"tabAddLabel"_s);
    hands.wait(1s);
    EXPECT_EQ(hands.board().tabs()->rowCount(), tabs + 1);

    hands.touchTwice(u"tabListLabel"_s);
    EXPECT_TRUE(hands.board().isCallOutOpen());
    hands.touchTwice(u"tabListLabel"_s);
    EXPECT_FALSE(hands.board().isCallOutOpen());

    hands.touchTwice(u"toolPen"_s);
    hands.touches.now += 2000;
    hands.touch({300, 500}); // the dots of an "ï"
    hands.touch({310, 500});
    EXPECT_EQ(hands.shapes(), 2U);
    hands.touchTwice(u"undoLabel"_s);
    EXPECT_EQ(hands.shapes(), 0U) << "each of them is a step";

    hands.touchTwice(u"DVExitClass"_s);
    EXPECT_TRUE(hands.program.alert()->isOpen());
}

TEST(Hands, leanOnTheChatWhileTheyWriteOnTheBoard)
{
    Hands hands;
    hands.tap(Tablet::text(u"toolPen"_s));
    const QQuickItem* const chat = hands.find(Tablet::text(u"chatInputAll"_s));
    ASSERT_TRUE(chat);
    const QPoint palm = chat->mapToScene({20, chat->height() / 2}).toPoint();
    const auto isInChat = [&] {
        return bool(hands.window->activeFocusItem()->flags() & QQuickItem::ItemAcceptsInputMethod);
    };
    hands.touches.now += 2000;
    QTest::touchEvent(hands.window, hands.glass.get()).press(0, {200, 500});
    QTest::touchEvent(hands.window, hands.glass.get()).move(0, {250, 500});
    hands.touches.now += 1000;
    QTest::touchEvent(hands.window, hands.glass.get()).stationary(0).press(1, palm);
    QTest::touchEvent(hands.window, hands.glass.get()).move(0, {300, 500}).stationary(1);
    QTest::touchEvent(hands.window, hands.glass.get()).move(0, {350, 500}).release(1, palm);
    EXPECT_FALSE(isInChat());
    QTest::touchEvent(hands.window, hands.glass.get()).release(0, {350, 500});
    hands.wait(1s);
    EXPECT_FALSE(isInChat());
    ASSERT_EQ(hands.shapes(), 1U);
    const ShapeObjectInfo& stroke = *hands.board().board()->workspace().shapes().onCanvas()[0]->shapeInfo;
    EXPECT_EQ(stroke.endPoint->x() - stroke.startPoint->x(), 150) << "it went on";

    // Or it comes down first, and goes last.
    hands.touches.now += 2000;
    QTest::touchEvent(hands.window, hands.glass.get()).press(1, palm);
    QTest::touchEvent(hands.window, hands.glass.get()).press(0, {200, 600}).stationary(1);
    QTest::touchEvent(hands.window, hands.glass.get()).move(0, {250, 600}).stationary(1);
    QTest::touchEvent(hands.window, hands.glass.get()).release(0, {350, 600}).stationary(1);
    QTest::touchEvent(hands.window, hands.glass.get()).release(1, palm);
    hands.wait(1s);
    EXPECT_FALSE(isInChat());
    EXPECT_EQ(hands.shapes(), 2U);

    hands.touches.now += 2000;
    hands.touch(palm);
    EXPECT_TRUE(isInChat());
}

// The other hand taps a button twice, and the palm stays where it is.
TEST(Hands, goOnWritingAfterADoubleTapBesideARestingPalm)
{
    Hands hands;
    hands.tap(Tablet::text(u"toolPen"_s));
    const auto middleOf = [&](const QString& name) {
        const QQuickItem* const control = hands.find(name);
        return control->mapToScene({control->width() / 2, control->height() / 2}).toPoint();
    };
    const QPoint palm = middleOf(Tablet::text(u"chatInputAll"_s)),
                 button = middleOf(Tablet::text(u"toolPen"_s));
    const auto touch = [&] { return QTest::touchEvent(hands.window, hands.glass.get()); };
    hands.touches.now += 2000;
    touch().press(0, {200, 500});
    touch().move(0, {250, 500});
    hands.touches.now += 1000;
    touch().stationary(0).press(1, palm);
    touch().move(0, {300, 500}).stationary(1);
    touch().release(0, {300, 500}).stationary(1);
    hands.wait(1s);
    ASSERT_EQ(hands.shapes(), 1U);
    for (int tap = 0; tap < 2; ++tap) {
        hands.touches.now += 150;
        touch().stationary(1).press(2, button);
        touch().stationary(1).release(2, button);
    }
    hands.touches.now += 2000;
    touch().stationary(1).press(0, {200, 600});
    touch().stationary(1).move(0, {300, 600});
    touch().stationary(1).release(0, {300, 600});
    hands.wait(1s);
    EXPECT_EQ(hands.shapes(), 2U) << "while it rests";
    touch().release(1, palm);

    hands.touches.now += 2000;
    touch().press(1, {200, 700});
    touch().move(1, {300, 700});
    touch().release(1, {300, 700});
    hands.wait(1s);
    EXPECT_EQ(hands.shapes(), 3U) << "and afterwards";
}

TEST(Hands, leaveNothingOnTheBoardThatTwoFingersWantToMove)
{
    Hands hands;
    hands.tap(Tablet::text(u"toolPen"_s));
    hands.touches.now += 2000;
    QTest::touchEvent(hands.window, hands.glass.get()).press(0, {200, 500}).press(1, {260, 500});
    for (int way = 10; way <= 100; way += 10) {
        hands.touches.now += 20;
        QTest::touchEvent(hands.window, hands.glass.get())
            .move(0, {200, 500 - way})
            .move(1, {260, 500 - way});
    }
    QTest::touchEvent(hands.window, hands.glass.get()).release(0, {200, 400}).release(1, {260, 400});
    hands.wait(1s);
    EXPECT_EQ(hands.shapes(), 0U);
    EXPECT_FALSE(hands.find(Tablet::text(u"undoLabel"_s))) << "there is nothing to take back";
    hands.touches.now += 2000;
    hands.touch({300, 500});
    EXPECT_EQ(hands.shapes(), 1U);
}

// The palm comes down first, and rests.
TEST(Hands, writeOnBesideTheListThatTheyCloseByIt)
{
    Hands hands;
    hands.tap(Tablet::text(u"toolPen"_s));
    for (const bool hasPalm : {false, true}) {
        const auto draw = [&](int way) {
            const auto touch = [&](auto what, int at) {
                auto event = QTest::touchEvent(hands.window, hands.glass.get());
                (event.*what)(0, {200 + at, 500}, nullptr);
                if (hasPalm)
                    event.stationary(1);
            };
            using Touch = QTest::QTouchEventSequence;
            hands.touches.now += 2000;
            touch(&Touch::press, 0);
            for (int at = 5; at <= way; at += 5)
                touch(&Touch::move, at);
            touch(&Touch::release, way);
            hands.wait(1s);
        };
        hands.tap(Tablet::text(u"tabListLabel"_s));
        ASSERT_TRUE(hands.board().isCallOutOpen());
        if (hasPalm)
            QTest::touchEvent(hands.window, hands.glass.get()).press(1, {400, 650});
        draw(100);
        EXPECT_FALSE(hands.board().isCallOutOpen());
        ASSERT_EQ(hands.shapes(), 1U) << hasPalm;
        const ShapeObjectInfo& stroke = *hands.board().board()->workspace().shapes().onCanvas()[0]->shapeInfo;
        EXPECT_EQ(stroke.endPoint->x() - stroke.startPoint->x(), 100) << "as a whole, " << hasPalm;
        draw(0);
        EXPECT_EQ(hands.shapes(), 2U) << "a dot, " << hasPalm;
        if (hasPalm)
            QTest::touchEvent(hands.window, hands.glass.get()).release(1, {400, 650});
        hands.tap(Tablet::text(u"undoLabel"_s));
        hands.tap(Tablet::text(u"undoLabel"_s));
    }
}

TEST(Hands, tickAPersonByHisNameAndNotByAControlThatTakesNoTaps)
{
    Hands hands;
    practice::Classmate ann{hands.time, {hands.room.http(), hands.room.connector()}};
    ann.offers = practice::Classmate::Offers::Accept;
    ann.join(hands.room.attendeeLink(), u"Ann"_s);
    hands.wait(1s);
    hands.tap(Tablet::text(u"LMTTAttList"_s));
    hands.tap(Tablet::text(u"giveVideo"_s) + u" Ann"_s); // and the microphone with it
    hands.wait(1s);
    const QString id = QString::number(ann.id());
    const auto raised = ann.main().sharedObject(u"raiseHand_fso"_s);
    hands.wait(1s);
    raised->set(u"rh_"_s + id, delimited::frame({id, u"Ann"_s, u"1"_s, u"on"_s}));
    hands.wait(1s);
    hands.tap(Tablet::text(u"rhShow"_s));

    const QQuickItem* const camera = hands.find(Tablet::text(u"takeVideo"_s) + u" Ann"_s);
    ASSERT_TRUE(camera);
    ASSERT_FALSE(hands.shows(Tablet::text(u"takeAudio"_s) + u" Ann"_s));
    const auto selected = [&] {
        return hands.panels().attendeeListContainer->object()->property("selected").toInt();
    };
    hands.touches.now += 2000;
    hands.touch(camera->mapToScene({1.5 * camera->width(), camera->height() / 2}).toPoint());
    EXPECT_EQ(selected(), 0);
    hands.touches.now += 2000;
    hands.touch(hands.find(u"Ann"_s)->mapToScene({10, 10}).toPoint());
    EXPECT_EQ(selected(), 1);
}
