/*
 * Plays 25 random steps in a class for each of 30 seeds, then lets everything settle and compares
 * what the program's switches, the class and the devices say with what is really sent. Each step
 * acts, sometimes answers the open question, and advances the clock by a random time. The accounts
 * may differ on the way; they have to match at the end.
 */
#include "tests/live/inclass.h"

#include <random>

// Switches, offers, take-backs and broken connections in any order. However it went, in the end the devices,
// the switches and the class say the same about the client's user.
struct Agreement : InClass, testing::WithParamInterface<int>
{
    // Gives a number from 0 to count - 1, so count must be above 0. The generator's sequence is
    // fixed by the C++ standard and the seed is the test's parameter, so a failing run can be
    // repeated exactly.
    int any(int count) { return int(m_random() % unsigned(count)); }
    void act()
    {
        ControlBar& bar = *view().bar();
        switch (any(8)) {
        case 0:
        case 1:
            return bar.togBttnAudio.enabled ? bar.tapAudio() : void();
        case 2:
        case 3:
            return bar.togBttnVideo.enabled ? bar.tapVideo() : void();
        case 4:
            // Falls through, so a lost main connection takes the streaming one with it. The next
            // case drops the streaming one alone.
            mainWire.drop();
            [[fallthrough]];
        case 5:
            return streamingWire.drop();
        default:
            static constexpr const char16_t* calls[] = {u"RequestVideoControlAccess", u"TakebackControls",
                                                        u"TransferControl"};
            // In the runs as presenter Petra never joins, and this step does nothing.
            if (petra.isIn())
                petraSays(QString::fromUtf16(calls[any(3)]));
        }
    }
    void answer()
    {
        AttendeeControlAcceptor& question = *view().acceptor();
        // Accepts in three cases out of four, as 0 alone means no.
        if (any(4))
            question.accept();
        else
            question.attendeeDenyControls();
    }
    // Puts the three accounts into the same words. Trimming removes the blank that join() leaves
    // when one of them is missing, so voice alone gives "voice".
    static QString both(bool isSeen, bool isHeard)
    {
        return QStringList{isSeen ? u"camera"_s : QString(), isHeard ? u"voice"_s : QString()}
            .join(u' ')
            .trimmed();
    }
    QString switchesSay()
    {
        // A selected button means that the device is off.
        const auto isOn = [](const BarControl& control) { return control.shown && !control.selected; };
        return both(isOn(view().bar()->togBttnVideo), isOn(view().bar()->togBttnAudio));
    }
    QString classSays()
    {
        // The user has to be in the room's list, because the result is used without a check.
        const Record user = room.findOnline(QString::number(GlobalInfo::getInstance().UserID))->record;
        return both(user.flag(u"userVideo") && user.text(u"videoStatus") == "videoStarted"_L1,
                    user.flag(u"userAudio") && user.text(u"audioStatus") == "audioUnMuted"_L1);
    }

private:
    std::mt19937 m_random{unsigned(GetParam())};
};
INSTANTIATE_TEST_SUITE_P(Seed, Agreement, testing::Range(0, 30));

TEST_P(Agreement, isReachedWhateverHappens)
{
    if (any(2))
        engine.hasRealDevices();
    if (any(2)) {
        enterAsPresenter();
    } else {
        enterAsAttendee();
        joinPetra();
    }
    for (int step = 0; step < 25; ++step) {
        act();
        if (any(3))
            answer();
        // Half the waits are under 60 ms, so that actions overlap, and the others reach up to
        // almost 6 s.
        outside.time.advance(std::chrono::milliseconds(any(2) ? any(60) : any(6000)));
        program.alert.removeComp();
    }
    // Time for connections to come back and for messages to arrive. A question may still be open
    // after that; it is denied, and the denial gets time of its own.
    outside.time.advance(90s);
    view().acceptor()->attendeeDenyControls();
    outside.time.advance(5s);
    EXPECT_EQ(switchesSay(), sent());
    EXPECT_EQ(classSays(), sent());
    // The bool counts as 0 or 1 here, so a device left open or opened twice fails as well.
    EXPECT_EQ(engine.runningCameras.size(), sent().contains(u"camera"));
    EXPECT_EQ(engine.runningMicrophones.size(), sent().contains(u"voice"));
}
