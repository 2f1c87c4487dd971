#include "display/painting.h"
#include "practice/server/practiceroom.h"
#include "recording/board/recordedboard.h"
#include "recording/screen/recording.h"
#include "recording/voices/flvcontroller.h"
#include "tests/support/fakeplatform.h"

#include <gtest/gtest.h>
#include <malloc.h>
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

TEST(WholeClass, TakesAsLongAsItTook)
{
    Tablet tablet;
    tablet.open();
    tablet.recording.changeSliderValueHandler(100'000); // four people speak
    while (tablet.recording.isBusy())
        tablet.time.advance(20ms);
    tablet.time.advance(30s);
    EXPECT_NEAR(tablet.recording.currentTime(), 130'000, 100);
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
        std::optional<size_t> picture; // of some: painting takes long
    };
    std::vector<Moment> moments;
    const int pause = int(played.recording.recordingDuration() / 200 / 20 * 2);
    for (;;) {
        played.time.advance(20ms * (random() % pause));
        if (played.recording.state() != Recording::Ready)
            break;
        if (played.recording.isBusy())
            continue;
        moments.push_back({played.recording.currentTime(), played.text(), {}});
        if (moments.size() % 4 == 0)
            moments.back().picture = played.picture();
    }
    EXPECT_GT(moments.size(), 150u);
    std::shuffle(moments.begin(), moments.end(), random);
    for (const Moment& moment : moments) {
        jumped.standAt(moment.time);
        ASSERT_EQ(jumped.text(), moment.text) << moment.time;
        const auto picture = moment.picture ? std::optional(jumped.picture()) : std::nullopt;
        ASSERT_EQ(picture, moment.picture) << moment.time;
    }
}
INSTANTIATE_TEST_SUITE_P(WholeClass, EveryMoment,
                         testing::Values(practice::pastlessons::quiz, practice::pastlessons::triangles));

// Whatever is missing, the class goes on, or it is said at once that it can't be played.
TEST(WholeClass, GoesOnWithoutWhatIsMissing)
{
    const struct
    {
        const char* name;
        int second; // when it would be seen
        bool canPlay;
    } rows[] = {{"session.xml", 0, false},
                {"chat_1.xml", 0, false},
                {"mediaSync.xml", 0, false},
                {"petra_v_1", 0, true},
                {"solutions", 215, true}};
    for (const auto& row : rows) {
        Tablet tablet;
        tablet.room.lose(QString::fromLatin1(row.name));
        tablet.open();
        EXPECT_EQ(tablet.hasFailed, !row.canPlay) << row.name;
        if (!row.canPlay)
            continue;
        tablet.recording.changeSliderValueHandler(1000 * row.second);
        tablet.time.advance(30s);
        EXPECT_GT(tablet.recording.currentTime(), 1000 * (row.second + 15)) << row.name;
    }
}

TEST(WholeClass, OutlivesItsServer)
{
    std::minstd_rand random(4);
    Tablet tablet;
    tablet.open();
    for (int i = 0; i < 6; ++i) {
        tablet.time.advance(1ms * (random() % 15'000));
        tablet.room.closeRecorded();
        tablet.time.advance(1ms * (100 + random() % 15'000));
        EXPECT_FALSE(tablet.recording.isUsable());
        tablet.room.closeRecorded(false);
        tablet.time.advance(5s);
        EXPECT_TRUE(tablet.recording.isUsable());
    }
    const double before = tablet.recording.currentTime();
    tablet.time.advance(10s);
    EXPECT_GT(tablet.recording.currentTime(), before + 5'000);
}

TEST(WholeClass, KeepsTheBoardWithTheVoices)
{
    std::minstd_rand random(9);
    Tablet tablet;
    tablet.open();
    auto* const voices =
        qobject_cast<FlvController*>(tablet.recording.parts()[u"voices"_s].value<QObject*>());
    int compared = 0;
    for (int i = 0; i < 25; ++i) {
        const auto act = random() % 4;
        if (act == 0)
            tablet.recording.changeSliderValueHandler(random() % 250'000);
        else if (act == 1)
            tablet.recording.playPauseClickHandler();
        else if (act == 2)
            tablet.room.closeRecorded(random() % 2 == 0);
        for (int step = 0; step < 30; ++step) {
            tablet.time.advance(100ms);
            const auto heard = voices->container()->timeValue();
            if (!heard || tablet.recording.isBusy())
                continue;
            ASSERT_NEAR(double(heard->count()), tablet.recording.currentTime(), 100);
            ++compared;
        }
    }
    EXPECT_GT(compared, 100);
}

TEST(WholeClass, LeavesNothingBehind)
{
    Tablet tablet;
    std::vector<size_t> memory; // in use after each opening
    for (int i = 0; i < 100; ++i) {
        {
            Recording recording(tablet.platform, makeParts);
            recording.LoadResourses(u"http://127.0.0.1/recordings/"_s + tablet.code, tablet.code);
            tablet.time.advance(2s);
            ASSERT_EQ(recording.state(), Recording::Ready);
        }
        tablet.time.advance(1s);
        memory.push_back(mallinfo2().uordblks);
    }
    EXPECT_LT(memory.back(), memory[50] + (256 << 10));
}

} // namespace
