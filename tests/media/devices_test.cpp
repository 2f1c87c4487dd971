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

TEST_F(DevicesTest, withoutDevicesThereIsNothingToOpen)
{
    hardware.hasDevices = false;
    EXPECT_TRUE(engine->cameras().isEmpty());
    EXPECT_FALSE(engine->openCamera(u"Practice camera"_s, {}));
    EXPECT_FALSE(engine->openMicrophone(u"Practice microphone"_s, {}));
}
