#include "frame/litewindowbox.h"
#include "live/screenshare/screensharewindow.h"
#include "session/timercontainer.h"
#include "tests/live/fakeengine.h"
#include "tests/session/testclass.h"

#include "base/delimited.h"
#include "skins/typefaces.h"

#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QTest>

// Ben shares his screen with Ann.
struct Sharing : testing::Test, TestClass
{
    Sharing()
    {
        connect();
        join({person(8, u"Ben"_s), person(9, u"Cem"_s)});
        frame.hideWindowBox();
        window.on<AdobeScreenSharing>(life, [this] { ++told; });
    }
    // His client's record of a step.
    static rtmp::MemoryObjects::Write record(int time, const QString& status, const QString& subState,
                                             const QString& stream = u"p8_javaSS_1"_s)
    {
        const QString stamp = QString::number(time);
        return {u"8_"_s + stamp, delimited::frame({u"8"_s,
                                                   u"Ben"_s,
                                                   {},
                                                   {},
                                                   stamp,
                                                   status,
                                                   stamp,
                                                   u"75"_s,
                                                   u"70"_s,
                                                   u"10"_s,
                                                   u"300"_s,
                                                   subState,
                                                   u"800"_s,
                                                   u"600"_s,
                                                   stream})};
    }
    void write(const std::vector<rtmp::MemoryObjects::Write>& records)
    {
        media.objects.set(u"rec_AdobeSS"_s, records);
        time.advance(1s);
    }
    void open()
    {
        window.classBegan();
        time.advance(1s);
    }
    void leaves(int id)
    {
        mainServer().callClient(u"OFFLineMessage"_s, {Record{{u"user"_s, person(id, {})}}, ValueList()});
    }
    void picture() { engine.players.at(0)->take({rtmp::MediaMessage::Video, 0, "\x12g"}); }
    const ScreenShareFso::Info& info_() { return *window.records().objInfo(); }
    void point(int x, int y)
    {
        engine.players.at(0)->onData(u"onMouseData"_s, {Record{{u"mouseX"_s, x}, {u"mouseY"_s, y}}});
    }
    SSReceiver& receiver() { return *window.receiver(); }

    FakeEngine engine;
    LiteWindowBox frame{time};
    ScreenShareWindow window{{services, controls, streamingLayer, &frame}, engine};
    int told = 0;
};

TEST_F(Sharing, takesTheNewestRecordWhenItComesLate)
{
    write({record(5000, u"On"_s, u"j"_s), record(9000, u"Off"_s, u"l"_s), record(12000, u"On"_s, u"s"_s)});
    open();
    EXPECT_EQ(info_().time, "9000");
    EXPECT_FALSE(window.isOn());
}

TEST_F(Sharing, isNotDecidedByARecordFromTheFuture)
{
    const TimerContainer clock(services, controls);
    mainServer().callClient(u"UpdateAllTimers"_s, {600000, "3600", 600000});
    auto future = record(0, u"Off"_s, u"l"_s);
    future.slot = u"9_1"_s;
    future.value = future.value.toText().replace(u"²0²"_s, u"²1e300²"_s);
    write({future, record(5000, u"On"_s, u"j"_s)});
    open();
    EXPECT_TRUE(window.isOn());
}

TEST_F(Sharing, opensPlaysAndEnds)
{
    open();
    write({record(1, u"On"_s, u"jl"_s)});
    EXPECT_TRUE(window.isOn());
    EXPECT_TRUE(frame.isShown());
    EXPECT_TRUE(engine.players.empty()); // announced only

    write({record(2, u"On"_s, u"j"_s)});
    ASSERT_EQ(engine.players.size(), 1);
    EXPECT_EQ(engine.players[0]->name, "p8_javaSS_1");
    EXPECT_TRUE(frame.isMaximized());
    EXPECT_TRUE(receiver().isBusy());
    engine.players[0]->take({rtmp::MediaMessage::Video, 0, "\x12g"});
    EXPECT_FALSE(receiver().isBusy()); // the pointer may never come
    write({record(3, u"On"_s, u"j"_s)});
    EXPECT_EQ(engine.players.size(), 1); // not a second time

    // Both steps in one message of the server.
    write({record(4, u"Off"_s, u"l"_s), record(5, u"On"_s, u"j"_s)});
    EXPECT_TRUE(window.isOn());
    write({record(6, u"On"_s, u"j"_s), record(7, u"Off"_s, u"l"_s)});
    EXPECT_FALSE(window.isOn());
    EXPECT_FALSE(frame.isShown());
    EXPECT_TRUE(engine.players.empty());
}

TEST_F(Sharing, followsThePointerAndScrollsWithIt)
{
    open();
    write({record(1, u"On"_s, u"j"_s)});
    receiver().resize(1024, 700);
    point(100, 100);
    EXPECT_EQ(receiver().pointer(), QPointF(212, 150)); // a small screen stands in the middle

    media.objects.set(u"rec_AdobeSS"_s, u"8_2"_s,
                      delimited::frame({u"8"_s,
                                        u"Ben"_s,
                                        {},
                                        {},
                                        u"2"_s,
                                        u"On"_s,
                                        u"2"_s,
                                        {},
                                        {},
                                        {},
                                        {},
                                        u"j"_s,
                                        u"1600"_s,
                                        u"900"_s,
                                        u"p8_javaSS_2"_s}));
    time.advance(1s);
    point(957, 560);
    EXPECT_EQ(receiver().scrolled(), QPointF(0, 0));
    EXPECT_EQ(receiver().pointer(), QPointF(960, 560));
    point(958, 561);
    EXPECT_EQ(receiver().scrolled(), QPointF(576, 200));
    EXPECT_EQ(receiver().pointer(), QPointF(385, 361));
}

// An upright tablet, and a screen that is larger than it in both directions.
TEST_F(Sharing, keepsThePointerInSightInEveryWindow)
{
    open();
    auto large = record(1, u"On"_s, u"j"_s);
    large.value = large.value.toText().replace(u"²800²600²"_s, u"²1920²1080²"_s);
    write({large});
    receiver().resize(600, 500);
    const QRectF sight(0, 0, 600, 500);
    QPointF before;
    for (const QPoint place :
         {QPoint(100, 100), {700, 520}, {720, 530}, {955, 555}, {1000, 700}, {1900, 1050}, {5, 5}}) {
        point(place.x(), place.y());
        const QPointF shown = receiver().pointer();
        EXPECT_TRUE(sight.contains(QRectF(shown, QSizeF(15, 20)))) << place.x() << ' ' << place.y();
        EXPECT_EQ(shown + receiver().scrolled(), QPointF(place.x() + 3, place.y())) << "at what it points at";
        if (place.x() == 720) {
            EXPECT_EQ(receiver().scrolled() - before, QPointF(20, 10)) << "just far enough";
        }
        before = receiver().scrolled();
    }
}

TEST_F(Sharing, usesThePixelsOfASharpDisplay)
{
    open();
    const struct
    {
        QString size;
        QSizeF shown;
        QPointF pointer;                                       // in its middle
    } rows[] = {{u"²1920²1080²"_s, {1280, 720}, {643, 400}},   // as a whole
                {u"²800²600²"_s, {800, 600}, {640, 400}},      // no smaller than elsewhere
                {u"²3840²2160²"_s, {1920, 1080}, {323, 260}}}; // in its own pixels, at its far end
    int at = 0;
    for (const auto& [size, shown, pointer] : rows) {
        ++at;
        auto share = record(at, u"On"_s, u"j"_s, u"p8_javaSS_"_s + QString::number(at));
        share.value = share.value.toText().replace(u"²800²600²"_s, size);
        write({share});
        receiver().resize(1280, 800, 2);
        const auto sides = size.split(u'²', Qt::SkipEmptyParts);
        point(sides[0].toInt() / 2, sides[1].toInt() / 2);
        EXPECT_EQ(receiver().screen(), shown);
        EXPECT_EQ(receiver().pointer(), pointer);
    }
}

// Somebody reads at one end while the sharer's pointer wanders about.
TEST_F(Sharing, leavesWhoScrollsHimselfWhereHeIs)
{
    open();
    auto large = record(1, u"On"_s, u"j"_s);
    large.value = large.value.toText().replace(u"²800²600²"_s, u"²1920²1080²"_s);
    write({large});
    receiver().resize(1024, 700);
    point(100, 100);
    receiver().scrollByHand(500, 300);
    point(1800, 1000);
    EXPECT_EQ(receiver().scrolled(), QPointF(500, 300));
    EXPECT_EQ(receiver().pointer() + receiver().scrolled(), QPointF(1803, 1000)) << "at what it points at";
    time.advance(10s);
    point(1300, 800);
    EXPECT_EQ(receiver().scrolled(), QPointF(500, 300)) << "he sees it";
    point(1800, 1000);
    EXPECT_EQ(receiver().scrolled(), QPointF(896, 380)) << "he doesn't";
    point(100, 100);
    EXPECT_EQ(receiver().scrolled(), QPointF());
}

// Ann turns her tablet, opens the chat beside the screen, or has a finger on it.
TEST_F(Sharing, takesNoNewWindowForAHand)
{
    Typefaces::load();
    open();
    auto large = record(1, u"On"_s, u"j"_s);
    large.value = large.value.toText().replace(u"²800²600²"_s, u"²1920²1080²"_s);
    write({large});
    QQuickView glass;
    glass.engine()->addImportPath(u"qrc:/"_s);
    glass.setResizeMode(QQuickView::SizeRootObjectToView);
    glass.setInitialProperties({{u"window"_s, QVariant::fromValue(&window)}});
    glass.setSource(window.view());
    const auto turn = [&](int width, int height) {
        glass.resize(width, height);
        QCoreApplication::processEvents();
    };
    glass.show();
    turn(1000, 600);
    picture();
    const auto items = glass.rootObject()->childItems();
    const auto found =
        std::ranges::find_if(items, [](auto* item) { return item->inherits("QQuickFlickable"); });
    ASSERT_NE(found, items.end());
    const QQuickItem* const scroller = *found;
    const auto place = [&] {
        return QPointF(scroller->property("contentX").toReal(), scroller->property("contentY").toReal());
    };

    point(1900, 1000);
    EXPECT_EQ(place(), QPointF(920, 480));
    turn(600, 1000);
    EXPECT_EQ(place(), QPointF(1320, 80)) << "the pointer stays in sight";
    point(100, 100);
    EXPECT_EQ(place(), QPointF());

    QTest::mousePress(&glass, Qt::LeftButton, {}, {500, 500});
    for (int x = 480; x >= 100; x -= 20)
        QTest::mouseMove(&glass, {x, 500});
    QTest::mouseRelease(&glass, Qt::LeftButton, {}, {100, 500});
    const QPointF own = place();
    EXPECT_GT(own.x(), 200);
    point(1900, 1000);
    EXPECT_EQ(place(), own);
    turn(1800, 1000);
    EXPECT_EQ(place(), QPointF(120, 0)) << "as far as the screen goes";
    point(1900, 900);
    EXPECT_EQ(place(), QPointF(120, 0));

    turn(1000, 600);
    time.advance(10s);
    point(5, 5);
    EXPECT_EQ(place(), QPointF());
    QTest::mousePress(&glass, Qt::LeftButton, {}, {995, 20}); // the scroll bar
    QTest::mouseMove(&glass, {995, 120});
    const QPointF scrolled = place();
    EXPECT_GT(scrolled.y(), 100);
    point(100, 100);
    EXPECT_EQ(place(), scrolled);
    QTest::mouseRelease(&glass, Qt::LeftButton, {}, {995, 120});
}

TEST_F(Sharing, beginsTheNextScreenAtItsOwnCorner)
{
    open();
    write({record(1, u"On"_s, u"j"_s)});
    receiver().resize(400, 300);
    point(1500, 800);
    ASSERT_GT(receiver().scrolled().x(), 0);
    write({record(2, u"Off"_s, u"l"_s)});
    write({record(3, u"On"_s, u"j"_s, u"p8_javaSS_3"_s)});
    EXPECT_EQ(receiver().scrolled(), QPointF());
    EXPECT_EQ(receiver().pointer(), QPointF());
}

TEST_F(Sharing, saysWhatCantBeShown)
{
    open();
    write({record(1, u"On"_s, u"l"_s)});
    EXPECT_TRUE(window.isUnsupported());
    EXPECT_TRUE(frame.isShown());
    EXPECT_FALSE(window.isOn());
    write({record(2, u"Off"_s, u"l"_s)});
    EXPECT_FALSE(window.isUnsupported());
    EXPECT_FALSE(frame.isShown());
}

TEST_F(Sharing, endsForASharerWhoLeaves)
{
    open();
    write({record(1, u"On"_s, u"j"_s)});
    mainServer().callClient(u"OFFLineMessage"_s, {Record{{u"user"_s, person(9, u"Cem"_s)}}, ValueList()});
    EXPECT_TRUE(window.isOn());
    mainServer().callClient(u"OFFLineMessage"_s, {Record{{u"user"_s, person(8, u"Ben"_s)}}, ValueList()});
    EXPECT_FALSE(window.isOn());
    time.advance(1s);
    EXPECT_EQ(info_().status, "Off");
    EXPECT_EQ(info_().uID, "7"); // Ann's client has written it for him
}

TEST_F(Sharing, saysWhatCantBeShownUntilItsSharerLeaves)
{
    open();
    write({record(1, u"On"_s, u"l"_s)});
    leaves(9);
    EXPECT_TRUE(window.isUnsupported());
    leaves(8);
    EXPECT_FALSE(window.isUnsupported());
}

TEST_F(Sharing, stepsAsideWhileNothingComesAndIsBackWithItsFirstPicture)
{
    const struct
    {
        const char* why;
        QString subState;
        std::function<void()> happens;
        bool isOn;
    } rows[] = {
        {"its sharer's program was started anew", u"j"_s, [] {}, false},
        {"it was only announced", u"jl"_s, [] {}, false},
        {"there is a pointer, and nothing to point at", u"j"_s, [this] { point(1, 1); }, false},
        {"it comes", u"j"_s, [this] { picture(); }, true},
        {"it stands still", u"j"_s, [this] { picture(), time.advance(1min); }, true},
        {"its sharer has lost his line", u"j"_s,
         [this] {
             picture();
             engine.players.at(0)->onReport(media::Report::Unpublished);
         },
         false},
        {"it was interrupted", u"j"_s,
         [this] {
             engine.players.at(0)->onReport(media::Report::Unpublished);
             time.advance(5s);
             picture();
         },
         true},
    };
    open();
    int at = 0;
    for (const auto& row : rows) {
        write({record(++at, u"On"_s, row.subState)});
        EXPECT_TRUE(window.isOn()) << row.why;
        row.happens();
        time.advance(12s);
        EXPECT_EQ(window.isOn(), row.isOn) << row.why;
        EXPECT_EQ(frame.isShown(), row.isOn) << row.why;
        if (row.subState != "j"_L1)
            continue;
        time.advance(10min);
        picture();
        EXPECT_TRUE(window.isOn() && frame.isShown() && frame.isMaximized()) << row.why;
    }
    time.advance(1min);
    engine.players.at(0)->onReport(media::Report::Unpublished);
    time.advance(12s);
    write({record(++at, u"Off"_s, u"l"_s)});
    EXPECT_TRUE(engine.players.empty()) << "nobody waits for it any more";
}

// Ben shared it while he held the pen.
TEST_F(Sharing, endsWhenItsSharerMayWriteNoMore)
{
    const auto takeBack = [this](int id, const QString& type) {
        mainServer().callClient(
            u"UpdatePresenterViewAfterTakeback"_s,
            {Record{{u"clientID"_s, id}, {u"controlType"_s, type}}, QString(), ValueList()});
    };
    const auto block = [this](int id, const QString& status) {
        mainServer().callClient(u"BlockAttendeeRequestUFS"_s, {u"7"_s, QString::number(id), status});
    };
    const struct
    {
        const char* why;
        std::function<void()> happens;
        bool isOn;
    } rows[] = {
        {"somebody else's pen", [&] { takeBack(9, u"writing"_s); }, true},
        {"his camera", [&] { takeBack(8, u"video"_s); }, true},
        {"his pen", [&] { takeBack(8, u"writing"_s); }, false},
        {"somebody else is blocked", [&] { block(9, u"blocked"_s); }, true},
        {"he is blocked", [&] { block(8, u"blocked"_s); }, false},
    };
    open();
    int at = 0;
    for (const auto& row : rows) {
        write({record(++at, u"On"_s, u"j"_s)});
        ASSERT_TRUE(window.isOn()) << row.why;
        row.happens();
        EXPECT_EQ(window.isOn(), row.isOn) << row.why;
        time.advance(1s);
        EXPECT_EQ(info_().status, row.isOn ? "On" : "Off") << row.why << ": for who comes later";
    }
    write({record(++at, u"On"_s, u"j"_s)});
    EXPECT_FALSE(window.isOn()) << "he is still blocked";
    block(8, u"unblock"_s);
    write({record(++at, u"On"_s, u"j"_s)});
    EXPECT_TRUE(window.isOn()) << "where the server lets him";
}

TEST_F(Sharing, canBePutAwayByAPresenter)
{
    open();
    write({record(1, u"On"_s, u"j"_s)});
    EXPECT_TRUE(window.canPutAway());
    window.putAway();
    EXPECT_FALSE(window.isOn() || frame.isShown());
    time.advance(1s);
    EXPECT_EQ(info_().status, "Off");
    EXPECT_EQ(info_().uID, "7");
}

TEST_F(Sharing, isNotShownToWhoeverComesAfterItsSharerHasLeft)
{
    write({record(1, u"On"_s, u"j"_s)});
    leaves(8);
    open();
    EXPECT_FALSE(window.isOn());
    EXPECT_FALSE(frame.isShown());
    mainServer().callClient(u"OnlineMessage"_s, {Record{{u"user"_s, person(8, u"Ben"_s)}}});
    time.advance(1min);
    EXPECT_FALSE(window.isOn() || frame.isShown()) << "he may know nothing of it any more";
    picture();
    EXPECT_TRUE(window.isOn() && frame.isShown() && frame.isMaximized()) << "he goes on";
}

TEST_F(Sharing, saysOfAScreenThatIsTooLargeThatItCantBeShown)
{
    open();
    write({record(1, u"On"_s, u"j"_s)});
    engine.players.at(0)->onReport(media::Report::Unseen);
    for (int turn = 0; turn < 2; ++turn, time.advance(12s)) {
        EXPECT_TRUE(window.isUnsupported() && frame.isShown());
        EXPECT_FALSE(window.isOn() || frame.isMaximized());
    }
    picture(); // its sharer has made it smaller
    EXPECT_FALSE(window.isUnsupported());
    EXPECT_TRUE(window.isOn() && frame.isShown() && frame.isMaximized());
    engine.players.at(0)->onReport(media::Report::Unseen);
    write({record(2, u"Off"_s, u"l"_s)});
    EXPECT_FALSE(window.isUnsupported() || frame.isShown());
}

TEST_F(Sharing, beginsAnewAfterALostConnection)
{
    open();
    write({record(1, u"On"_s, u"j"_s)});
    window.connectionLost();
    EXPECT_FALSE(window.isOn());
    EXPECT_TRUE(engine.players.empty());
    write({record(2, u"On"_s, u"j"_s, u"p8_javaSS_2"_s)});
    EXPECT_TRUE(engine.players.empty());
    open();
    ASSERT_EQ(engine.players.size(), 1);
    EXPECT_EQ(engine.players[0]->name, "p8_javaSS_2");
}

TEST_F(Sharing, goesOnWhenOnlyTheStreamsWereLost)
{
    info.SFMSConnection = nullptr; // slower than the records
    open();
    write({record(1, u"On"_s, u"j"_s)});
    EXPECT_TRUE(engine.players.empty());
    for (int time = 0; time < 2; ++time) {
        streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
        this->time.settle();
        ASSERT_EQ(engine.players.size(), 1);
        EXPECT_EQ(std::exchange(engine.players[0]->counted.videoBytes, 1), 0) << "a new one";
    }
}

TEST_F(Sharing, playsFromAServerOfItsOwnWhereThereIsOne)
{
    info.ssServerIndex = u"1"_s;
    info.dicServerInfo.set(u"javaSS", Record{{u"wip"_s, "share.test"}});
    user.objUserExtraInfo.set(u"userPortNum", "443");
    open();
    write({record(1, u"On"_s, u"j"_s)});
    auto& server = *media.connections.back();
    EXPECT_EQ(server.attempts.front().addresses,
              QStringList({"rtmpt://share.test:443/live", "rtmp://share.test/live"}));
    EXPECT_TRUE(engine.players.empty());
    server.accept();
    EXPECT_EQ(engine.players.size(), 1);
}

TEST_F(Sharing, comesWithTheOtherStreamsWhereNoServerIsNamed)
{
    info.ssServerIndex.clear();
    open();
    write({record(1, u"On"_s, u"j"_s)});
    ASSERT_EQ(engine.players.size(), 1);
    streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    time.settle();
    EXPECT_EQ(engine.players.size(), 1);
}

TEST_F(Sharing, saysToWhoComesLateWhenItBegan)
{
    write({record(2000, u"On"_s, u"j"_s), record(3000, u"Off"_s, u"l"_s), record(5000, u"On"_s, u"jl"_s),
           record(6000, u"On"_s, u"j"_s)});
    std::optional<double> begun;
    Lifetime late;
    window.on<AdobeScreenSharing>(late, [&] { begun = window.openedAt(); });
    open();
    EXPECT_EQ(begun, 5000);
    write({record(7000, u"Off"_s, u"l"_s)});
    write({record(8000, u"On"_s, u"j"_s)});
    EXPECT_EQ(begun, std::nullopt) << "just now";
}
