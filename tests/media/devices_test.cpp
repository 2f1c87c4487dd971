#include "handstream.h"
#include "media/engine.h"
#include "media/picture.h"
#include "media/standins.h"
#include "tests/support/fakeplatform.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace media;

namespace {

class DevicesTest : public testing::Test
{
protected:
    ManualScheduler time;
    StandIns hardware{time};
    FakeHttp http{time};
    std::unique_ptr<Engine> engine = makeEngine(time, http, hardware);
};

} // namespace

TEST_F(DevicesTest, aCameraKeepsToItsMode)
{
    const auto camera =
        engine->openCamera(engine->cameras().front(), {.size = {640, 480}, .framesPerSecond = 15});
    ASSERT_TRUE(camera);
    time.advance(2s);
    EXPECT_EQ(camera->picture().size(), QSize(640, 480));
    EXPECT_NEAR(camera->currentFramesPerSecond(), 15, 1);
    const auto shown = StandIns::readTime(camera->picture().image());
    ASSERT_TRUE(shown);
    EXPECT_NEAR(*shown, 2000, 70);

    camera->setMode({.size = {256, 144}, .framesPerSecond = 8}); // another shape: cut, not squeezed
    time.advance(2s);
    EXPECT_EQ(camera->picture().size(), QSize(256, 144));
    EXPECT_NEAR(camera->currentFramesPerSecond(), 8, 1);
    EXPECT_TRUE(StandIns::readTime(camera->picture().image()));
}

TEST_F(DevicesTest, aSenderKeepsToTheBandwidthWithoutDroppingPictures)
{
    HandStream* stream = nullptr;
    const auto camera = engine->openCamera(engine->cameras().front(), {.bandwidth = 20'000, .quality = 0});
    const auto sender = engine->sender(std::make_unique<HandStream>(stream));
    qint64 bytes = 0;
    stream->onSent = [&](const rtmp::MediaMessage& message) { bytes += message.payload.size(); };
    sender->attach(camera.get());
    sender->publish(u"ann"_s);
    stream->answer("NetStream.Publish.Start");
    time.advance(5s);
    bytes = 0;
    time.advance(10s);
    EXPECT_LE(bytes, 220'000);
    EXPECT_GE(sender->statistics().sentPictures, 220U);
    EXPECT_EQ(sender->statistics().droppedPictures, 0U);

    stream->waitingBytes = 100'000; // a line that stays full: what more is sent would only come late
    time.advance(600ms);
    bytes = 0;
    time.advance(1s);
    EXPECT_EQ(bytes, 0);
}

TEST_F(DevicesTest, aSenderBeginsWithWhatTheServerSaysFirst)
{
    const auto camera = engine->openCamera(engine->cameras().front(), {});
    for (const char* answer : {"NetStream.Publish.Start", "NetStream.Record.Start"}) {
        HandStream* stream = nullptr;
        const auto sender = engine->sender(std::make_unique<HandStream>(stream));
        sender->attach(camera.get());
        sender->publish(u"ann"_s);
        time.advance(1s);
        EXPECT_EQ(sender->statistics().sentPictures, 0U);
        stream->answer(answer);
        time.advance(1s);
        EXPECT_GT(sender->statistics().sentPictures, 0U) << answer;
    }
}

// Nobody sees anything before a key frame, and on a narrow line each takes the place of many pictures.
TEST_F(DevicesTest, aSenderIsSeenSoonByWhoeverComes)
{
    const auto keyFrames = [this](int bandwidth, quint64 waitingBytes) {
        const auto camera = engine->openCamera(engine->cameras().front(),
                                               {.size = {256, 144}, .bandwidth = bandwidth, .quality = 0});
        HandStream* stream = nullptr;
        const auto sender = engine->sender(std::make_unique<HandStream>(stream));
        std::vector<double> times;
        stream->onSent = [&](const rtmp::MediaMessage& message) {
            if (message.payload[0] >> 4 == 1)
                times.push_back(message.timestamp / 1000.);
        };
        sender->attach(camera.get());
        sender->publish(u"ann"_s);
        stream->answer("NetStream.Publish.Start");
        stream->waitingBytes = waitingBytes;
        time.advance(1s);
        stream->waitingBytes = 0;
        time.advance(19s);
        return times;
    };
    const auto usual = keyFrames(20'000, 0);
    ASSERT_GE(usual.size(), 4);
    EXPECT_NEAR(usual[1], 0.4, 0.1) << "for who is near";
    EXPECT_NEAR(usual[2], 0.9, 0.1) << "for who is far away";
    EXPECT_NEAR(usual[3] - usual[2], 3.2, 0.1);
    EXPECT_GT(keyFrames(20'000, 100'000).at(1), 3) << "the first one is still on its way";
    const auto few = keyFrames(400, 0);
    for (size_t i = 1; i < few.size(); ++i)
        EXPECT_LT(few[i] - few[i - 1], 8) << "few pictures are sent";
    EXPECT_GT(few.size(), 2);
}

TEST_F(DevicesTest, withoutDevicesThereIsNothingToOpen)
{
    hardware.hasDevices = false;
    EXPECT_TRUE(engine->cameras().isEmpty());
    EXPECT_FALSE(engine->openCamera(u"Practice camera"_s, {}));
    EXPECT_FALSE(engine->openMicrophone(u"Practice microphone"_s, {}));
}
