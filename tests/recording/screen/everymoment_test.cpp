#include "tests/recording/screen/wholeclass.h"

using namespace recording;

namespace {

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
                         testing::Values(practice::pastlessons::quiz, practice::pastlessons::everything));

} // namespace
