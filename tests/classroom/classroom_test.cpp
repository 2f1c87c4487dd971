#include "session/connectionmonitor.h"
#include "shell/texts.h"
#include "tests/classroom/fakewindows.h"
#include "tests/classroom/playedclass.h"

namespace {

// A class that is on, with Ann in it.
struct Classroom : testing::Test, FakeWindows, PlayedClass
{
    explicit Classroom(const QString& userType = u"p"_s, double sessionTimeMs = 60000)
        : PlayedClass(userType, makers())
    {
        held = userType == "p"_L1;
        enterClass(sessionTimeMs);
        take();
        bar().okEchoAdvice();
        bar().removeMsgStrip();
    }
    ControlBar& bar() { return *view->bar(); }
    WindowLayout& layout() { return view->container()->layout; }
    ClassroomPanels& panels() { return view->container()->panels; }
    LiteWindowBox& board() { return panels().wbContainer; }
    LiteWindowBox& chatWindow() { return panels().chatContainer; }
    LiteWindowBox& videoWindow() { return panels().videoContainer; }
    LiteWindowBox& sharedScreen() { return panels().objSSLayer; }
    void tapToggle(LiteWindowBox& window)
    {
        window.pressToggle();
        window.clickToggle();
        time.advance(1s);
    }
    QString shown()
    {
        QStringList names;
        for (const auto& [window, name] :
             {std::pair{&board(), u"board"_s}, {&videoWindow(), u"video"_s}, {&chatWindow(), u"chat"_s}}) {
            if (window->isShown())
                names.append(name);
        }
        return names.join(u' ');
    }
    bool isOnTop(const LiteWindowBox& window)
    {
        return std::ranges::none_of(panels().windows, [&](const ClassroomPanel* other) {
            return other->kind() <= ClassroomPanel::Floating && other->isShown() &&
                   other->order() > window.order();
        });
    }
    void share()
    {
        screenShare->turn(true);
        sharedScreen().showWindowBox();
        sharedScreen().maximizeWindow(); // the first picture
        time.advance(1s);
    }
    void endShare()
    {
        sharedScreen().hideWindowBox();
        sharedScreen().restoreWindow();
        screenShare->turn(false);
    }
    void openFilm() // as the player does
    {
        player->open = true;
        panels().mediaLayer.showWindowBox();
        player->raise<ChangePlayerIndexToTop>();
        time.advance(1s);
    }
    // The server hands a control over, or confirms what the user switched himself.
    void control(const Record& change, const QString& type)
    {
        ControlRecord& own = ControlsLayer::getInstance().audioVideoGlobalObj;
        Record record = own.toRecord();
        for (const auto& key : change.keys())
            record.set(key, change.value(key));
        own = record;
        ControlsLayer::getInstance().raise(session::UpdateIconsOfControlBar{own, type});
    }
    QString said()
    {
        const QString message = shownIn(view->container()->msgObj);
        bar().removeMsgStrip();
        return message;
    }
    static QString shownIn(const MsgStrip& strip)
    {
        return strip.form() == MsgStrip::None ? QString() : strip.text();
    }
    static QString text(const char* key) { return Texts::bundle().text(QString::fromLatin1(key)); }
};

struct ClassroomOfAnAttendee : Classroom
{
    ClassroomOfAnAttendee() : Classroom(u"a"_s) {}
};

struct ClassroomBeforeItsTime : Classroom
{
    ClassroomBeforeItsTime() : Classroom(u"p"_s, -10000) {}
};

} // namespace

// 984 x 768: the screen without its tool column.
TEST_F(Classroom, putsItsWindowsSideBySide)
{
    EXPECT_EQ(shown(), "board chat") << "no camera, no window";
    EXPECT_EQ(board().rectangle(), QRectF(0, 4, 734, 760));
    EXPECT_EQ(chatWindow().rectangle(), QRectF(740, 4, 244, 760));
    video->show(2);
    EXPECT_EQ(shown(), "board video chat");
    EXPECT_EQ(videoWindow().rectangle(), QRectF(740, 4, 244, 180));
    EXPECT_EQ(chatWindow().rectangle(), QRectF(740, 184, 244, 580));
}

TEST_F(Classroom, givesOneWindowAllTheRoomAndBringsTheOthersBack)
{
    video->show(1);
    for (LiteWindowBox* window : {&board(), &chatWindow()}) {
        const QRectF before = window->rectangle();
        tapToggle(*window);
        EXPECT_EQ(shown(), window == &board() ? "board" : "chat");
        EXPECT_EQ(window->rectangle(), QRectF(4, 4, 974, 764));
        tapToggle(*window);
        EXPECT_EQ(shown(), "board video chat");
        EXPECT_EQ(window->rectangle(), before);
    }
    videoWindow().maximizeWindow();
    time.advance(1s);
    EXPECT_EQ(shown(), "video");
    video->show(0);
    EXPECT_EQ(shown(), "video") << "stays while it is maximized";
    videoWindow().restoreWindow();
    time.advance(1s);
    EXPECT_EQ(shown(), "board chat");
}

TEST_F(Classroom, fillsTheScreenThatItGets)
{
    tapToggle(board());
    view->resize(1366, 1024);
    EXPECT_EQ(board().rectangle(), QRectF(0, 0, 1326, 1023));
    time.advance(2s);
    tapToggle(board());
    EXPECT_EQ(board().rectangle(), QRectF(0, 4, 1076, 1016));
    EXPECT_EQ(chatWindow().rectangle(), QRectF(1082, 4, 244, 1016));
}

TEST_F(Classroom, countsMessagesThatNobodySees)
{
    chat->raise<ChatMessageRecieved>();
    EXPECT_EQ(layout().scene().unread, 0);
    tapToggle(board());
    chat->raise<ChatMessageRecieved>();
    EXPECT_EQ(shownIn(view->container()->msgObj), "You have received 1 message.");
    chat->raise<ChatMessageRecieved>();
    EXPECT_EQ(shownIn(view->container()->msgObj), "You have received 2 messages.");
    EXPECT_EQ(bar().property("messageCount"), "2");
    time.advance(3s);
    EXPECT_EQ(shownIn(view->container()->msgObj), "");
    bar().showUserCtrlInfo(u"DVAudioOff"_s, 2500ms);
    chat->raise<ChatMessageRecieved>();
    EXPECT_EQ(said(), text("DVAudioOff")) << "the number stands beside the classroom";
    EXPECT_EQ(bar().property("messageCount"), "3");

    bar().tapMessages();
    EXPECT_FALSE(board().isMaximized());
    EXPECT_EQ(bar().property("messageCount"), "");
}

TEST_F(Classroom, opensTheChatOverTheBigVideoAndClosesItAgain)
{
    video->show(1);
    videoWindow().maximizeWindow();
    chat->raise<ChatMessageRecieved>();
    bar().tapMessages();
    EXPECT_TRUE(chatWindow().isMaximized());
    bar().tapMessages();
    EXPECT_FALSE(chatWindow().isMaximized());
}

TEST_F(Classroom, keepsTheSharedScreenOnTopUntilTheChatIsWanted)
{
    share();
    chat->raise<ChatMessageRecieved>();
    EXPECT_EQ(bar().property("messageCount"), "1");
    bar().tapMessages();
    EXPECT_TRUE(isOnTop(chatWindow()) && chatWindow().isShown());
    bar().tapMessages();
    EXPECT_TRUE(isOnTop(sharedScreen()));
    EXPECT_EQ(shown(), "") << "what lies below takes no keys";
}

TEST_F(Classroom, givesASharedScreenAllTheRoomAndTheChatBackAfterwards)
{
    tapToggle(board());
    screenShare->turn(true);
    EXPECT_FALSE(board().isMaximized());
    EXPECT_EQ(shown(), "board chat") << "until there is a picture";
    sharedScreen().maximizeWindow();
    time.advance(1s);
    EXPECT_EQ(sharedScreen().rectangle(), QRectF(0, 0, 984, 768));
    EXPECT_EQ(shown(), "");
    endShare();
    EXPECT_EQ(shown(), "board chat");
    EXPECT_EQ(bar().property("messageCount"), "");
}

TEST_F(ClassroomOfAnAttendee, writesInTheChatThatLiesOverASharedScreen)
{
    screenShare->turn(true);
    tapToggle(chatWindow());
    sharedScreen().maximizeWindow(); // the first picture
    time.advance(1s);
    EXPECT_EQ(shown(), "chat");
    for (const char* state : {"blocked", "unblock"})
        mainServer().callClient(u"BlockAttendeeRequestUFS"_s, {1, 7, state});
    EXPECT_EQ(shown(), "chat");
    tapToggle(chatWindow());
    EXPECT_EQ(shown(), "");
}

TEST_F(Classroom, putsTheChatBackInItsPlaceWhenTheScreenBelowItEnds)
{
    share();
    bar().tapMessages();
    time.advance(1s);
    ASSERT_TRUE(chatWindow().isMaximized());
    endShare();
    time.advance(1s);
    EXPECT_FALSE(chatWindow().isMaximized());
    EXPECT_EQ(shown(), "board chat");
    EXPECT_FALSE(bar().property("messages").value<BarControl>().shown);
}

TEST_F(Classroom, letsNobodyChangeTheTabBesideAScreenThatCantBeShown)
{
    EXPECT_TRUE(whiteboard->tabsEnabled);
    screenShare->refuse(true);
    EXPECT_FALSE(whiteboard->tabsEnabled);
    EXPECT_EQ(sharedScreen().rectangle(), QRectF(40, 52, 687, 86)) << "and the board can be seen";
    screenShare->refuse(false);
    EXPECT_TRUE(whiteboard->tabsEnabled);
}

TEST_F(ClassroomOfAnAttendee, asksTheQuestionOfAPollAndShowsWhatTheClassAnswered)
{
    ControlsLayer& controls = ControlsLayer::getInstance();
    const LiteWindowBox& window = panels().pollingObj;
    controls.raise<session::OpenPoll>();
    EXPECT_EQ(take(), "poll.question");
    EXPECT_TRUE(window.isShown());
    controls.raise<session::PollResultSharedWithAtt>();
    time.advance(1s);
    EXPECT_EQ(take(), "") << "he is still asked";

    controls.isPollResultPublishedToAtt = true;
    poll->raise<PollClosed>();
    EXPECT_FALSE(window.isShown());
    time.advance(700ms);
    EXPECT_EQ(take(), "poll.results");
    EXPECT_TRUE(window.isShown());
    poll->raise<ClosePollResultForAttendee>();
    EXPECT_FALSE(window.isShown());
    controls.raise<session::PollResultSharedWithAtt>();
    time.advance(1s);
    EXPECT_FALSE(window.isShown()) << "until they are shared anew";
    poll->raise<RemovePollResultFromAtt>();
    controls.raise<session::PollResultSharedWithAtt>();
    time.advance(1s);
    EXPECT_TRUE(window.isShown());

    controls.raise<session::EnablePollBtn>();
    EXPECT_FALSE(window.isShown()) << "the presenter ended it";
    controls.raise<session::OpenPoll>();
    mainServer().drop();
    EXPECT_FALSE(window.isShown());
}

TEST_F(Classroom, givesTheMediaPlayerItsPlaceOverTheBoard)
{
    LiteWindowBox& window = panels().mediaLayer;
    player->raise<MediaPlayerReady>();
    EXPECT_FALSE(window.isShown());
    player->raise<MaxmizeMediaPlayer>();
    time.advance(1s);
    EXPECT_EQ(window.rectangle(), board().rectangle().adjusted(0, board().topBarHeight, 0, 0));
    EXPECT_GT(window.order(), board().order());
    player->raise<ChangePlayerIndexToBottom>();
    EXPECT_FALSE(window.isShown());
}

TEST_F(Classroom, hidesNothingThatWasOpenedLast)
{
    LiteWindowBox& film = panels().mediaLayer;
    openFilm();
    EXPECT_TRUE(isOnTop(film));
    tapToggle(board());
    EXPECT_TRUE(isOnTop(film)) << "it is shown on the board";
    tapToggle(board());

    tapToggle(chatWindow());
    EXPECT_TRUE(isOnTop(chatWindow()));
    bar().tapMediaPlayer();
    EXPECT_TRUE(isOnTop(film)) << "the first tap shows it";
    EXPECT_FALSE(chatWindow().isMaximized());
    EXPECT_EQ(player->timesToggled, 0);
    bar().tapMediaPlayer();
    EXPECT_EQ(player->timesToggled, 1) << "the second puts it away";

    videoWindow().maximizeWindow();
    EXPECT_TRUE(isOnTop(videoWindow()));
    bar().tapMessages();
    EXPECT_TRUE(isOnTop(chatWindow()));
    openFilm();
    EXPECT_TRUE(isOnTop(film));
    bar().tapMessages();
    bar().tapMessages();
    EXPECT_TRUE(isOnTop(film)) << "as before the chat";
}

TEST_F(ClassroomOfAnAttendee, findsTheWindowsAsTheClassHasThemInWhateverOrderTheyCome)
{
    screenShare->opened = 20000;
    share();
    player->opened = 30000;
    openFilm();
    EXPECT_TRUE(isOnTop(panels().mediaLayer));
    video->opened = 10000;
    videoWindow().maximizeWindow();
    time.advance(1s);
    EXPECT_TRUE(isOnTop(panels().mediaLayer));
    EXPECT_GT(sharedScreen().order(), videoWindow().order());
    endShare();
    screenShare->opened.reset();
    share();
    EXPECT_TRUE(isOnTop(sharedScreen())) << "this one begins now";
}

TEST_F(ClassroomOfAnAttendee, keepsEveryLargeWindowWholeWhenItIsTurned)
{
    video->show(1);
    videoWindow().maximizeWindow();
    bar().tapMessages();
    time.advance(1s);
    view->resize(768, 1024);
    time.advance(2s);
    for (const LiteWindowBox* window : {&chatWindow(), &videoWindow()})
        EXPECT_EQ(window->rectangle(), QRectF(0, 0, 728, 1023));
}

TEST_F(Classroom, remembersThatTheBoardChangedUnderTheChat)
{
    const auto isTold = [this] { return bar().property("boardActivity").value<BarControl>().shown; };
    whiteboard->raise<BoardChanged>();
    EXPECT_FALSE(isTold());
    tapToggle(chatWindow());
    EXPECT_FALSE(isTold()) << "it was seen";
    whiteboard->raise<BoardChanged>();
    EXPECT_TRUE(isTold());
    bar().tapBoardActivity();
    EXPECT_FALSE(isTold());
    EXPECT_FALSE(chatWindow().isMaximized());
}

TEST_F(ClassroomOfAnAttendee, showsWhatThePresenterGivesAndTakes)
{
    EXPECT_FALSE(bar().togBttnAudio.shown || bar().togBttnVideo.shown);
    control({{u"audioControl"_s, "true"}}, u"audio"_s);
    EXPECT_TRUE(bar().togBttnAudio.shown && bar().togBttnAudio.enabled);
    EXPECT_FALSE(bar().togBttnVideo.shown);
    EXPECT_TRUE(bar().property("echoAdviceShown").toBool());
    bar().okEchoAdvice();

    control({{u"audioControl"_s, "false"}}, u"audio"_s);
    EXPECT_EQ(said(), text("DVNoAudioControls"));
    EXPECT_FALSE(bar().togBttnAudio.shown);

    control({{u"videoControl"_s, "true"}, {u"audioControl"_s, "true"}}, u"video"_s);
    EXPECT_TRUE(bar().togBttnAudio.shown && bar().togBttnVideo.shown);
    EXPECT_FALSE(bar().property("echoAdviceShown").toBool()) << "given once";
    control({{u"videoControl"_s, ""}}, u"video"_s);
    EXPECT_EQ(said(), text("DVNoVideoControls"));

    GlobalInfo::getInstance().setHasWrittingControl(true);
    control({}, u"writing"_s);
    EXPECT_EQ(said(), text("DVWritingControls"));
    EXPECT_TRUE(whiteboard->writing);
}

TEST_F(Classroom, advisesAgainstEchoAfterALostConnectionOnlyWhoHasNotReadIt)
{
    const auto isAdvised = [this] { return bar().property("echoAdviceShown").toBool(); };
    const auto loseConnection = [&] {
        mainServer().drop();
        EXPECT_FALSE(isAdvised());
        time.advance(3s);
        mainServer().accept();
        streamingServer().accept();
        streamingServer().callClient(u"ConnectedServerIP"_s, {"stream.test", "s1"});
        join(120000);
        time.advance(1s);
    };
    loseConnection();
    EXPECT_FALSE(isAdvised());
    control({{u"audioControl"_s, ""}}, u"audio"_s);
    ControlsLayer::getInstance().raise<session::ControlTakeBack>();
    control({{u"audioControl"_s, "true"}}, u"audio"_s);
    EXPECT_TRUE(isAdvised());
    loseConnection();
    EXPECT_TRUE(isAdvised());
}

TEST_F(Classroom, showsWhatTheUserSwitched)
{
    const struct
    {
        Record change;
        const char* message;
        bool muted, stopped;
    } rows[] = {
        {{{u"isAudioStatusSet"_s, true}, {u"audioStatus"_s, "audioMuted"}}, "DVAudioOff", true, false},
        {{{u"audioStatus"_s, "audioUnMuted"}}, "DVAudioOn", false, false},
        {{{u"isVideoStatusSet"_s, true}, {u"videoStatus"_s, "videoStopped"}}, "DVVideoOff", false, true},
        {{{u"videoStatus"_s, "videoStarted"}}, "DVVideoOn", false, false},
    };
    for (const auto& row : rows) {
        control(row.change, u"video"_s);
        EXPECT_EQ(said(), text(row.message));
        EXPECT_EQ(bar().togBttnAudio.selected, row.muted) << row.message;
        EXPECT_EQ(bar().togBttnVideo.selected, row.stopped) << row.message;
    }
    bar().tapAudio();
    bar().tapVideo();
    EXPECT_EQ(take(), "publisher.playPauseAudio publisher.playPauseVideo");
}

TEST_F(Classroom, saysThatThereIsNoCameraInsteadOfDoingNothing)
{
    publisher->devices = false;
    bar().tapVideo();
    EXPECT_EQ(take(), "");
    EXPECT_EQ(said(), text("noDevices"));
}

TEST_F(ClassroomOfAnAttendee, raisesAHandOnceInTenSeconds)
{
    bar().tapRaiseHand();
    bar().tapRaiseHand();
    EXPECT_EQ(take(), "hands.raise(7)");
    EXPECT_EQ(said(), text("rhTeacher"));
    time.advance(10s);
    bar().tapRaiseHand();
    EXPECT_EQ(take(), "hands.raise(7)");

    hands->raise(RaiseHandGenerated{u"7"_s});
    screenShare->turn(true);
    EXPECT_FALSE(bar().cbRaisehandTopBarBtn().enabled);
    time.advance(10s);
    EXPECT_FALSE(bar().cbRaisehandTopBarBtn().enabled) << "not while a screen is shared";
    screenShare->turn(false);
    EXPECT_TRUE(bar().cbRaisehandTopBarBtn().enabled);
    EXPECT_TRUE(bar().cbRaisehandTopBarBtn().selected) << "nobody has seen it yet";

    hands->raise(RaiseHandAcknowledged{u"7"_s, false});
    EXPECT_EQ(shownIn(view->container()->msgObj), "") << "the own connection was lost for a moment";
    hands->raise(RaiseHandAcknowledged{u"7"_s});
    EXPECT_EQ(shownIn(view->container()->msgObj), text("rhTeacherAck"));
}

TEST_F(ClassroomOfAnAttendee, looksAtTheClockForAMoment)
{
    const auto isShown = [this] { return bar().property("smallTimerShown").toBool(); };
    time.advance(5s);
    EXPECT_FALSE(isShown());
    for (const bool putsItAway : {true, false}) {
        bar().tapSessionTime();
        EXPECT_TRUE(isShown());
        if (putsItAway)
            bar().tapSessionTime();
        else
            time.advance(5s);
        EXPECT_FALSE(isShown());
    }
}

TEST_F(Classroom, slidesTheToolsAwayOnceAndLeavesThemToTheUser)
{
    const auto hidden = [this] { return layout().property("autoHideToolbar").toBool(); };
    EXPECT_FALSE(hidden());
    time.advance(4s);
    EXPECT_TRUE(hidden()) << "a while after the class has begun";
    layout().iconArrow_clickHandler();
    layout().slideToolbarAway(); // the service is told again that the class has begun
    EXPECT_FALSE(hidden());
}

TEST_F(ClassroomBeforeItsTime, saysSoAndLeavesTheToolsToWhoeverPreparesTheBoard)
{
    ASSERT_FALSE(GlobalInfo::getInstance().IsSessionOn);
    const auto waitingPlace = [this] { return layout().property("waitingPlace").toRectF(); };
    EXPECT_EQ(waitingPlace().bottomLeft(), chatWindow().rectangle().topLeft());
    const auto takesTaps = [this] { return bar().property("timeEnabled").toBool(); };
    EXPECT_FALSE(takesTaps()) << "the time stands there already";
    time.advance(20s);
    ASSERT_TRUE(GlobalInfo::getInstance().IsSessionOn);
    EXPECT_TRUE(waitingPlace().isEmpty());
    EXPECT_TRUE(takesTaps());
    EXPECT_EQ(chatWindow().rectangle().top(), 4);
    EXPECT_FALSE(layout().property("autoHideToolbar").toBool());
}

TEST_F(ClassroomOfAnAttendee, findsTheToolsWhenItMayDraw)
{
    time.advance(4s);
    EXPECT_TRUE(layout().property("autoHideToolbar").toBool());
    GlobalInfo& info = GlobalInfo::getInstance();
    info.setHasWrittingControl(true);
    EXPECT_FALSE(layout().property("autoHideToolbar").toBool());

    layout().iconArrow_clickHandler();
    for (const bool mayWrite : {false, true}) // as after a lost connection
        info.setHasWrittingControl(mayWrite);
    EXPECT_TRUE(layout().property("autoHideToolbar").toBool()) << "he has put them away himself";
}

TEST_F(ClassroomOfAnAttendee, losesItsControlsWhileBlocked)
{
    tapToggle(board());
    mainServer().callClient(u"BlockAttendeeRequestUFS"_s, {1, 7, "blocked"});
    EXPECT_EQ(said(), text("DVBlockedByPres"));
    EXPECT_FALSE(bar().vGrpUserControls || whiteboard->toolbarEnabled || board().isMaximized());
    EXPECT_TRUE(chat->blocked);
    mainServer().callClient(u"BlockAttendeeRequestUFS"_s, {1, 7, "unblock"});
    EXPECT_EQ(said(), text("DVUnblockedByPres"));
    EXPECT_TRUE(bar().vGrpUserControls && whiteboard->toolbarEnabled);
    EXPECT_FALSE(chat->blocked);
}

TEST_F(Classroom, followsTheBackKeyOfTheSystemOnlyWhereThereIsOne)
{
    EXPECT_FALSE(view->backPressed());
    device.os = u"android"_s;
    config.getDeviceOS();
    tapToggle(board());
    EXPECT_TRUE(view->backPressed());
    EXPECT_FALSE(board().isMaximized());
    EXPECT_FALSE(alert.isOpen());
    EXPECT_TRUE(view->backPressed());
    EXPECT_TRUE(alert.isOpen());

    alert.removeComp();
    tapToggle(board());
    GlobalInfo::getInstance().IsSessionOn = false;
    EXPECT_TRUE(view->backPressed());
    EXPECT_TRUE(alert.isOpen()) << "before the class it only leads out";
}

TEST_F(Classroom, showsHowGoodTheConnectionIs)
{
    GlobalInfo& info = GlobalInfo::getInstance();
    const std::pair<double, int> rows[] = {{0, 4},    {499, 4},  {500, 3},  {2999, 3},
                                           {3000, 2}, {7000, 1}, {9999, 1}, {10000, 0}};
    for (const auto& [latency, bars] : rows) {
        info.LatencyValue = latency;
        EXPECT_EQ(view->quality()->bars(), bars) << latency;
    }
    const std::pair<double, QString> delays[] = {{500, u"500 ms"_s},  {501, u"501ms"_s}, {1000, u"1000ms"_s},
                                                 {1001, u"1.001s"_s}, {2000, u"2s"_s},   {5335, u"> 5s"_s}};
    for (const auto& [latency, shownAs] : delays) {
        ControlsLayer::getInstance().streamingMonitor =
            std::make_shared<ConnectionMonitor>(ConnectionMonitor{latency, 10, 20});
        SControlsLayer::getInstance().raise<session::FillSelfUserDetails>();
        EXPECT_EQ(view->quality()->property("latency"), shownAs);
        EXPECT_TRUE(view->quality()->property("upload").toString().startsWith(u"80.0 / "_s));
    }
}

TEST_F(Classroom, asksTwiceAboutASlowCamera)
{
    video->show(2);
    ControlsLayer::getInstance().raise<session::LowBandwidthAlert>();
    EXPECT_NE(view->notices()->property("publisherAlert").toInt(), InClassNotices::Closed);
    view->notices()->stopVideo();
    EXPECT_EQ(take(), "publisher.playPauseVideo");
    EXPECT_EQ(view->notices()->property("publisherAlert").toInt(), InClassNotices::Closed);

    ControlsLayer::getInstance().raise<session::LowBandwidthAlert>();
    mainServer().callClient(u"TakebackUserControlUFS"_s,
                            {Record{{u"clientID"_s, 7}, {u"controlType"_s, "video"}}});
    EXPECT_EQ(view->notices()->property("publisherAlert").toInt(), InClassNotices::Closed)
        << "there is no camera left to stop";
}

TEST_F(Classroom, waitsBeforeItAsksAServerAgainThatRefusesToRecord)
{
    const auto requests = [this, before = mainServer().callNames().size()] {
        return mainServer().callNames().mid(before).count(u"TransferControl"_s);
    };
    control({{u"isTransferControl"_s, "true"}, {u"clientID"_s, "7"}}, u"video"_s);
    for (int i = 0; i < 5; ++i)
        publisher->raise<NoAccessOnVideo>();
    EXPECT_EQ(requests(), 0);
    time.advance(2s);
    EXPECT_EQ(requests(), 1);
    publisher->raise<NoAccessOnVideo>();
    ControlsLayer::getInstance().raise(session::ControlTakeBack{});
    time.advance(3s);
    EXPECT_EQ(requests(), 1) << "he sends nothing any more";
}

TEST_F(Classroom, offersMoreTimeBeforeItEnds)
{
    EXPECT_FALSE(view->extendTime()->isOpen());
    time.advance(54min);
    ASSERT_TRUE(view->extendTime()->isOpen()) << "five minutes before the end";
    auto& popUp = *view->extendTime();
    EXPECT_EQ(popUp.property("alerts").toStringList(), QStringList());
    EXPECT_EQ(popUp.property("alertLabel"), text("TmrLimitEnd"));
    popUp.pickExtension(2); // 10 minutes
    EXPECT_EQ(popUp.property("alerts").toStringList(),
              (QStringList{u"Do Not Alert"_s, u"Before 5 Mins"_s, u"Before 10 Mins"_s}));
    EXPECT_EQ(popUp.property("alertLabel"), text("DVBef5Min"));
    popUp.save();
    EXPECT_EQ(mainServer().lastCall(u"UpdateTimer"_s)->arguments, (ValueList{7, "600"}));
    EXPECT_FALSE(view->extendTime()->isOpen());
}

TEST_F(Classroom, takesNoExtensionWhileItsConnectionIsLost)
{
    mainServer().drop();
    time.advance(54min);
    ASSERT_TRUE(view->extendTime()->isOpen());
    EXPECT_FALSE(view->extendTime()->property("enabled").toBool());
    mainServer().accept();
    EXPECT_TRUE(view->extendTime()->property("enabled").toBool());
}

TEST(ExtensionLists, followWhatIsLeft)
{
    const auto labels = [](const std::vector<TimeEntry>& entries) {
        QStringList all;
        for (const auto& entry : entries)
            all.append(entry.label);
        return all.join(u", "_s);
    };
    const Texts& texts = Texts::bundle();
    const auto extensions = [&](int allowed) { return extensionlists::extensions(allowed, texts); };
    const auto alerts = [&](int left) { return extensionlists::alerts(left, texts); };
    EXPECT_EQ(labels(extensions(0)), "");
    EXPECT_EQ(labels(extensions(3)), "Select..., By 3 mins");
    EXPECT_EQ(labels(extensions(12)), "Select..., By 5 mins, By 10 mins, By 12 mins");
    EXPECT_EQ(labels(extensions(30)).section(u", "_s, -1), "By 30 mins");
    EXPECT_EQ(labels(extensions(60)).section(u", "_s, -2), "By 30 mins, By 60 mins");
    EXPECT_EQ(labels(alerts(4)), "");
    EXPECT_EQ(labels(alerts(12)), "Do Not Alert, Before 5 Mins, Before 10 Mins");
    EXPECT_EQ(labels(alerts(45)).section(u", "_s, -1), "Before 30 Mins");
}
