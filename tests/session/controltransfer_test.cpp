/*
 * Plays the server of a class and checks what the controls layer makes of its messages: offers,
 * grants and take-backs of control, missing answers, stream lists and the end of a peer group.
 * Messages go in through callClient(), mostly with a record from control(), and reports of silence
 * through the shared object vcStatus. Results are read from the recorded server calls, the raised
 * events, GlobalInfo and the participant records. The user under test has ID 7. Time is simulated,
 * so a watch runs out when a test advances it.
 */
#include "session/attendeecontrolacceptor.h"
#include "session/p2pconnection.h"
#include "tests/session/testclass.h"

namespace {

using Question = AttendeeControlAcceptor;

// The control record that a presenter sends about somebody.
Record control(int user, const QString& type, const QString& give = u"true"_s)
{
    // Video brings the sound along: control(7, "video") sets audioControl and videoControl to
    // true, "audio" sets audioControl alone, and "writing" sets writingControl alone. A permission
    // that is not concerned says false, in a take-back as in a grant.
    const bool hasPicture = type == "video"_L1;
    return {{u"clientID"_s, user},
            {u"userID"_s, user},
            {u"userType"_s, "a"},
            {u"userSettings"_s, "allow"},
            {u"groupID"_s, "-1"},
            {u"controlType"_s, type},
            {u"isTransferControl"_s, give},
            {u"writingControl"_s, type == "writing"_L1 ? give : u"false"_s},
            {u"audioControl"_s, type == "writing"_L1 ? u"false"_s : give},
            {u"videoControl"_s, hasPicture ? give : u"false"_s},
            {u"audioStatus"_s, "audioUnMuted"},
            {u"videoStatus"_s, hasPicture ? "videoStarted" : ""}};
}

struct AttendeeClass : TestClass
{
    AttendeeClass() : TestClass(u"a"_s)
    {
        connect();
        join();
    }
    void offer(const QString& type) { call(u"VideoAccessFromPresenter"_s, {control(7, type), ""}); }
    void call(const QString& method, const ValueList& arguments)
    {
        mainServer().callClient(method, arguments);
    }
    Question& question() { return controls.acceptor(); }
    QString told(const QString& slot) const { return media.objects.value(u"vcStatus"_s, slot).toText(); }
};

} // namespace

TEST(ConsentRequest, asksForWhatTheAttendeeLacks)
{
    const struct
    {
        QString offered;
        bool hasAudio;
        // What the user lacks decides the state: video without sound so far gives HasNoControl,
        // video with hasAudio gives HasAudio, and an offer of audio gives HasGotAudio.
        Question::State question;
        void (Question::*answer)();
        QString call, type; // sent to the server
    } rows[] = {
        {u"video"_s, false, Question::HasNoControl, &Question::accept, u"TransferControl"_s, u"video"_s},
        {u"video"_s, false, Question::HasNoControl, &Question::acceptAudioOnly, u"TransferControl"_s,
         u"audio"_s},
        {u"video"_s, true, Question::HasAudio, &Question::accept, u"TransferControl"_s, u"video"_s},
        {u"audio"_s, false, Question::HasGotAudio, &Question::accept, u"TransferControl"_s, u"audio"_s},
        {u"audio"_s,
         false,
         Question::HasGotAudio,
         &Question::attendeeDenyControls,
         u"AttendeeDeniedVideoControl"_s,
         {}}};
    for (const auto& row : rows) {
        AttendeeClass test;
        test.info.HasAudioControl = row.hasAudio;
        test.offer(row.offered);
        test.call(u"VideoAccessFromPresenter"_s, {control(7, u"writing"_s), ""}); // one at a time
        ASSERT_EQ(test.question().state(), row.question);
        (test.question().*row.answer)();
        (test.question().*row.answer)(); // a second tap before the pop-up is gone
        EXPECT_EQ(test.question().state(), Question::Closed);
        // The second tap finds the question closed and sends nothing, so the count stays at one.
        EXPECT_EQ(test.mainServer().callNames().count(row.call), 1);
        const auto& arguments = test.mainServer().calls.back().arguments;
        // An empty type marks the refusal, which sends false and then the record it refuses. An
        // acceptance sends the record first, narrowed to what was accepted: acceptAudioOnly on a
        // video offer gives controlType audio and videoControl false.
        if (row.type.isEmpty()) {
            EXPECT_EQ(arguments[0], Value(false));
            EXPECT_EQ(arguments[1].toRecord().integer(u"clientID"), 7);
        } else {
            EXPECT_EQ(arguments[0].toRecord().text(u"controlType"), row.type);
            EXPECT_EQ(arguments[0].toRecord().text(u"videoControl"),
                      row.type == "video"_L1 ? "true" : "false");
        }
        // Longer than the ten and sixty seconds of the watch, so a watch that outlived the answer
        // would have written its report by now.
        test.time.advance(2min);
        EXPECT_EQ(test.told(u"noRespTen"_s), "");
    }
}

TEST(ConsentRequest, isRefusedAfterAMinuteWithoutAnAnswer)
{
    AttendeeClass test;
    test.call(u"VideoAccessFromPresenter"_s, {control(8, u"video"_s), ""});
    EXPECT_EQ(test.question().state(), Question::Closed); // meant for somebody else
    test.offer(u"video"_s);
    test.time.advance(9999ms);
    EXPECT_EQ(test.told(u"noRespTen"_s), "");
    test.time.advance(1ms);
    // User, control type and a flag, joined by ². The flag is 1 here, where a question is still
    // open, and 0 in the next test, where a granted stream stays unconfirmed.
    EXPECT_EQ(test.told(u"noRespTen"_s), "7²video²1");
    // 10 s and 50 s make the full minute, at which the second report goes out and the question is
    // refused on the user's behalf, once.
    test.time.advance(50s);
    EXPECT_EQ(test.told(u"noRespSixty"_s), "7²video²1");
    EXPECT_EQ(test.question().state(), Question::Closed);
    EXPECT_EQ(test.mainServer().callNames().count(u"AttendeeDeniedVideoControl"_s), 1);
    EXPECT_TRUE(test.logged().contains(u"3216"_s) && test.logged().contains(u"3217"_s));
}

TEST(NoResponseWatch, runsUntilTheGrantedStreamIsConfirmed)
{
    for (const bool confirmed : {true, false}) {
        AttendeeClass test;
        // A grant without a question before it starts a watch as well, now waiting for the
        // confirmation.
        test.call(u"TransferUserControlUFS"_s, {control(7, u"audio"_s), "audio", "false", "a7_c1_a_-1_5"});
        test.time.advance(5s);
        if (confirmed)
            test.call(u"UpdatePresenterViewAfterTransferControl"_s, {control(7, u"audio"_s), ValueList()});
        // With the 5 s above this is past the minute, so without a confirmation noRespSixty is
        // written.
        test.time.advance(1min);
        EXPECT_EQ(test.told(u"noRespSixty"_s), confirmed ? "" : "7²audio²0");
        EXPECT_FALSE(test.mainServer().callNames().contains(u"AttendeeDeniedVideoControl"_s));
    }
}

TEST(NoResponseWatch, watchesOnlyAttendeesWhoLackTheControl)
{
    const struct
    {
        const char* why;
        QString userType, group, offered;
        bool hasAudio;
    } rows[] = {{"a presenter", u"p"_s, u"p"_s, u"video"_s, false},
                {"leads a group", u"a"_s, u"gl"_s, u"video"_s, false},
                {"is heard already", u"a"_s, u"a"_s, u"audio"_s, true},
                {"needs no device to write", u"a"_s, u"a"_s, u"writing"_s, false}};
    for (const auto& row : rows) {
        TestClass test(row.userType);
        test.own.set(u"groupUserType", row.group);
        test.connect();
        test.join();
        test.info.HasAudioControl = row.hasAudio;
        test.mainServer().callClient(u"VideoAccessFromPresenter"_s, {control(7, row.offered), ""});
        test.time.advance(10min);
        // The question stays open for ten minutes: without a watch nothing refuses it for the
        // user.
        EXPECT_NE(test.controls.acceptor().state(), Question::Closed) << row.why;
        // Undefined is stricter than empty: the slot was not written at all.
        EXPECT_TRUE(test.media.objects.value(u"vcStatus"_s, u"noRespTen"_s).isUndefined()) << row.why;
    }
}

TEST(ControlTransfer, givesTheUserWhatTheServerGrants)
{
    AttendeeClass test;
    QStringList heard;
    test.controls.on<session::VideoControlTransfer>(test.life, [&] { heard.append(u"video"_s); });
    test.controls.on<session::AvSync>(
        test.life, [&] { heard.append(u"publish "_s + test.controls.audioVideoGlobalObj.streamName()); });
    test.controls.on<session::UpdateIconsOfControlBar>(test.life,
                                                       [&](const session::UpdateIconsOfControlBar& change) {
                                                           heard.append(u"icons "_s + change.controlType);
                                                       });

    test.call(u"TransferUserControlUFS"_s, {control(8, u"video"_s), "video", "false", "a8_c1_v_-1_5"});
    EXPECT_TRUE(heard.isEmpty());

    test.call(u"TransferUserControlUFS"_s, {control(7, u"video"_s), "video", "true", "a7_c1_v_-1_5"});
    // Order matters here: the transfer, then publishing, then the icons. The name the server gave,
    // a7_c1_v_-1_5, is published with _s1 at its end.
    EXPECT_EQ(heard, QStringList({"video", "publish a7_c1_v_-1_5_s1", "icons video"}));
    EXPECT_TRUE(test.info.HasVideoControl && test.info.HasAudioControl);
    EXPECT_FALSE(test.controls.audioVideoGlobalObj.goesToPeers());
    // The server hears of success after the stream is published, not when the grant arrives; the
    // call below stands in for the publisher.
    EXPECT_FALSE(test.mainServer().callNames().contains(u"TransferControlSuccessfully"_s));
    test.controls.SuccessfullyPublishStream(test.controls.audioVideoGlobalObj);
    const auto* confirmed = test.mainServer().lastCall(u"TransferControlSuccessfully"_s);
    ASSERT_TRUE(confirmed);
    EXPECT_EQ(confirmed->arguments[1], Value("false"));

    // An attendee who writes has no stream to publish.
    heard.clear();
    test.call(u"TransferUserControlUFS"_s, {control(7, u"writing"_s), "writing", "false", "x"});
    EXPECT_EQ(heard, QStringList("icons writing"));
    EXPECT_TRUE(test.info.HasWrittingControl());
    // With no stream to wait for, the confirmation goes out at once: one for video, one for
    // writing.
    EXPECT_EQ(test.mainServer().callNames().count(u"TransferControlSuccessfully"_s), 2);

    test.info.IsSessionOn = false;
    test.call(u"TransferUserControlUFS"_s, {control(7, u"writing"_s), "writing", "false", "x"});
    // Once the session is off the same grant is not confirmed, and the count stays at two.
    EXPECT_EQ(test.mainServer().callNames().count(u"TransferControlSuccessfully"_s), 2);
}

TEST(ControlTransfer, takesBackWhatTheServerNames)
{
    AttendeeClass test;
    test.info.HasVideoControl = test.info.HasAudioControl = true;
    test.info.setHasWrittingControl(true);
    QStringList heard;
    test.controls.on<session::ControlTakeBack>(test.life, [&] {
        heard.append(test.controls.audioVideoGlobalObj.type());
        test.controls.UnpublishSuccessful(test.controls.audioVideoGlobalObj); // as the publisher does
    });
    test.controls.on<session::RemoveUserVideo>(
        test.life, [&](const auto& event) { heard.append(QString::number(event.userID)); });

    Record writing = control(7, u"writing"_s, u"false"_s);
    writing.set(u"status", "as it was");
    test.call(u"TakebackUserControlUFS"_s, {writing});
    EXPECT_FALSE(test.info.HasWrittingControl());
    EXPECT_TRUE(test.info.HasVideoControl && test.info.HasAudioControl);
    EXPECT_EQ(test.mainServer().calls.back().arguments[1], Value("as it was"));

    test.offer(u"video"_s);
    test.call(u"TakebackUserControlUFS"_s, {control(7, u"video"_s, u"false"_s)});
    EXPECT_FALSE(test.info.HasVideoControl || test.info.HasAudioControl);
    EXPECT_EQ(test.question().state(), Question::Closed);
    // One answer for the pen, which raises no ControlTakeBack, and one for the video, whose
    // handler above reports the unpublishing.
    EXPECT_EQ(test.mainServer().callNames().count(u"TakebackControlsSuccessfully"_s), 2);
    test.call(u"UpdatePresenterViewAfterTakeback"_s, {control(7, u"video"_s, u"false"_s), "", ValueList()});
    EXPECT_EQ(heard, QStringList({"video", "7"}));
    EXPECT_TRUE(test.logged().contains(u"3207"_s));
}

TEST(ControlTransfer, showsThePresenterWhatBecameOfHisAttendees)
{
    TestClass test;
    test.connect();
    test.join({TestClass::person(8, u"Ben"_s)});
    test.time.settle();
    // Both are handles to the live entry of the list, so shown() sees later changes without
    // fetching them again.
    const Record ben = test.controls.participantColl->at(0), user = ben.record(u"userInfo");
    const auto shown = [&] {
        return QStringList{user.text(u"userVideo"), user.text(u"userAudio"), user.text(u"userWriting"),
                           user.text(u"audioStatus"), ben.text(u"isNotResponding")};
    };
    const auto call = [&](const QString& method, const ValueList& arguments) {
        test.mainServer().callClient(method, arguments);
    };
    const struct
    {
        const char* what;
        std::function<void()> happens;
        // userVideo, userAudio, userWriting, audioStatus and isNotResponding, in the order of
        // shown(). The steps build on one another: each starts from what the ones before it left.
        QStringList shown;
    } steps[] = {
        {"the list gives video",
         [&] { test.controls.updateParticipantControls(8, u"tr"_s, u"video"_s); },
         {"waiting", "waiting", "false", "", ""}},
        {"no answer",
         [&] { test.media.objects.set(u"vcStatus"_s, u"noRespTen"_s, u"8²video²1"_s); },
         {"waiting", "waiting", "false", "", "1"}},
        {"refused",
         [&] {
             // Ends the waiting for both media, takes audioUnMuted from the record and clears the
             // mark set by the missed answer.
             call(u"AttendeeDeniedVideoControlFS"_s, {false, control(8, u"video"_s, u"false"_s)});
         },
         {"false", "false", "false", "audioUnMuted", "0"}},
        {"accepted",
         [&] {
             // From here on the attendee holds the control, so the late report in the next step
             // must not mark him as not responding.
             call(u"UpdatePresenterViewAfterTransferControl"_s, {control(8, u"video"_s), ValueList()});
         },
         {"true", "true", "false", "audioUnMuted", "0"}},
        {"missed at the same moment",
         [&] { test.media.objects.set(u"vcStatus"_s, u"noRespTen"_s, u"8²video²0"_s); },
         {"true", "true", "false", "audioUnMuted", "0"}},
        {"muted",
         [&] {
             Record muted = control(8, u"audio"_s);
             muted.set(u"audioStatus", "audioMuted");
             call(u"UpdatePresenterViewAfterAudioVideoChange"_s, {"", 8, "audio", "", "videoStarted", muted});
         },
         {"true", "true", "false", "audioMuted", "0"}},
        {"the list takes it",
         [&] { test.controls.updateParticipantControls(8, u"tk"_s, u"video"_s); },
         {"waiting", "waiting", "false", "audioMuted", "0"}},
        {"taken",
         [&] {
             // The record says audioUnMuted, yet the entry keeps audioMuted: a take-back ends the
             // permissions and leaves the state of the sound.
             call(u"UpdatePresenterViewAfterTakeback"_s,
                  {control(8, u"video"_s, u"false"_s), "", ValueList()});
         },
         {"false", "false", "false", "audioMuted", "0"}},
    };
    for (const auto& step : steps) {
        step.happens();
        test.time.settle();
        EXPECT_EQ(shown(), step.shown) << step.what;
    }
    test.controls.updateParticipantControls(9, u"tr"_s, u"video"_s); // nobody
    test.controls.updateParticipantControls(8, u"raiseHand"_s, {}, u"deny"_s, "1");
    EXPECT_EQ(user.text(u"userRaisehand") + user.text(u"userSettings"), "1deny");
}

TEST(SilentAttendees, loseWhatTheyDoNotUseAndNothingElse)
{
    TestClass test;
    test.media.objects.set(u"vcStatus"_s, u"noRespSixty"_s, u"8²video²0"_s); // from before
    test.connect();
    test.join({TestClass::person(8, u"Ben"_s)});
    test.time.advance(1s);
    test.media.objects.set(u"vcStatus"_s, u"noRespSixty"_s, u"8²video²1"_s); // refuses by himself
    test.media.objects.set(u"vcStatus"_s, u"noRespSixty"_s, u"9²video²0"_s); // is gone
    test.media.objects.set(u"vcStatus"_s, u"noRespSixty"_s, u"7²video²0"_s); // this presenter
    test.time.settle();
    // None of the four reports counts: one is older than the connection, one carries flag 1, one
    // names an absent user and one the presenter himself.
    EXPECT_FALSE(test.mainServer().callNames().contains(u"TakebackControls"_s));

    // The same text as the one set before connecting; now it comes while Ben is in the class, and
    // his control is taken back for him.
    test.media.objects.set(u"vcStatus"_s, u"noRespSixty"_s, u"8²video²0"_s);
    test.time.settle();
    const auto* call = test.mainServer().lastCall(u"TakebackControls"_s);
    ASSERT_TRUE(call);
    const Record sent = call->arguments[0].toRecord();
    EXPECT_EQ(sent.integer(u"clientID"), 8);
    EXPECT_EQ(sent.text(u"controlType") + sent.text(u"isTransferControl"), "videofalse");
    // It becomes Ben's own control record, so it has to say who he is.
    EXPECT_EQ(sent.text(u"userName") + sent.text(u"groupID"), "Ben-1");

    // A classmate can write the same about somebody who speaks.
    const int calls = test.mainServer().callNames().count(u"TakebackControls"_s);
    test.mainServer().callClient(u"UpdatePresenterViewAfterTransferControl"_s,
                                 {control(8, u"audio"_s), ValueList()});
    test.time.settle();
    test.media.objects.set(u"vcStatus"_s, u"noRespSixty"_s, u"8²audio²0"_s);
    test.media.objects.set(u"vcStatus"_s, u"noRespSixty"_s, u"8²video²0"_s); // which takes the voice as well
    test.time.settle();
    EXPECT_EQ(test.mainServer().callNames().count(u"TakebackControls"_s), calls);
}

TEST(StreamList, handsOverWhatCanBePlayed)
{
    const struct
    {
        const char* what;
        int user;
        QString type;
        Value video, audio;
        // The event and the stream name s; empty when nothing is to be played. A stopped picture
        // with sound plays as audio, while one without sound still goes out as video.
        QString playedAs;
    } rows[] = {
        {"a picture", 8, u"video"_s, "videoStarted", "audioMuted", u"video s"_s},
        {"a stopped picture with sound", 8, u"video"_s, "videoStopped", "audioUnMuted", u"audio s"_s},
        {"a stopped picture without sound", 8, u"video"_s, "videoStopped", "audioMuted", u"video s"_s},
        {"a voice", 8, u"audio"_s, "", "audioUnMuted", u"audio s"_s},
        {"a muted voice", 8, u"audio"_s, "", "audioMuted", {}},
        {"nothing known", 8, u"video"_s, {}, {}, {}},
        {"the own one", 7, u"video"_s, "videoStarted", "audioUnMuted", {}}};
    for (const auto& row : rows) {
        AttendeeClass test;
        QString heard;
        test.controls.on<session::VideoReceive>(test.life, [&](const session::VideoReceive& event) {
            heard += u"video "_s + event.stream.text(u"stream");
        });
        test.controls.on<session::AudioReceive>(test.life, [&](const session::AudioReceive& event) {
            heard += u"audio "_s + event.stream.text(u"stream");
        });
        QString heardBeforeTheEnd;
        // The dot tells an event that came with nothing heard from one that did not come. The text
        // before it shows that the streams were handed over first.
        test.controls.on<session::AllStreamsListed>(test.life, [&] { heardBeforeTheEnd = heard + u'.'; });
        const ValueList list{Record{{u"stream"_s, "s"},
                                    {u"streamType"_s, row.type},
                                    {u"userID"_s, row.user},
                                    {u"videoStatus"_s, row.video},
                                    {u"audioStatus"_s, row.audio}}};
        // The last argument names the receiver. If this list were taken as well, the stream would
        // be heard twice.
        test.call(u"ListenAllStreams"_s, {list, false, "8"}); // for somebody else
        test.call(u"ListenAllStreams"_s, {list, false, "7"});
        EXPECT_EQ(heard, row.playedAs) << row.what;
        EXPECT_EQ(heardBeforeTheEnd, row.playedAs + u'.') << row.what;
    }
}

TEST(VideoCount, countsPicturesOfAttendeesAndThoseThatAreOnTheWay)
{
    TestClass test;
    test.connect();
    Record cat = TestClass::person(9, u"Cat"_s);
    // Cat's picture is on the way, so she counts without a stream in the list.
    cat.set(u"inProgress", "1");
    test.join({TestClass::person(8, u"Ben"_s), cat});
    const auto stream = [](int user, const QString& userType, const QString& type) {
        return Record{{u"userID"_s, user},
                      {u"userType"_s, userType},
                      {u"groupID"_s, user == 10 ? "g2" : "-1"},
                      {u"streamType"_s, type}};
    };
    const auto count = [&](const Value& streams) {
        test.mainServer().callClient(u"UpdatePresenterViewAfterTransferControl"_s,
                                     {control(8, u"video"_s), streams});
        return test.controls.dicVidCount;
    };
    const ValueList streams{stream(8, u"a"_s, u"video"_s), stream(10, u"a"_s, u"audio"_s),
                            stream(7, u"p"_s, u"video"_s)};
    // Ben's video and Cat on the way make 2 for group -1; the presenter's video is left out. Group
    // g2 is listed with 0, as its stream is audio.
    EXPECT_EQ(count(streams), (QHash<QString, int>{{u"-1"_s, 2}, {u"g2"_s, 0}}));
    EXPECT_EQ(count(ValueList()), (QHash<QString, int>{{u"-1"_s, 1}}));
    // Cat's stream has arrived and replaces her mark; she must not be counted twice.
    EXPECT_EQ(count(ValueList{stream(9, u"a"_s, u"video"_s)}), (QHash<QString, int>{{u"-1"_s, 1}}));
    // The mark is gone with the arrived stream, so an empty list now counts nothing.
    EXPECT_EQ(count(ValueList()), (QHash<QString, int>()));

    // The list that comes with a farewell is counted later, unless there is a newer one.
    test.mainServer().callClient(u"OFFLineMessage"_s,
                                 {Record{{u"user"_s, TestClass::person(9, u"Cat"_s)}}, ValueList()});
    // Newer than the farewell's list: Ben's video alone gives 1, since Cat is no longer on the
    // way.
    count(streams);
    test.time.advance(15s);
    // Had the empty list of the farewell been counted, group -1 would be missing and value() would
    // return 0.
    EXPECT_EQ(test.controls.dicVidCount.value(u"-1"_s), 1);
}

TEST(PeerVoices, comeFromTheServerWhenTheGroupEnds)
{
    // A peer group reduced to whether it is up; the test raises its events by hand.
    struct Group final : P2PConnection
    {
        bool up = true;
        bool isConnected() const override { return up; }
        void close() override { up = false; }
    } group;
    // Comes after group and is destroyed before it, so the pointer in info stays valid as long as
    // the class lives.
    AttendeeClass test;
    test.info.P2PConnection = &group;
    test.join();
    test.join(); // after a loss, with the same group
    QStringList heard;
    test.controls.on<session::P2pUserDisconnect>(test.life,
                                                 [&](const auto& event) { heard.append(event.streamName); });
    test.call(u"p2pUserDisconnectInfoFromServer"_s, {"a7", 7});
    // The ID is a number in one call and text in the other; the user's own stream is left out.
    test.call(u"p2pUserDisconnectInfoFromServer"_s, {"a8", "8"});
    EXPECT_EQ(heard, QStringList("a8"));

    group.raise<P2pClosed>();
    EXPECT_FALSE(test.mainServer().callNames().contains(u"p2pDisconnect"_s)); // nobody heard this user
    test.call(u"TransferUserControlUFS"_s, {control(7, u"audio"_s), "audio", "false", "a7"});
    // The grant named a7, so the user now has a stream a7_s1, and its end is reported to the
    // server with his ID.
    group.raise<P2pClosed>();
    EXPECT_EQ(test.mainServer().calls.back().arguments, ValueList({"a7_s1", 7}));

    // Stand for a user inside the group; leavePeers() has to set both back besides closing it.
    test.info.setUserP2pConcStatus(1);
    test.info.setUserNetGroupStatus(1);
    test.controls.leavePeers();
    EXPECT_FALSE(group.up);
    EXPECT_EQ(test.info.getUserP2pConcStatus(), 0);
    EXPECT_EQ(test.info.getUserNetGroupStatus(), 0) << "or the reports say that he is still in it";
}
