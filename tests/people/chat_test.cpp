/*
 * Runs whole chat windows against a practice classroom within one process, on a clock that the
 * tests advance by hand. A Person ties a member with his connection to a ChatContainer; what he
 * says crosses the SlowWire to the room and comes back to the windows, where shown(), receivers()
 * and notice() turn it into plain text to compare. Some tests write straight into the room's
 * shared objects to play other clients, others cut connections to see what survives. Words reach
 * others only as time advances, so a test has to advance it between saying and asking.
 */
#include "base/delimited.h"
#include "people/chat/chatcontainer.h"
#include "people/chat/chatmarkup.h"
#include "tests/people/member.h"

#include <random>

using namespace people;
using practice::Classmate;

namespace {

// A class of the practice classroom whose people chat, each with a window of his own.
class ChatTest : public testing::Test
{
protected:
    // The window takes over the Member, and member and mate only refer to it. The callbacks
    // capture this, so a Person has to stay where it was constructed.
    struct Person
    {
        Person(ChatTest& test, const QString& link, const QString& name)
            : Person(test, std::make_unique<Member>(test.time, test.room, test.wire.connector(), link, name))
        {}
        // member and mate are declared before chat and so are bound while who still holds the
        // Member; behind chat they would be read from an empty pointer.
        Person(ChatTest& test, std::unique_ptr<Member> who)
            : member(*who), mate(who->mate),
              chat(std::move(who), test.time, [](const QString& key) { return key; })
        {
            mate.onJoined = [this] { chat.joined(); };
            mate.onOut = [this](const QString&) { chat.connectionLost(); };
            chat.on<ChatMessageRecieved>(life, [this] { ++received; });
            // Comes after the callbacks, or joined() could be missed. The second lets the joining
            // finish over the slow wire, and it passes for everybody else in the test too.
            member.enter();
            test.time.advance(1s);
        }
        void say(const QString& words)
        {
            chat.setDraft(words);
            chat.sendText();
        }
        // Ends on everybody, whatever receiver was chosen before.
        void sayTo(const Person& other, const QString& words)
        {
            chat.chooseReceiver(QString::number(other.mate.id()), {});
            say(words);
            chat.chooseEverybody();
        }
        // "Ann: hello, Me: hi" from the oldest to the newest of those that are shown. What the server has not
        // confirmed ends in "…", in "?" after a while, and in "!" when it is lost for good.
        QString shown()
        {
            QStringList lines;
            const Conversation& list = *chat.conversation();
            const auto names = list.roleNames();
            // Row 0 is the newest, so counting down gives the order of reading.
            for (int row = list.rowCount() - 1; row >= 0; --row) {
                const auto field = [&](const char* name) {
                    return list.data(list.index(row), names.key(name));
                };
                lines += (field("own").toBool() ? u"Me"_s : field("sender").toString()) + ": "_L1 +
                         field("words").toString() +
                         (field("sending").toBool()   ? u"…"_s
                          : field("late").toBool()    ? u"?"_s
                          : field("refused").toBool() ? u"!"_s
                                                      : QString());
            }
            return lines.join(", "_L1);
        }
        // Chooses the other person for a moment as a user would, which can mark his words as read,
        // and ends on everybody. Ask for notices and unread marks before calling it.
        QString shownWith(const Person& other)
        {
            chat.chooseReceiver(QString::number(other.mate.id()), {});
            const QString lines = shown();
            chat.chooseEverybody();
            return lines;
        }
        // What everybody sees alike.
        QStringList all()
        {
            QStringList lines;
            // Takes the messages themselves and not the rows of the list, which begins with
            // thirty, so that a long history is compared whole.
            for (const ChatMessage& message : chat.conversation()->messages())
                lines += message.chatMessage() + (message.state == ChatMessage::Said ? QString() : u" (?)"_s);
            return lines;
        }

        Member& member;
        Classmate& mate;
        ChatContainer chat;
        int received = 0;
        // Declared last and so destroyed first, while received and chat still exist for the
        // subscription.
        Lifetime life;
    };
    struct SlowWire : rtmp::MemoryWire
    {
        // With 20 ms for each way the server has a message after 30 ms, but the sender can't have
        // the answer before 40.
        SlowWire(Scheduler& time, practice::PracticeRoom& room) : MemoryWire(time, 20ms)
        {
            onAccept = [&room](auto transport) { room.accept(std::move(transport)); };
        }
    };
    QString notice(const Person& person)
    {
        // Format characters, such as the marks for the direction of writing, can't be seen but
        // would spoil the comparison.
        const auto isInvisible = [](QChar each) { return each.category() == QChar::Other_Format; };
        return person.chat.property("notice").toString().removeIf(isInvisible);
    }

    // "Ann (left) *": her words are unread
    static QString receivers(Person& person)
    {
        const auto* list = person.chat.property("receivers").value<QAbstractItemModel*>();
        const auto names = list->roleNames();
        QStringList people;
        for (int row = 0; row < list->rowCount(); ++row) {
            const auto field = [&](const char* name) {
                return list->data(list->index(row, 0), names.key(name));
            };
            people += field("userName").toString() + (field("here").toBool() ? u""_s : u" (left)"_s) +
                      (field("unread").toBool() ? u" *"_s : u""_s);
        }
        return people.join(", "_L1);
    }

    // The order matters: each Person uses time, room and wire while it is constructed. The three
    // join one after the other, so three seconds have passed when a test begins.
    ManualScheduler time;
    practice::PracticeRoom room{time};
    SlowWire wire{time, room};
    Person petra{*this, room.presenterLink(), {}};
    Person ann{*this, room.attendeeLink(), u"Ann"_s};
    Person ben{*this, room.attendeeLink(), u"Ben"_s};
};

} // namespace

TEST_F(ChatTest, everybodyReadsWhatWasSaidLatecomersToo)
{
    ann.say(u"x² < 4"_s);
    // Her own window shows the words at once. The dots go when the server has confirmed them.
    EXPECT_EQ(ann.shown(), "Me: x² < 4…");
    time.advance(1s);
    petra.say(u"right"_s);
    time.advance(1s);
    EXPECT_EQ(ann.shown(), "Me: x² < 4, Petra Stone: right");
    EXPECT_EQ(ben.shown(), "Ann: x² < 4, Petra Stone: right");
    EXPECT_EQ(ben.received, 2);
    Person cleo(*this, room.attendeeLink(), u"Cleo"_s);
    EXPECT_EQ(cleo.shown(), "Ann: x² < 4, Petra Stone: right");
    // What was said to everybody before she came is shown but not counted as received.
    EXPECT_EQ(cleo.received, 0);
}

TEST_F(ChatTest, privateWordsStayBetweenTwo)
{
    ann.sayTo(petra, u"I am lost"_s);
    time.advance(1s);
    // The translator given to the chat returns the key itself, hence DVSendingMsgs. The notice is
    // there after one second and gone after four.
    EXPECT_EQ(notice(petra), "Ann DVSendingMsgs");
    time.advance(3s);
    EXPECT_EQ(notice(petra), "");
    petra.sayTo(ann, u"page 7"_s);
    time.advance(1s);
    EXPECT_EQ(notice(ann), "Petra Stone DVSendingMsgs");
    time.advance(3s);
    ann.chat.chooseReceiver(QString::number(petra.mate.id()), {});
    petra.sayTo(ann, u"and 8"_s);
    time.advance(1s);
    EXPECT_EQ(notice(ann), "") << "she is reading it";
    ann.chat.chooseEverybody();
    ann.sayTo(ben, u"psst"_s);
    time.advance(20s);
    EXPECT_EQ(ann.shownWith(petra), "Me: I am lost, Petra Stone: page 7, Petra Stone: and 8");
    EXPECT_EQ(petra.shownWith(ann), "Ann: I am lost, Me: page 7, Me: and 8");
    EXPECT_EQ(ann.shownWith(ben), "Me: psst?"); // the server doesn't take it
    EXPECT_EQ(ben.received, 0);
    EXPECT_EQ(ben.shownWith(ann), "");
}

TEST_F(ChatTest, privateWordsAroundALossAreToldAndSentOnce)
{
    for (const bool numbers : {false, true}) {
        room.numberPrivateMessages(numbers);
        // The second round goes on in the same room, where both windows still hold the first one.
        // Petra's before is empty at first and then "Ann: one, Ann: two".
        const QString before = petra.shownWith(ann), own = ann.shownWith(petra);
        ann.sayTo(petra, u"one"_s);
        time.advance(30ms); // the server has it, and nobody has heard of it yet
        wire.drop();
        time.advance(1s);
        const int known = petra.received;
        // Ann's window can't know that "one" has arrived. On her return it must be neither doubled
        // nor lost, while Petra, who is still out, hears of both words only when she enters again.
        ann.member.enter();
        time.advance(1s);
        ann.sayTo(petra, u"two"_s);
        time.advance(10s);
        EXPECT_EQ(notice(petra), "");
        petra.member.enter();
        time.advance(1s);
        EXPECT_EQ(notice(petra), "Ann DVSendingMsgs");
        EXPECT_EQ(petra.received, known + 2) << "numbers " << numbers;
        const QString between = before.isEmpty() ? QString() : u", "_s;
        EXPECT_EQ(petra.shownWith(ann), before + between + "Ann: one, Ann: two"_L1);
        EXPECT_EQ(ann.shownWith(petra), own + between + "Me: one, Me: two"_L1);
        time.advance(10s);
    }
}

TEST_F(ChatTest, privateWordsStayAlsoWhereOnlyTheLastAreKept)
{
    // Such a room can't give back earlier private words after a loss, so they have to survive in
    // the window.
    room.school().habits.take(practice::Habit::lastPrivateWordsOnly);
    // The same words twice in a row are two messages and not a repetition of one.
    for (const char* words : {"page 7", "page 7", "and page 8"}) {
        petra.sayTo(ann, QString::fromLatin1(words));
        time.advance(1s);
    }
    ann.sayTo(petra, u"thanks"_s);
    time.advance(1s);
    for (const char* words : {"well done", "bye"}) {
        room.dropConnections(u"Ann"_s);
        time.advance(1s);
        petra.sayTo(ann, QString::fromLatin1(words));
        time.advance(1s);
        ann.member.enter();
        time.advance(1s);
    }
    EXPECT_EQ(ann.shownWith(petra), "Petra Stone: page 7, Petra Stone: page 7, Petra Stone: and page 8, "
                                    "Me: thanks, Petra Stone: well done, Petra Stone: bye");
    // Three before the losses and one for each of the two absences. Her own thanks don't count.
    EXPECT_EQ(ann.received, 5);
}

TEST_F(ChatTest, opensPrivateWordsFromWhereTheyAreAnnounced)
{
    // The chat only asks for room; making the window larger is left to whoever holds it, here the
    // test.
    petra.chat.onRoomWanted = [this] { petra.chat.setMaximized(true); };
    ann.sayTo(petra, u"I am lost"_s);
    time.advance(1s);
    petra.chat.openNotice();
    EXPECT_EQ(petra.shown(), "Ann: I am lost");
    EXPECT_EQ(notice(petra), "");
    petra.chat.setMaximized(false);

    ben.sayTo(petra, u"me too"_s);
    // By now the notice has gone, but the words are still unread and can be opened.
    time.advance(5s);
    petra.chat.openUnread();
    EXPECT_EQ(petra.shown(), "Ben: me too");
    petra.chat.setMaximized(false);

    ann.sayTo(petra, u"Hello?"_s);
    ben.sayTo(petra, u"Hello?"_s);
    time.advance(5s);
    petra.chat.openUnread();
    // With two writers waiting openUnread picks neither. The empty conversation of the class
    // stays, and the list of receivers marks both.
    EXPECT_EQ(petra.shown(), "");
    EXPECT_EQ(receivers(petra), "Ann *, Ben *");
}

// A word that nobody sees is lost, also when its writer has left meanwhile.
TEST_F(ChatTest, whoHasWrittenInPrivateIsMarkedUntilItIsRead)
{
    ann.sayTo(petra, u"I have to go, see my homework"_s);
    time.advance(1s);
    ann.mate.leave();
    time.advance(1s);
    EXPECT_EQ(petra.chat.property("unread"), 1);
    petra.chat.setMaximized(true);
    petra.chat.showReceiverList();
    EXPECT_EQ(receivers(petra), "Ann (left) *, Ben");
    ben.sayTo(petra, u"me too"_s);
    time.advance(1s);
    EXPECT_EQ(receivers(petra), "Ann (left) *, Ben *");
    petra.chat.chooseReceiver(QString::number(ann.mate.id()), u"Ann"_s);
    EXPECT_EQ(petra.shown(), "Ann: I have to go, see my homework");
    // Only Ann's words have been opened, so Ben's still count.
    EXPECT_EQ(petra.chat.property("unread"), 1);
    petra.chat.showReceiverList();
    // Once read, Ann moves behind Ben, whose words are still unread.
    EXPECT_EQ(receivers(petra), "Ben *, Ann (left)");
    petra.chat.chooseReceiver(QString::number(ben.mate.id()), u"Ben"_s);
    petra.chat.setShown(false); // somebody shares his screen
    // Ben's conversation is still the chosen one, but while the chat is hidden his words count as
    // unread. Showing it again is enough to read them.
    ben.sayTo(petra, u"bye"_s);
    time.advance(1s);
    EXPECT_EQ(petra.chat.property("unread"), 1);
    petra.chat.setShown(true);
    EXPECT_EQ(petra.chat.property("unread"), 0);
}

// Other servers don't count the private ones, and other clients send what nobody can see.
TEST_F(ChatTest, readsWhatOthersKeepInTheirOwnWay)
{
    const auto keep = [&](const QString& object, const QString& receiver, const QString& markup) {
        const ChatRecord record{.senderId = QString::number(ben.mate.id()),
                                .senderName = u"Ben"_s,
                                .markup = markup,
                                .receiverId = receiver};
        const QString slot = record.senderId + u'_' + receiver + u'_' + QString::number(markup.size());
        room.classroom().objects().change(object, {{slot, record.text()}});
    };
    const QString id = QString::number(petra.mate.id());
    petra.mate.leave();
    keep(u"private_all"_s, id, u"<p>I am lost</p>"_s);
    keep(u"rec_chatall"_s, u"-1"_s, u"<p> <img source=\"http://evil.example/a.png\"/></p>"_s);
    time.advance(1s);
    EXPECT_EQ(ann.shown(), "");
    Person again(*this, room.presenterLink(), {});
    // The private record is addressed to this id. The checks below mean something only if the
    // presenter's link leads to the same one again.
    ASSERT_EQ(QString::number(again.mate.id()), id);
    EXPECT_EQ(again.shown(), "");
    // The private words written while she was away count, the picture without text doesn't.
    EXPECT_EQ(again.received, 1);
    EXPECT_EQ(again.shownWith(ben), "Ben: I am lost");
}

// Only other kinds of client write to groups, and switch the chat for this one in their private records.
TEST_F(ChatTest, readsWhatIsSaidToAGroupWithWhoeverSaidIt)
{
    const auto keep = [&](const QString& object, const QString& slot, ChatRecord record) {
        record.senderId = QString::number(petra.mate.id());
        record.senderName = u"Petra Stone"_s;
        room.classroom().objects().change(object, {{slot, record.text()}});
        time.advance(1s);
    };
    // Words to a group reach Ann like private ones: they are announced and kept in her
    // conversation with the sender, not in that of the class.
    keep(u"rec_chatall"_s, u"m1"_s, {.markup = u"<p>Red group, look here</p>"_s, .receiverId = u"grp3"_s});
    EXPECT_EQ(notice(ann), "Petra Stone DVSendingMsgs");
    EXPECT_EQ(ann.shownWith(petra), "Petra Stone: Red group, look here");
    EXPECT_EQ(ann.shown(), "");
    // A record of another type now lies among Ann's private ones when she returns. It must neither
    // close her chat nor cost her what she had.
    keep(u"private_all"_s, QString::number(ann.mate.id()) + u"_1"_s, {.type = u"td"_s});
    room.dropConnections(u"Ann"_s);
    time.advance(1s);
    ann.member.enter();
    time.advance(1s);
    EXPECT_FALSE(ann.chat.property("closed").toBool());
    EXPECT_EQ(ann.shownWith(petra), "Petra Stone: Red group, look here");
}

// Some servers pass on whatever a client says of its user. Under the name of the teacher and the id of the
// whole class he would be offered for private words, which everybody would read.
TEST_F(ChatTest, offersNobodyWhoIsTheWholeClass)
{
    int count = 0;
    for (const QString& sender : {ChatRecord::everybody, u"-2"_s, u"grp3"_s}) {
        for (const QString& receiver : {ChatRecord::everybody, QString::number(ann.mate.id())}) {
            const ChatRecord record{.senderId = sender,
                                    .senderName = u"Petra Stone"_s,
                                    .markup = u"<p>What did you get?</p>"_s,
                                    .receiverId = receiver};
            const bool isPrivate = record.isPrivate();
            // The counter rises once for each record, whichever form the slot takes, so none of
            // the six overwrites another.
            const QString slot = isPrivate ? u"%1_%2"_s.arg(receiver).arg(++count) : u"m%1"_s.arg(++count);
            room.classroom().objects().change(isPrivate ? u"private_all"_s : u"rec_chatall"_s,
                                              {{slot, record.text()}});
            time.advance(1s);
            EXPECT_FALSE(ann.chat.property("noticeOpens").toBool());
        }
    }
    ann.chat.setMaximized(true);
    ann.chat.showReceiverList();
    EXPECT_EQ(receivers(ann), "Petra Stone");
    // Three of the six records appear in the class's conversation: a sender who can't be chosen as
    // a receiver can still be read there.
    EXPECT_EQ(ann.shown().count("Petra Stone: What did you get?"_L1), 3);
}

TEST_F(ChatTest, tellsOfPrivateWordsOnceItCanBeSeen)
{
    ann.chat.setShown(false); // the board takes the classroom for itself
    petra.sayTo(ann, u"page 7"_s);
    // A minute is far longer than a notice lasts, so its time must not run while the chat is
    // hidden. Once shown, it stays for more than two seconds and less than four.
    time.advance(60s);
    EXPECT_EQ(notice(ann), "Petra Stone DVSendingMsgs");
    ann.chat.setShown(true);
    time.advance(2s);
    EXPECT_EQ(notice(ann), "Petra Stone DVSendingMsgs");
    time.advance(2s);
    EXPECT_EQ(notice(ann), "");
}

// Laid out whole it would hold up everybody's screen, again each time it comes into view.
TEST_F(ChatTest, cutsWhatNobodyCouldRead)
{
    const ChatRecord record{.senderId = u"900"_s, .senderName = u"Eve"_s, .markup = QString(100'000, u'W')};
    room.classroom().objects().change(u"rec_chatall"_s, {{u"m1"_s, record.text()}});
    time.advance(1s);
    EXPECT_TRUE(ann.shown().startsWith("Eve: WWW"_L1));
    // Of 100,000 letters fewer than 6,000 characters reach the list, the sender's name included.
    EXPECT_LT(ann.shown().size(), 6000);
}

TEST_F(ChatTest, thePresenterTurnsTheChatOfAttendeesOffAndOn)
{
    const auto closed = [](Person& person) { return person.chat.property("closed").toBool(); };
    ann.chat.setDraft(u"I was just"_s);
    petra.chat.switchAttendeeChat();
    time.advance(1s);
    EXPECT_TRUE(closed(ann));
    EXPECT_EQ(ann.chat.draft(), "");
    EXPECT_FALSE(closed(petra));
    // Cleo comes after the switch, so its state has to reach those who join later.
    Person cleo(*this, room.attendeeLink(), u"Cleo"_s);
    EXPECT_TRUE(closed(cleo));

    // Two things can close a chat, the switch for the class and the block of one person. Ann's
    // stays closed until both are undone, while Cleo's opens with the switch alone.
    ann.chat.blockedByPresenterHandler();
    petra.chat.switchAttendeeChat();
    time.advance(1s);
    EXPECT_TRUE(closed(ann));
    EXPECT_FALSE(closed(cleo));
    ann.chat.unBlockedByPresenterHandler();
    EXPECT_FALSE(closed(ann));
}

// Nobody has to write it again, and nobody hopes in vain.
TEST_F(ChatTest, tellsWhatWillBecomeOfWordsOnTheirWay)
{
    // The connection goes before any time has passed, so the words don't get through. They wait in
    // Ann's window, on the way after 5 seconds and late after 15, and go out when she is back.
    ann.say(u"hello"_s);
    room.dropConnections(u"Ann"_s);
    time.advance(5s);
    EXPECT_EQ(ann.shown(), "Me: hello…");
    time.advance(10s);
    EXPECT_EQ(ann.shown(), "Me: hello?");
    ann.member.enter();
    time.advance(1s);
    EXPECT_EQ(ann.shown(), "Me: hello");
    EXPECT_EQ(ben.shown(), "Ann: hello");

    ann.say(u"and"_s);
    room.dropConnections(u"Ann"_s);
    time.advance(1s);
    // The chat is turned off while her words wait. On her return they can no longer be said, so
    // their mark becomes final.
    petra.chat.switchAttendeeChat();
    time.advance(1s);
    ann.member.enter();
    time.advance(1s);
    EXPECT_EQ(ann.shown(), "Me: hello, Me: and!");
    EXPECT_EQ(ben.shown(), "Ann: hello");

    petra.say(u"Listen"_s);
    time.advance(1s);
    EXPECT_EQ(ann.shown(), "Me: hello, Me: and!, Petra Stone: Listen");
    // The same words from the same sender settle the refused entry where it stands: "and" loses
    // its mark and stays before "Listen" instead of appearing again at the end.
    const ChatRecord late{
        .senderId = QString::number(ann.mate.id()), .senderName = u"Ann"_s, .markup = markupOf(u"and"_s)};
    room.classroom().objects().change(u"rec_chatall"_s,
                                      {{u"late"_s, late.text()}}); // it was let pass after all
    time.advance(1s);
    EXPECT_EQ(ann.shown(), "Me: hello, Me: and, Petra Stone: Listen");
}

TEST_F(ChatTest, whatCannotBeSentStaysInTheInput)
{
    room.dropConnections(u"Ann"_s);
    time.advance(1s);
    // Words typed without a connection don't wait in the conversation like those that were on
    // their way when it broke. They stay in the input, to be sent by hand.
    ann.say(u"hello"_s);
    EXPECT_EQ(ann.chat.draft(), "hello");
    EXPECT_EQ(notice(ann), "chatOffline");
    EXPECT_EQ(ann.shown(), "");
    ann.member.enter();
    time.advance(1s);
    ann.chat.sendText();
    time.advance(1s);
    EXPECT_EQ(ann.chat.draft(), "");
    EXPECT_EQ(ben.shown(), "Ann: hello");
    // White space alone is nothing to send, but the input is emptied all the same.
    ann.say(u" \n "_s);
    EXPECT_EQ(ann.chat.draft(), "");
    // The emoji takes two UTF-16 units, which makes 301. A cut at 300 would leave half of it, so
    // it goes as a whole.
    ann.chat.setDraft(QString(299, u'a') + u"😀"_s);
    EXPECT_EQ(ann.chat.draft().size(), 299); // half a character is none
}

// Who types for one person doesn't tell it to everybody when the window changes its size.
TEST_F(ChatTest, aDraftStaysWithItsReceiver)
{
    petra.chat.setMaximized(true);
    petra.chat.showReceiverList();
    EXPECT_EQ(receivers(petra), "Ann, Ben");
    petra.chat.chooseReceiver(QString::number(ann.mate.id()), u"Ann"_s);
    petra.chat.setDraft(u"your marks"_s);
    // The signal comes while the old receiver is still chosen, so the late word ends up in Ann's
    // draft and not in the one for the class.
    const auto composed = QObject::connect(&petra.chat, &ChatContainer::receiverChanges, [this] {
        petra.chat.setDraft(u"your marks are"_s); // the keyboard on the screen still had a word
    });
    petra.chat.setMaximized(false);
    petra.chat.setMaximized(true); // about the class, as before: nobody's word is cut off
    // Otherwise the next choice of a receiver would call the handler again, with everybody still
    // chosen, and put Ann's words into the draft for the class.
    QObject::disconnect(composed);
    EXPECT_EQ(petra.chat.draft(), "");
    EXPECT_EQ(petra.chat.property("receiver"), "-1");
    petra.chat.chooseReceiver(QString::number(ann.mate.id()), u"Ann"_s);
    EXPECT_EQ(petra.chat.draft(), "your marks are");
    ann.chat.showReceiverList();
    EXPECT_EQ(receivers(ann), "Petra Stone");
}

TEST_F(ChatTest, showsThirtyMessagesAtATime)
{
    const struct
    {
        int messages, pages;
    } rows[] = {{30, 1}, {31, 2}, {61, 3}};
    int said = 0;
    for (const auto& row : rows) {
        // The "new" of each round counts too. After 30 messages and one "new" there are 31, so the
        // second round adds nothing here, and the third says 32 to 60.
        for (; said < row.messages; ++said)
            ann.say(QString::number(said));
        time.advance(1s);
        Person cleo(*this, room.attendeeLink(), u"Cleo%1"_s.arg(said));
        const Conversation& list = *cleo.chat.conversation();
        EXPECT_EQ(list.rowCount(), 30);
        for (int page = 1; page < row.pages; ++page) {
            EXPECT_TRUE(list.hasOlder());
            cleo.chat.showOlder();
        }
        EXPECT_EQ(list.rowCount(), row.messages);
        EXPECT_FALSE(list.hasOlder());
        ann.say(u"new"_s);
        ++said;
        time.advance(1s);
        EXPECT_TRUE(cleo.shown().endsWith("Ann: new"_L1));
        cleo.mate.leave();
    }
}

TEST_F(ChatTest, leavesOutWhatNobodyCouldSee)
{
    std::vector<practice::SharedObjects::Change> history;
    for (int i = 0; i < 90; ++i) {
        // Only the even numbers from 20 to 88 have words, 35 of the 90.
        const QString words = i < 20 || i % 2 ? u" "_s : QString::number(i);
        history.push_back(
            {QString::number(1'000 + i), delimited::frame({u"77"_s, u"Mia"_s, words, u"-1"_s, u"09:00"_s,
                                                           u"0"_s, u"m"_s, u"0"_s, u"12"_s})});
    }
    room.classroom().objects().change(u"rec_chatall"_s, history);
    Person cleo(*this, room.attendeeLink(), u"Cleo"_s);
    const Conversation& list = *cleo.chat.conversation();
    EXPECT_EQ(list.rowCount(), 30);
    // Blank messages take no place on a page: the newest 30 with words run from 30 to 88, and the
    // next page brings the remaining five, 20 to 28.
    EXPECT_TRUE(cleo.shown().startsWith("Mia: 30, Mia: 32"_L1));
    cleo.chat.showOlder();
    EXPECT_EQ(list.rowCount(), 35);
    EXPECT_FALSE(list.hasOlder());
}

TEST_F(ChatTest, whoComesDuringAFloodReadsTheNewestOfIt)
{
    std::vector<practice::SharedObjects::Change> flood;
    for (int i = 0; i < 40'000; ++i)
        flood.push_back(
            {QString::number(1'000 + i), delimited::frame({u"77"_s, u"Mallory"_s, QString::number(i), u"-1"_s,
                                                           u"09:00"_s, u"0"_s, u"m"_s, u"0"_s, u"12"_s})});
    room.classroom().objects().change(u"rec_chatall"_s, flood);
    ann.say(u"Stop it"_s);
    time.advance(1s);
    Person cleo(*this, room.attendeeLink(), u"Cleo"_s);
    // Of 40,001 messages the newest 30,000 are left. The oldest 10,001 are gone, and what Ann said
    // last is still there.
    EXPECT_EQ(cleo.chat.conversation()->messages().size(), 30'000u);
    EXPECT_EQ(cleo.chat.conversation()->messages().back().chatMessage(), "Stop it");
}

// Everybody talks at once while connections come and go, some with words on the way.
TEST_F(ChatTest, lostConnectionsLoseDoubleAndReorderNothing)
{
    // The fixed seed repeats the same run each time with the same standard library, so a failure
    // can be looked into.
    std::mt19937 random(7);
    const auto upTo = [&](int most) { return std::uniform_int_distribution(0, most)(random); };
    Person* const people[] = {&petra, &ann, &ben};
    QStringList said;
    for (int step = 0; step < 400; ++step) {
        Person& person = *people[upTo(2)];
        if (!person.mate.isIn()) {
            person.member.enter();
        } else if (upTo(9) == 0) {
            // About one turn in ten of those who are in cuts the connection. Steps are 0 to 60 ms
            // apart and the wire takes 20, so a loss can find words under way as well as confirmed
            // ones.
            room.dropConnections(person.mate.self().text(u"userName"));
        } else {
            const QString words = QString::number(step);
            person.say(words);
            // An empty input means that the chat has taken the words and has to deliver them. What
            // it didn't take is cleared below and not expected later.
            if (person.chat.draft().isEmpty())
                said.append(words);
            person.chat.setDraft({});
        }
        time.advance(std::chrono::milliseconds(upTo(60)));
    }
    // Words may still wait in the window of somebody who is out, and they can only go once he is
    // in again.
    for (Person* person : people) {
        if (!person->mate.isIn())
            person->member.enter();
    }
    time.advance(1s);
    ASSERT_GT(said.size(), 100);
    const QStringList heard = petra.all();
    // The lists are compared unsorted, so everybody must have the same words in the same order.
    EXPECT_EQ(ann.all(), heard);
    EXPECT_EQ(ben.all(), heard);
    // Words that waited for a new connection come later than they were typed, so the order of said
    // proves nothing and both lists are sorted. Each word is the number of its step and so unique:
    // one that is lost, doubled or still marked "(?)" makes them differ.
    QStringList sorted = heard;
    std::sort(sorted.begin(), sorted.end());
    std::sort(said.begin(), said.end());
    EXPECT_EQ(sorted, said);
}
