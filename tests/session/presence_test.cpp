/*
 * Checks how a client reacts when the servers report who comes, leaves, changes or signs out, and
 * how the end of a class and shared poll results reach the screen. The tests drive a TestClass:
 * they call client methods by name, as a server would, then compare the list of participants, the
 * events heard, the log and the alert. The client's own user has the id 7, the others have other
 * ids. The tests move the time themselves, so that delays are passed without waiting.
 */
#include "base/writing.h"
#include "tests/session/testclass.h"

namespace {

// The messages carry a person's record under the key user, not bare.
Record about(const Record& user) { return {{u"user"_s, user}}; }

} // namespace

TEST(Presence, followsOthersAsTheyComeAndGo)
{
    TestClass test;
    test.connect();
    auto& server = test.mainServer();
    Record ben = TestClass::person(8, u"Ben"_s);
    server.callClient(u"OnlineMessage"_s, {about(ben)}); // before the join: no list yet
    test.join();
    int polls = 0, gone = 0;
    // With a poll published, Ben's coming and his going give a PollResult each, 2 in all, while
    // the leaving of the presenter Pat adds none.
    test.controls.isPollPublished = true;
    test.controls.on<session::PollResult>(test.life, [&] { ++polls; });
    test.controls.on<session::RemoveOfflineUserInfo>(
        test.life, [&](const auto& event) { gone = event.user.integer(u"userID"); });

    ben.set(u"userVideo", "true");
    ben.set(u"userAudio", "true");
    ben.set(u"videoStatus", "videoStarted");
    ben.set(u"audioStatus", "audioUnMuted");
    server.callClient(u"OnlineMessage"_s, {about(ben)});
    // The own user is announced as well but gets no row, so Ben stays the one name in the list.
    server.callClient(u"OnlineMessage"_s, {about(test.own)});
    ASSERT_EQ(test.names(), QStringList("Ben"));
    const Record entry = test.controls.participantColl->at(0).record(u"userInfo");
    // What the server tells as true stands in the list as waiting.
    EXPECT_EQ(entry.text(u"userVideo") + entry.text(u"userAudio"), "waitingwaiting");
    EXPECT_EQ(polls, 1);

    // The id comes as text here, while the names are kept under the number 8.
    server.callClient(u"UpdateUserNameUFS"_s, {"8", "Benjamin", ""});
    EXPECT_EQ(test.names(), QStringList("Benjamin"));
    EXPECT_EQ(test.controls.dicIdToNames.value(8), "Benjamin");

    server.callClient(u"OFFLineMessage"_s, {about(test.own), ValueList()});
    server.callClient(u"OFFLineMessage"_s, {about(TestClass::person(8, u"Ben"_s)), ValueList()});
    EXPECT_TRUE(test.names().isEmpty());
    EXPECT_EQ(gone, 8);
    EXPECT_EQ(polls, 2);
    // Pat was in no list, yet the leaving is told: the event doesn't depend on a row.
    server.callClient(u"OFFLineMessage"_s, {about(TestClass::person(9, u"Pat"_s, u"p"_s)), ValueList()});
    EXPECT_EQ(gone, 9);
    EXPECT_EQ(polls, 2);
    EXPECT_EQ(test.logged(), QStringList({"8012", "8013", "8010", "8012", "8010", "8012"}));
}

// A person is told apart from his own earlier connection by userServerID. The new connection gives
// one RemoveOfflineUserInfo for the lost one, and Ben stays in the list. A late OFFLineMessage
// with the old id then removes nobody; the one with again8 does.
TEST(Presence, keepsWhoIsBackBeforeHisLostConnectionIsMissed)
{
    TestClass test;
    test.connect();
    const Record lost = TestClass::person(8, u"Ben"_s);
    Record back = lost.copy();
    back.set(u"userServerID", "again8");
    test.join({lost});
    int gone = 0;
    test.controls.on<session::RemoveOfflineUserInfo>(test.life, [&] { ++gone; });
    const auto tell = [&](const QString& call, const Record& user) {
        test.mainServer().callClient(call, {about(user), ValueList()});
    };
    tell(u"OnlineMessage"_s, back);
    EXPECT_EQ(gone, 1) << "his camera belonged to the lost connection";
    // Told twice with the same userServerID, he counts as already there.
    tell(u"OnlineMessage"_s, back);
    tell(u"OFFLineMessage"_s, lost);
    EXPECT_EQ(test.names(), QStringList("Ben"));
    EXPECT_EQ(gone, 1);
    tell(u"OFFLineMessage"_s, back);
    EXPECT_EQ(test.names(), QStringList());
    EXPECT_EQ(gone, 2);
}

TEST(Presence, shortensNamesThatNobodyWouldRead)
{
    TestClass test;
    test.connect();
    const QString endless(5000, u'a');
    test.join({TestClass::person(8, endless)});
    EXPECT_EQ(test.names(), QStringList(readName(endless)));
    // The added b lies beyond what readName keeps, so the new name must shorten to the same text
    // as the old one.
    test.mainServer().callClient(u"UpdateUserNameUFS"_s, {"8", endless + u'b', ""});
    EXPECT_EQ(test.names(), QStringList(readName(endless)));
    EXPECT_LT(test.controls.dicIdToNames.value(8).size(), 1000);
}

// No OFFLineMessage is sent here: the second join brings a new list, and the difference tells who
// is gone. Ben is in the first list alone and is reported, Cat is in both and isn't, Dan is added.
TEST(Presence, tellsWhoHasLeftWhileTheConnectionWasLost)
{
    TestClass test;
    test.connect();
    QStringList gone;
    test.controls.on<session::RemoveOfflineUserInfo>(
        test.life, [&](const auto& event) { gone.append(event.user.text(u"userName")); });
    test.join({TestClass::person(8, u"Ben"_s), TestClass::person(9, u"Cat"_s)});
    test.join({TestClass::person(9, u"Cat"_s), TestClass::person(10, u"Dan"_s)});
    EXPECT_EQ(gone, QStringList("Ben"));
    EXPECT_TRUE(test.controls.participant(10));
    EXPECT_FALSE(test.controls.participant(8));
}

TEST(Presence, changesThisUserAsItChangesTheOthers)
{
    TestClass test(u"a"_s);
    test.connect();
    test.join({TestClass::person(8, u"Ben"_s)});
    int told = 0;
    test.controls.on<session::OwnUserChange>(test.life, [&] { ++told; });
    Record moved = test.own.copy();
    moved.set(u"groupID", "3");
    moved.set(u"groupName", "Group 3");
    moved.set(u"groupUserType", "gl");
    const struct
    {
        QString call;
        ValueList arguments;
        QString field, becomes;
    } rows[] = {
        {u"userGroupUpdated"_s, {about(moved), Record()}, u"groupUserType"_s, u"gl"_s},
        {u"BlockAttendeeRequestUFS"_s, {"9", "7", "blocked"}, u"userBlocked"_s, u"blocked"_s},
        {u"BlockAttendeeRequestUFS"_s, {"9", "7", "unblock"}, u"userBlocked"_s, u"unblock"_s},
        {u"UpdateUserNameUFS"_s, {"7", "Anna", ""}, u"userName"_s, u"Anna"_s},
    };
    // The rows run in one session, so their changes add up: at the end name, group and group type
    // read Anna, 3 and gl. Unblock comes after blocked so that it has something to change.
    for (const auto& row : rows) {
        told = 0;
        test.mainServer().callClient(row.call, row.arguments);
        EXPECT_EQ(test.controls.clientDetails.record(u"user").text(row.field), row.becomes);
        EXPECT_EQ(told, 1) << qPrintable(row.call);
    }
    EXPECT_EQ(test.info.UserName + test.info.UserGroupID + test.info.UserGroupType, "Anna3gl");
    EXPECT_EQ(test.controls.audioVideoGlobalObj.toRecord().text(u"groupID"), "3")
        << "where his camera will be seen";
    EXPECT_EQ(test.names(), QStringList("Ben")) << "he is still in no list of the others";
}

// Ben's leaving must not touch the count that belongs to the later join. Cat's one video is
// counted once, and still so after 15 seconds, in which delayed work would have shown.
TEST(Presence, leavesTheVideosOfANewJoinAsTheServerCountsThem)
{
    TestClass test;
    test.connect();
    test.join({TestClass::person(8, u"Ben"_s)});
    test.mainServer().callClient(u"OFFLineMessage"_s, {about(TestClass::person(8, u"Ben"_s)), ValueList()});
    Record cat = TestClass::person(9, u"Cat"_s);
    cat.set(u"userVideo", "true");
    test.join({cat}); // after a loss
    test.time.advance(15s);
    EXPECT_EQ(test.controls.dicVidCount, (QHash<QString, int>{{u"-1"_s, 1}}));
}

TEST(Presence, changesTheRightRowAfterOthersHaveLeft)
{
    TestClass test;
    test.connect();
    test.join(
        {TestClass::person(8, u"Ben"_s), TestClass::person(9, u"Cat"_s), TestClass::person(10, u"Dan"_s)});
    // Starts at -1, so that a missing signal can't pass for row 0. The rows expected below are 2,
    // 1 and 0, so a signal that fails to come later would show up too.
    int changed = -1;
    QObject::connect(test.controls.participantColl.get(), &RecordList::dataChanged,
                     [&](const QModelIndex& first) { changed = first.row(); });
    const auto rename = [&](int id) { test.mainServer().callClient(u"UpdateUserNameUFS"_s, {id, "New"}); };
    rename(10);
    EXPECT_EQ(changed, 2);
    // Ben's row 0 goes, which moves Cat from 1 to 0 and Dan from 2 to 1. An index remembered from
    // before would hit the wrong row or point past the end.
    test.mainServer().callClient(u"OFFLineMessage"_s, {about(TestClass::person(8, u"Ben"_s))});
    rename(10);
    EXPECT_EQ(changed, 1);
    rename(9);
    EXPECT_EQ(changed, 0);
    EXPECT_EQ(test.names(), QStringList({"New", "New"}));
}

// The expected counts add up as one event for a stopped video and one for a presenter whose
// settings say deny. The last row has both and gives 2, the second has neither and gives 0; muted
// audio alone adds none.
TEST(Presence, marksWhoComesWithoutRunningStreams)
{
    const struct
    {
        QString type, settings, video, audio;
        size_t announced;
    } rows[] = {{u"a"_s, u"allow"_s, u"videoStopped"_s, u"audioMuted"_s, 1},
                {u"a"_s, u"deny"_s, u"videoStarted"_s, u"audioMuted"_s, 0},
                {u"p"_s, u"deny"_s, u"videoStarted"_s, u"audioUnMuted"_s, 1},
                {u"p"_s, u"deny"_s, u"videoStopped"_s, u"audioMuted"_s, 2}};
    for (const auto& row : rows) {
        TestClass test;
        test.connect();
        Record ben = TestClass::person(8, u"Ben"_s, row.type);
        ben.set(u"userSettings", row.settings);
        ben.set(u"videoStatus", row.video);
        ben.set(u"audioStatus", row.audio);
        size_t heard = 0;
        test.controls.on<session::AudioVideoStopped>(
            test.life, [&](const auto& event) { heard += event.user.text(u"userName") == "Ben"_L1; });
        test.join({ben});
        EXPECT_EQ(heard, row.announced);
    }
}

// Two things end the session: a call that says so, and an OnlineMessage for user 7 with another
// userServerID. The old alert closes and the store is emptied at once; the new alert is looked for
// half a second later and is known by its parent_name.
TEST(SignOut, leavesAtOnceAndSaysWhyOverTheNextScreen)
{
    const struct
    {
        QString call;
        Value argument;
        QString code;
    } rows[] = {
        {u"AllreadyLogedIn"_s, "", u"3203"_s},
        {u"OnlineMessage"_s, about({{u"userID"_s, "7"}, {u"userServerID"_s, "elsewhere"}}), u"3202"_s},
    };
    for (const auto& row : rows) {
        auto test = std::make_unique<TestClass>();
        test->connect();
        test->join();
        test->time.settle();
        test->alert.show(u"An old notice"_s);
        int left = 0;
        // The handler takes the listeners away while the event is still being told, so the
        // sign-out has to bear that in the middle of its work.
        test->controls.on<session::SessionEndedFMS>(test->life, [&] {
            ++left;
            test->controls.removeCLEventListenersSO();
        });
        test->mainServer().callClient(row.call, {row.argument});
        EXPECT_EQ(left, 1);
        EXPECT_FALSE(test->alert.isOpen());
        EXPECT_TRUE(test->stores.open(u"VC_iPadVc"_s).keys().isEmpty());
        EXPECT_EQ(test->logged().last(), row.code);
        test->time.advance(500ms);
        EXPECT_EQ(test->alert.parent_name, "automaticSignOut");
    }
}

// A lost connection comes back with a new userServerID, and the server may announce it before the
// join does. After connectionLost that is no second client, and neither is a message without a
// userServerID. Once the client has joined as again7, a message for 7 with a different one ends
// the session.
TEST(SignOut, takesNoReturnOfThisClientForAnotherOne)
{
    TestClass test;
    test.connect();
    test.join();
    int left = 0;
    test.controls.on<session::SessionEndedFMS>(test.life, [&] { ++left; });
    test.controls.connectionLost();
    test.own.set(u"userServerID", "again7");
    test.mainServer().callClient(u"OnlineMessage"_s, {about(test.own)}); // overtakes the join
    test.join();
    EXPECT_EQ(left, 0);
    test.mainServer().callClient(u"OnlineMessage"_s, {about({{u"userID"_s, "7"}})}); // by no connection
    EXPECT_EQ(left, 0);
    test.mainServer().callClient(u"OnlineMessage"_s, {about(TestClass::person(7, u"Ann"_s))});
    EXPECT_EQ(left, 1);
}

// Whichever server says it, both get AutoSessionEnd. ClassOvered follows the main server's word:
// streaming, main, main gives 2, streaming alone gives 0. The client leaves once, however often
// the end is told.
TEST(ClassEnd, closesWhateverIsAskedAndLeadsOutOfTheClass)
{
    const struct
    {
        const char* why;
        QString openAlert;
        QStringList calls; // of the servers: which says that the class is over
    } rows[] = {
        {"the main server says it", {}, {"main"}},
        {"the streaming server says it", {}, {"streaming"}},
        {"both do", {}, {"streaming", "main", "main"}},
        {"a plain notice gives way", u"notice"_s, {"main", "streaming"}},
        {"an exit dialog too", u"vcExitSession"_s, {"main"}},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        TestClass test;
        test.connect();
        test.join();
        // A plain notice is opened without a name, the exit dialog under the name vcExitSession.
        if (!row.openAlert.isEmpty())
            test.alert.show(u"?"_s, {}, row.openAlert == "notice"_L1 ? QString() : row.openAlert);
        int over = 0;
        test.controls.on<session::ClassOvered>(test.life, [&] { ++over; });
        for (const auto& from : row.calls)
            (from == "main"_L1 ? test.mainServer() : test.streamingServer()).callClient(u"SessionEnd"_s);
        EXPECT_EQ(over, row.calls.count(u"main"_s));
        EXPECT_TRUE(test.mainServer().lastCall(u"AutoSessionEnd"_s));
        EXPECT_TRUE(test.streamingServer().lastCall(u"AutoSessionEnd"_s));

        // The message has replaced an open alert by now, but the way out comes later: not yet
        // after 0.3 seconds, once after 10.3.
        test.time.advance(300ms);
        EXPECT_EQ(test.alert.message(), Texts::bundle().text(u"DVThisClsOverMsg"_s));
        EXPECT_EQ(test.timesLeft, 0);
        test.time.advance(10s);
        EXPECT_EQ(test.timesLeft, 1);
    }
}

// With the screen closed, a SessionEnd is neither answered to the server nor shown to the user.
TEST(ClassEnd, doesNothingWithoutAClassOnTheScreen)
{
    TestClass test;
    test.connect();
    test.closeScreen();
    test.mainServer().callClient(u"SessionEnd"_s);
    test.time.advance(10s);
    EXPECT_FALSE(test.alert.isOpen());
    EXPECT_FALSE(test.mainServer().lastCall(u"AutoSessionEnd"_s));
}

TEST(PollSharing, tellsOnlyWhatChangesAfterTheFirstSync)
{
    TestClass test(u"a"_s);
    test.connect();
    // The object holds the text 1 before the join. The first sync sets the flag without an event;
    // then the number 1 replaces the text, and that gives the first event.
    test.media.objects.set(u"rec_poll"_s, u"pblRsltToAtt"_s, "1");
    int heard = 0;
    test.controls.on<session::PollResultSharedWithAtt>(test.life, [&] { ++heard; });
    test.join();
    test.time.settle();
    EXPECT_TRUE(test.controls.isPollResultPublishedToAtt);
    EXPECT_EQ(heard, 0);
    test.media.objects.set(u"rec_poll"_s, u"pblRsltToAtt"_s, 1);
    EXPECT_EQ(heard, 1);

    // Opened again, it tells the state: so the classroom asks for it.
    test.controls.nullifyPollSharedObject();
    test.controls.createPollSharedObject();
    test.time.settle();
    EXPECT_EQ(heard, 2);
    // Withdrawing the result clears the flag but raises no event, so heard stays at 2.
    test.media.objects.set(u"rec_poll"_s, u"pblRsltToAtt"_s, 0);
    EXPECT_FALSE(test.controls.isPollResultPublishedToAtt);
    EXPECT_EQ(heard, 2);
}
