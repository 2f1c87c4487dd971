// The presenter gives and takes back: the client on one side, somebody else's client on the other.

#include "practice/program/sockets.h"
#include "rtmp/tcptransport.h"
#include "session/attendeecontrolacceptor.h"
#include "tests/session/practiceclass.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryFile>

namespace {

// What the presenter's list sends about somebody.
Record control(Record user, const QString& type, bool give)
{
    // The fields are set on a copy, so the entry in the attendee list keeps its own state.
    user = user.copy();
    // Video brings audio along, and audio comes without video. Giving "video" sets both media
    // controls to "true", giving "audio" sets videoControl to "false". Both carry the present
    // writing right over unchanged. "writing" changes only that right and sends both media
    // controls as "false".
    const bool media = type != "writing"_L1;
    user.set(u"clientID", user.value(u"userID"));
    user.set(u"controlType", type);
    user.set(u"isTransferControl", give ? "true" : "false");
    user.set(u"writingControl", media ? user.text(u"userWriting") : give ? u"true"_s : u"false"_s);
    user.set(u"audioControl", media && give ? "true" : "false");
    user.set(u"videoControl", type == "video"_L1 && give ? "true" : "false");
    user.set(u"audioStatus", media && give ? "audioUnMuted" : "");
    user.set(u"videoStatus", type == "video"_L1 && give ? "videoStarted" : "");
    return user;
}

// The client is the presenter, and Mia the only attendee.
Record mia(const ClassClient& client) { return client.controls.participantColl->at(0).record(u"userInfo"); }
QString held(const ClassClient& client) // video, audio, writing
{
    const Record user = mia(client);
    return QStringList{user.text(u"userVideo"), user.text(u"userAudio"), user.text(u"userWriting")}.join(
        u' ');
}
void give(ClassClient& client, const QString& type, bool askFirst)
{
    // The list is told first, with "tr" for giving, and the request is built afterwards from the
    // record as it then stands. Asking first sends a question to the attendee, the other branch
    // hands the control over at once.
    client.controls.updateParticipantControls(mia(client).value(u"userID"), u"tr"_s, type);
    const Record request = control(mia(client), type, true);
    if (askFirst)
        client.controls.requestVideoControlAccessFromAttendee(request);
    else
        client.controls.UserControlUFC(request);
}
void takeBack(ClassClient& client, const QString& type)
{
    // Same order as in give, with "tk". The record is read again after the list has been told, so
    // a media request carries the writing right of that moment.
    client.controls.updateParticipantControls(mia(client).value(u"userID"), u"tk"_s, type);
    client.controls.UserControlUFC(control(mia(client), type, false));
}

// The STORY below uses the members of this type as its own, such as enter, time, room and insist.
// The tests written with TEST build their client themselves.
struct HandOver : InPracticeClass
{};

} // namespace

TEST(HandOver, waitsForAnAttendeeAndGivesHimUpAfterAMinute)
{
    using Offers = practice::Classmate::Offers;
    // The client is the presenter here and Mia a scripted classmate. No minute passes in this
    // test: the presenter's side gives up when a slot from Mia's client says that the time is
    // over.
    PracticeClass test;
    test.enter(u"Petra"_s, true);
    test.time.advance(2s);
    practice::Classmate mate(test.time, {test.room.http(), test.room.connector()});
    mate.join(test.room.attendeeLink(), u"Mia"_s);
    test.time.advance(1s);

    mate.offers = Offers::Refuse;
    give(test, u"video"_s, true);
    // No time has passed since give, so "waiting" is set on this side before any answer. A
    // question about video puts the audio on hold too.
    EXPECT_EQ(held(test), "waiting waiting false");
    test.time.advance(1s);
    EXPECT_EQ(held(test), "false false false");

    // Given without a question, but the microphone never starts. Her client says so.
    mate.offers = Offers::Ignore;
    give(test, u"audio"_s, false);
    test.time.advance(1s);
    EXPECT_EQ(held(test), "false waiting false");
    const auto status = mate.main().sharedObject(u"vcStatus"_s);
    // Writes what an attendee's client reports about itself: user id, kind of control and a last
    // field, parted by "²". The second that follows carries the slot to the presenter.
    const auto tell = [&](const QString& slot) {
        status->set(slot, QString::number(mate.id()) + u"²audio²0"_s);
        test.time.advance(1s);
    };
    // The first notice only marks Mia as not responding, and her audio stays on "waiting". The
    // second one takes the control back and clears the mark.
    tell(u"noRespTen"_s);
    EXPECT_EQ(test.controls.participantColl->at(0).text(u"isNotResponding"), "1");
    tell(u"noRespSixty"_s);
    EXPECT_EQ(held(test), "false false false");
    EXPECT_EQ(test.controls.participantColl->at(0).text(u"isNotResponding"), "0");
    EXPECT_EQ(mia(test).text(u"userName"), "Mia");
}

STORY(HandOver, asksTheUserOfThisClient)
{
    // The roles are turned round: this client is the attendee Ann, and the scripted Petra gives
    // and takes.
    enter(u"Ann"_s);
    practice::Classmate petra(time, {room.http(), room.connector()});
    QStringList heard;
    petra.onCall = [&](const QString& method, const ValueList& arguments) {
        if (method.startsWith("UpdatePresenterView"_L1) || method.startsWith("AttendeeDenied"_L1)) {
            // The comparison serves as an index. AttendeeDenied carries the record as its second
            // argument, UpdatePresenterView as its first.
            const Record record = arguments[method.startsWith("Att"_L1)].toRecord();
            heard.append(record.text(u"videoControl") + record.text(u"audioControl"));
        }
    };
    petra.join(room.presenterLink(), {});
    time.advance(2s);
    ASSERT_TRUE(isInClass());
    // What a publisher does.
    controls.on<session::AvSync>(life,
                                 [&] { controls.SuccessfullyPublishStream(controls.audioVideoGlobalObj); });
    // Nothing is really published in this test, so these listeners report the start and the end of
    // the stream in the publisher's place.
    controls.on<session::ControlTakeBack>(
        life, [&] { controls.UnpublishSuccessful(controls.audioVideoGlobalObj); });

    auto& question = controls.acceptor();
    const Record own = controls.clientDetails.record(u"user");
    // Sends the same request for video each time. Which question comes up depends on what Ann
    // holds by then: HasNoControl at first, HasAudio once she has accepted the audio alone.
    const auto offer = [&](AttendeeControlAcceptor::State asked) {
        insist(
            [&] { return question.state() == asked; },
            [&] {
                petra.call(u"RequestVideoControlAccess"_s, {control(own, u"video"_s, true), info.SessionID});
                wait();
            });
        EXPECT_EQ(question.state(), asked);
    };
    offer(AttendeeControlAcceptor::HasNoControl);
    // Ann doesn't answer. The question closes within the minute, and Petra hears one refusal with
    // both controls "false".
    time.advance(1min);
    EXPECT_EQ(question.state(), AttendeeControlAcceptor::Closed);
    EXPECT_EQ(heard, QStringList("falsefalse"));

    insist([&] { return info.HasAudioControl; },
           [&] {
               offer(AttendeeControlAcceptor::HasNoControl);
               question.acceptAudioOnly();
               wait();
           });
    EXPECT_TRUE(info.HasAudioControl);
    EXPECT_FALSE(info.HasVideoControl);
    // Only the latest entry is compared from here on, as the steps inside insist may be heard more
    // than once.
    EXPECT_EQ(heard.back(), "falsetrue");

    insist([&] { return info.HasVideoControl; },
           [&] {
               offer(AttendeeControlAcceptor::HasAudio);
               question.accept();
               wait();
           });
    EXPECT_TRUE(info.HasAudioControl && info.HasVideoControl);
    EXPECT_EQ(heard.back(), "truetrue");

    insist([&] { return heard.back() == "falsefalse"_L1; },
           [&] {
               petra.call(u"TakebackControls"_s, {control(own, u"video"_s, false)});
               wait();
           });
    EXPECT_FALSE(info.HasAudioControl || info.HasVideoControl);
    EXPECT_EQ(heard.back(), "falsefalse");
}

TEST(HandOver, givesUpAQuestionAfterAMinuteWhateverElseIsGivenMeanwhile)
{
    PracticeClass test;
    test.enter(u"Ann"_s);
    practice::Classmate petra(test.time, {test.room.http(), test.room.connector()});
    petra.join(test.room.presenterLink(), {});
    test.time.advance(2s);
    const Record own = test.controls.clientDetails.record(u"user");
    const auto& question = test.controls.acceptor();
    petra.call(u"RequestVideoControlAccess"_s, {control(own, u"video"_s, true), QString()});
    // Writing is given and taken back while the question about video stands open. Neither may
    // close it, nor keep it from ending later.
    for (const bool give : {true, false}) {
        petra.call(give ? u"TransferControl"_s : u"TakebackControls"_s,
                   {control(own, u"writing"_s, give), QString()});
        test.time.advance(1s);
        EXPECT_EQ(test.info.HasWrittingControl(), give);
    }
    EXPECT_EQ(question.state(), AttendeeControlAcceptor::HasNoControl);
    test.time.advance(1min);
    EXPECT_EQ(question.state(), AttendeeControlAcceptor::Closed);
}

// The same over the system's sockets, with Mia in a process of her own.
TEST(HandOver, reachesAnotherProcess)
{
    ClassClient test;
    practice::PracticeRoom room(test.time);
    practice::Sockets server(test.time, room);
    // Port 0 lets the system choose a free one, so the real ports can only be asked for after
    // listen. The room's web address needs them and is set after that.
    ASSERT_TRUE(server.listen(0, 0)) << server.problem().toStdString();
    room.setAddresses({.web = u"http://127.0.0.1:%1"_s.arg(server.httpPort())});
    const QString port = QString::number(server.rtmpPort());

    QElapsedTimer clock;
    clock.start();
    // The other process has its own time, so this one keeps to the clock on the wall.
    const auto waitFor = [&](const std::function<bool()>& condition) {
        // Waits at most 20 seconds. Each round handles socket events for up to 10 ms and then
        // moves the simulated time up to the wall clock: with the scheduler at 1200 ms and the
        // clock at 1210, it advances by 10. The condition is asked many times and once more at the
        // end, so it must not change anything.
        const auto end = clock.elapsed() + 20000;
        while (!condition() && clock.elapsed() < end) {
            QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
            test.time.advance(Scheduler::Duration(clock.elapsed()) - test.time.now());
        }
        return condition();
    };

    // Has to be in place before openMain and openStreaming, so that both connect over real TCP.
    test.platform.connections = [&] {
        return rtmp::makeConnection(test.time, rtmp::tcpConnector(test.time));
    };
    // The port that the system chose takes the place of the usual ones.
    test.settings.set(u"mediaPorts"_s, port);
    test.prepare({{u"sessionID"_s, room.lesson().plan().code},
                  {u"userName"_s, "Petra"},
                  {u"userType"_s, "p"},
                  {u"userStaticID"_s, room.school().presenterId(room.lesson())}});
    test.info.SFMSIP = test.info.D2FMSIP = u"127.0.0.1"_s;
    test.openMain(test.info.SFMSIP);
    test.openStreaming();

    QTemporaryFile script;
    ASSERT_TRUE(script.open());
    script.write("offers accept\nhand up\nstay\n");
    // Closing writes the buffered lines out before the other process reads them. The file itself
    // lasts as long as this object.
    script.close();
    // Declared after the script, so it is destroyed first. If an ASSERT leaves early, the process
    // is ended before its file is removed.
    QProcess classmate;
    classmate.setProcessChannelMode(QProcess::ForwardedChannels);
    classmate.start(QStringLiteral(PRACTICE_CLASSMATE),
                    {u"--rtmp"_s, port, u"--script"_s, script.fileName(), room.attendeeLink()});
    ASSERT_TRUE(waitFor([&] { return test.names() == QStringList("Mia"); }));
    // The script raises the hand after "offers accept", so a slot here also tells that Mia will
    // accept what she is offered.
    const auto hands = test.main->link().sharedObject(u"raiseHand_fso"_s);
    ASSERT_TRUE(waitFor([&] { return !hands->slotNames().isEmpty(); })); // she is ready

    const auto becomes = [&](const QString& controls) {
        return waitFor([&] { return held(test) == controls; });
    };
    give(test, u"video"_s, true);
    EXPECT_TRUE(becomes(u"true true false"_s));
    takeBack(test, u"video"_s);
    EXPECT_TRUE(becomes(u"false false false"_s));
    give(test, u"audio"_s, true);
    EXPECT_TRUE(becomes(u"false true false"_s));
    // Writing is independent of the media: the audio given before stays "true".
    give(test, u"writing"_s, false);
    EXPECT_TRUE(becomes(u"false true true"_s));
    // Both are taken back without a wait in between, and the second must not bring the first one
    // back.
    takeBack(test, u"writing"_s);
    takeBack(test, u"audio"_s);
    EXPECT_TRUE(becomes(u"false false false"_s));

    classmate.terminate();
    // terminate only asks the process to end. The name leaves the list when the server notices the
    // lost connection, and waitForFinished then keeps the object from being destroyed while its
    // process still runs.
    EXPECT_TRUE(waitFor([&] { return test.names().isEmpty(); }));
    classmate.waitForFinished();
}
