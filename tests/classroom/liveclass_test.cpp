#include "tests/classroom/fakewindows.h"
#include "tests/classroom/playedclass.h"

#include "classroom/lostnotice.h"

#include <random>

namespace {

struct LiveClass : testing::Test, FakeWindows, PlayedClass
{
    explicit LiveClass(const QString& userType = u"p"_s) : PlayedClass(userType, makers()) {}
    VirtualClassView::State state() const { return view->state(); }
    // The streaming server refuses this client when it comes back, and the user stays all the same.
    void stayAfterARefusal()
    {
        enterClass();
        streamingServer().drop();
        time.advance(3s);
        mainServer().accept();
        join(60000);
        streamingServer().refuse();
        ASSERT_TRUE(alert.isOpen());
        alert.pressSecond();
    }
    static constexpr auto wired = "board.joined media.joined chat.joined "
                                  "video.classBegan share.classBegan hands.classBegan";
};

// Two servers that come and go by themselves.
struct ServedClass : LiveClass
{
    void serve(std::chrono::seconds time)
    {
        for (; time > 0s; time -= 1s) {
            if (mainServer().isTrying() && !isMainThere)
                mainServer().fail();
            if (streamingServer().isTrying() && !isStreamingThere)
                streamingServer().fail();
            if (streamingServer().isTrying()) {
                streamingServer().accept();
                streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
            }
            if (mainServer().isTrying()) {
                mainServer().accept();
                join(60000);
            }
            this->time.advance(1s);
        }
    }
    // "m" and "s": the main or the streaming server goes. "M" and "S": it is back. "t": "Try again".
    void happen(char what)
    {
        if (what == 't')
            return notices.pressTry();
        const bool isMain = what == 'm' || what == 'M';
        (isMain ? isMainThere : isStreamingThere) = what == 'M' || what == 'S';
        FakeServer::Connection& server = isMain ? mainServer() : streamingServer();
        if ((what == 'm' || what == 's') && server.isConnected())
            server.drop();
    }
    bool isMainThere = true, isStreamingThere = true;
};

struct Attendee : LiveClass
{
    Attendee() : LiveClass(u"a"_s) { held = false; }
};

} // namespace

TEST_F(LiveClass, findsItsServicesBySettingsWhereTheConfigurationIsSilent)
{
    const GlobalInfo& info = GlobalInfo::getInstance();
    const QString ownContent = info.ContentAPIBasePath;
    ASSERT_NE(ownContent, "");
    configuration = "<c><api><poll>https://polls.test</poll><d2Server/></api></c>";
    enter();
    time.advance(500ms);
    EXPECT_EQ(info.pollApiBasePath, "https://polls.test");
    EXPECT_EQ(info.ContentAPIBasePath, ownContent);
    EXPECT_NE(info.D2FMSIP, "");
}

TEST_F(LiveClass, letsThePresenterIn)
{
    enter();
    EXPECT_EQ(state(), VirtualClassView::Opening);
    time.advance(100ms);
    EXPECT_EQ(state(), VirtualClassView::Loading);
    EXPECT_TRUE(media.connections.empty()) << "the classroom comes 700 ms after its configuration";
    time.advance(700ms);
    ASSERT_EQ(media.connections.size(), 2u);
    EXPECT_EQ(mainServer().address(), "rtmp://main.test:1935/CPool1/c1");
    EXPECT_EQ(streamingServer().address(), "rtmp://stream.test:1935/SPool1/c1");

    mainServer().accept();
    streamingServer().accept();
    join(60000);
    time.advance(10s);
    EXPECT_EQ(state(), VirtualClassView::Loading) << "the streaming server has not confirmed itself";
    streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    time.advance(500ms);
    EXPECT_EQ(take(), wired);
    time.advance(150ms);
    EXPECT_EQ(state(), VirtualClassView::Running);
    EXPECT_EQ(asked(u"beginsession"_s), 1);

    const auto* transfer = mainServer().lastCall(u"TransferControl"_s);
    ASSERT_TRUE(transfer);
    EXPECT_EQ(transfer->arguments[0].toRecord().text(u"controlType"), "video");
    const auto* aspect = mainServer().lastCall(u"UpdateAspectAndPremInfo"_s);
    ASSERT_TRUE(aspect);
    EXPECT_EQ(aspect->arguments, (ValueList{"1", "2"}));
}

TEST_F(Attendee, waitsForTheStartAndIsLetInThen)
{
    enterClass(-600000);
    EXPECT_EQ(state(), VirtualClassView::Waiting);
    EXPECT_EQ(take(), "") << "nothing is connected yet";
    EXPECT_FALSE(mainServer().lastCall(u"BroadCastOnlineMessage"_s));
    time.advance(590s);
    EXPECT_EQ(asked(u"beginsession"_s), 0);
    time.advance(10s);
    EXPECT_EQ(state(), VirtualClassView::Running);
    EXPECT_EQ(asked(u"beginsession"_s), 2);
    EXPECT_EQ(take(), wired);
    EXPECT_FALSE(mainServer().lastCall(u"TransferControl"_s)) << "holds no control";
    EXPECT_TRUE(mainServer().lastCall(u"ReceiveStreams"_s));
}

TEST_F(LiveClass, isConnectedOnceWhenItBeginsInTheVeryMomentOfEntering)
{
    enterClass(0);
    EXPECT_EQ(take(), wired);
}

TEST_F(LiveClass, showsItselfToAnEarlyPresenterAndConnectsTheRestAtTheStart)
{
    enterClass(-60000);
    EXPECT_EQ(state(), VirtualClassView::Running);
    EXPECT_EQ(take(), "board.joined media.joined chat.joined");
    EXPECT_EQ(asked(u"beginsession"_s), 0);
    time.advance(60s);
    EXPECT_EQ(take(), "video.classBegan share.classBegan hands.classBegan");
}

TEST_F(LiveClass, tellsTheServiceSixTimesAtMostThatItHasBegun)
{
    beginsession = "<r st='fail'/>";
    enterClass();
    EXPECT_EQ(asked(u"beginsession"_s), 1);
    for (int request = 2; request <= 6; ++request) {
        time.advance(4s + http.latency);
        EXPECT_EQ(asked(u"beginsession"_s), request);
    }
    time.advance(1min);
    EXPECT_EQ(asked(u"beginsession"_s), 6);
}

TEST_F(LiveClass, goesToTheAssignedStreamingServerWhenTheDomainBringsNone)
{
    configuration = "<c><api><s2Server>stream.test</s2Server><route53>1</route53><sfmsf>4</sfmsf></api></c>";
    settings.set(u"streamingDomain"_s, u"virtual.test"_s);
    enter();
    time.advance(1s);
    EXPECT_EQ(streamingServer().address(), "rtmp://virtual.test:1935/SPool1/c1");
    mainServer().accept();
    join(60000);
    time.advance(1999ms);
    EXPECT_EQ(streamingServer().address(), "rtmp://virtual.test:1935/SPool1/c1");
    time.advance(1ms);
    EXPECT_EQ(streamingServer().address(), "rtmp://stream.test:1935/SPool1/c1");
    time.advance(5s); // this one takes longer
    streamingServer().fail();
    time.advance(3s);
    ASSERT_TRUE(streamingServer().isTrying());
    EXPECT_EQ(streamingServer().address(), "rtmp://stream.test:1935/SPool1/c1");
    streamingServer().accept();
    streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    time.advance(1s);
    EXPECT_EQ(state(), VirtualClassView::Running);
    EXPECT_EQ(media.connections.size(), 2u);
}

TEST_F(LiveClass, staysWithTheStreamingServerThatTheDomainHasBrought)
{
    configuration = "<c><api><s2Server>stream.test</s2Server><route53>1</route53></api></c>";
    settings.set(u"streamingDomain"_s, u"virtual.test"_s);
    enterClass();
    EXPECT_EQ(state(), VirtualClassView::Running);
    EXPECT_EQ(streamingServer().address(), "rtmp://virtual.test:1935/SPool1/c1");
    EXPECT_TRUE(streamingServer().isConnected());
}

TEST_F(LiveClass, followsAStreamingServerThatSendsItInCirclesOnlyThreeTimes)
{
    configuration = "<c><api><s2Server>stream.test</s2Server><strmSC>1</strmSC></api></c>";
    enter();
    time.advance(1s);
    mainServer().accept();
    join(60000);
    int reports = 0;
    for (; state() != VirtualClassView::Running && reports < 20; ++reports) {
        if (streamingServer().isTrying())
            streamingServer().accept();
        streamingServer().callClient(u"ConnectedServerIP"_s, {"elsewhere.test", "s1"});
        time.advance(1s);
    }
    EXPECT_EQ(reports, 4);
    EXPECT_TRUE(mainServer().isConnected()) << "a redirect leaves the main connection alone";
    EXPECT_EQ(media.connections.size(), 2u);
}

TEST_F(LiveClass, tellsWhyTheServerRefusesAndLeaves)
{
    const struct
    {
        Value application;
        QString message;
    } rows[] = {
        {Record{{u"type"_s, "0"}}, u"DVThisClsOverMsg"_s},
        {Record{{u"type"_s, 2}}, u"attendeeLimitReached"_s},
        {Record{{u"type"_s, "3"}}, u"clsLocked"_s},
        {Record{{u"type"_s, "4"}}, u"attendeeKicked"_s},
        {Record{{u"type"_s, "77"}}, u"DVFMSConnRej"_s},
        {Value(), u"DVFMSConnRej"_s},
    };
    for (const auto& row : rows) {
        enter();
        time.advance(1s);
        mainServer().refuse(row.application);
        EXPECT_EQ(state(), VirtualClassView::Refused);
        const QString dot = row.message == "attendeeKicked"_L1 ? u"."_s : QString();
        EXPECT_EQ(alert.message(), Texts::bundle().text(row.message) + dot);
        time.advance(2999ms);
        ASSERT_TRUE(view);
        time.advance(1ms);
        EXPECT_FALSE(view);
    }
}

TEST_F(LiveClass, offersToLeaveWhenItCannotBeLoaded)
{
    configuration.clear();
    enter();
    time.advance(10s);
    EXPECT_EQ(state(), VirtualClassView::GivenUp);
    EXPECT_TRUE(alert.isOpen());
    alert.pressFirst();
    EXPECT_EQ(timesLeft, 1);
}

TEST_F(LiveClass, offersToLeaveWhenTheStreamingServerRefuses)
{
    enter();
    time.advance(1s);
    mainServer().accept();
    streamingServer().refuse();
    EXPECT_TRUE(alert.isOpen());
    alert.pressFirst();
    EXPECT_EQ(timesLeft, 1);
}

TEST_F(LiveClass, offersAnotherTryToWhoeverStaysWhenTheStreamingServerRefusesAtTheDoor)
{
    enter();
    time.advance(1s);
    mainServer().accept();
    join(60000);
    streamingServer().refuse();
    alert.pressSecond();
    ASSERT_TRUE(notices.isShown() && notices.canTry());
    notices.pressTry();
    ASSERT_TRUE(streamingServer().isTrying());
    streamingServer().accept();
    streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    EXPECT_FALSE(notices.isShown());
    time.advance(1s);
    EXPECT_EQ(state(), VirtualClassView::Running);
}

TEST_F(LiveClass, goesOnAfterALostConnection)
{
    enterClass();
    take();
    GlobalInfo& info = GlobalInfo::getInstance();
    const int listeners = info.listenerCount();
    const int controlListeners = ControlsLayer::getInstance().listenerCount();

    mainServer().drop();
    EXPECT_EQ(take(), "board.connectionLost chat.connectionLost publisher.connectionLost");
    EXPECT_TRUE(notices.isShown());
    EXPECT_FALSE(view->container()->isEnabled());
    EXPECT_FALSE(view->bar()->isConnected());
    EXPECT_EQ(view->quality()->bars(), 0);

    time.advance(3s);
    ASSERT_TRUE(mainServer().isTrying() && streamingServer().isTrying());
    mainServer().accept();
    streamingServer().accept();
    streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    join(120000);
    time.advance(1s);
    EXPECT_EQ(take(), wired);
    EXPECT_EQ(state(), VirtualClassView::Running);
    EXPECT_FALSE(notices.isShown());
    EXPECT_TRUE(view->container()->isEnabled());
    EXPECT_TRUE(view->bar()->isConnected());
    EXPECT_EQ(view->quality()->bars(), 4);
    EXPECT_EQ(media.connections.size(), 2u);
    EXPECT_EQ(info.listenerCount(), listeners);
    EXPECT_EQ(ControlsLayer::getInstance().listenerCount(), controlListeners);
}

TEST(LostNotice, followsFromHowBothConnectionsStand)
{
    using enum Standing;
    constexpr struct
    {
        Standing main, streaming;
        LostNotice notice;
    } rows[] = {
        {Up, Up, LostNotice::None},
        {Up, Trying, LostNotice::Trying},
        {Up, NeedsUser, LostNotice::TryAgain},
        {Trying, Up, LostNotice::Trying},
        {Trying, Trying, LostNotice::Trying},
        {Trying, NeedsUser, LostNotice::TryAgain},
        {NeedsUser, Up, LostNotice::TryAgain},
        {NeedsUser, Trying, LostNotice::TryAgain},
    };
    for (const auto& row : rows)
        EXPECT_EQ(lostNotice(row.main, row.streaming), row.notice) << int(row.main) << int(row.streaming);
}

TEST_F(ServedClass, saysWhatItsServersDoAndWhatTheUserCan)
{
    constexpr struct
    {
        const char* why;
        const char* story; // 4 seconds after each letter, a minute after a blank
        bool isLost, canTry;
    } rows[] = {
        {"both are back", "msMS", false, false},
        {"the streaming server went while the main one was away", "mSsM", true, false},
        {"and nobody can tell when it comes back", "mSsM ", true, true},
        {"the user is asked, and the main connection is lost for a moment", "s mM", true, false},
        {"what begins anew then also finds the streaming server", "s SmM", false, false},
        {"the user asks for it", "ms MSt", false, false},
        {"or waits for it", "ms    MS ", false, false},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        isMainThere = isStreamingThere = true;
        enterClass();
        for (const char* what = row.story; *what; ++what) {
            if (*what != ' ')
                happen(*what);
            serve(*what == ' ' ? 60s : 4s);
        }
        EXPECT_EQ(notices.isShown(), row.isLost);
        EXPECT_EQ(notices.isShown() && notices.canTry(), row.canTry);
        EXPECT_EQ(view->quality()->bars(), row.isLost ? 0 : 4);
        view->exitClassHandler();
        time.settle();
    }
}

TEST_F(ServedClass, isWholeAgainInWhateverOrderItsServersCameAndWent)
{
    for (unsigned seed = 1; seed <= 60; ++seed) {
        std::mt19937 chance(seed);
        std::string story;
        isMainThere = isStreamingThere = true;
        enterClass();
        for (int step = 0; step < 12; ++step) {
            story += "mMsSt"[chance() % 5];
            if (story.back() != 't' || notices.canTry())
                happen(story.back());
            serve(std::chrono::seconds(chance() % 40));
        }
        happen('M');
        happen('S');
        serve(45s); // nobody taps
        EXPECT_FALSE(notices.isShown()) << story;
        EXPECT_TRUE(view && view->state() == VirtualClassView::Running && view->container()->isEnabled())
            << story;
        view->exitClassHandler();
        time.settle();
    }
}

TEST_F(LiveClass, isConnectedWhenItBeganWhileTheStreamingServerWasMissing)
{
    enterClass(-10000);
    mainServer().drop();
    time.advance(3s);
    mainServer().accept();
    join(-6000);
    take();
    time.advance(8s);
    EXPECT_TRUE(GlobalInfo::getInstance().IsSessionOn);
    EXPECT_EQ(take(), "") << "its streams would be lost";
    streamingServer().accept();
    streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    time.advance(1s);
    EXPECT_EQ(take(), wired);
    EXPECT_EQ(state(), VirtualClassView::Running);
    EXPECT_EQ(classTime.permaElapsedTimeInMilliSec(), 3000);
}

TEST_F(LiveClass, tellsOnlyOnceHowLongItTookToLoad)
{
    enterClass();
    EXPECT_EQ(std::exchange(figures.initLoadingTime, 0), 1500);
    time.advance(10min);
    mainServer().drop();
    time.advance(3s);
    connect();
    join(700000);
    time.advance(1s);
    EXPECT_EQ(figures.initLoadingTime, 0);
}

TEST_F(LiveClass, saysOnlyThatItIsOverWhenItsConnectionIsLostToo)
{
    const struct
    {
        const char* why;
        std::function<void()> happen;
    } rows[] = {
        {"it is refused on its way back",
         [this] {
             mainServer().drop();
             time.advance(3s);
             mainServer().refuse(Record{{u"type"_s, "3"}});
         }},
        {"it ends and the server goes",
         [this] {
             mainServer().callClient(u"SessionEnd"_s);
             mainServer().drop();
         }},
        {"the streaming server says it while the main one is lost",
         [this] {
             mainServer().drop();
             time.advance(3s);
             streamingServer().accept();
             streamingServer().callClient(u"SessionEnd"_s);
         }},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        enterClass();
        row.happen();
        time.advance(300ms);
        EXPECT_TRUE(alert.isOpen());
        EXPECT_FALSE(notices.isShown());
        time.advance(3s);
        EXPECT_FALSE(view);
    }
}

TEST_F(LiveClass, offersAnotherTryWhenTheStreamingServerRefusesItsReturn)
{
    stayAfterARefusal();
    ASSERT_TRUE(notices.canTry());
    notices.pressTry();
    ASSERT_TRUE(streamingServer().isTrying());
    streamingServer().accept();
    streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
    time.advance(1s);
    EXPECT_EQ(state(), VirtualClassView::Running);
    EXPECT_FALSE(notices.isShown());
}

TEST_F(LiveClass, triesTheStreamingServerAgainWhenTheMainConnectionIsLostAfterItsRefusal)
{
    stayAfterARefusal();
    mainServer().drop();
    EXPECT_FALSE(notices.canTry()) << "nobody has to ask for it";
    time.advance(3s);
    ASSERT_TRUE(mainServer().isTrying() && streamingServer().isTrying());
    connect();
    join(70000);
    time.advance(1s);
    EXPECT_EQ(state(), VirtualClassView::Running);
    EXPECT_FALSE(notices.isShown());
}

TEST_F(LiveClass, keepsAnOpenExitDialogAliveOverAReconnect)
{
    enterClass();
    view->btnEndSession_clickHandler();
    mainServer().drop();
    time.advance(3s);
    mainServer().accept();
    ASSERT_TRUE(alert.isOpen());
    alert.pressFirst();
    EXPECT_EQ(timesLeft, 1);
}

TEST_F(LiveClass, isEndedForEverybodyByItsPresenter)
{
    enterClass();
    view->btnEndSession_clickHandler();
    EXPECT_EQ(alert.secondLabel(), Texts::bundle().text(u"MNUend"_s));
    mainServer().drop();
    alert.pressSecond();
    EXPECT_FALSE(alert.secondEnabled()) << "the others would stay in the class";
    EXPECT_EQ(timesLeft, 0);
    time.advance(3s);
    connect();
    alert.pressSecond();
    EXPECT_TRUE(mainServer().lastCall(u"SessionEnd"_s));
    EXPECT_TRUE(streamingServer().lastCall(u"SessionEnd"_s));
    EXPECT_EQ(timesLeft, 1);
    time.advance(1s);
    EXPECT_EQ(asked(u"endsession"_s), 1) << "outlives the screen that sent it";
    EXPECT_TRUE(media.connections.empty());
}

TEST_F(Attendee, staysBeyondTheOldEndWhileItsConnectionIsLost)
{
    enterClass(3540000); // a minute before the end
    mainServer().drop();
    time.advance(2min); // and nobody can tell it of more time
    ASSERT_TRUE(view);
    EXPECT_FALSE(alert.isOpen());
    EXPECT_EQ(view->clock()->strSessionTime(), "01:00:00");
    connect();
    join(3660000);
    time.advance(1s);
    EXPECT_TRUE(alert.isOpen()) << "now it is known to be over";
}

TEST_F(Attendee, isOnItsWayInWhenTheClassBeginsWithoutIt)
{
    enterClass(-10000);
    mainServer().drop();
    time.advance(12s);
    EXPECT_EQ(state(), VirtualClassView::Loading);
    connect();
    join(20000);
    time.advance(1s);
    EXPECT_EQ(state(), VirtualClassView::Running);
}

TEST_F(Attendee, isAskedBeforeLeaving)
{
    enterClass();
    view->btnEndSession_clickHandler();
    EXPECT_EQ(alert.firstLabel(), Texts::bundle().text(u"yesLabel"_s));
    alert.pressSecond();
    EXPECT_EQ(timesLeft, 0);
    view->btnEndSession_clickHandler();
    alert.pressFirst();
    EXPECT_EQ(timesLeft, 1);
    application.dispatcher.raise<ExitSessionAnswer>();
    EXPECT_EQ(timesLeft, 1) << "a late answer does nothing";
}

TEST_F(Attendee, leavesWhenTheClassIsOver)
{
    enterClass();
    mainServer().callClient(u"SessionEnd"_s);
    time.advance(300ms);
    EXPECT_EQ(alert.message(), Texts::bundle().text(u"DVThisClsOverMsg"_s));
    time.advance(3s);
    EXPECT_EQ(timesLeft, 1);
}

TEST_F(Attendee, leavesAtOnceWhenSignedInElsewhere)
{
    enterClass();
    mainServer().callClient(u"AllreadyLogedIn"_s, {""});
    EXPECT_EQ(timesLeft, 1);
    time.advance(500ms);
    EXPECT_EQ(alert.message(), Texts::bundle().text(u"DVSignOutMsg"_s));
}

TEST_F(LiveClass, leavesNothingBehindHoweverOftenItIsEntered)
{
    const int answers = application.dispatcher.listenerCount();
    for (int round = 0; round < 100; ++round) {
        enterClass(round % 3 == 0 ? -60000 : 60000);
        view->btnEndSession_clickHandler();
        if (round % 2 == 0)
            alert.pressFirst();
        else
            view->exitClassHandler();
        time.advance(round % 5 == 0 ? 10s : 1ms);
        ASSERT_EQ(timesLeft, round + 1);
        ASSERT_TRUE(media.connections.empty());
        ASSERT_EQ(application.dispatcher.listenerCount(), answers);
        ASSERT_EQ(application.listenerCount(), 0);
        alert.removeComp();
    }
    const auto requests = http.requests.size();
    time.advance(1h);
    EXPECT_EQ(http.requests.size(), requests);
    EXPECT_TRUE(media.connections.empty());
}
