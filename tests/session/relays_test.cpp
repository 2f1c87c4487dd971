/*
 * Checks the calls that pass between the client and the main server for controls, blocking, the
 * clock, polls and media reports. Many of them carry an id, so the tests send them with the own
 * id, 7, and with another one, to see which of the two the client acts on. Ids come as numbers or
 * as text, and both forms must match. The results are read from the server's list of calls, from
 * events, and from the fields of info and controls.
 */
#include "tests/session/testclass.h"

// The field isTransferControl picks the call: true sends TransferControl, false sends
// TakebackControls. A record for the own 7 also replaces audioVideoGlobalObj, while the one for 8
// leaves it as it was.
TEST(ControlRequests, sendAControlToTheServerAndKeepTheOwnOne)
{
    TestClass test;
    test.connect();
    test.join();
    const Record mine{{u"clientID"_s, "7"}, {u"isTransferControl"_s, "true"}};
    test.controls.UserControlUFC(mine);
    EXPECT_EQ(test.controls.audioVideoGlobalObj.toRecord(), mine);
    EXPECT_EQ(test.mainServer().calls.back().name, "TransferControl");

    const Record theirs{{u"clientID"_s, 8}, {u"isTransferControl"_s, "false"}};
    test.controls.UserControlUFC(theirs);
    EXPECT_EQ(test.mainServer().calls.back().name, "TakebackControls");
    EXPECT_EQ(test.controls.audioVideoGlobalObj.toRecord(), mine);

    const size_t before = test.mainServer().calls.size();
    // With the session off, neither request may reach the server, so the number of calls stays the
    // same.
    test.info.IsSessionOn = false;
    test.controls.UserControlUFC(theirs);
    test.controls.ReceiveStreams(8, false);
    EXPECT_EQ(test.mainServer().calls.size(), before);
}

// BlockedByPresenterForLiveVideo comes while the voice is still allowed, BlockedByPresenter after
// it was taken: hence speaks, then silent. Listeners of the first can so still see what was
// allowed before. Unblocking changes the status but leaves writing and audio off. Both calls are
// confirmed to the server, which makes 2.
TEST(Blocking, takesEveryControlAndGivesNoneBack)
{
    TestClass test(u"a"_s);
    test.connect();
    test.own.set(u"userWriting", "true");
    test.own.set(u"userAudio", "true");
    test.join();
    QStringList heard;
    test.controls.on<session::BlockedByPresenterForLiveVideo>(test.life, [&] {
        heard.append(test.controls.audioVideoGlobalObj.may(Medium::Voice) ? u"speaks"_s : u"silent"_s);
    });
    test.controls.on<session::BlockedByPresenter>(test.life, [&] {
        heard.append(test.controls.audioVideoGlobalObj.may(Medium::Voice) ? u"speaks"_s : u"silent"_s);
    });
    test.controls.on<session::UnBlockedByPresenter>(test.life, [&] { heard.append(u"unblocked"_s); });

    test.mainServer().callClient(u"BlockAttendeeRequestUFS"_s, {1, "7", "blocked"});
    test.mainServer().callClient(u"BlockAttendeeRequestUFS"_s, {1, "7", "unblock"});
    EXPECT_EQ(heard, QStringList({"speaks", "silent", "unblocked"}));
    EXPECT_FALSE(test.info.HasWrittingControl() || test.info.HasAudioControl);
    EXPECT_EQ(test.info.GetBlockStatus(), "unblock");
    EXPECT_EQ(test.mainServer().callNames().count(u"BlockAttendeeSuccessfully"_s), 2);
}

TEST(ClockRelay, reportsOnlyTheOwnExtensionToTheWebService)
{
    TestClass test;
    // Unless they are escaped, the & and the = in this id would split the query into other fields.
    test.info.SessionID = u"a&b=c"_s;
    test.connect();
    test.join();
    test.controls.SendTimerUpdate(u"150"_s);
    EXPECT_EQ(test.mainServer().calls.back().arguments, ValueList({7, "150"}));
    test.mainServer().callClient(u"RecieveTimerUpdate"_s, {8, 150});
    EXPECT_TRUE(test.http.requests.empty());
    // The own extension comes back from the server and is reported then, 150 seconds as 2.5
    // minutes. The same message for 8 led to no request.
    test.mainServer().callClient(u"RecieveTimerUpdate"_s, {7, 150});
    ASSERT_EQ(test.http.requests.size(), 1u);
    EXPECT_EQ(test.http.requests[0].method, HttpRequest::Post);
    EXPECT_EQ(test.http.requests[0].url.query(QUrl::FullyEncoded), "sessionid=a%26b%3Dc&minutes=2.5");
}

// What the server tells a latecomer may lack the time that was added since the class began.
TEST(ClockRelay, addsTimeAgainOnlyWhereTheOwnWordWasLost)
{
    const struct
    {
        const char* why;
        int others, own; // seconds by which they made the class longer
        int duration;    // that the next connection tells
        QStringList again;
    } rows[] = {
        {"lost", 0, 600, 3600, {u"600"_s}},
        {"it has arrived", 0, 600, 4200, {}},
        {"of others, and not in the plan", 300, 0, 3600, {}},
        {"lost, and that of others isn't in the plan", 300, 600, 3600, {u"600"_s}},
    };
    // The second join tells the length anew. With 600 own seconds on top of 3600, a told 4200
    // means that they have arrived, while 3600 means that they are lost and must be sent again.
    // The 300 seconds of others are left to them: the last row sends 600, not 900.
    for (const auto& row : rows) {
        TestClass test;
        test.own.set(u"sessionDuration", 3600);
        test.connect();
        test.join();
        test.mainServer().callClient(u"RecieveTimerUpdate"_s, {8, row.others});
        if (row.own > 0)
            test.controls.SendTimerUpdate(QString::number(row.own));
        // Drops what was sent before, or the first request would be taken for a repeated one.
        test.mainServer().calls.clear();
        test.own.set(u"sessionDuration", row.duration);
        test.join();
        QStringList again;
        for (const auto& call : test.mainServer().calls) {
            if (call.name == "UpdateTimer"_L1)
                again.append(call.arguments.at(1).toText());
        }
        EXPECT_EQ(again, row.again) << row.why;
    }
}

TEST(PollRelay, carriesAPollAndItsAnswers)
{
    TestClass test(u"a"_s);
    test.connect();
    test.join();
    QStringList heard;
    test.controls.on<session::OpenPoll>(test.life, [&](const session::OpenPoll& event) {
        heard.append(u"open "_s + event.poll.text(u"p_pollID"));
    });
    test.controls.on<session::PollResult>(test.life, [&] { heard.append(u"result"_s); });
    test.controls.on<session::RemovePollViewer>(test.life, [&] { heard.append(u"remove"_s); });
    test.controls.on<session::EnablePollBtn>(test.life, [&] { heard.append(u"enable"_s); });
    auto& server = test.mainServer();

    server.callClient(u"openPollViewer"_s, {7, "code", 3, "acc"}); // the own one
    server.callClient(u"openPollViewer"_s, {8, "code", 4, "acc"});
    // The last argument is whom the poll is for, and its publisher stands in the record. The call
    // for 7 opens poll 5 and makes 9 the publisher; the one for 8 is dropped.
    server.callClient(u"listenPollHandler"_s, {ValueList{Record{{u"userID"_s, 9}, {u"pollID"_s, 5}}}, "7"});
    server.callClient(u"listenPollHandler"_s, {ValueList{Record{{u"userID"_s, 9}, {u"pollID"_s, 6}}}, "8"});
    EXPECT_EQ(heard, QStringList({"open 4", "open 5"}));
    EXPECT_EQ(test.controls.pollPublisherID, "9");

    // The second argument is whom the answer is for: the one for 9 is dropped, the one for 7 is
    // kept.
    server.callClient(u"pollAnswerReceiver"_s, {10, 9, "1", "Dan"});
    server.callClient(u"pollAnswerReceiver"_s, {"10", 7, "2", "Dan"});
    EXPECT_EQ(test.controls.pollReceiverArray.count(), 1);
    EXPECT_EQ(test.controls.pollReceiverArray.at(0).text(u"optionNum"), "2");
    // Of the two closes just one may count, or remove and enable would be heard twice. After it
    // the answers are gone and no poll counts as published.
    server.callClient(u"closePollAttendeesReceiver"_s, {7});
    server.callClient(u"closePollAttendeesReceiver"_s, {8});
    EXPECT_EQ(heard.mid(2), QStringList({"result", "remove", "enable"}));
    EXPECT_EQ(test.controls.pollReceiverArray.count(), 0);
    EXPECT_FALSE(test.controls.isPollPublished);
}

TEST(PollRelay, keepsNoEndOfAnswersOfInventedPeople)
{
    TestClass test;
    test.connect();
    test.join();
    // The ids 100 to 6,099 send 6,000 answers, of which the list may hold 5,000.
    for (int id = 100; id < 6'100; ++id)
        test.mainServer().callClient(u"pollAnswerReceiver"_s, {id, 7, "1", "Nobody"});
    EXPECT_EQ(test.controls.pollReceiverArray.count(), 5'000);
    // A full list still takes the new answer of 100, which then stands in the last row, 4,999.
    test.mainServer().callClient(u"pollAnswerReceiver"_s, {100, 7, "2", "Dan"});
    EXPECT_EQ(test.controls.pollReceiverArray.at(4'999).text(u"optionNum"), "2") << "a changed mind counts";
}

TEST(MediaReports, concernThoseWhomTheyName)
{
    TestClass test(u"a"_s);
    test.connect();
    test.join();
    QStringList heard;
    test.controls.on<session::PresenterDenied>(
        test.life, [&](const auto& event) { heard.append(event.user.text(u"userName")); });
    test.controls.on<session::RecordingStatusChange>(test.life, [&] { heard.append(u"recording"_s); });
    auto& server = test.mainServer();
    // The denial that names a presenter, type p, is passed on; the one that names the attendee Ben
    // is not.
    server.callClient(u"getAllowDenyErrMsg"_s, {"", 1, "", "", "p", "Pat", "videoStarted", "-1"});
    server.callClient(u"getAllowDenyErrMsg"_s, {"", 8, "", "", "a", "Ben", "videoStarted", "-1"});
    // The report about the own user gives no event, the one about user 1 does.
    server.callClient(u"RecordingStatus"_s, {Record{{u"user"_s, test.own}}, ""});
    server.callClient(u"RecordingStatus"_s, {Record{{u"user"_s, TestClass::person(1, u"Pat"_s)}}, ""});
    EXPECT_EQ(heard, QStringList({"Pat", "recording"}));

    // The last argument says whom the latency is for: 8 leaves the value at 0, and 7 sets it, even
    // as text.
    server.callClient(u"setClientInformation"_s, {"", 1, "", 2, "latency", 321, 8});
    EXPECT_EQ(test.info.LatencyValue, 0);
    server.callClient(u"setClientInformation"_s, {"", 1, "", 2, "latency", 321, "7"});
    EXPECT_EQ(test.info.LatencyValue, 321);
}
