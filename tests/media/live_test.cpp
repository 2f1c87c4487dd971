// Somebody speaks into a camera; somebody else sees and hears it, each on a clock of their own.

#include "handstream.h"
#include "media/engine.h"
#include "media/picture.h"
#include "media/standins.h"
#include "tests/support/fakeplatform.h"

#include <ctime>
#include <deque>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace media;

namespace {

struct Person
{
    ManualScheduler time;
    StandIns hardware{time};
    FakeHttp http{time};
    std::unique_ptr<Engine> engine = makeEngine(time, http, hardware);
    HandStream* stream = nullptr;
};

class LiveTest : public testing::Test
{
protected:
    LiveTest()
    {
        ann.stream->onSent = [this](const auto& message) {
            if (!isLost || !isLost(message))
                onTheWay.push_back({ben.time.now() + delay(), message});
        };
        sender->attach(camera.get());
        sender->attach(microphone.get());
        sender->publish(u"ann"_s);
        ann.stream->answer("NetStream.Publish.Start");
        ben.hardware.onHeard = [this](const Block& block) { hear(block); };
        player->play(u"ann"_s, true);
    }

    // Ann's clock runs faster by `gain` ms in each second.
    void run(std::chrono::seconds length, int gain = 0)
    {
        for (int second = 0; second < length.count(); ++second) {
            for (int step = 0; step < 200; ++step) {
                ann.time.advance(step == 0 ? Scheduler::Duration(5 + gain) : 5ms);
                ben.time.advance(5ms);
                while (!onTheWay.empty() && onTheWay.front().due <= ben.time.now()) {
                    const auto message = std::move(onTheWay.front().message);
                    onTheWay.pop_front();
                    ben.stream->onMedia(message);
                }
            }
        }
    }
    // A note begins with each of Ann's seconds.
    void hear(const Block& block)
    {
        const bool isLoud = loudness({&block[0].left, 2 * blockSize}) > 10;
        if (isLoud && ++loudBlocks == 1 && isQuiet) {
            const int now = int(ann.time.now().count());
            soundDelay = now % 1000;
            if (const auto seen = StandIns::readTime(player->picture().image()))
                pictureAhead = qint16(*seen - (now - soundDelay));
        }
        if (!isLoud && loudBlocks > 0) {
            noteLengths.push_back(loudBlocks * 20);
            loudBlocks = 0;
        }
        isQuiet = !isLoud;
    }

    struct OnTheWay
    {
        Scheduler::Duration due;
        rtmp::MediaMessage message;
    };
    std::function<Scheduler::Duration()> delay = [] { return 0ms; };
    std::function<bool(const rtmp::MediaMessage&)> isLost;
    std::deque<OnTheWay> onTheWay;
    Person ann, ben;
    std::unique_ptr<Camera> camera = ann.engine->openCamera(ann.engine->cameras().front(), {{160, 120}});
    std::unique_ptr<Microphone> microphone =
        ann.engine->openMicrophone(ann.engine->microphones().front(), {.suppressEcho = false});
    std::unique_ptr<Sender> sender = ann.engine->sender(std::make_unique<HandStream>(ann.stream));
    std::unique_ptr<Player> player = ben.engine->player(std::make_unique<HandStream>(ben.stream));

    int loudBlocks = 0;
    bool isQuiet = true;
    int soundDelay = 9999;   // of the last note, from the microphone to the ear
    int pictureAhead = 9999; // of it, at that moment
    std::vector<int> noteLengths;
};

} // namespace

TEST_F(LiveTest, staysCloseToSomebodyWhoseClockIsFast)
{
    run(5s);
    EXPECT_LE(soundDelay, 130);
    EXPECT_LE(std::abs(pictureAhead), 80);
    for (int minute = 1; minute <= 10; ++minute) {
        run(60s, 1);
        EXPECT_LE(soundDelay, 130) << "after " << minute << " min";
        EXPECT_LE(std::abs(pictureAhead), 80) << "after " << minute << " min";
    }
    EXPECT_EQ(player->statistics().droppedPictures, 0U);
}

TEST_F(LiveTest, getsOverAnUnsteadyNetworkWithoutGaps)
{
    int count = 0;
    delay = [&] {
        return Scheduler::Duration(++count % 40 == 0 ? 120 : 10);
    }; // all behind a late one wait too
    run(10s);
    noteLengths.clear();
    run(10s);
    for (const int length : noteLengths)
        EXPECT_NEAR(length, 400, 40);
    EXPECT_EQ(noteLengths.size(), 10U);
    delay = [] { return 0ms; };
    run(30s);
    EXPECT_LE(soundDelay, 130) << "comes closer again when the network is steady";
}

TEST_F(LiveTest, showsWhatIsNowAfterALongPauseOfTheNetwork)
{
    run(2s);
    const auto stand = ben.time.now() + 5s;
    delay = [&] { return std::max(stand - ben.time.now(), Scheduler::Duration(0)); };
    run(7s);
    EXPECT_LE(soundDelay, 200);
    EXPECT_LE(std::abs(pictureAhead), 80);
}

TEST_F(LiveTest, isHeldBackOnlyByWhatTheLineHasNotKeptAlready)
{
    Scheduler::Duration goesOn{0};
    delay = [&] { return std::max(goesOn - ben.time.now(), Scheduler::Duration(0)); };
    bool isSilent = false;
    isLost = [&](const rtmp::MediaMessage& message) {
        return isSilent && message.kind == rtmp::MediaMessage::Audio;
    };
    const struct
    {
        const char* what;
        Scheduler::Duration lineStands;
        bool isSilent;
        int delay;
    } rows[] = {{"the line stands still", 600ms, false, 650}, {"nobody speaks", 0ms, true, 350}};
    for (const auto& row : rows) {
        run(30s);
        goesOn = ben.time.now() + 300ms; // so late a voice may come from now on
        run(5s);
        goesOn = ben.time.now() + row.lineStands;
        isSilent = row.isSilent;
        run(1s);
        isSilent = false;
        run(2s);
        EXPECT_NEAR(soundDelay, row.delay, 50) << row.what;
    }
}

// Who has the microphone can send what he likes.
TEST_F(LiveTest, takesLittleTimeForSoundThatNobodyCouldSpeak)
{
    const auto flood = [](int count, const std::function<QByteArray(int)>& payload) {
        std::vector<rtmp::MediaMessage> messages;
        for (int i = 0; i < count; ++i)
            messages.push_back({rtmp::MediaMessage::Audio, quint32(i / 8), payload(i)});
        return messages;
    };
    const struct
    {
        const char* what;
        std::vector<rtmp::MediaMessage> messages; // of a second
    } rows[] = {{"always another form",
                 flood(8000, [](int i) { return QByteArray(1, char(0x30 | i % 4 << 2)) + "xx"; })},
                {"much in little", flood(20, [](int) { return '\x52' + QByteArray(1 << 18, '\x11'); })},
                {"long silence", flood(8000, [](int) { return '\xb2' + QByteArray(500, '\0'); })}};
    for (const auto& row : rows) {
        run(2s);
        const std::clock_t begin = std::clock();
        for (const auto& message : row.messages)
            ben.stream->onMedia(message);
        ben.time.advance(1s);
        EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, 0.5) << row.what;
    }
}

TEST_F(LiveTest, goesOnWithWhatIsLeftOfSoundAndPicture)
{
    const auto seen = [this] {
        const auto time = StandIns::readTime(player->picture().image());
        return time ? int(ann.time.now().count()) - *time : -1;
    };
    run(2s);
    sender->attach(static_cast<Microphone*>(nullptr));
    run(3s);
    EXPECT_NEAR(seen(), 50, 50);
    sender->attach(microphone.get());
    sender->attach(static_cast<Camera*>(nullptr));
    run(3s);
    EXPECT_LE(soundDelay, 130);
    sender->attach(camera.get());
    run(2s);
    EXPECT_NEAR(seen(), 70, 70);
}
