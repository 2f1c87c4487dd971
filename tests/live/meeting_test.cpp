#include "session/events.h"
#include "tests/live/inclass.h"

// Who sees and hears whom, with a real class around the windows.

STORY(InClass, aPresenterIsSeenAndHeardFromTheStart)
{
    enterAsPresenter();
    wait();
    ASSERT_EQ(engine.senders.size(), 1);
    EXPECT_EQ(sent(), "camera voice");
    EXPECT_TRUE(video().roster().big()->isOwn());
    EXPECT_TRUE(video().roster().big()->picture());
    EXPECT_TRUE(view().container()->panels.videoContainer.isShown());
}

STORY(InClass, somebodyWhoIsGivenACameraTakesTheWindow)
{
    enterAsPresenter();
    joinBen();
    offerTo(ben.id());
    EXPECT_EQ(video().roster().big()->name(), "Ben");
    EXPECT_TRUE(video().roster().isInsetShown());
    ASSERT_EQ(engine.players.size(), 1);
    EXPECT_TRUE(engine.players[0]->wantsVideo);

    ben.leave();
    wait();
    EXPECT_TRUE(video().roster().big()->isOwn());
    EXPECT_TRUE(engine.players.empty());
}

// Whatever his control record was about last.
TEST_F(InClass, whoIsLeftAloneSeesHisOwnCamera)
{
    const struct
    {
        const char* why;
        std::function<void()> happen;
    } rows[] = {
        {"he was allowed to write",
         [this] { room.grant(QString::number(GlobalInfo::getInstance().UserID), u"writing"_s); }},
        {"only calls are back after a loss",
         [this] { room.takeAway(practice::PracticeRoom::Server::Streaming); }},
    };
    for (const auto& row : rows) {
        enterAsAttendee();
        joinPetra();
        takeOffer();
        joinBen();
        petraSays(u"RequestVideoControlAccess"_s, ben.id());
        ASSERT_EQ(video().roster().big()->name(), "Ben") << row.why;
        row.happen();
        wait(10s);
        ben.leave();
        wait();
        EXPECT_TRUE(video().roster().big()->isOwn()) << row.why;
    }
}

TEST_F(InClass, onlyTheLargeVideoIsReceivedAndOnlyWhileItIsWanted)
{
    enterAsPresenter();
    joinBen();
    offerTo(ben.id());
    VideoRoster& roster = video().roster();
    roster.playPause();
    EXPECT_FALSE(engine.players.at(0)->wantsVideo);
    streamingWire.drop();
    wait(20s);
    ASSERT_EQ(engine.players.size(), 1);
    EXPECT_TRUE(roster.big()->isPaused());
    EXPECT_FALSE(engine.players[0]->wantsVideo) << "although his stream has begun anew";

    practice::Classmate cem{outside.time,
                            {.http = room.http(), .media = room.connector(), .habits = room.school().habits}};
    cem.offers = practice::Classmate::Offers::Accept;
    cem.join(room.attendeeLink(), u"Cem"_s);
    wait();
    offerTo(cem.id());
    ASSERT_EQ(engine.players.size(), 2);
    roster.choose(QString::number(cem.id()));
    auto* const hidden = roster.findVideoByUserId(QString::number(ben.id()));
    hidden->quality->onVideo(false); // the line has recovered
    EXPECT_FALSE(hidden->isPaused());
    EXPECT_FALSE(engine.players[0]->wantsVideo) << "nobody sees him";
    EXPECT_TRUE(engine.players[1]->wantsVideo);
    roster.choose(hidden->id);
    EXPECT_TRUE(engine.players[0]->wantsVideo);

    controls().raise(session::PageAwaited{true});
    EXPECT_FALSE(engine.players[0]->wantsVideo) << "it would tear the voices";
    roster.maximize(hidden->id);
    EXPECT_TRUE(engine.players[0]->wantsVideo) << "he lies over the page";
    roster.restore();
    controls().raise(session::PageAwaited{false});
    EXPECT_TRUE(engine.players[0]->wantsVideo);
}

TEST_F(InClass, whoseCameraGivesNoPictureIsSeenOnceOneComes)
{
    enterAsPresenter();
    joinBen();
    offerTo(ben.id());
    auto& tile = *video().roster().big();
    const auto showPicture = [this] { engine.players.at(0)->take({rtmp::MediaMessage::Video, 0, "g"}); };
    const auto says = [&](const char* what) {
        return tile.isStopped() && tile.stoppedText().endsWith(Texts::bundle().text(QString::fromUtf8(what)));
    };
    engine.players.at(0)->stream->onMedia = [](const rtmp::MediaView&) {}; // his camera runs
    showPicture();
    tile.quality->onNoPicture();
    EXPECT_TRUE(says("DVNoPicture"));
    EXPECT_TRUE(tile.picture()->image().isNull()) << "the last one is no longer true";
    room.rename(u"Ben"_s, u"Benjamin"_s);
    wait();
    EXPECT_EQ(tile.name(), "Benjamin");
    EXPECT_TRUE(says("DVNoPicture"));
    showPicture();
    EXPECT_FALSE(tile.isStopped());

    video().roster().playPause();
    tile.quality->onNoPicture();
    EXPECT_FALSE(tile.isStopped()) << "he could no longer be shown";
    video().roster().playPause();
    tile.quality->onNoPicture();
    EXPECT_TRUE(says("DVNoPicture"));
    showPicture();

    controls().raise(session::ListUpdateControlAudioVideo{ben.id(), u"videoStopped"_s});
    tile.quality->onNoPicture();
    showPicture(); // was on its way
    EXPECT_TRUE(says("DVStoppedVid"));
}

STORY(InClass, anAttendeeSendsOnlyAfterAgreeing)
{
    enterAsAttendee();
    joinPetra();
    const auto offer = [&] { petraSays(u"RequestVideoControlAccess"_s); };
    offer();
    EXPECT_TRUE(engine.runningCameras.empty());
    view().acceptor()->attendeeDenyControls();
    wait();
    EXPECT_EQ(sent(), "");
    EXPECT_TRUE(engine.runningCameras.empty());

    takeOffer();
    EXPECT_EQ(sent(), "camera voice");

    petraSays(u"TakebackControls"_s);
    EXPECT_EQ(sent(), "");
    EXPECT_TRUE(engine.runningCameras.empty());
    EXPECT_TRUE(engine.runningMicrophones.empty());
    EXPECT_EQ(video().numAllVideos(), 0);
}

STORY(InClass, anAttendeeKeepsHisCameraWhileHeIsOnlyHeard)
{
    enterAsAttendee();
    joinPetra();
    takeOffer();
    for (const auto tap :
         {&IPublisher::playPauseVideo, &IPublisher::playPauseAudio, &IPublisher::playPauseAudio}) {
        (publisher().*tap)();
        wait(3s);
    }
    EXPECT_EQ(sent(), "voice");
    publisher().playPauseVideo();
    wait(3s);
    EXPECT_EQ(sent(), "camera voice");
}

STORY(InClass, theSwitchesTurnCameraAndMicrophoneOffAndOn)
{
    enterAsPresenter();
    const struct
    {
        const char* why;
        void (IPublisher::*tap)();
        QString sent;
        bool camera, microphone;
    } rows[] = {
        {"muted", &IPublisher::playPauseAudio, u"camera"_s, true, false},
        {"heard again", &IPublisher::playPauseAudio, u"camera voice"_s, true, true},
        {"unseen", &IPublisher::playPauseVideo, u"voice"_s, false, true},
        {"neither", &IPublisher::playPauseAudio, u""_s, false, false},
        {"only heard", &IPublisher::playPauseAudio, u"voice"_s, false, true},
        {"seen again", &IPublisher::playPauseVideo, u"camera voice"_s, true, true},
        {"unseen again", &IPublisher::playPauseVideo, u"voice"_s, false, true},
        {"and seen", &IPublisher::playPauseVideo, u"camera voice"_s, true, true},
    };
    for (const auto& row : rows) {
        (publisher().*row.tap)();
        EXPECT_LE(engine.runningCameras.size(), row.camera) << row.why; // off at once
        wait(3s);
        EXPECT_EQ(sent(), row.sent) << row.why;
        EXPECT_EQ(engine.runningCameras.size(), row.camera) << row.why;
        EXPECT_EQ(engine.runningMicrophones.size(), row.microphone) << row.why;
        EXPECT_LE(engine.senders.size(), 1) << row.why;
    }
}

TEST_F(InClass, aStreamThatIsDownStaysOffWhenItComesBack)
{
    enterAsPresenter();
    publisher().connectionLost();
    publisher().playPauseVideo();
    wait(3s);
    EXPECT_EQ(sent(), "voice");
}

TEST_F(InClass, whoComesBackWithHisCameraOffReadsSo)
{
    enterAsPresenter();
    publisher().playPauseVideo();
    wait(3s);
    enterAsPresenter();
    const VideoReceivingContainer* const big = video().roster().big();
    EXPECT_TRUE(big->isOwn());
    EXPECT_EQ(big->stoppedText(), Texts::bundle().text(u"DVYouStoppedVid"_s));
}

TEST_F(InClass, everythingComesBackOnceAfterALostConnection)
{
    enterAsPresenter();
    joinBen();
    offerTo(ben.id());
    const struct
    {
        const char* lost;
        std::vector<rtmp::MemoryWire*> wires;
    } rows[] = {{"both", {&mainWire, &streamingWire}},
                {"pictures and voices", {&streamingWire}},
                {"calls", {&mainWire}},
                {"both again", {&streamingWire, &mainWire}}};
    for (const auto& row : rows) {
        for (auto* wire : row.wires)
            wire->drop();
        wait(20s);
        ASSERT_EQ(engine.players.size(), 1) << row.lost;
        EXPECT_EQ(sent(), "camera voice") << row.lost;
        EXPECT_EQ(video().roster().big()->name(), "Ben") << row.lost;
        EXPECT_EQ(video().numAllVideos(), 2) << row.lost;
        const auto heard = ben.streaming().stream();
        heard->play(engine.senders.at(0)->name);
        wait();
        engine.senders.at(0)->send();
        wait();
        EXPECT_EQ(heard->statistics().audioBytes, 2) << row.lost;
    }
    room.dropConnections(room.lesson().plan().presenter);
    ben.leave(); // while nobody can tell us
    wait(15s);
    EXPECT_TRUE(video().roster().big()->isOwn());
    EXPECT_TRUE(engine.players.empty());
    EXPECT_EQ(video().numAllVideos(), 1);
}

TEST_F(InClass, nobodyIsShownWhoseCameraWasTakenWhileTheConnectionWasLost)
{
    enterAsAttendee();
    joinPetra();
    joinBen();
    petraSays(u"RequestVideoControlAccess"_s, ben.id());
    ASSERT_EQ(video().roster().big()->name(), "Ben");
    for (auto* wire : {&mainWire, &streamingWire})
        wire->drop();
    petraSays(u"TakebackControls"_s, ben.id());
    wait(20s);
    EXPECT_EQ(video().numAllVideos(), 0);
    petraSays(u"RequestVideoControlAccess"_s, ben.id());
    EXPECT_EQ(video().roster().big()->name(), "Ben");
}

STORY(InClass, aDeviceThatFailsIsToldOnceAndTheClassGoesOn)
{
    const struct
    {
        media::DeviceState state;
        QString text, sent;
    } rows[] = {
        {media::DeviceState::Stalled, u"cameraStalled"_s, u"camera voice"_s},
        {media::DeviceState::Denied, u"cameraDenied"_s, u"voice"_s},
    };
    enterAsPresenter();
    for (const auto& row : rows) {
        engine.runningCameras.at(0)->become(row.state);
        EXPECT_EQ(program.alert.message(), Texts::bundle().text(row.text));
        program.alert.removeComp();
        wait(3s);
        EXPECT_EQ(sent(), row.sent) << qPrintable(row.text);
        EXPECT_FALSE(program.alert.isOpen());
    }
    publisher().playPauseVideo(); // he has allowed it meanwhile
    wait(3s);
    EXPECT_EQ(sent(), "camera voice");

    engine.runningMicrophones.at(0)->become(media::DeviceState::Gone);
    wait(3s);
    EXPECT_EQ(program.alert.message(), Texts::bundle().text(u"microphoneGone"_s));
    EXPECT_EQ(sent(), "camera");
}

TEST_F(InClass, whatIsSaidOfADeviceThatGivesNothingGoesWithTheFault)
{
    using State = media::DeviceState;
    const auto camera = [this] { return engine.runningCameras.at(0); };
    const auto microphone = [this] { return engine.runningMicrophones.at(0); };
    const struct
    {
        const char* why;
        std::function<void()> fails, ends;
    } rows[] = {
        {"a headset that is back", [&] { microphone()->become(State::Stalled); },
         [&] { microphone()->become(State::Running); }},
        {"a microphone that was switched off", [&] { microphone()->become(State::Stalled); },
         [&] { publisher().playPauseAudio(); }},
        {"a camera that was opened anew, and only then ran",
         [&] {
             engine.permission = State::Stalled;
             camera()->become(State::Stalled);
             wait(8s);
         },
         [&] { camera()->become(State::Running); }},
    };
    enterAsPresenter();
    microphone()->become(State::Stalled);
    program.alert.show(u"Something else"_s);
    microphone()->become(State::Running);
    wait(2s);
    EXPECT_TRUE(program.alert.isOpen());

    for (const auto& row : rows) {
        row.fails();
        wait(2s);
        EXPECT_TRUE(program.alert.isOpen()) << row.why;
        row.ends();
        wait(2s);
        EXPECT_FALSE(program.alert.isOpen()) << row.why;
    }
}

TEST_F(InClass, nothingRunsOnOnceTheControlsWereTakenWhileTheConnectionWasLost)
{
    const struct
    {
        const char* why;
        std::function<void()> happen;
    } rows[] = {{"taken back", [this] { petraSays(u"TakebackControls"_s); }},
                {"blocked", [this] { room.block(QString::number(GlobalInfo::getInstance().UserID)); }}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        enterAsAttendee();
        joinPetra();
        takeOffer();
        ASSERT_EQ(sent(), "camera voice");
        for (auto* wire : {&mainWire, &streamingWire})
            wire->drop();
        row.happen();
        wait(20s);
        EXPECT_EQ(sent(), "");
        EXPECT_TRUE(engine.runningCameras.empty());
        EXPECT_TRUE(engine.runningMicrophones.empty());
        EXPECT_EQ(video().numAllVideos(), 0);
        EXPECT_FALSE(video().roster().big()->isOwn());
        EXPECT_FALSE(view().bar()->togBttnVideo.shown || view().bar()->togBttnAudio.shown);
    }
}

TEST_F(InClass, aDeviceThatComesLaterIsFoundByTheSwitch)
{
    engine.hasRealDevices();
    const QStringList cameras = std::exchange(engine.cameraNames, {});
    const QStringList microphones = std::exchange(engine.microphoneNames, {});
    enterAsPresenter();
    wait(3s);
    EXPECT_TRUE(view().bar()->togBttnAudio.selected && view().bar()->togBttnVideo.selected);
    engine.microphoneNames = microphones;
    view().bar()->tapAudio();
    wait(3s);
    EXPECT_EQ(sent(), "voice");
    engine.cameraNames = cameras;
    view().bar()->tapVideo();
    wait(3s);
    EXPECT_EQ(sent(), "camera voice");
}

TEST_F(InClass, aDeviceThatWentWhileItWasOffIsReplacedOrMissed)
{
    const struct
    {
        const char* why;
        QStringList FakeEngine::*names;
        void (ControlBar::*tap)();
        BarControl ControlBar::*control;
        QString missing;
    } rows[] = {{"headset", &FakeEngine::microphoneNames, &ControlBar::tapAudio, &ControlBar::togBttnAudio,
                 u"noMicrophone"_s},
                {"webcam", &FakeEngine::cameraNames, &ControlBar::tapVideo, &ControlBar::togBttnVideo,
                 u"noCamera"_s}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        enterAsPresenter();
        ControlBar& bar = *view().bar();
        const auto tap = [&] {
            (bar.*row.tap)();
            wait(3s);
        };
        tap();
        const QStringList before = std::exchange(engine.*row.names, {});
        tap();
        EXPECT_EQ(program.alert.message(), Texts::bundle().text(row.missing));
        EXPECT_TRUE((bar.*row.control).selected) << "still off";
        program.alert.removeComp();

        engine.*row.names = {u"Built in"_s};
        tap();
        EXPECT_EQ(sent(), "camera voice");
        EXPECT_FALSE((bar.*row.control).selected);
        engine.*row.names = before;
    }
}

TEST_F(InClass, aDeviceThatMayNotBeUsedIsSwitchedOffAgain)
{
    enterAsPresenter();
    const ControlBar& bar = *view().bar();
    publisher().playPauseAudio();
    publisher().playPauseVideo();
    wait(3s);
    engine.permission = media::DeviceState::Denied;
    publisher().playPauseAudio();
    wait(3s);
    EXPECT_EQ(program.alert.message(), Texts::bundle().text(u"microphoneDenied"_s));
    EXPECT_TRUE(bar.togBttnAudio.selected && bar.togBttnVideo.selected);
    EXPECT_EQ(room.findOnline(QString::number(GlobalInfo::getInstance().UserID))->record.text(u"audioStatus"),
              u"audioMuted"_s);
}

TEST_F(InClass, aCameraThatHangsIsOpenedAnewAndToldOnce)
{
    enterAsPresenter();
    engine.runningCameras.at(0)->become(media::DeviceState::Stalled);
    EXPECT_EQ(program.alert.message(), Texts::bundle().text(u"cameraStalled"_s));
    program.alert.removeComp();
    wait(10s);
    ASSERT_EQ(engine.runningCameras.size(), 1);
    EXPECT_EQ(engine.runningCameras[0]->state(), media::DeviceState::Running);
    EXPECT_EQ(engine.senders.at(0)->camera, engine.runningCameras[0]);
    engine.permission = media::DeviceState::Denied;
    engine.runningCameras[0]->become(media::DeviceState::Stalled);
    EXPECT_FALSE(program.alert.isOpen());
    wait(10s);
    EXPECT_EQ(program.alert.message(), Texts::bundle().text(u"cameraGone"_s));
    EXPECT_EQ(sent(), "voice");
}

TEST_F(InClass, whoWasMutedReadsThatHisCameraMakesHimHeard)
{
    enterAsPresenter();
    publisher().playPauseAudio();
    wait(3s);
    const auto said = [&] { return view().container()->msgObj.text(); };
    for (const auto& text : {u"DVVideoOff"_s, u"cameraAndMicrophoneOn"_s, u"DVVideoOff"_s, u"DVVideoOn"_s}) {
        publisher().playPauseVideo();
        wait();
        EXPECT_EQ(said(), Texts::bundle().text(text));
    }
}

TEST_F(InClass, whatIsGivenLaterIsNotTakenForAnEarlierSwitch)
{
    enterAsAttendee();
    joinPetra();
    takeOffer();
    publisher().playPauseAudio();
    wait(3s);
    petraSays(u"TakebackControls"_s);
    EXPECT_FALSE(view().bar()->property("echoAdviceShown").toBool());
    takeOffer();
    EXPECT_TRUE(view().bar()->property("echoAdviceShown").toBool());
}

TEST_F(InClass, theCameraThatLooksAtTheUserIsMeant)
{
    const struct
    {
        QStringList cameras;
        QString meant;
    } rows[] = {{{u"Built in"_s, u"Webcam"_s}, u"Webcam"_s},
                {{u"Front"_s, u"Camera Rear"_s}, u"Front"_s},
                {{u"Built-in Back Camera"_s, u"Built-in Front Camera"_s}, u"Built-in Front Camera"_s},
                {{u"Built in"_s, u"VIRTUAL_CAMERA"_s, u"Backlit webcam"_s}, u"Backlit webcam"_s},
                {{u"Rear"_s}, u"Rear"_s}};
    for (const auto& row : rows) {
        engine.cameraNames = row.cameras;
        enterAsPresenter();
        EXPECT_EQ(GlobalInfo::getInstance().getVideoDeviceName(), row.meant);
    }
}

TEST_F(InClass, theMicrophoneThatTheDesktopUsesIsTakenAtTheNextTap)
{
    engine.microphoneNames = {u"Headset"_s, u"Built in"_s};
    enterAsPresenter();
    view().acceptor()->accept();
    wait(3s);
    const auto used = [this] {
        return engine.runningMicrophones.size() == 1 ? engine.runningMicrophones[0]->device : QString();
    };
    EXPECT_EQ(used(), "Headset");
    engine.microphoneNames = {u"Built in"_s, u"Headset"_s};
    for (const QString& name : {QString(), u"Built in"_s}) {
        publisher().playPauseAudio();
        wait(3s);
        EXPECT_EQ(used(), name);
    }
}

STORY(InClass, withoutACameraTheVoiceIsSentAndTheClassSeesThatThereIsNone)
{
    engine.cameraNames.clear();
    enterAsPresenter();
    EXPECT_EQ(sent(), "voice");
    publisher().playPauseVideo();
    EXPECT_EQ(program.alert.message(), Texts::bundle().text(u"noCamera"_s));
    wait(3s);
    EXPECT_EQ(sent(), "voice");
}

STORY(InClass, realDevicesOpenOnlyForWhoeverAgrees)
{
    engine.hasRealDevices();
    enterAsPresenter();
    EXPECT_EQ(view().acceptor()->state(), AttendeeControlAcceptor::HasNoControl);
    EXPECT_TRUE(engine.runningCameras.empty());
    EXPECT_TRUE(engine.runningMicrophones.empty());
    view().acceptor()->attendeeDenyControls();
    wait(3s);
    EXPECT_EQ(view().acceptor()->state(), AttendeeControlAcceptor::Closed);
    EXPECT_EQ(sent(), "");

    publisher().playPauseAudio(); // his own switch asks nobody
    wait(3s);
    EXPECT_EQ(sent(), "voice");
    publisher().playPauseVideo();
    wait(3s);
    EXPECT_EQ(sent(), "camera voice");
    EXPECT_EQ(view().acceptor()->state(), AttendeeControlAcceptor::Closed);
}

STORY(InClass, aCameraThatIsGivenWithoutAnOfferAsksToo)
{
    engine.hasRealDevices();
    enterAsAttendee();
    joinPetra();
    insist([&] { return !sent().isEmpty(); },
           [&] {
               petraSays(u"TransferControl"_s);
               EXPECT_TRUE(engine.runningCameras.empty());
               EXPECT_TRUE(engine.runningMicrophones.empty());
               view().acceptor()->accept();
               wait(3s);
           });
    EXPECT_EQ(sent(), "camera voice");
}

STORY(InClass, whatTheUserHasSwitchedOffComesOnOnlyIfHeAgrees)
{
    engine.hasRealDevices();
    enterAsAttendee();
    joinPetra();
    takeOffer();
    ASSERT_EQ(sent(), "camera voice");
    publisher().playPauseVideo();
    publisher().playPauseAudio();
    wait(3s);
    ASSERT_EQ(sent(), "");

    const auto isAsked = [&] { return view().acceptor()->state() == AttendeeControlAcceptor::HasNoControl; };
    insist(isAsked, [&] { petraSays(u"TransferControl"_s); });
    EXPECT_TRUE(engine.runningCameras.empty());
    EXPECT_TRUE(engine.runningMicrophones.empty());
    EXPECT_TRUE(isAsked());
    view().acceptor()->accept();
    wait(3s);
    EXPECT_EQ(sent(), "camera voice");
}

TEST_F(InClass, aSwitchThatIsTappedTwiceInARowAsksNothing)
{
    engine.hasRealDevices();
    enterAsPresenter();
    view().acceptor()->accept();
    wait(3s);
    publisher().playPauseVideo();
    wait(3s);
    for (int tap = 0; tap < 2; ++tap) { // on, and off before the server has answered
        publisher().playPauseVideo();
        outside.time.advance(10ms);
    }
    for (int moment = 0; moment < 300; ++moment) {
        outside.time.advance(10ms);
        ASSERT_TRUE(engine.runningCameras.empty());
        ASSERT_EQ(view().acceptor()->state(), AttendeeControlAcceptor::Closed);
    }
    EXPECT_EQ(sent(), "voice");
}

TEST_F(InClass, whoRefusesAnOfferTellsNothingAboutAQuestionFromBefore)
{
    engine.hasRealDevices();
    enterAsAttendee();
    joinPetra();
    petraSays(u"TransferControl"_s);
    petraSays(u"TakebackControls"_s); // while he is asked
    petraSays(u"RequestVideoControlAccess"_s);
    QStringList told;
    petra.onCall = [&](const QString& method, const ValueList&) { told.append(method); };
    view().acceptor()->attendeeDenyControls();
    wait(3s);
    EXPECT_EQ(told, QStringList{u"AttendeeDeniedVideoControlFS"_s});
}

TEST_F(InClass, whoRefusesACameraStaysHeardAlsoAfterAQuestionThatWasLost)
{
    engine.hasRealDevices();
    enterAsAttendee();
    joinPetra();
    petraSays(u"RequestVideoControlAccess"_s);
    view().acceptor()->acceptAudioOnly();
    wait(3s);
    ASSERT_EQ(sent(), "voice");
    petraSays(u"TransferControl"_s); // of the camera, so he is asked
    ASSERT_NE(view().acceptor()->state(), AttendeeControlAcceptor::Closed);
    loseConnection();
    ASSERT_EQ(sent(), "voice");
    petraSays(u"RequestVideoControlAccess"_s);
    view().acceptor()->attendeeDenyControls();
    wait(3s);
    EXPECT_EQ(sent(), "voice");
}
