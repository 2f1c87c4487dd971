#include "practice/archive/diary.h"
#include "practice/archive/people.h"
#include "tests/recording/screen/wholeclass.h"
#include "tests/support/otherhabits.h"

using namespace recording;

namespace {

practice::PastLesson lateSpeaker()
{
    return {QStringLiteral("Late"), 60s, [](const QString& web) {
                practice::Diary diary(web);
                diary.openBoard(QStringLiteral("Board"), QStringLiteral("b"));
                diary.speak(practice::petra, 13s, 60s);
                return diary.finish(60s);
            }};
}

// What a network does to somebody who looks at a past class, in turn.
void trouble(Tablet& tablet, size_t turn, double elsewhere)
{
    const QString somebody = QStringLiteral("petra_v_1");
    switch (turn % 4) {
    case 1: // a stream is lost, and given back
        tablet.room.lose(somebody);
        tablet.standAt(elsewhere);
        tablet.room.lose(somebody, false);
        break;
    case 2: // nobody does anything for so long that the server hangs up
        tablet.room.idleOut();
        tablet.time.advance(2s);
        break;
    case 3:
        tablet.room.closeRecorded();
        tablet.time.advance(3s);
        tablet.room.closeRecorded(false);
        tablet.time.advance(3s);
        if (tablet.recording.state() == Recording::Over) // it goes on a little later than it stopped
            tablet.recording.btnReplay_clickHandler();
        break;
    default:
        break;
    }
}

class EveryMoment : public testing::TestWithParam<practice::PastLesson (*)()>
{};

TEST_P(EveryMoment, looksTheSameAfterAJump)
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
    for (size_t i = 0; i < moments.size(); ++i) {
        const Moment& moment = moments[i];
        trouble(jumped, i, moments[moments.size() - 1 - i].time);
        jumped.standAt(moment.time);
        ASSERT_EQ(jumped.text(), moment.text) << moment.time;
        const auto picture = moment.picture ? std::optional(jumped.picture()) : std::nullopt;
        ASSERT_EQ(picture, moment.picture) << moment.time;
    }
}
// Who recorded a class, and with which program, can't be seen.
TEST(RecordedByOthers, showsAndSaysTheSame)
{
    Tablet usual(practice::pastlessons::everything()), other(practice::pastlessons::everything());
    takeHabits(other.room.school().habits);
    usual.open();
    other.open();
    const double length = usual.recording.recordingDuration();
    ASSERT_EQ(other.recording.recordingDuration(), length);
    std::minstd_rand random(5);
    for (int i = 0; i < 100; ++i) {
        const double moment = random() % int(length);
        SCOPED_TRACE(moment);
        usual.standAt(moment);
        other.standAt(moment);
        ASSERT_EQ(other.scene(), usual.scene());
        ASSERT_EQ(other.picture(), usual.picture());
    }
    for (Tablet* tablet : {&usual, &other}) {
        tablet->recording.changeSliderValueHandler(0);
        tablet->time.advance(5min);
        EXPECT_EQ(tablet->recording.state(), Recording::Over);
    }
}

INSTANTIATE_TEST_SUITE_P(WholeClass, EveryMoment,
                         testing::Values(practice::pastlessons::quiz, practice::pastlessons::recordedByOthers,
                                         lateSpeaker));

} // namespace
