#include "frame/litewindowbox.h"
#include "live/livevideocontainer.h"
#include "live/makelive.h"
#include "live/owndevices.h"
#include "session/events.h"
#include "session/findingbandwidth.h"
#include "session/timercontainer.h"
#include "tests/classroom/practicevisit.h"
#include "tests/session/classclient.h"

// Petra's whole client sends her camera and her voice; Ann's window shows them. Each has a line of her own.
struct NarrowLine : AtThePracticeClassroom
{
    explicit NarrowLine(Scheduler::Duration delay = 20ms)
        : petrasLine(outside.time, delay), annsLine(outside.time, delay)
    {
        for (auto* line : {&petrasLine, &annsLine})
            line->onAccept = [this](auto transport) { room.accept(std::move(transport)); };
        platform.connections = [this] { return rtmp::makeConnection(outside.time, petrasLine.connector()); };
        enter(room.presenterLink(), windows);
        ben.join(room.attendeeLink(), u"Ben"_s); // for so few people Petra would send as little as Ann wants
        cem.join(room.attendeeLink(), u"Cem"_s);
        enterAsAnn();
    }
    ~NarrowLine() override { program.view.reset(); }

    void enterAsAnn()
    {
        ann.time.advance(outside.time.now());
        ann.platform.connections = [this] {
            return rtmp::makeConnection(outside.time, annsLine.connector());
        };
        ann.hardware.onHeard = [this](const media::Block& block) { hear(block); };
        ann.prepare({{u"sessionID"_s, room.lesson().plan().code},
                     {u"userName"_s, "Ann"},
                     {u"userType"_s, "a"},
                     {u"userStaticID"_s, "none"}});
        ann.info.SFMSIP = u"stream.test"_s;
        ann.info.setIsCtrlPubApply(true);
        ann.openMain(u"main.test"_s);
        ann.openStreaming();
        run(1s);
        ann.controls.findingBandwidth = std::make_shared<FindingBandwidth>(ann.services, ann.controls);
        clock.startTimeDisplay(0, 3600);
        window.classBegan();
        ann.controls.ReceiveStreams(ann.info.UserID, false);
        run(16s);
    }
    void run(Scheduler::Duration length)
    {
        for (int step = 0; step < length.count() / 10; ++step) {
            outside.time.advance(10ms);
            ann.time.advance(10ms);
        }
    }
    // Petra's voice is a note of 400 ms in each second.
    void hear(const media::Block& block)
    {
        if (media::loudness({&block[0].left, 2 * media::blockSize}) > 10)
            note += 20;
        else if (const int length = std::exchange(note, 0))
            gaps += std::abs(length - 410) > 30;
        else
            return;
        notes += note == 20;
    }

    // A voice may be torn once, until the line has shown how slow it is.
    void narrow(rtmp::MemoryWire& line, double kbps)
    {
        line.narrow(kbps * 128);
        EXPECT_LE(watch(5s).gaps, 2);
    }

    struct Received
    {
        double pictures; // a second
        int gaps;        // in the voice
        int late;        // ms, the last picture
    };
    Received watch(std::chrono::seconds length)
    {
        const auto shown = [this] { return petra().myNs->counters().pictures; };
        const double before = shown();
        notes = gaps = 0;
        run(length);
        const auto seen = media::StandIns::readTime(petra().picture()->image());
        return {(shown() - before) / double(length.count()),
                std::max(gaps, std::abs(notes - int(length.count()))),
                int(quint16(outside.time.now().count() - seen.value_or(0)))};
    }
    void tap(void (IPublisher::*what)()) { (*view().container()->panels.pbCom.*what)(); }
    VideoReceivingContainer& petra() { return *window.roster().big(); }

    rtmp::MemoryWire petrasLine, annsLine;
    ClassroomWindows windows = withLiveWindows({}, *outside.engine);
    practice::Classmate cem{outside.time, {room.http(), room.connector()}};

    ClassClient ann{ClassClient::Who::SomebodyElse};
    TimerContainer clock{ann.services, ann.controls};
    LiteWindowBox frame{ann.time};
    LiveVideoContainer window{{ann.services, ann.controls, ann.streamingLayer, &frame},
                              *ann.engine,
                              std::make_shared<OwnDevices>(*ann.engine, ann.services)};
    int note = 0; // ms, the one that is heard
    int notes = 0, gaps = 0;
};

TEST_F(NarrowLine, ofAReceiverKeepsTheVoiceAndGivesUpThePicture)
{
    Received now = watch(5s);
    EXPECT_NEAR(now.pictures, 15, 1);
    EXPECT_EQ(now.gaps, 0);

    narrow(annsLine, 200); // it just fits
    now = watch(10s);
    EXPECT_NEAR(now.pictures, 15, 1);
    EXPECT_LT(now.late, 400);
    EXPECT_EQ(now.gaps, 0);

    narrow(annsLine, 60);
    now = watch(20s);
    EXPECT_NEAR(now.pictures, 2, 1);
    EXPECT_EQ(now.gaps, 0);
    now = watch(25s);
    EXPECT_EQ(now.gaps, 0);
    EXPECT_TRUE(petra().isPaused());
    now = watch(5s);
    EXPECT_EQ(now.pictures, 0);
    EXPECT_EQ(now.gaps, 0);

    annsLine.narrow(0);
    now = watch(180s);
    EXPECT_FALSE(petra().isPaused());
    now = watch(5s);
    EXPECT_NEAR(now.pictures, 15, 1);
    EXPECT_EQ(now.gaps, 0);
}

// They leave so little that no picture would ever come to its end.
TEST_F(NarrowLine, thatTwoVoicesFillCarriesASmallerPictureOrNone)
{
    ben.offers = practice::Classmate::Offers::Accept;
    ControlsLayer::getInstance().requestVideoControlAccessFromAttendee(
        Record{{u"clientID"_s, ben.id()},
               {u"controlType"_s, "video"},
               {u"isTransferControl"_s, "true"},
               {u"audioStatus"_s, "audioUnMuted"},
               {u"videoStatus"_s, "videoStarted"}});
    run(10s);
    annsLine.narrow(80 * 128);
    run(15s);
    EXPECT_GT(watch(10s).pictures, 1);
    run(30s);
    EXPECT_TRUE(petra().isPaused());
}

TEST_F(NarrowLine, ofASenderGetsASmallerPicture)
{
    narrow(petrasLine, 60);
    run(5s);
    const Received now = watch(10s);
    EXPECT_EQ(now.gaps, 0);
    EXPECT_GT(now.pictures, 8);
    EXPECT_LT(now.late, 2000);
    EXPECT_FALSE(petra().isPaused());
}

TEST_F(NarrowLine, ofASenderIsForgottenOnceItIsWide)
{
    petrasLine.narrow(40 * 128);
    run(30s);
    petrasLine.narrow(0);
    run(300s);
    EXPECT_NEAR(watch(5s).pictures, 15, 1);
}

// Then the upload is measured anew, over the same line.
TEST_F(NarrowLine, ofASenderIsToldFromAGoodOneAfterALoss)
{
    ControlsLayer& controls = ControlsLayer::getInstance();
    const Lifetime life;
    double lowered = 0;
    controls.on<session::DegradeVid>(life, [&](const auto&) { lowered = controls.bwInUse; });
    const auto comeBack = [&](double kbps) {
        petrasLine.narrow(1);
        run(8s);
        petrasLine.drop();
        petrasLine.narrow(kbps * 128);
        run(20s);
    };
    comeBack(1000);
    EXPECT_EQ(lowered, 0);
    comeBack(60);
    EXPECT_NEAR(lowered, 27, 3);
}

// Each switch begins a new stream, whose key frames delay the voice.
TEST_F(NarrowLine, ofASenderTearsNoVoiceThatIsHeardAgain)
{
    const auto switchVoice = [this](Scheduler::Duration listen) {
        tap(&IPublisher::playPauseAudio);
        run(3s);
        tap(&IPublisher::playPauseAudio);
        gaps = 0;
        run(listen);
    };
    const int usuallyLate = watch(1s).late;
    run(1500ms - outside.time.now() % 1000); // between two notes

    petrasLine.narrow(100 * 128, 16 << 10);
    run(30s);
    for (int i = 0; i < 3; ++i) {
        switchVoice(9s);
        EXPECT_EQ(gaps, 0) << "switch " << i;
    }
    petrasLine.narrow(0);
    run(30s);
    switchVoice(2s);
    EXPECT_LT(watch(1s).late, usuallyLate + 120) << "on a line that is wide again";
}

// Where no server gives a newcomer the last key frame. Each switch begins a new stream.
struct DistantLine : NarrowLine, testing::WithParamInterface<Scheduler::Duration>
{
    DistantLine() : NarrowLine(GetParam())
    {
        room.school().habits.take(practice::Habit::picturesFromTheNextKeyFrame);
    }

    // What Ann sees of Petra stands still for so long at most.
    Scheduler::Duration longestStop(void (IPublisher::*what)())
    {
        const auto seen = [this] { return media::StandIns::readTime(petra().picture()->image()); };
        tap(what);
        Scheduler::Duration stands{0}, longest{0};
        auto last = seen();
        for (int step = 0; step < 600; ++step) {
            run(10ms);
            const auto now = seen();
            stands = now == std::exchange(last, now) ? stands + 10ms : 0ms;
            longest = std::max(longest, stands);
        }
        return longest;
    }
};

TEST_P(DistantLine, showsSomebodySoonAfterEachSwitch)
{
    const auto most = GetParam() <= 60ms ? 1200ms : 2500ms;
    EXPECT_LT(longestStop(&IPublisher::playPauseAudio), most) << "muted";
    EXPECT_LT(longestStop(&IPublisher::playPauseAudio), most) << "heard again";
    tap(&IPublisher::playPauseVideo);
    run(3s);
    EXPECT_LT(longestStop(&IPublisher::playPauseVideo), most) << "seen again";
}

INSTANTIATE_TEST_SUITE_P(, DistantLine, testing::Values(0ms, 20ms, 60ms, 150ms));
