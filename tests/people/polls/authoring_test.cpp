/*
 * Drives the poll panel the way its owner would and checks which events come out of it. The
 * fixture subscribes to the panel's events and turns each poll event into one line of text with
 * its name, poll ID and user ID, while the XML of the latest one is kept apart. The tests act
 * through the CreatePoll that the panel holds, so one has to be loaded first, by loadPollComponent
 * for a new poll or by openList for saved ones. Texts are typed into its draft, which exists only
 * while a poll is being written.
 */
#include "people/polls/polllibrary.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace people;

namespace {

// A presenter's polls, and what their owner hears.
struct Authoring : testing::Test
{
    Authoring()
    {
        hear<PollSave>();
        hear<PollSaveAfterEditing>();
        hear<PollToAttendees>();
        hear<PollEditByPublisher>();
        hear<PollPublishByPublisher>();
        hear<PollDeleteByPublisher>();
        panel.on<RemovePollComponent>(life, [this] { heard.append(u"closed"_s); });
    }
    template <class Event>
    void hear()
    {
        // Members are destroyed in reverse order, so life, declared last, goes before the panel
        // and before the strings that these listeners write to.
        panel.on<Event>(life, [this](const Event& event) {
            heard.append(
                u"%1 %2 by %3"_s.arg(QLatin1String(Event::name)).arg(event.pollID).arg(event.pollUserID));
            document = event.xmlDoc;
        });
    }
    // Emptying the log here means that each expectation covers only what was heard since the
    // previous take().
    QStringList take() { return std::exchange(heard, {}); }
    CreatePoll& author() { return *panel.component(); }
    void openList()
    {
        panel.loadXmlToPollComponent(
            {{{u"id"_s, "8"}, {u"label"_s, "Why?"}}, {{u"id"_s, "9"}, {u"label"_s, "How?"}}}, by);
    }

    const CreatePoll::Author by{5, u"1001"_s};
    PollLibrary panel;
    QStringList heard;
    QString document;
    Lifetime life;
};

} // namespace

TEST_F(Authoring, writesAPollAndPublishesIt)
{
    panel.loadPollComponent(by);
    PollDraft& draft = *author().draft();
    draft.setQuestion(u"6 < 7,\nisn't it?"_s);
    draft.setOption(0, u"Yes"_s);
    author().publishPoll();
    // The question and the first option are filled and the second option is empty: blank reads 2
    // and nothing is sent.
    EXPECT_EQ(draft.property("blank"), 2);
    EXPECT_EQ(take(), QStringList());
    draft.addOption();
    draft.setOption(2, u"No"_s);
    // The options are now "Yes", "" and "No". Removing place 1 moves "No" up, so it is written as
    // n="2" below.
    draft.removeOption(1);
    author().publishPoll();
    EXPECT_EQ(take(), QStringList{u"publishPollEvt 0 by 5"_s});
    // The CDATA marks are themselves escaped, so an XML reader sees them as plain text around the
    // question. The poll ID above is 0 because this poll was never saved.
    EXPECT_EQ(document, "<poll language=\"en_US\"><Q>&lt;![CDATA[6 &lt; 7,\nisn't it?]]&gt;</Q><A>1001</A>"
                        "<O n=\"1\">&lt;![CDATA[Yes]]&gt;</O><O n=\"2\">&lt;![CDATA[No]]&gt;</O></poll>");
    EXPECT_EQ(author().state(), CreatePoll::POLL_RESULT_STATE);
    EXPECT_EQ(author().results()->votes(), QList<int>({0, 0}));
    panel.closePollLibrary();
    EXPECT_EQ(take(), QStringList{u"closed"_s});
}

TEST_F(Authoring, keepsTextsAndOptionsWithinTheirBounds)
{
    PollDraft draft;
    // The emoji takes two UTF-16 units, which makes 301. A plain cut at 300 would keep half of the
    // pair, so the whole emoji is dropped and 299 letters stay.
    draft.setQuestion(QString(299, u'a') + u"🤔"_s);
    EXPECT_EQ(draft.question(), QString(299, u'a')) << "no half emoji";
    draft.removeOption(0);
    // Nine additions and writes to places 0 to 8 ask for more than a draft holds: six options
    // remain, and writes beyond them change nothing.
    for (int i = 0; i < 9; ++i)
        draft.addOption();
    for (int i = 0; i < 9; ++i)
        draft.setOption(i, QString(200, u'b'));
    const auto poll = draft.finished();
    ASSERT_TRUE(poll);
    EXPECT_EQ(poll->options, QStringList(6, QString(150, u'b')));
    PollDraft saved({u"?"_s, QStringList(7, u"x"_s)});
    EXPECT_EQ(saved.finished()->options.size(), 7) << "what was saved elsewhere stays whole";
    EXPECT_FALSE(saved.property("canAdd").toBool());
}

TEST_F(Authoring, keepsTheSavedPollsWhereTheyWereWhenOneGoes)
{
    openList();
    const std::vector<Record> fewer{{{u"id"_s, "9"}, {u"label"_s, "How?"}}};
    const auto place = [this] { return author().property("scrllPos").toDouble(); };
    // The second argument is the scroll position to come back to. The first list after the
    // confirmed deletion restores 120, and the next one starts at 0 again.
    author().deleteSaved(0, 120);
    author().confirmDeletion(true);
    author().updatePollListHandler(fewer);
    EXPECT_EQ(place(), 120);
    author().updatePollListHandler(fewer);
    EXPECT_EQ(place(), 0);
    panel.loadXmlToPollComponent(fewer, by, true);
    EXPECT_EQ(author().property("scrollsToEnd"), true);
}

TEST_F(Authoring, editsPublishesAndDeletesSavedPolls)
{
    openList();
    // Editing begins with a request for poll 9, the one at place 1. The draft opens only when its
    // texts arrive through newPollInEditedMode, and saving then keeps the ID 9.
    author().editSaved(1);
    EXPECT_EQ(take(), QStringList{u"pollEditByPublisherEvt 9 by 5"_s});
    author().newPollInEditedMode({u"How?"_s, {u"So"_s, u"Or so"_s}});
    EXPECT_EQ(author().state(), CreatePoll::NEW_POLL_STATE);
    author().savePoll();
    author().savePoll(); // once more while it is saved
    EXPECT_EQ(take(), QStringList{u"saveAfterEditingPollEvt 9 by 5"_s});
    // Closing while a poll is being edited leads back to the list, whereas closing from the
    // results of a published poll raises the closed event.
    panel.closePollLibrary();
    EXPECT_EQ(author().state(), CreatePoll::LIST_PREVIEW_STATE);

    author().newPoll(true);
    author().draft()->setQuestion(u"New?"_s);
    author().draft()->setOption(0, u"1"_s);
    author().draft()->setOption(1, u"2"_s);
    author().savePoll();
    EXPECT_EQ(take(), QStringList{u"savePollEvt 0 by 5"_s});
    author().cancelPoll();
    EXPECT_FALSE(author().draft());

    author().deleteSaved(0);
    author().confirmDeletion(false);
    EXPECT_EQ(take(), QStringList());
    author().deleteSaved(0);
    author().confirmDeletion(true);
    // Place 1 is still poll 9, although the deletion of poll 8 was confirmed: the list changes
    // only when its owner sends a new one.
    author().publishSaved(1);
    EXPECT_EQ(take(),
              QStringList({u"pollDeleteByPublisherEvt 8 by 5"_s, u"pollPublishByPublisherEvt 9 by 5"_s}));
    // Only the options are passed. The question comes from the saved poll published just before.
    author().directPublish({u"So"_s, u"Or so"_s, u"Not at all"_s});
    EXPECT_EQ(author().results()->property("question"), "How?");
    EXPECT_EQ(author().results()->votes().size(), 3);
}
