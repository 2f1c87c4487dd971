// Several people at one player, each on a line of his own, while connections break.

#include "viewer.h"

#include <gmock/gmock.h>
#include <random>

namespace {

// Petra and Mia, who may write, and Ann, who may not, do random things while their connections
// break. A test calls act() and comeBack() in turn and lets time pass between them, then settle()
// brings everybody back before expectSameAsPetra() compares. Choices come from one seeded
// generator, so a seed that fails can be played again.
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
        // Whoever is out does nothing in this step; comeBack() decides when he returns.
        if (!who.isIn())
            return;
        // Of sixteen numbers four seek and four, 12 to 15, pause or play, so half of the steps
        // touch the place or the run of the film.
        switch (any(16)) {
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
            // The one who is dropped is drawn anew and may be the one whose turn it is, or Ann.
            if (Viewer* lost = all[size_t(any(3))]; lost->isIn())
                room.dropConnections(QString::number(lost->mate.id()));
            break;
        case 5:
            // The braces matter: they fix the order of the two draws from left to right, where
            // plain arguments could be evaluated either way and a seed would lose its meaning. The
            // way goes from -200 to 199 across and from -100 to 99 down.
            if (who.hasButtons())
                push(who, {any(400) - 200., any(200) - 100.});
            break;
        case 6:
        case 7:
            actAlone(*all[size_t(any(3))]);
            break;
        case 8:
        case 9:
        case 10:
        case 11:
            if (who.hasControls())
                who.screen().seekTo(any(80));
            break;
        default:
            if (who.hasControls())
                who.screen().changePlayPause(any(2));
        }
    }
    // What everybody may do, and a pupil does on his own screen only.
    void actAlone(Viewer& who)
    {
        switch (any(4)) {
        case 0:
            who.turn();
            break;
        case 1:
            if (who.isIn())
                who.player.showMediaPlayer();
            break;
        case 2:
            if (who.hasButtons())
                who.screen().done();
            break;
        default:
            if (who.hasButtons())
                who.screen().changeMute(any(2));
        }
    }
    static void push(Viewer& who, const QPointF& way)
    {
        // The finger goes down 20 to the right of the frame's corner and 20 below it.
        const QPointF begin = who.frame.rectangle().topLeft() + QPointF(20, 20);
        const auto dragTo = [&](const QPointF& finger) {
            // drag() takes the finger relative to the frame, which moves along, so the corner is
            // read anew each time. With the frame at 100 and the finger at 145 it gets 45; once
            // the frame is at 125, a finger at 170 gives 45 again.
            const QPointF place = finger - who.frame.rectangle().topLeft();
            who.player.drag(place.x(), place.y());
        };
        who.screen().startDrag();
        dragTo(begin);
        dragTo(begin + way / 2);
        dragTo(begin + way);
        who.screen().stopDrag();
    }
    void comeBack()
    {
        for (Viewer* each : all) {
            // A number is drawn only for somebody who is out, who thus comes back in one step of
            // four on average.
            if (!each->isIn() && any(4) == 0)
                each->enter();
        }
    }
    void settle()
    {
        // A connection dropped in the last step must first be noticed, or isIn() would still say
        // yes and nobody would enter again.
        time.advance(1s);
        for (Viewer* each : all) {
            if (!each->isIn())
                each->enter();
            // Turned screens are 700 by 1000. They are turned back because the corners of the
            // windows are compared as plain coordinates.
            if (each->frame.surroundings().width() < each->frame.surroundings().height())
                each->turn();
        }
        time.advance(8s);
    }
    void expectSameAsPetra(Viewer& who, bool isMuteShared)
    {
        const auto seen = [&](Viewer& viewer) {
            const QString all = viewer.describe();
            // Taken out on both sides, for Petra may be the one who is muted.
            return isMuteShared ? all : QString(all).remove(" muted"_L1);
        };
        SCOPED_TRACE(who.mate.self().text(u"userName").toStdString());
        EXPECT_EQ(seen(who), seen(petra));
        if (!who.player.isOpen() || !petra.player.isOpen() || petra.screen().currentUrl.isEmpty())
            return;
        // A pause is told in whole seconds, and a film that had just been moved may not have played
        // everywhere.
        EXPECT_NEAR(who.place(), petra.place(), petra.isPaused() ? 1 : 0.5);
        if (petra.frame.isShown() && !petra.frame.isMaximized()) {
            const QPointF apart = who.frame.rectangle().topLeft() - petra.frame.rectangle().topLeft();
            // The two distances are added: 1.2 across and 1.5 down make 2.7 and pass.
            EXPECT_LT(apart.manhattanLength(), 3);
        }
    }
    // Gives 0 to count - 1; count must be above 0, as it divides. any(2) serves as a yes or no.
    int any(int count) { return int(m_random() % unsigned(count)); }

    ManualScheduler time;
    practice::PracticeRoom room{time};
    Viewer petra{time, room, room.presenterLink(), {}, 15ms};
    Viewer mia{time, room, room.attendeeLink(), u"Mia"_s, 40ms};
    Viewer ann{time, room, room.attendeeLink(), u"Ann"_s, 5ms};
    // These point at the members above, so the list has to come after them and this object has to
    // stay where it is.
    const std::vector<Viewer*> all{&petra, &mia, &ann};

private:
    std::mt19937 m_random;
};

} // namespace

TEST(TogetherTest, whateverHappensAllSeeTheSameInTheEnd)
{
    for (unsigned seed = 1; seed <= 8; ++seed) {
        SCOPED_TRACE(seed);
        Together test(seed);
        for (int step = 0; step < 40; ++step) {
            test.act();
            test.comeBack();
            // Two times out of three less than 100 ms pass, so that on lines of 5 to 40 ms several
            // changes can be under way at once; otherwise it is up to 2999 ms.
            test.time.advance(std::chrono::milliseconds(test.any(3) ? test.any(100) : test.any(3000)));
        }
        test.settle();
        for (Viewer* each : test.all)
            ASSERT_TRUE(each->isIn()) << each->why.toStdString();
        const auto list = test.ann.mate.main().sharedObject(u"rec_MediaList"_s);
        // The slots need time to arrive, or the count below would be taken of an empty list.
        test.time.advance(1s);
        const auto entries = list->slotNames().size();
        Viewer late(test.time, test.room, test.room.attendeeLink(), u"Dan"_s);
        test.time.advance(3s);
        // An empty list would meet the next expectation without showing anything.
        ASSERT_GT(entries, 0);
        EXPECT_LE(list->slotNames().size(), entries + 1); // a film may have ended
        test.expectSameAsPetra(test.mia,
                               false); // Ann may have put it away, and everybody mute it for himself …
        test.expectSameAsPetra(late, false);

        test.petra.open("Birdsong"); // … until the class says something new
        test.time.advance(1s);
        const bool isMuted = test.petra.screen().controls()->isMuted();
        // The opposite comes first, so both calls are real changes, and Petra ends as she began:
        // from unmuted it goes to muted and back.
        for (const bool muted : {!isMuted, isMuted}) {
            test.petra.screen().changeMute(muted);
            test.time.advance(2s);
        }
        for (Viewer* each : {&test.mia, &test.ann, &late})
            test.expectSameAsPetra(*each, true);
    }
}
