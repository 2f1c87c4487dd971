#include "live/owndevices.h"
#include "live/publishavcom.h"
#include "tests/live/fakeengine.h"
#include "tests/session/testclass.h"

// Ann sends her camera; the test says what was measured and what the class does.
struct Sending : testing::Test, TestClass
{
    Sending()
    {
        connect();
        join({person(8, u"Ben"_s)});
        info.setIsCtrlPubApply(true);
        info.setH264Publish(false);
        info.setLowBandwidthMatrix({0, 0, 0, 0, 0, 0, 0, 0, 0, 20, 44, 0, 0});
        info.setPopInHDMatrix({{256, 144, 60, 15, 100}, {256, 144, 70, 15, 200}, {256, 144, 65, 12, 150}});
        info.setMaxHDMatrix({{640, 360, 75, 15, 236}});
        grant();
    }
    void grant() // camera and voice, as the server does it
    {
        Record control = controls.audioVideoGlobalObj.toRecord();
        for (const auto& [field, value] : {std::pair{"clientID", "7"},
                                           {"audioControl", "true"},
                                           {"videoControl", "true"},
                                           {"audioStatus", "audioUnMuted"},
                                           {"videoStatus", "videoStarted"}})
            control.set(QString::fromLatin1(field), value);
        mainServer().callClient(u"TransferUserControlUFS"_s, {control, "video", "false", "p7_c1_v_-1_5"});
    }
    void measured(double kbps)
    {
        controls.setUpBandwidth(kbps);
        info.setIsUpBwSet(true);
        publisher.checkVideoBandwidth();
    }
    void second(double videoKbps, int dropped = 0)
    {
        sender().counted.videoBytes += quint64(videoKbps * 128);
        sender().counted.sentPictures += 15;
        sender().counted.droppedPictures += dropped;
        controls.raise(session::EachSecond{});
    }
    FakeEngine::Sender& sender() { return *engine.senders.at(0); }
    media::CameraMode mode() const { return engine.runningCameras.at(0)->mode(); }
    int microphoneQuality() const { return engine.runningMicrophones.at(0)->mode().encodeQuality; }
    const FakeEngine::Sender* sent() const { return engine.senders.empty() ? nullptr : engine.senders[0]; }

    FakeEngine engine;
    std::shared_ptr<OwnDevices> devices = std::make_shared<OwnDevices>(engine, services);
    publishAVCom publisher{{services, controls, streamingLayer, nullptr}, engine, devices};
};

TEST_F(Sending, followsTheMeasuredUpload)
{
    const struct
    {
        const char* why;
        double upload;
        int quality, bandwidth, voice;
    } rows[] = {
        {"too little for the tables", 105, 80, 0, 10},
        {"the last row that fits, not the best", 300, 65, 0, 10},
        {"one row", 165, 60, 0, 10},
        {"none fits: as it is", 140, 60, 0, 10},
        {"voice of a bad line", 35, 80, 0, 3},
        {"between two rows: as it is", 35.005, 80, 0, 3},
        {"a little more", 70.01, 80, 0, 10},
    };
    for (const auto& row : rows) {
        measured(row.upload);
        EXPECT_EQ(mode().quality, row.quality) << row.why;
        EXPECT_EQ(mode().bandwidth, row.bandwidth) << row.why;
        EXPECT_EQ(microphoneQuality(), row.voice) << row.why;
    }
}

TEST_F(Sending, tellsTheClassWhatItsLineCarriesOnceItIsMeasured)
{
    time.advance(2s); // the record is open
    controls.setUpBandwidth(443);
    info.setIsUpBwSet(true);
    streamingServer().callClient(u"onBWDone"_s, {418});
    const auto figures = media.objects.open(u"fsoUpBwInfo"_s);
    time.advance(1s);
    EXPECT_EQ(figures->value(u"7"_s).toText(), u"²150²12²0²418²443²"_s);
}

TEST_F(Sending, holdsARateOnceQualityHasCostTooMuch)
{
    figures.isReady = true;
    measured(300);
    for (int i = 0; i < 5; ++i)
        second(250); // the mean of five seconds rises above 200 in the last one
    for (int i = 0; i < 18; ++i)
        second(250);
    EXPECT_EQ(mode().bandwidth, 0);
    second(250);
    EXPECT_EQ(mode().bandwidth, 130 * 128);
    EXPECT_EQ(mode().quality, 0);
    measured(300);
    EXPECT_EQ(mode().bandwidth, 150 * 128);
    EXPECT_EQ(mode().quality, 65);

    controls.bwInUse = 119;
    controls.raise(session::UpgradeVid{});
    EXPECT_EQ(mode().bandwidth, 119 * 128);
    controls.bwInUse = 120;
    controls.raise(session::UpgradeVid{});
    EXPECT_EQ(mode().bandwidth, 0);
    EXPECT_EQ(mode().quality, 80);
    controls.bwInUse = 0; // the worst line of all is not free to send what it likes
    controls.raise(session::DegradeVid{});
    EXPECT_EQ(mode().bandwidth, 1);
}

TEST_F(Sending, tellsTheOthersEachSecondWhatLeaves)
{
    second(100);
    EXPECT_FALSE(streamingServer().lastCall(u"StreamControlInformation"_s)); // nothing measured yet
    figures.isReady = true;
    for (int i = 0; i < 5; ++i)
        second(100, 2);
    const auto* told = streamingServer().lastCall(u"StreamControlInformation"_s);
    ASSERT_TRUE(told);
    EXPECT_EQ(told->arguments[0].describe(), Value(Record{{u"userID"_s, "7"},
                                                          {u"userType"_s, ""},
                                                          {u"audioControl"_s, "1"},
                                                          {u"videoControl"_s, "1"},
                                                          {u"pMaxB"_s, "100"},
                                                          {u"df"_s, 2},
                                                          {u"streamType"_s, "v"}})
                                                 .describe());
}

TEST_F(Sending, asksForLessWhenItDropsPicturesAgainAndAgain)
{
    figures.isReady = true;
    for (int i = 0; i < 4; ++i)
        second(100, 3);
    second(100, 2);
    for (int i = 0; i < 4; ++i)
        second(100, 3);
    EXPECT_FALSE(mainServer().lastCall(u"controlPublisher"_s));
    second(100, 3);
    const auto* asked = mainServer().lastCall(u"controlPublisher"_s);
    ASSERT_TRUE(asked);
    EXPECT_EQ(asked->arguments[0].toNumber(), 100);
    EXPECT_EQ(asked->arguments[1].toRecord().text(u"type"), "11");
    EXPECT_EQ(controls.getUpBandwidth(), 100);
}

TEST_F(Sending, takesALineThatStallsForNoSlowOne)
{
    figures.isReady = true;
    controls.setUpBandwidth(1500);
    for (int i = 0; i < 8; ++i) { // the voice waits, and pictures are left out
        sender().counted.waitingBytes += 20 * 128;
        second(20, 15);
    }
    sender().counted.waitingBytes = 0;
    second(120, 15);
    for (int i = 0; i < 8; ++i)
        second(120);
    EXPECT_FALSE(mainServer().lastCall(u"controlPublisher"_s));
    EXPECT_EQ(controls.getUpBandwidth(), 1500);
}

TEST_F(Sending, findsOutWhatALineCarriesThatTakesItsShareNowAndThen)
{
    figures.isReady = true;
    controls.setUpBandwidth(1500);
    for (int i = 0; i < 10; ++i) {
        const bool moves = i == 8;
        sender().counted.waitingBytes = moves ? 0 : sender().counted.waitingBytes + 20 * 128;
        second(moves ? 300 : 20, moves ? 0 : 15);
    }
    EXPECT_EQ(controls.getUpBandwidth(), (8 * 20 + 300) / 9.);
}

TEST_F(Sending, takesNothingForCarriedThatWentWithItsStream)
{
    figures.isReady = true;
    controls.setUpBandwidth(1500);
    const auto standsStill = [this] {
        sender().counted.waitingBytes += 100 * 128;
        second(100, 15);
    };
    for (int i = 0; i < 8; ++i)
        standsStill();
    Record control = controls.audioVideoGlobalObj.toRecord();
    mainServer().callClient(u"TransferUserControlUFS"_s, {control, "video", "false", "p7_c1_v_-1_6"});
    second(0);
    second(90);
    standsStill();
    EXPECT_EQ(controls.getUpBandwidth(), 9);
}

// As when a large video ends: the others take the size of a picture from the beginning of its stream.
TEST_F(Sending, asksForANewStreamWithoutSayingThatItsUserHasSwitchedSomething)
{
    const auto asked = [this] {
        return mainServer().lastCall(u"TransferControl"_s)->arguments[0].toRecord();
    };
    publisher.playPauseVideo();
    publisher.playPauseVideo();
    EXPECT_TRUE(asked().flag(u"isVideoStatusSet"));
    mainServer().callClient(u"TransferUserControlUFS"_s, {asked().copy(), "video", "false", "p7_c1_v_-1_6"});
    sender().onStatus(u"NetStream.Record.Start"_s);
    mainServer().calls.clear();
    publisher.videoCntrRestoredHandler();
    ASSERT_TRUE(mainServer().lastCall(u"TransferControl"_s));
    EXPECT_FALSE(asked().flag(u"isVideoStatusSet") || asked().flag(u"isAudioStatusSet"));
}

TEST_F(Sending, takesALargerPictureWhileItFillsTheOthersScreens)
{
    measured(300);
    EXPECT_EQ(mode().size, QSize(256, 192));
    info.setIsVideoCntrMaximized(true);
    const auto write = [&](const QString& action, const QString& user, const QString& group) {
        info.setVideoSizeResult({{u"9_1"_s, u"²²%1²%2²%3"_s.arg(action, user, group)}});
        info.setVideoSizeChangeList({"10_1", "9_1"}); // the names count as text
        publisher.videoSizeFSOEventHandler();
    };
    write(u"add"_s, u"7"_s, u"5"_s); // of another group
    EXPECT_EQ(mode().size, QSize(256, 192));
    write(u"add"_s, u"7"_s, u"-1"_s);
    EXPECT_EQ(mode().size, QSize(640, 480));
    EXPECT_EQ(mode().quality, 75);
    write(u"add"_s, u"8"_s, u"-1"_s);
    time.advance(699ms);
    EXPECT_EQ(mode().size, QSize(640, 480));
    time.advance(1ms);
    EXPECT_EQ(mode().size, QSize(256, 192));
}

TEST_F(Sending, writesDownEachMinuteHowItWent)
{
    figures.isReady = true;
    for (int i = 0; i < 60; ++i)
        second(100, 1);
    controls.raise(session::EachMinute{});
    EXPECT_EQ(figures.pubStreamInfo, "p7_v_5,768000,0,60,80,0,15,16,50,0,0");
    EXPECT_EQ(figures.componentCount, 1);
}

TEST_F(Sending, setsACameraAnewThatGivesNoPicture)
{
    FakeEngine::Camera& camera = *engine.runningCameras.at(0);
    camera.now = media::DeviceState::Stalled;
    camera.used.framesPerSecond = 1;
    for (int i = 0; i < 3; ++i)
        second(0);
    EXPECT_EQ(mode().framesPerSecond, 1);
    second(0);
    EXPECT_EQ(mode().framesPerSecond, 15); // another one
}
