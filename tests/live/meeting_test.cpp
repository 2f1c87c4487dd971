#include "session/events.h"
#include "tests/live/inclass.h"

// Who sees and hears whom, with a real class around the windows.

TEST_F(InClass, aPresenterIsSeenAndHeardFromTheStart)
{
    enterAsPresenter();
    ASSERT_EQ(engine.senders.size(), 1);
    EXPECT_EQ(sent(), "camera voice");
    EXPECT_TRUE(video().roster().big()->isOwn());
    EXPECT_TRUE(video().roster().big()->picture());
    EXPECT_TRUE(view().container()->panels.videoContainer.isShown());
}

TEST_F(InClass, somebodyWhoIsGivenACameraTakesTheWindow)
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

TEST_F(InClass, anAttendeeSendsOnlyAfterAgreeing)
{
    enterAsAttendee();
    EXPECT_TRUE(engine.senders.empty());
    EXPECT_TRUE(engine.runningCameras.empty());
    // Petra offers.
    practice::Classmate petra{outside.time, {room.http(), room.connector()}};
    petra.join(room.presenterLink(), u"Petra"_s);
    wait();
    const int own = GlobalInfo::getInstance().UserID;
    const auto offer = [&] {
        petra.call(u"RequestVideoControlAccess"_s, {Record{{u"clientID"_s, own},
                                                           {u"controlType"_s, "video"},
                                                           {u"isTransferControl"_s, "true"},
                                                           {u"audioStatus"_s, "audioUnMuted"},
                                                           {u"videoStatus"_s, "videoStarted"}},
                                                    QString()});
        wait();
    };
    offer();
    EXPECT_TRUE(engine.runningCameras.empty());
    view().acceptor()->attendeeDenyControls();
    wait();
    EXPECT_TRUE(engine.runningCameras.empty());

    offer();
    view().acceptor()->accept();
    wait();
    EXPECT_EQ(sent(), "camera voice");

    petra.call(u"TakebackControls"_s, {Record{{u"clientID"_s, own}, {u"controlType"_s, "video"}}});
    wait();
    EXPECT_EQ(sent(), "");
    EXPECT_TRUE(engine.runningCameras.empty());
    EXPECT_TRUE(engine.runningMicrophones.empty());
    EXPECT_EQ(video().numAllVideos(), 0);
}

TEST_F(InClass, theSwitchesTurnCameraAndMicrophoneOffAndOn)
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
    publisher().closeAllStreams();
    publisher().playPauseVideo();
    wait(3s);
    EXPECT_EQ(sent(), "voice");
}

TEST_F(InClass, everythingComesBackOnceAfterALostConnection)
{
    enterAsPresenter();
    joinBen();
    offerTo(ben.id());
    for (int time = 0; time < 3; ++time) {
        room.dropConnections(room.lesson().plan().presenter);
        wait(15s);
        EXPECT_EQ(engine.players.size(), 1) << time;
        EXPECT_EQ(sent(), "camera voice") << time;
        EXPECT_EQ(video().roster().big()->name(), "Ben") << time;
        EXPECT_EQ(video().numAllVideos(), 2) << time;
    }
    room.dropConnections(room.lesson().plan().presenter);
    ben.leave(); // while nobody can tell us
    wait(15s);
    EXPECT_TRUE(video().roster().big()->isOwn());
    EXPECT_TRUE(engine.players.empty());
    EXPECT_EQ(video().numAllVideos(), 1);
}

TEST_F(InClass, aDeviceThatFailsIsToldOnceAndTheClassGoesOn)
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

TEST_F(InClass, theSecondOfTwoCamerasIsMeant)
{
    engine.cameraNames = {u"Front"_s, u"Desk"_s};
    enterAsPresenter();
    ASSERT_EQ(engine.runningCameras.size(), 1);
    EXPECT_EQ(engine.runningCameras[0]->device, "Desk");
}

TEST_F(InClass, withoutACameraTheVoiceIsSentAndTheClassSeesThatThereIsNone)
{
    engine.cameraNames.clear();
    enterAsPresenter();
    EXPECT_EQ(sent(), "voice");
    publisher().playPauseVideo();
    EXPECT_EQ(program.alert.message(), Texts::bundle().text(u"noCamera"_s));
    wait(3s);
    EXPECT_EQ(sent(), "voice");
}
