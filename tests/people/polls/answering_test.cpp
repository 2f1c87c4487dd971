#include "base/delimited.h"
#include "people/polls/poll.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "tests/classroom/practicevisit.h"

namespace {

// Ann's client in a class whose presenter asks by the practice classroom's verbs.
struct PollInClass : AtThePracticeClassroom
{
    PollInClass()
    {
        petra.join(room.presenterLink(), {});
        outside.time.advance(1s);
        AtThePracticeClassroom::enter(room.attendeeLink(), {.poll = people::makePoll});
        ben.join(room.attendeeLink(), u"Ben"_s);
        outside.time.advance(1s);
    }
    ClassroomPanels& panels() { return view().container()->panels; }
    bool isShown() { return panels().pollingObj.isShown(); }
    people::PollViewer* form()
    {
        return panels().pollingObj->object()->property("form").value<people::PollViewer*>();
    }
    people::TabViewer* results()
    {
        return panels().pollingObj->object()->property("results").value<people::TabViewer*>();
    }
    void publish()
    {
        room.publishPoll(u"Petra Stone"_s, {1, u"1001"_s, u"77"_s});
        outside.time.advance(1s);
    }
    void answer(int option)
    {
        form()->choose(option);
        form()->submit();
    }
    void answer(practice::Classmate& mate, int option)
    {
        mate.call(u"PollAnswerToPresenter"_s, {mate.id(), QString::number(petra.id()), option, 0});
        outside.time.advance(1s);
    }
    QString storedOption(int user)
    {
        const Value slot = room.classroom().objects().value(u"rec_poll"_s, QString::number(user));
        return delimited::Fields(slot.toText()).text(8);
    }
    int ownId() { return GlobalInfo::getInstance().UserID; }

    practice::Classmate petra{outside.time, {room.http(), room.connector()}};
};

} // namespace

// Its buttons are the only ones that can be pressed.
TEST_F(PollInClass, isNeverLargerThanTheClass)
{
    publish();
    auto& poll = *qobject_cast<people::Poll*>(panels().pollingObj->object());
    view().resize(1024, 768);
    poll.fit(600, 2000);
    EXPECT_EQ(panels().pollingObj.rectangle().size(), QSizeF(600, 600));
    view().resize(800, 480); // turned, or beside another program
    EXPECT_EQ(panels().pollingObj.rectangle().size(), QSizeF(600, 464));
    view().resize(480, 800);
    poll.fit(600, 350);
    EXPECT_EQ(panels().pollingObj.rectangle().size(), QSizeF(424, 350)); // beside the tools
    view().resize(1024, 768);
    EXPECT_EQ(panels().pollingObj.rectangle().size(), QSizeF(600, 350));
}

TEST_F(PollInClass, isAnsweredOnce)
{
    publish();
    ASSERT_TRUE(form());
    EXPECT_TRUE(isShown());
    EXPECT_EQ(form()->property("question"), "How many sides does a hexagon have?");
    form()->submit();
    form()->choose(4);
    EXPECT_FALSE(form()->property("canSubmit").toBool()) << "there are three options";
    form()->choose(3);
    answer(2);
    outside.time.advance(100ms);
    EXPECT_EQ(storedOption(ownId()), "2");
    answer(1);
    outside.time.advance(100ms);
    EXPECT_EQ(storedOption(ownId()), "2");
    EXPECT_TRUE(isShown()) << "the thanks";
    outside.time.advance(5s);
    EXPECT_FALSE(isShown());

    room.dropConnections(GlobalInfo::getInstance().UserName);
    outside.time.advance(20s);
    EXPECT_FALSE(isShown()) << "he has answered";
}

TEST_F(PollInClass, isAskedAgainOfWhoLostTheConnectionBeforeHeAnswered)
{
    publish();
    room.dropConnections(GlobalInfo::getInstance().UserName);
    outside.time.advance(500ms);
    EXPECT_FALSE(isShown());
    outside.time.advance(20s);
    EXPECT_TRUE(isShown());
    EXPECT_TRUE(form());
}

TEST_F(PollInClass, saysWhyItAsksAgainAfterTheThanks)
{
    publish();
    room.setSilent(true);
    answer(2);
    outside.time.advance(6s);
    EXPECT_FALSE(isShown()) << "he was thanked";
    room.dropConnections(GlobalInfo::getInstance().UserName);
    room.setSilent(false);
    outside.time.advance(20s);
    ASSERT_TRUE(form());
    EXPECT_EQ(form()->property("notice"), Texts::bundle().text(u"pollNotArrived"_s));
    answer(2);
    outside.time.advance(100ms);
    EXPECT_EQ(storedOption(ownId()), "2");

    room.closePoll();
    publish(); // another round
    ASSERT_TRUE(form());
    EXPECT_EQ(form()->property("notice"), "");
}

TEST_F(PollInClass, showsItsResultsWhileTheyAreShared)
{
    publish();
    answer(ben, 1);
    answer(2);
    room.shareResults(true);
    outside.time.advance(5s);
    EXPECT_FALSE(isShown());
    outside.time.advance(3s);
    ASSERT_TRUE(results());
    EXPECT_TRUE(isShown());
    EXPECT_EQ(results()->votes(), QList<int>({1, 1, 0})) << "his own vote counts too";
    answer(ben, 2);
    EXPECT_EQ(results()->votes(), QList<int>({0, 2, 0}));
    ben.leave();
    outside.time.advance(1s);
    EXPECT_EQ(results()->votes(), QList<int>({0, 1, 0}));
    ben.join(room.attendeeLink(), u"Ben"_s);
    outside.time.advance(1s);
    EXPECT_EQ(results()->votes(), QList<int>({0, 2, 0})) << "he is back, and so is his vote";

    room.shareResults(false);
    outside.time.advance(1s);
    EXPECT_FALSE(isShown());
    room.shareResults(true);
    outside.time.advance(2s);
    EXPECT_TRUE(isShown());
    QMetaObject::invokeMethod(panels().pollingObj->object(), "closeResults");
    answer(ben, 3);
    EXPECT_FALSE(isShown()) << "until they are shared anew";

    publish(); // while the results of the last one were still shared
    EXPECT_TRUE(form());
    answer(1);
    outside.time.advance(10s);
    EXPECT_FALSE(isShown()) << "those of this one are not";
    room.shareResults(true);
    outside.time.advance(2s);
    ASSERT_TRUE(results());
    EXPECT_EQ(results()->votes(), QList<int>({1, 0, 0}));
    room.closePoll();
    outside.time.advance(2s);
    EXPECT_FALSE(isShown());
}

TEST_F(PollInClass, isAskedAlthoughResultsWereAboutToShow)
{
    publish();
    answer(1);
    outside.time.advance(10s);
    room.shareResults(true);
    outside.time.advance(300ms);
    publish();
    EXPECT_TRUE(form());
    outside.time.advance(5s);
    EXPECT_TRUE(form()) << "and not the votes of the others";

    answer(1);
    outside.time.advance(10s);
    EXPECT_FALSE(isShown());
    room.shareResults(true);
    outside.time.advance(300ms);
    room.shareResults(false);
    outside.time.advance(2s);
    EXPECT_FALSE(isShown()) << "the presenter thought better of it";
    room.shareResults(true);
    outside.time.advance(2s);
    EXPECT_TRUE(isShown());
}

TEST_F(PollInClass, showsNoResultsAgainThatWereClosed)
{
    publish();
    answer(1);
    room.shareResults(true);
    outside.time.advance(10s);
    ASSERT_TRUE(isShown());
    QMetaObject::invokeMethod(panels().pollingObj->object(), "closeResults");
    room.dropConnections(GlobalInfo::getInstance().UserName);
    outside.time.advance(20s);
    answer(ben, 2);
    outside.time.advance(2s);
    EXPECT_FALSE(isShown());
    room.shareResults(false);
    outside.time.advance(1s);
    room.shareResults(true);
    outside.time.advance(2s);
    EXPECT_TRUE(isShown());
}

TEST_F(PollInClass, missesNoAnswerOfARoundThatEndedWhileHeWasAway)
{
    const struct
    {
        const char* why;
        bool isBackInTime; // for the next round
    } rows[] = {{"asked once he is back", true}, {"asked before", false}};
    for (const auto& row : rows) {
        publish();
        answer(2);
        outside.time.advance(6s);
        room.dropConnections(GlobalInfo::getInstance().UserName);
        room.closePoll();
        if (row.isBackInTime)
            outside.time.advance(20s);
        publish();
        outside.time.advance(20s);
        ASSERT_TRUE(form()) << row.why;
        EXPECT_EQ(form()->property("notice"), "") << row.why;
    }
}

TEST_F(PollInClass, countsTheWholeClassWhileItsPresenterIsAway)
{
    publish();
    answer(ben, 1);
    answer(1);
    room.shareResults(true);
    outside.time.advance(10s);
    ASSERT_TRUE(results());
    petra.leave();
    outside.time.advance(1s);
    const auto& options = *results()->options();
    EXPECT_EQ(options.data(options.index(0, 0), options.roleNames().key("percent")), "100");
}

TEST_F(PollInClass, thatCannotBeLoadedLetsTheClassGoOn)
{
    room.setSilent(true);
    ControlsLayer::getInstance().raise<session::OpenPoll>();
    EXPECT_TRUE(isShown());
    outside.time.advance(60s);
    EXPECT_FALSE(isShown());
}

TEST_F(PollInClass, thanksOnlyForAnAnswerThatWentOut)
{
    publish();
    rtmp::Connection* const connection = std::exchange(GlobalInfo::getInstance().FMSConnection, nullptr);
    answer(2);
    EXPECT_FALSE(form()->property("answered").toBool());
    EXPECT_NE(form()->property("notice"), "");
    GlobalInfo::getInstance().FMSConnection = connection;
    answer(2);
    EXPECT_TRUE(form()->property("answered").toBool());
}
