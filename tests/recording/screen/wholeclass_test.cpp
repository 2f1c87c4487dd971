#include "display/painting.h"
#include "practice/server/practiceroom.h"
#include "recording/board/recordedboard.h"
#include "recording/screen/recording.h"
#include "tests/support/fakeplatform.h"

#include <gtest/gtest.h>
#include <random>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

// A past class of the practice classroom, with everything that plays in it.
struct Tablet
{
    explicit Tablet(const practice::PastLesson& past = practice::pastlessons::triangles())
        : code(room.addPastClass(past).plan().code)
    {
        recording.loader().on<OtherFileMissing>(life, [this] { hasFailed = true; });
        recording.loader().on<MainFileMissing>(life, [this] { hasFailed = true; });
    }
    void open()
    {
        recording.LoadResourses(u"http://127.0.0.1/recordings/"_s + code, code);
        time.advance(1s);
    }
    // A moment stands still, with everything that belongs to it.
    void standAt(double moment)
    {
        recording.changeSliderValueHandler(moment);
        if (recording.isPlaying())
            recording.playPauseClickHandler();
        for (int i = 0; i < 100 && recording.isBusy(); ++i)
            time.advance(100ms);
        ASSERT_FALSE(recording.isBusy()) << moment;
        ASSERT_EQ(recording.currentTime(), moment);
    }

    std::string text() const { return recording.describe().toStdString(); }
    size_t picture() const
    {
        const auto* board = qobject_cast<RecordedBoard*>(recording.parts()[u"board"_s].value<QObject*>());
        const QImage image = display::toImage(*board->canvas().root);
        return qHashBits(image.constBits(), size_t(image.sizeInBytes()));
    }

    ManualScheduler time;
    practice::PracticeRoom room{time};
    FakeStores stores;
    FakeDevice device;
    FakeSystem system;
    Settings settings;
    media::StandIns hardware{time};
    std::unique_ptr<media::Engine> media = media::makeEngine(time, room.http(), hardware);
    Platform platform{time,
                      room.http(),
                      stores,
                      device,
                      system,
                      settings,
                      [this] { return rtmp::makeConnection(time, room.connector()); },
                      *media};
    QString code;
    bool hasFailed = false;
    Recording recording{platform, makeParts};
    Lifetime life;
};

TEST(WholeClass, PlaysToItsEnd)
{
    Tablet tablet;
    tablet.open();
    ASSERT_EQ(tablet.recording.state(), Recording::Ready);
    const auto begin = tablet.time.now();
    while (tablet.recording.state() != Recording::Over && tablet.time.now() - begin < 10min)
        tablet.time.advance(1s);
    const double length = tablet.recording.recordingDuration();
    EXPECT_EQ(tablet.recording.currentTime(), length);
    EXPECT_NEAR(double((tablet.time.now() - begin).count()), length, 10'000); // and what had to load
}

class EveryMoment : public testing::TestWithParam<practice::PastLesson (*)()>
{};

TEST_P(EveryMoment, LooksTheSameAfterAJump)
{
    std::minstd_rand random(11);
    Tablet played(GetParam()()), jumped(GetParam()());
    played.open();
    jumped.open();
    struct Moment
    {
        double time;
        std::string text;
        size_t picture;
    };
    std::vector<Moment> moments;
    const int pause = int(played.recording.recordingDuration() / 200 / 20 * 2);
    while (played.recording.state() == Recording::Ready && moments.size() < 200) {
        played.time.advance(20ms * (random() % pause));
        if (!played.recording.isBusy())
            moments.push_back({played.recording.currentTime(), played.text(), played.picture()});
    }
    EXPECT_GT(moments.size(), 150u);
    std::shuffle(moments.begin(), moments.end(), random);
    for (const Moment& moment : moments) {
        jumped.standAt(moment.time);
        ASSERT_EQ(jumped.text(), moment.text) << moment.time;
        ASSERT_EQ(jumped.picture(), moment.picture) << moment.time;
    }
}
INSTANTIATE_TEST_SUITE_P(WholeClass, EveryMoment, testing::Values(practice::pastlessons::quiz));

} // namespace
