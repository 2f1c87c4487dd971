// Several people at one player, each on a line of his own, while connections break.

#include "viewer.h"

#include <gmock/gmock.h>
#include <random>

namespace {

class Together
{
public:
    explicit Together(unsigned seed) : m_random(seed)
    {
        time.advance(1s);
        room.grant(u"Mia"_s, u"writing"_s);
        time.advance(1s);
        petra.open("Tides");
        time.advance(2s);
    }
    ~Together() { time.settle(); }

    void act()
    {
        Viewer& who = any(2) ? petra : mia;
        if (!who.isIn())
            return;
        switch (any(12)) {
        case 0:
            who.open(any(2) ? "Tides" : "An old interview");
            break;
        case 1:
            who.player.showMediaPlayer(); // or puts it away
            break;
        case 2:
            if (who.hasButtons())
                who.screen().toggleMaximized();
            break;
        case 3:
            if (who.hasButtons())
                who.screen().done();
            break;
        case 4:
            if (petra.isIn() && petra.hasControls())
                petra.screen().changeMute(any(2));
            break;
        case 5:
            if (Viewer* lost = all[size_t(any(3))]; lost->isIn())
                room.dropConnections(QString::number(lost->mate.id()));
            break;
        case 6:
        case 7:
        case 8:
            if (who.hasControls())
                who.screen().seekTo(any(80));
            break;
        default:
            if (who.hasControls())
                who.screen().changePlayPause(any(2));
        }
    }
    void comeBack()
    {
        for (Viewer* each : all) {
            if (!each->isIn() && any(4) == 0)
                each->enter();
        }
    }
    int any(int count) { return int(m_random() % unsigned(count)); }

    ManualScheduler time;
    practice::PracticeRoom room{time};
    Viewer petra{time, room, room.presenterLink(), {}, 15ms};
    Viewer mia{time, room, room.attendeeLink(), u"Mia"_s, 40ms};
    Viewer ann{time, room, room.attendeeLink(), u"Ann"_s, 5ms};
    const std::vector<Viewer*> all{&petra, &mia, &ann};

private:
    std::mt19937 m_random;
};

} // namespace

TEST(TogetherTest, whateverHappensAllSeeTheSameInTheEnd)
{
    for (unsigned seed = 1; seed <= 8; ++seed) {
        Together test(seed);
        for (int step = 0; step < 40; ++step) {
            test.act();
            test.comeBack();
            test.time.advance(std::chrono::milliseconds(test.any(3) ? test.any(100) : test.any(3000)));
        }
        test.time.advance(1s);
        for (Viewer* each : test.all) {
            if (!each->isIn())
                each->enter();
        }
        test.time.advance(8s);
        for (Viewer* each : test.all)
            ASSERT_TRUE(each->isIn()) << "seed " << seed << each->why.toStdString();
        const auto list = test.ann.mate.main().sharedObject(u"rec_MediaList"_s);
        test.time.advance(1s);
        const auto entries = list->slotNames().size();
        Viewer late(test.time, test.room, test.room.attendeeLink(), u"Dan"_s);
        test.time.advance(3s);
        ASSERT_GT(entries, 0);
        EXPECT_LE(list->slotNames().size(), entries + 1) << "seed " << seed; // a film may have ended
        const QString expected = test.petra.describe();
        for (Viewer* each : {&test.mia, &test.ann, &late}) {
            EXPECT_EQ(each->describe(), expected)
                << "seed " << seed << ' ' << each->mate.self().text(u"userName").toStdString();
            if (each->player.isOpen() && test.petra.player.isOpen() && !each->screen().currentUrl.isEmpty()) {
                EXPECT_NEAR(each->place(), test.petra.place(), 0.5) << "seed " << seed;
            }
        }
    }
}
