/*
 * Drives an IpadAlert without any screen and checks what its buttons, the clock and presses beside
 * it lead to. A test shows an alert under a form name, presses or lets time pass, then compares
 * the answers sent through the dispatcher, the open state or the log. The fixture subscribes to
 * the answer events and collects their names in one list, so that a missing, doubled or wrong
 * answer shows up in a single comparison.
 */
#include "shell/notices/alert.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct FakeSession : AlertSession
{
    bool isKnown() const override { return known; }
    bool canEnd() const override { return on; }
    void setIsAlertOpen(bool open) override { alertOpen = open; }
    void writeLogs(const QString& line, bool important) override
    {
        EXPECT_TRUE(important);
        log << line;
    }
    bool known = true;
    bool on = true;
    // Starts as true, so that a false seen after closing can come only from the alert's own
    // report.
    bool alertOpen = true;
    QStringList log;
};

class Alert : public testing::Test
{
protected:
    Alert()
    {
        hear<ExitSessionAnswer>();
        hear<EndSessionAnswer>();
        hear<SignOutAnswer>();
        hear<ExitRecordingAnswer>();
        hear<DeleteWhiteboardAnswer>();
        hear<AddToSessionAnswer>();
        hear<AutomaticSignOutAnswer>();
    }
    // Records the event by its own name, which lets the tests compare plain strings, in the order
    // of sending.
    template <class Answer>
    void hear()
    {
        dispatcher.on<Answer>(life, [this] { answers << QString::fromLatin1(Answer::name); });
    }

    ManualScheduler time;
    EventTarget dispatcher;
    FakeSession session;
    QStringList answers;
    // The text lookup gives back the key itself, so labels are compared as keys. The alert is
    // built from the three members above, which therefore have to be declared before it.
    IpadAlert alert{time, dispatcher, session, [](const QString& key) { return key; }};
    Lifetime life;
};

} // namespace

TEST_F(Alert, asksWhatItsFormSays)
{
    // An empty second label means an alert with one button, and an empty answer means that the
    // button sends nothing. With vcEndSession both buttons answer: the first leaves the class, the
    // second ends it.
    const struct
    {
        QString form, first, second, firstAnswer, secondAnswer;
    } rows[] = {
        {{}, u"continueLabel"_s, {}, {}, {}},
        {u"automaticSignOut"_s, u"continueLabel"_s, {}, u"automaticSignOut"_s, {}},
        {u"SessionEnd"_s, u"continueLabel"_s, {}, u"vcExitSession"_s, {}},
        {u"vcEndSession"_s, u"DVExitClass"_s, u"MNUend"_s, u"vcExitSession"_s, u"vcEndSession"_s},
        {u"vcExitSession"_s, u"yesLabel"_s, u"noLabel"_s, u"vcExitSession"_s, {}},
        {u"SessionListView_btnSignOut"_s, u"yesLabel"_s, u"noLabel"_s, u"SessionListView_btnSignOut"_s, {}},
        {u"vcExitRecording"_s, u"yesLabel"_s, u"noLabel"_s, u"vcExitRecording"_s, {}},
        {u"deleteWhiteBoardDecision"_s, u"yesLabel"_s, u"noLabel"_s, u"deleteWhiteBoardDecision"_s, {}},
        {u"addToSession"_s, u"yesLabel"_s, u"noLabel"_s, u"addToSession"_s, {}},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(qPrintable(row.form));
        answers.clear();
        alert.show(u"Sure?"_s, {}, row.form);
        EXPECT_EQ(alert.firstLabel(), row.first);
        EXPECT_EQ(alert.secondLabel(), row.second);
        alert.pressFirst();
        // Joined with spaces, two answers would not match a single expected name, and no answer
        // gives the empty string.
        EXPECT_EQ(answers.join(u' '), row.firstAnswer);
        EXPECT_FALSE(alert.isOpen());
        EXPECT_TRUE(alert.parent_name.isEmpty());

        answers.clear();
        alert.show(u"Sure?"_s, {}, row.form);
        alert.pressSecond();
        EXPECT_EQ(answers.join(u' '), row.secondAnswer);
        // Without a second button the press has no effect and the alert stays. With one it closes,
        // even where "noLabel" sends no answer.
        EXPECT_EQ(alert.isOpen(), row.second.isEmpty());
        // Clears away what the one-button rows left open, including the countdown of SessionEnd,
        // before the next row begins.
        alert.removeComp();
    }
}

TEST_F(Alert, leavesAnEndedClassByItself)
{
    alert.show(u"Over"_s, {}, u"SessionEnd"_s);
    // The class-over alert answers for the user after 3000 ms: nothing at 2999, the answer one
    // millisecond later.
    time.advance(2999ms);
    EXPECT_THAT(answers, IsEmpty());
    time.advance(1ms);
    EXPECT_THAT(answers, ElementsAre(u"vcExitSession"_s));

    alert.show(u"Over"_s, {}, u"SessionEnd"_s);
    // A press has to stop the countdown too. Otherwise the ten seconds would add a third answer to
    // the two expected.
    alert.pressFirst();
    time.advance(10s);
    EXPECT_EQ(answers.size(), 2);
}

TEST_F(Alert, doesNotAnswerTheNextAlertForTheUser)
{
    alert.show(u"Over"_s, {}, u"SessionEnd"_s);
    // Closing without an answer must also end the countdown, or it would run out under the
    // question about the board.
    alert.removeComp();
    alert.show(u"Delete this board?"_s, {}, u"deleteWhiteBoardDecision"_s);
    time.advance(10s);
    EXPECT_THAT(answers, IsEmpty());
    EXPECT_TRUE(alert.isOpen());
}

TEST_F(Alert, keepsTheWayOutOfAnEndedClassWhenTheNetworkGoesToo)
{
    alert.show(u"No network"_s);
    alert.removeComp();
    // The name alone claims the place before the class-over alert is shown, and a plain notice has
    // to give way to it.
    alert.parent_name = u"SessionEnd"_s;
    alert.show(u"No network"_s);
    EXPECT_FALSE(alert.isOpen()) << "took the place that the class-over alert had claimed";

    alert.show(u"Over"_s, {}, u"SessionEnd"_s);
    // The same holds once that alert is open: the notice replaces neither its message nor its
    // answer.
    alert.show(u"No network"_s);
    EXPECT_EQ(alert.message(), u"Over"_s);
    alert.pressFirst();
    EXPECT_THAT(answers, ElementsAre(u"vcExitSession"_s));
}

TEST_F(Alert, offersToEndTheClassOnlyWhileItIsOn)
{
    // The second button now does nothing and leaves the alert open, so a press outside remains as
    // a way to close it.
    session.on = false;
    alert.show(u"Leave?"_s, {}, u"vcEndSession"_s);
    alert.pressSecond();
    EXPECT_THAT(answers, IsEmpty());
    EXPECT_TRUE(alert.isOpen());
    alert.pressOutside();
    EXPECT_FALSE(alert.isOpen());
    EXPECT_FALSE(session.alertOpen);

    alert.show(u"Leave?"_s, {}, u"vcExitSession"_s);
    // Unlike vcEndSession, this form insists on one of its buttons.
    alert.pressOutside();
    EXPECT_TRUE(alert.isOpen());
    EXPECT_THAT(answers, IsEmpty());
}

TEST_F(Alert, logsOnlyAnswersToTheExitButton)
{
    const auto answer = [this](bool first) {
        alert.show(u"Leave?"_s, {}, u"vcExitSession"_s);
        first ? alert.pressFirst() : alert.pressSecond();
    };
    answer(true);
    EXPECT_THAT(session.log, IsEmpty());
    // An answer uses the flag up, so it is set anew for each one that should be logged. The last
    // call below goes without it, which is why four answers give two lines.
    alert.isExitBttnClicked = true;
    answer(true);
    alert.isExitBttnClicked = true;
    answer(false);
    answer(false);
    EXPECT_THAT(session.log, ElementsAre(u"udd²4100²|yesLabel|"_s, u"udd²4101²|noLabel|"_s));

    // With an unknown session nothing is written, although the flag is set.
    session.known = false;
    alert.isExitBttnClicked = true;
    answer(true);
    EXPECT_EQ(session.log.size(), 2);
}

TEST_F(Alert, logsNothingForAnExitThatWasCancelled)
{
    session.on = true;
    alert.isExitBttnClicked = true;
    alert.show(u"Leave?"_s, {}, u"vcEndSession"_s);
    // Closing the alert this way has to clear the flag as well, or the answer about the whiteboard
    // would be logged as one to the exit button.
    alert.pressOutside();
    alert.show(u"Delete it?"_s, {}, u"deleteWhiteBoardDecision"_s);
    alert.pressFirst();
    EXPECT_THAT(session.log, IsEmpty());
}

TEST_F(Alert, canBeFollowedByAnotherFromItsOwnAnswer)
{
    // The recording handler makes way for one that shows an alert while the answer is still being
    // delivered. The old alert must be put away before it answers, since closing afterwards would
    // take the new one along.
    dispatcher.off<ExitSessionAnswer>(life);
    dispatcher.on<ExitSessionAnswer>(life, [this] { alert.show(u"Rate this class"_s); });
    alert.show(u"Leave?"_s, {}, u"vcExitSession"_s);
    alert.pressFirst();
    EXPECT_TRUE(alert.isOpen());
    EXPECT_EQ(alert.message(), u"Rate this class"_s);
}

TEST_F(Alert, takesItsSizeFromTheMessage)
{
    // A label of 300 by 20 gives a box of 300 by 120, that is 100 more in height. At 91 the sum
    // would be 191, and the box is cut to 190. Up to 360 the width follows the label; 361 jumps to
    // 420. The last two rows have a fixed box whatever the label measures.
    const struct
    {
        const char* why;
        QString form, second;
        QSizeF label, box;
    } rows[] = {
        {"short: as wide as the message", {}, {}, {300, 20}, {300, 120}},
        {"the widest that still fits", {}, {}, {360, 20}, {360, 120}},
        {"long: one fixed width", {}, {}, {361, 20}, {420, 120}},
        {"tall: cut", {}, {}, {200, 91}, {200, 190}},
        {"two messages", {}, u"more"_s, {900, 20}, {380, 190}},
        {"exit or end", u"vcEndSession"_s, {}, {900, 90}, {300, 120}},
    };
    for (const auto& row : rows) {
        alert.show(u"x"_s, row.second, row.form);
        EXPECT_EQ(alert.boxSize(row.label.width(), row.label.height()), row.box) << row.why;
    }
}
