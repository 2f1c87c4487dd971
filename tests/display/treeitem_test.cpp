#include "display/treeitem.h"

#include "figures.h"
#include "tests/support/touchtime.h"

#include <QQuickWindow>
#include <QSignalSpy>
#include <QTest>
#include <gmock/gmock.h>

using namespace display;

namespace {

struct Item : testing::Test
{
    TouchTime touches;
    QQuickWindow window;
    TreeItem* item = new TreeItem(window.contentItem());
    NodePtr root = blockNode("board", {0, 0, 400, 400}, Qt::white);
    std::vector<std::string> heard;
    Lifetime life;

    Item()
    {
        window.resize(200, 150);
        item->setSize({200, 150});
        root->add(blockNode("shape", {100, 50, 40, 40}, Qt::blue));
        item->setTree({root});
        window.installEventFilter(&touches);
        window.show();
    }
    QColor at(int x, int y) { return window.grabWindow().pixelColor(x, y); }
    template <class Event>
    void log(bool stops)
    {
        root->on<Event>(life, [this, stops](const Event& event) {
            heard.push_back(QStringLiteral("%1 %2,%3")
                                .arg(Event::name)
                                .arg(event.point.x())
                                .arg(event.point.y())
                                .toStdString());
            if (stops)
                event.stop();
        });
    }
};

} // namespace

TEST_F(Item, showsTheTreeAndWhatChangesInIt)
{
    EXPECT_EQ(at(120, 70), Qt::blue);
    EXPECT_EQ(at(50, 70), Qt::white);
    root->child("shape")->setPosition({-60, 0});
    EXPECT_EQ(at(120, 70), Qt::white);
    EXPECT_EQ(at(50, 70), Qt::blue);
    item->setContentX(30);
    EXPECT_EQ(at(20, 70), Qt::blue);
    EXPECT_EQ(at(60, 70), Qt::white);
    item->setContentX(320); // where nothing has been painted yet
    EXPECT_EQ(at(20, 70), Qt::white);
    item->setTree({});
    EXPECT_NE(at(20, 70), Qt::blue);
}

TEST_F(Item, keepsToItsPlaceWhenItScrollsToANewPart)
{
    root->add(blockNode("far", {300, 10, 40, 40}, Qt::red));
    item->setPosition({40, 30});
    item->setSize({100, 80});
    at(0, 0); // a first frame, without that part
    item->setContentX(290);
    EXPECT_EQ(at(70, 60), Qt::red);
    EXPECT_NE(at(15, 15), Qt::red);
}

TEST_F(Item, bringsTouchesToTheTreeInItsOwnCoordinates)
{
    log<PointerPressed>(true);
    log<PointerMoved>(true);
    log<PointerReleased>(true);
    item->setContentY(100);
    root->setScale(2, 2);
    const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
    QTest::touchEvent(&window, screen.get()).press(0, {20, 30});
    QTest::touchEvent(&window, screen.get()).move(0, {40, 30});
    QTest::touchEvent(&window, screen.get()).stationary(0).press(1, {90, 90}); // a resting palm
    QTest::touchEvent(&window, screen.get()).release(0, {40, 40}).stationary(1);
    EXPECT_THAT(heard,
                testing::ElementsAre("pointerPressed 10,65", "pointerMoved 20,65", "pointerReleased 20,70"));
}

// The palm lies there first, and goes on resting while the finger writes word after word.
TEST_F(Item, takesTheFingerThatMovesForThePalmThatRests)
{
    log<PointerPressed>(true);
    log<PointerMoved>(true);
    log<PointerReleased>(true);
    log<PointerWithdrawn>(true);
    const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
    const auto paint = [&] {
        item->update();
        QEvent picture(QEvent::UpdateRequest);
        QCoreApplication::sendEvent(&window, &picture);
    };
    const auto move = [&](QPoint palm, int finger, QPoint point) {
        QTest::touchEvent(&window, screen.get()).move(0, palm).move(finger, point);
        paint(); // moves wait for it
    };
    QTest::touchEvent(&window, screen.get()).press(0, {90, 90});
    touches.now += 400;
    QTest::touchEvent(&window, screen.get()).move(0, {90, 90}).press(1, {20, 30});
    move({92, 91}, 1, {22, 30});
    EXPECT_THAT(heard, testing::Contains("pointerMoved 92,91"));
    heard.clear();
    move({92, 91}, 1, {40, 30});
    move({120, 91}, 1, {50, 30});
    QTest::touchEvent(&window, screen.get()).move(0, {120, 91}).release(1, {50, 30});
    EXPECT_THAT(std::exchange(heard, {}),
                testing::ElementsAre("pointerMoved 92,91", "pointerWithdrawn 92,91", "pointerPressed 20,30",
                                     "pointerMoved 40,30", "pointerMoved 50,30", "pointerReleased 50,30"));
    QTest::touchEvent(&window, screen.get()).move(0, {150, 91}).press(2, {60, 30});
    move({180, 91}, 2, {61, 30});
    QTest::touchEvent(&window, screen.get()).move(0, {180, 91}).release(2, {61, 30});
    paint();
    EXPECT_THAT(heard,
                testing::ElementsAre("pointerPressed 60,30", "pointerMoved 61,30", "pointerReleased 61,30"));
}

// Whoever puts down two fingers wants to move the page. One that writes may have a palm beside it all the
// same.
TEST_F(Item, dropsWhatTheFirstOfTwoFingersHasJustBegun)
{
    log<PointerPressed>(true);
    log<PointerReleased>(true);
    log<PointerWithdrawn>(true);
    const struct
    {
        const char* why;
        quint64 second;           // comes so many ms later
        QPoint first[2], next[2]; // how far they have moved, at first and then
        std::vector<std::string> heard;
    } rows[] = {
        {"both at once", 0, {{20, 0}, {40, 0}}, {{20, 0}, {40, 0}}, {"pointerPressed", "pointerWithdrawn"}},
        {"the first has already moved",
         100,
         {{20, 0}, {40, 0}},
         {{0, 0}, {20, 0}},
         {"pointerPressed", "pointerWithdrawn"}},
        {"the second moves first",
         100,
         {{0, 0}, {20, 0}},
         {{20, 0}, {40, 0}},
         {"pointerPressed", "pointerWithdrawn", "pointerPressed", "pointerWithdrawn"}},
        {"neither moves", 100, {}, {}, {"pointerPressed", "pointerWithdrawn"}},
        {"a palm beside the first",
         100,
         {{20, 0}, {40, 0}},
         {{0, 0}, {3, 0}},
         {"pointerPressed", "pointerReleased"}},
        {"a palm that comes later and slides along",
         400,
         {{20, 0}, {40, 0}},
         {{20, 0}, {40, 0}},
         {"pointerPressed", "pointerReleased"}},
    };
    const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
    const QPoint one(20, 30), other(90, 90);
    for (const auto& row : rows) {
        touches.now += 5000;
        QTest::touchEvent(&window, screen.get()).press(0, one);
        touches.now += row.second;
        QTest::touchEvent(&window, screen.get()).stationary(0).press(1, other);
        for (const int step : {0, 1}) {
            touches.now += 20;
            QTest::touchEvent(&window, screen.get())
                .move(0, one + row.first[step])
                .move(1, other + row.next[step]);
            QEvent picture(QEvent::UpdateRequest);
            QCoreApplication::sendEvent(&window, &picture);
        }
        QTest::touchEvent(&window, screen.get()).release(0, one + row.first[1]).move(1, other + row.next[1]);
        QTest::touchEvent(&window, screen.get()).release(1, other + row.next[1]);
        std::vector<std::string> events;
        for (const std::string& event : std::exchange(heard, {}))
            events.push_back(event.substr(0, event.find(' ')));
        EXPECT_EQ(events, row.heard) << row.why;
    }
}

// He began with a dot, and put the palm down beside it.
TEST_F(Item, followsTheHandThatWritesOnWhileItsPalmRests)
{
    log<PointerPressed>(true);
    log<PointerReleased>(true);
    const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
    QTest::touchEvent(&window, screen.get()).press(0, {20, 30});
    touches.now += 100;
    QTest::touchEvent(&window, screen.get()).stationary(0).press(1, {90, 90});
    QTest::touchEvent(&window, screen.get()).release(0, {20, 30}).stationary(1);
    heard.clear();
    touches.now += 300;
    QTest::touchEvent(&window, screen.get()).stationary(1).press(2, {40, 30});
    QTest::touchEvent(&window, screen.get()).stationary(1).release(2, {40, 30});
    EXPECT_THAT(heard, testing::ElementsAre("pointerPressed 40,30", "pointerReleased 40,30"));
}

// A swipe from the edge of the screen, or a notification: no release will ever be told.
TEST_F(Item, letsGoWhenTheSystemTakesTheFingerAway)
{
    log<PointerPressed>(true);
    log<PointerReleased>(true);
    const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
    QTest::touchEvent(&window, screen.get()).press(0, {20, 30});
    QTouchEvent cancel(QEvent::TouchCancel, screen.get());
    QCoreApplication::sendEvent(&window, &cancel);
    QTest::touchEvent(&window, screen.get()).press(1, {60, 30});
    QTest::touchEvent(&window, screen.get()).release(1, {60, 30});
    EXPECT_THAT(heard, testing::ElementsAre("pointerPressed 20,30", "pointerReleased 20,30",
                                            "pointerPressed 60,30", "pointerReleased 60,30"));
}

// The tree goes on under the neighbours of the item, but nobody sees that part.
TEST_F(Item, rollsAHeldPointerOutAtItsEdge)
{
    log<PointerPressed>(true);
    log<PointerReleased>(true);
    root->on<RolledOut>(life, [this](const RolledOut& event) {
        heard.push_back("rollOut " + std::to_string(int(event.pointer.point().x())));
    });
    item->setSize({150, 150});
    QTest::mousePress(&window, Qt::LeftButton, {}, {20, 30});
    QTest::mouseMove(&window, {140, 30});
    QTest::mouseMove(&window, {170, 30});
    QTest::mouseRelease(&window, Qt::LeftButton, {}, {180, 30});
    EXPECT_THAT(heard, testing::ElementsAre("pointerPressed 20,30", "rollOut 170", "pointerReleased 180,30"));
}

TEST_F(Item, leavesAPressThatNobodyStopsToTheItemsBehind)
{
    log<PointerPressed>(false);
    log<PointerReleased>(false);
    QTest::mousePress(&window, Qt::LeftButton, {}, {20, 30});
    EXPECT_EQ(window.mouseGrabberItem(), nullptr);
    EXPECT_THAT(heard, testing::ElementsAre("pointerPressed 20,30", "pointerReleased 20,30"));
    QTest::mouseRelease(&window, Qt::LeftButton, {}, {20, 30});
}
