// A presenter and a pupil before the shared player.

#include "viewer.h"

#include <gmock/gmock.h>

namespace {

// Petra presents and Ann watches over a slower line, 60 ms against 20. Nothing happens by itself:
// a test acts, calls wait() to let messages and films run, and then compares the two. The
// constructor's second lets both join before a test begins. Ann may not write unless a test grants
// it, so what she does stays with her until then.
class Watching : public testing::Test
{
protected:
    Watching() { wait(1s); }
    ~Watching() override { time.settle(); }
    void wait(Scheduler::Duration duration) { time.advance(duration); }

    ManualScheduler time;
    practice::PracticeRoom room{time};
    Viewer petra{time, room, room.presenterLink(), {}};
    Viewer ann{time, room, room.attendeeLink(), u"Ann"_s, 60ms};
};

} // namespace

TEST_F(Watching, whatThePresenterDoesEverybodySees)
{
    // The steps are one story and can't be reordered: each result holds what earlier steps left
    // behind. The mute, for instance, outlives maximizing, putting away and restoring until it is
    // taken back, and the film that was closed returns paused.
    const struct
    {
        const char* what;
        std::function<void(mediaplayer::DisplayComp&)> act;
        const char* result;
    } steps[] = {
        {"pauses", [](auto& player) { player.changePlayPause(true); },
         "Volcanoes; mp4:Volcanoes.mp4 paused shown"},
        {"seeks while it is paused", [](auto& player) { player.seekTo(50); },
         "Volcanoes; mp4:Volcanoes.mp4 paused shown"},
        {"plays", [](auto& player) { player.changePlayPause(false); },
         "Volcanoes; mp4:Volcanoes.mp4 playing shown"},
        {"seeks", [](auto& player) { player.seekTo(10); }, "Volcanoes; mp4:Volcanoes.mp4 playing shown"},
        {"mutes", [](auto& player) { player.changeMute(true); },
         "Volcanoes; mp4:Volcanoes.mp4 playing muted shown"},
        {"maximizes", [](auto& player) { player.toggleMaximized(); },
         "Volcanoes; mp4:Volcanoes.mp4 playing muted shown maximized"},
        {"puts it away", [this](auto&) { petra.player.showMediaPlayer(); },
         "Volcanoes; mp4:Volcanoes.mp4 playing muted"},
        {"takes it back", [this](auto&) { petra.player.showMediaPlayer(); },
         "Volcanoes; mp4:Volcanoes.mp4 playing muted shown maximized"},
        {"restores", [](auto& player) { player.toggleMaximized(); },
         "Volcanoes; mp4:Volcanoes.mp4 playing muted shown"},
        {"unmutes", [](auto& player) { player.changeMute(false); },
         "Volcanoes; mp4:Volcanoes.mp4 playing shown"},
        {"opens another", [this](auto&) { petra.open("Tides"); },
         "Tides, Volcanoes; flv:Tides playing shown"},
        {"closes", [](auto& player) { player.done(); }, "Tides, Volcanoes;  paused"},
        {"opens the player again", [this](auto&) { petra.player.showMediaPlayer(); },
         "Tides, Volcanoes; flv:Tides paused shown"},
        {"opens the first again", [this](auto&) { petra.open("Volcanoes"); },
         "Tides, Volcanoes; mp4:Volcanoes.mp4 playing shown"},
    };
    petra.open("Volcanoes");
    wait(4700ms);
    for (const auto& step : steps) {
        step.act(petra.screen());
        wait(2300ms);
        EXPECT_EQ(petra.describe(), QLatin1String(step.result)) << step.what;
        EXPECT_EQ(ann.describe(), QLatin1String(step.result)) << step.what;
        // After the step that closes the film there is no picture to take a time from.
        if (!petra.screen().currentUrl.isEmpty()) {
            EXPECT_NEAR(ann.place(), petra.place(), 0.5) << step.what;
        }
    }
}

TEST_F(Watching, theWindowMovesForEverybody)
{
    petra.open("Birdsong");
    wait(1s);
    const auto drag = [](Viewer& who) {
        who.screen().startDrag();
        // The finger's places are across the surroundings. The first, 100, is where it takes hold,
        // so ending at 300 moves the window by 200; the height stays at 50 within the frame, and
        // the window neither rises nor sinks.
        for (const int x : {100, 150, 300})
            who.player.drag(x - who.frame.rectangle().x(), 50);
        who.screen().stopDrag();
    };
    const QPointF before = petra.frame.rectangle().topLeft();
    drag(petra);
    wait(1s);
    EXPECT_EQ(petra.frame.rectangle().topLeft(), before + QPointF(200, 0));
    drag(ann); // who may not
    // Ben comes after both drags and has to learn the place of the window from what the room kept.
    const Viewer late(time, room, room.attendeeLink(), u"Ben"_s);
    wait(1s);
    // The type is spelled out because one pointer is to a const Viewer and the other isn't, which
    // a bare list can't settle.
    for (const Viewer* other : std::initializer_list<const Viewer*>{&ann, &late}) {
        const QPointF apart = other->frame.rectangle().topLeft() - petra.frame.rectangle().topLeft();
        EXPECT_LT(apart.manhattanLength(), 1);
    }
}

TEST_F(Watching, aPupilClosesThePlayerForHimselfOnly)
{
    petra.open("Tides");
    wait(3s);
    ann.screen().done();
    // Long enough for her closing to reach Petra, had it been sent.
    wait(10s);
    EXPECT_FALSE(ann.frame.isShown());
    EXPECT_TRUE(petra.frame.isShown());
    EXPECT_FALSE(petra.isPaused());
    ann.player.showMediaPlayer(); // and finds it where the others are
    wait(2s);
    EXPECT_EQ(ann.describe(), petra.describe());
    EXPECT_NEAR(ann.place(), petra.place(), 0.5);
    // The same call puts an open player away, and from Ann it again touches her own window only.
    ann.player.showMediaPlayer();
    wait(1s);
    EXPECT_FALSE(ann.frame.isShown());
    EXPECT_TRUE(petra.frame.isShown());
}

// His right to it was taken back while his finger was on its way.
TEST_F(Watching, whoMayNotStopTheFilmSeesItGoOn)
{
    petra.open("Tides");
    wait(4s);
    // Ann was never granted writing here, so her pause must be undone on her own screen and not
    // reach Petra.
    ann.screen().changePlayPause(true);
    wait(2s);
    EXPECT_EQ(ann.describe(), petra.describe());
    EXPECT_FALSE(petra.isPaused());
    EXPECT_NEAR(ann.place(), petra.place(), 0.5);
}

TEST_F(Watching, whoComesLateIsWhereTheOthersAre)
{
    petra.open("Tides");
    wait(9400ms);
    // Held by pointer, for a viewer's hooks point back at it and it can't be moved; each stays in
    // the class until the test ends.
    const auto comes = [this](const char* name) {
        return std::make_unique<Viewer>(time, room, room.attendeeLink(), QLatin1String(name), 30ms);
    };
    const auto ben = comes("Ben");
    wait(1500ms);
    EXPECT_NEAR(ben->place(), petra.place(), 0.5);
    // Two changes in the same moment: neither may cover up the other for those who come later.
    petra.screen().changeMute(true);
    petra.screen().changePlayPause(true);
    // Dan comes 5 s into the pause. If that time were counted as played, he would be 5 s ahead.
    wait(5s);
    const auto dan = comes("Dan");
    wait(1s);
    EXPECT_EQ(dan->describe(), petra.describe());
    EXPECT_NEAR(dan->place(), petra.place(), 0.5);
    petra.screen().done();
    wait(1s);
    // Now the film is closed, and Eve must find the same list with no film on.
    const auto eve = comes("Eve");
    wait(1s);
    EXPECT_EQ(eve->describe(), petra.describe());
}

TEST_F(Watching, aFilmWhoseNameHoldsTheMarkOfRecords)
{
    petra.open("Parabola x\u00b2");
    wait(3s);
    Viewer ben(time, room, room.attendeeLink(), u"Ben"_s);
    wait(2s);
    for (Viewer* each : {&ann, &ben})
        EXPECT_NEAR(each->place(), petra.place(), 0.5);
    // About 5 s have passed since the start. This rules out that they agree only because nobody
    // sees a picture, which would be -1 for all three.
    EXPECT_GT(petra.place(), 3);
}

// It dates its entries by a clock that begins with it.
TEST_F(Watching, whoComesLateIsWhereAnOlderClientIs)
{
    wait(5min);
    // From here her class time starts at 0, while the others' is more than five minutes on.
    petra.clockError = -double(time.now().count());
    petra.open("Tides");
    wait(20s);
    Viewer ben(time, room, room.attendeeLink(), u"Ben"_s);
    wait(2s);
    // Ben can't tell from her first entry how long the film has run, hence the wide margin; it
    // shrinks to 0.5 below.
    EXPECT_NEAR(ben.place(), petra.place(), 7);
    wait(5s); // by then she has told again where it is
    EXPECT_NEAR(ben.place(), petra.place(), 0.5);
}

TEST_F(Watching, aFilmThatWasClosedGoesOnWhereItWasWhoeverOpensIt)
{
    petra.open("Tides");
    wait(9s);
    // Remembered as a number, as the picture it is read from goes with the closing.
    const double place = petra.place();
    petra.screen().done();
    wait(5s);
    Viewer late(time, room, room.attendeeLink(), u"Ben"_s);
    wait(1s);
    // Ben has to be in the class before he can be given the right, and the right has to arrive
    // before he opens the player.
    room.grant(u"Ben"_s, u"writing"_s);
    wait(1s);
    late.player.showMediaPlayer();
    wait(2s);
    // Two seconds after the reopening everybody is still within 1 s of the old place, since a film
    // that was closed comes back paused.
    for (Viewer* each : {&petra, &ann, &late})
        EXPECT_NEAR(each->place(), place, 1);
}

TEST_F(Watching, whoMutesAFilmForHimselfHearsNothingOfTheNext)
{
    petra.open("Tides");
    wait(3s);
    // No time passes before Petra opens the next film, so her entry is already due when Ann's
    // player has only just been muted.
    ann.screen().changeMute(true);
    petra.open("Volcanoes");
    petra.screen().updatePlayerVolume(6);
    wait(2s);
    EXPECT_TRUE(ann.screen().controls()->isMuted());
    EXPECT_FALSE(petra.screen().controls()->isMuted());
    // Petra's mute is shared and overrules what Ann chose for herself, in both directions: the
    // second round makes Ann hear again.
    for (const bool muted : {true, false}) {
        petra.screen().changeMute(muted);
        wait(1s);
        EXPECT_EQ(ann.screen().controls()->isMuted(), muted) << "the newest word counts";
    }
    // Muting and unmuting twice over must leave the volume she had set.
    EXPECT_EQ(petra.screen().controls()->volume(), 6) << "as before";
}

// One had put it away while another closed it.
TEST_F(Watching, whoComesLateSeesThePlayerThatWasOpenedAgain)
{
    // With this right Ann's closing counts for the class and not just for herself.
    room.grant(u"Ann"_s, u"writing"_s);
    petra.open("Tides");
    wait(3s);
    // Both act before either can have heard of the other, so the two changes cross on the way.
    petra.player.showMediaPlayer();
    ann.screen().done();
    wait(1s);
    petra.player.showMediaPlayer();
    wait(1s);
    EXPECT_TRUE(petra.frame.isShown());
    const Viewer late(time, room, room.attendeeLink(), u"Ben"_s);
    wait(1s);
    EXPECT_TRUE(late.frame.isShown());
}

TEST_F(Watching, whoComesBackAndOpensAFilmAtOnceWatchesItToo)
{
    room.grant(u"Ann"_s, u"writing"_s);
    petra.open("Tides");
    wait(3s);
    room.dropConnections(QString::number(ann.mate.id()));
    // Until the loss is noticed isIn() stays true, and the loop below would end at once.
    wait(1s);
    ann.enter();
    // Steps of 1 ms stop right after she is in. On her line of 60 ms the list can hardly have
    // arrived yet, and opening a film at that point is what is tried here.
    while (!ann.isIn())
        wait(1ms);
    ann.open("Volcanoes");
    wait(3s);
    EXPECT_EQ(petra.describe(), u"Tides, Volcanoes; mp4:Volcanoes.mp4 playing shown"_s);
    EXPECT_EQ(ann.describe(), petra.describe());
    EXPECT_NEAR(ann.place(), petra.place(), 0.5);
}

TEST_F(Watching, whereverSomebodySeeksAllAreThereAtOnce)
{
    room.grant(u"Ann"_s, u"writing"_s);
    petra.open("Tides");
    wait(4s);
    // Forwards and back, while the film runs: 70 has become about 78 when 20 is sought. A place
    // told before a seek but arriving after it would pull somebody away, which the second look, 8
    // s after the seek, would show.
    for (const int place : {70, 20, 50, 10}) {
        ann.screen().seekTo(place);
        wait(1s);
        EXPECT_NEAR(ann.place(), petra.place(), 0.5) << place;
        wait(7s); // and stay there
        EXPECT_NEAR(ann.place(), petra.place(), 0.5) << place;
    }
}

TEST_F(Watching, whatIsTakenOffTheListIsGoneForEverybody)
{
    // The visitor leaves when the function returns, so only his description remains, and the next
    // one starts from the list again.
    const auto late = [this](const char* name) {
        Viewer viewer(time, room, room.attendeeLink(), QLatin1String(name));
        wait(1s);
        return viewer.describe();
    };
    for (const char* film : {"Volcanoes", "Tides"}) {
        petra.open(film);
        wait(3s);
    }
    // Stands for choosing the film to delete; the next line is the yes to the question. Tides was
    // opened last, so the film that is on is the one that goes, and Volcanoes takes its place,
    // paused.
    petra.screen().delItemUrl = petra.screen().currentUrl;
    petra.screen().onAlertClose(true);
    wait(2s);
    EXPECT_EQ(petra.describe(), u"Volcanoes; mp4:Volcanoes.mp4 paused shown"_s);
    EXPECT_EQ(ann.describe(), petra.describe());
    EXPECT_EQ(late("Ben"), petra.describe());
    petra.screen().onAlertClose(true); // all of them
    wait(2s);
    EXPECT_FALSE(ann.frame.isShown());
    // describe() says this when the player isn't open, so a newcomer gets no empty window either.
    EXPECT_EQ(late("Dan"), u"no player"_s);
}

// Until the class has opened, his clock counts from the start of his program.
TEST_F(Watching, aPresenterWhoStartsAnewFindsTheFilmWhereTheOthersAre)
{
    petra.open("Tides");
    wait(20s);
    petra.mate.leave();
    Viewer again(time, room, room.presenterLink(), {});
    // Set before any time passes, so he joins and reads the list with a clock that stands near 0.
    // One second later it is put right, and only then must he find the place.
    again.clockError = -double(time.now().count());
    wait(1s);
    again.clockError = 0;
    wait(2s);
    EXPECT_EQ(again.describe(), ann.describe());
    EXPECT_NEAR(again.place(), ann.place(), 0.5);
    // The film was opened 23 s ago. It must have run on through the change of presenters and not
    // begun again.
    EXPECT_GT(ann.place(), 22);
    // An entry he makes after his clock was put right must be dated so that Ben, who comes later,
    // finds the place.
    again.open("Volcanoes");
    wait(3s);
    Viewer late(time, room, room.attendeeLink(), u"Ben"_s);
    wait(2s);
    EXPECT_EQ(late.describe(), again.describe());
    EXPECT_NEAR(late.place(), again.place(), 0.5);
}

// Nobody tells where the film is while she is away, and it goes on for the others.
TEST_F(Watching, aPresenterWhoComesBackAfterAWhileTakesNobodyBack)
{
    petra.open("Tides");
    wait(10s);
    // The line is cut while her player stays as it is, still knowing the place of 10 s.
    room.dropConnections(QString::number(petra.mate.id()));
    wait(30s);
    petra.enter();
    wait(10s);
    EXPECT_NEAR(petra.place(), ann.place(), 0.5);
    // 10, 30 and 10 s make 50; anyone taken back to where she lost the line would be near 20.
    EXPECT_GT(ann.place(), 48);
}

// By the clock of an older client, which begins when that comes, the film was over long ago.
TEST_F(Watching, aFilmThatSeemedToBeOverPlaysOnceItsPresenterIsBack)
{
    wait(10min);
    // Her entries are dated from 0 although the class is ten minutes old, so by the others' clock
    // the film began ten minutes too early.
    petra.clockError = -double(time.now().count());
    petra.open("Tides");
    wait(8s);
    petra.mate.leave();
    wait(5s);
    Viewer late(time, room, room.attendeeLink(), u"Ben"_s);
    wait(3s);
    // The same viewer returns with the same odd clock, so it has to work without her dates
    // becoming any better.
    petra.enter();
    wait(12s);
    EXPECT_FALSE(late.isPaused());
    EXPECT_NEAR(late.place(), petra.place(), 0.5);
    EXPECT_NEAR(ann.place(), petra.place(), 0.5);
}

TEST_F(Watching, whoComesWhileThePresenterIsAwayIsWhereTheOthersAre)
{
    petra.open("Tides");
    wait(8s);
    petra.mate.leave();
    wait(20s);
    Viewer late(time, room, room.attendeeLink(), u"Ben"_s);
    wait(3s);
    EXPECT_NEAR(late.place(), ann.place(), 0.5);
    // 8, 20 and 3 s make 31. Without this line both could have stopped together when the presenter
    // left.
    EXPECT_GT(ann.place(), 30);
}

// Which comes a moment after its start.
TEST_F(Watching, aFilmThatWaitsAtItsStartShowsItsFirstPicture)
{
    petra.open("Volcanoes");
    // Too short for a picture to be shown, so the pause comes while the film is still loading. The
    // picture stamped 0.13 must appear nevertheless.
    wait(50ms);
    petra.screen().changePlayPause(true);
    wait(1s);
    EXPECT_NEAR(petra.place(), 0.13, 0.01);
    EXPECT_NEAR(ann.place(), 0.13, 0.01);
    petra.screen().changePlayPause(false);
    petra.screen().seekTo(99);
    wait(3s); // to its end
    EXPECT_EQ(ann.describe(), u"Volcanoes; mp4:Volcanoes.mp4 paused shown"_s);
    // A film that has ended stands paused at its first picture again and not at its last.
    EXPECT_NEAR(petra.place(), 0.13, 0.01);
    EXPECT_NEAR(ann.place(), 0.13, 0.01);
}

TEST_F(Watching, aFilmOutOfOrderSaysSoAndTheNextOnePlays)
{
    for (const char* film : {"Out of order: missing", "Out of order: damaged", "Out of order: breaks off"}) {
        petra.open(film);
        // Time enough for each kind of failure to be noticed, also for the film that plays for a
        // while first.
        wait(15s);
        EXPECT_NE(petra.screen().screen()->error(), u""_s) << film;
        EXPECT_NE(ann.screen().screen()->error(), u""_s) << film;
    }
    petra.open("Tides");
    wait(4s);
    // Of the 4 s more than 3 were played: the errors before it must neither stay nor hold up the
    // next film.
    EXPECT_GT(ann.place(), 3);
    EXPECT_NEAR(ann.place(), petra.place(), 0.3);
}

TEST_F(Watching, thePresenterFindsTheFilmsOfTheAccount)
{
    petra.open("Birdsong");
    wait(1s);
    EXPECT_EQ(petra.screen().library()->types(),
              QStringList({u"mp4"_s, u"flv"_s, u"mp3"_s, u"wav"_s, u"mov"_s}));
    // Ann's library stays empty, as she isn't a presenter.
    EXPECT_TRUE(ann.screen().library()->types().isEmpty());
    petra.screen().library()->chooseType(u"flv"_s);
    // The index counts within the chosen type, where Tides comes first.
    petra.screen().library()->chooseFile(0);
    wait(2s);
    EXPECT_EQ(ann.describe(), u"Birdsong, Tides; flv:Tides playing shown"_s);
    EXPECT_EQ(petra.log.mid(0, 2), QStringList({u"1620"_s, u"1611 Birdsong"_s}));

    // Set up before the second presenter exists, as his player asks for the library soon after
    // joining. It spoils one request, so the refresh() below succeeds.
    room.breakNext(u"/content"_s, 503);
    Viewer again(time, room, room.presenterLink(), {});
    wait(1s);
    EXPECT_TRUE(again.log.contains(u"DVMediaFileUploadErr"_s));
    EXPECT_TRUE(again.screen().library()->hasFailed());
    again.screen().library()->refresh();
    wait(1s);
    EXPECT_FALSE(again.screen().library()->hasFailed());
    EXPECT_FALSE(again.screen().library()->types().isEmpty());
}

// He gets there late, but never sees what the others haven't seen yet.
TEST_F(Watching, whoHasASlowLineIsNeverAheadOfTheOthers)
{
    const auto expectBehind = [this](Viewer& who, const char* why) {
        // Lower than any difference that can occur, so the first look replaces it.
        double most = -100;
        for (int i = 0; i < 20; ++i) {
            wait(500ms);
            if (who.player.isOpen())
                most = std::max(most, who.place() - petra.place());
        }
        EXPECT_LT(most, 0.5) << why;
        // Never being ahead would also hold for somebody who is stuck; in the end he must have
        // caught up.
        EXPECT_NEAR(who.place(), petra.place(), 0.7) << why;
    };
    Viewer ben(time, room, room.attendeeLink(), u"Ben"_s, 250ms),
        dan(time, room, room.attendeeLink(), u"Dan"_s, 250ms);
    wait(3s);
    petra.open("Tides");
    wait(1s);
    dan.screen().done();
    expectBehind(ben, "a film begins");
    // By pausing and playing again the last word on the film is that it goes on from a place, so
    // Dan meets another case than Ben, who saw it begin.
    petra.screen().changePlayPause(true);
    wait(1s);
    petra.screen().changePlayPause(false);
    wait(10s);
    dan.player.showMediaPlayer();
    expectBehind(dan, "he opens the player again");
}

TEST_F(Watching, aPresenterWithASlowLineTellsWhereHisFilmIsOnceItPlays)
{
    // She makes room, so that the one with the slow line is the presenter who tells the place.
    petra.mate.leave();
    Viewer slow(time, room, room.presenterLink(), {}, 300ms);
    // At 300 ms each way joining takes several exchanges, hence more than the usual second.
    wait(6s);
    slow.open("Tides");
    wait(7s);
    EXPECT_NEAR(ann.place(), slow.place(), 0.7);
}

// What comes first of a film, and of a place in it, shows nothing yet and may take long.
TEST_F(Watching, aFilmThatComesSlowlyIsNotTakenForABrokenOne)
{
    petra.open("Tides");
    wait(15s);
    Viewer ben(time, room, room.attendeeLink(), u"Ben"_s);
    // Before any time has passed, so even his joining goes over the narrow line.
    ben.wire.narrow(40'000);
    wait(8s);
    EXPECT_EQ(ben.screen().screen()->error(), QString());
    // 0 takes the limit off, and he has 15 s to catch up with a film that ran on without him.
    ben.wire.narrow(0);
    wait(15s);
    EXPECT_NEAR(ben.place(), petra.place(), 0.7);
}
