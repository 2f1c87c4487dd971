#include "recording/voices/flvcontroller.h"
#include "tests/recording/screen/wholeclass.h"

#include <malloc.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

TEST(WholeClass, takesAsLongAsItTook)
{
    Tablet tablet;
    tablet.open();
    tablet.recording.changeSliderValueHandler(100'000); // four people speak
    while (tablet.recording.isBusy())
        tablet.time.advance(20ms);
    tablet.time.advance(30s);
    EXPECT_NEAR(tablet.recording.currentTime(), 130'000, 100);
}

// Whatever is missing, the class goes on, or it is said at once that it can't be played.
TEST(WholeClass, goesOnWithoutWhatIsMissing)
{
    const struct
    {
        const char* name;
        int second; // when it would be seen
        bool canPlay;
    } rows[] = {{"session.xml", 0, false},
                {"mediaSync.xml", 0, false},
                {"chat_1.xml", 125, true},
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

TEST(WholeClass, outlivesItsServer)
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

TEST(WholeClass, keepsTheBoardWithTheVoices)
{
    std::minstd_rand random(9);
    Tablet tablet;
    tablet.open();
    auto* const voices =
        qobject_cast<FlvController*>(tablet.recording.parts()[u"voices"_s].value<QObject*>());
    int compared = 0;
    for (int i = 0; i < 15; ++i) {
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
    EXPECT_GT(compared, 60);
}

TEST(WholeClass, leavesNothingBehind)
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
