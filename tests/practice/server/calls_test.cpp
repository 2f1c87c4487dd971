/*
 * Plays a class with a presenter, Petra, and an attendee, Ann, and checks how the server answers
 * the calls of their clients. A test sends calls through a classmate, lets the scheduler settle,
 * and then looks at what each visitor heard last and at the rights that clients and server keep.
 * Every client has a main connection and a streaming one, and some calls may come over either. The
 * room stands for what happens outside the calls, such as granting, blocking, grouping or dropping
 * somebody. Time is driven by the tests, so nothing is delivered until they let it run.
 */
#include "visit.h"

namespace {

// The record with which a presenter offers or takes a control.
Record request(const Visit& who, const QString& control, bool give)
{
    // The record names the person whom the control concerns, not the one who sends the call. The
    // choice between giving and taking travels as text.
    const QString flag = give ? u"true"_s : u"false"_s;
    return {{u"clientID"_s, who.mate.id()},
            {u"controlType"_s, control},
            {u"isTransferControl"_s, flag},
            {u"videoStatus"_s, control == "video"_L1 ? u"videoStarted"_s : QString()},
            {u"audioStatus"_s, u"audioUnMuted"_s}};
}

} // namespace

TEST_F(InClass, controlPassesFromThePresenterToAnAttendeeAndBack)
{
    petra.mate.call(u"TransferControl"_s, {request(ann, u"writing"_s, true), u"x"_s});
    // Several steps lie between the call and the right: Ann's client is told and confirms before
    // Petra hears that it is done. Settling runs them all.
    time.settle();
    EXPECT_TRUE(ann.mate.mayWrite());
    const Record done = petra.last(u"UpdatePresenterViewAfterTransferControl"_s).at(0).toRecord();
    EXPECT_EQ(done.text(u"userName"), "Ann");
    EXPECT_EQ(done.text(u"writingControl"), "true");

    petra.mate.call(u"TakebackControls"_s, {request(ann, u"writing"_s, false)});
    time.settle();
    EXPECT_FALSE(ann.mate.mayWrite());
    EXPECT_EQ(petra.last(u"UpdatePresenterViewAfterTakeback"_s).at(0).toRecord().text(u"writingControl"),
              "false");
}

TEST_F(InClass, controlComesOnlyFromThePresenterOrOnAnOffer)
{
    // An attendee tries in turn to give herself a control, to report one as received, to take one
    // from the presenter, to end the class and to lengthen it. None of this may reach anybody.
    ann.mate.call(u"TransferControl"_s, {request(ann, u"video"_s, true), u"x"_s});
    ann.mate.call(u"TransferControlSuccessfully"_s, {request(ann, u"video"_s, true), false, u""_s, u""_s});
    ann.mate.call(u"TakebackControls"_s, {request(petra, u"video"_s, false)});
    ann.mate.call(u"SessionEnd"_s);
    ann.mate.call(u"UpdateTimer"_s, {ann.mate.id(), u"300"_s});
    time.settle();
    EXPECT_TRUE(ann.last(u"TransferUserControlUFS"_s).empty());
    EXPECT_TRUE(petra.last(u"UpdatePresenterViewAfterTransferControl"_s).empty());
    EXPECT_TRUE(petra.last(u"TakebackUserControlUFS"_s).empty());
    EXPECT_TRUE(petra.last(u"RecieveTimerUpdate"_s).empty());
    EXPECT_TRUE(petra.mate.isIn());

    // Her own client accepts the offer in her name.
    ann.mate.main().onCall = [&](const QString& method, const ValueList& arguments) {
        // This handler replaces the one that was there, so it has to record the calls itself for
        // ann.last() to find them.
        ann.heard.emplace_back(method, arguments);
        if (method == "VideoAccessFromPresenter"_L1)
            ann.mate.call(u"TransferControl"_s, {arguments[0], u"x"_s});
        return Value();
    };
    // The call that was refused above is accepted now, because an offer from the presenter is
    // open.
    petra.mate.call(u"RequestVideoControlAccess"_s, {request(ann, u"video"_s, true), u"x"_s});
    time.settle();
    EXPECT_EQ(ann.last(u"TransferUserControlUFS"_s).at(1), Value(u"video"_s));
}

TEST_F(InClass, whoLeadsAGroupGivesControlsInIt)
{
    Visit ben(time, room);
    ben.mate.join(room.attendeeLink(), u"Ben"_s);
    time.settle();
    const auto gives = [&] {
        ann.mate.call(u"TransferControl"_s, {request(ben, u"writing"_s, true), u"x"_s});
        time.settle();
        return ben.mate.mayWrite();
    };
    // The last argument makes Ann the leader of group 3. Her right to give reaches only members of
    // that group, so Ben has to be put into it first.
    room.setGroup(u"Ann"_s, u"3"_s, u"Red"_s, true);
    EXPECT_FALSE(gives()) << "to a member of another one";
    room.setGroup(u"Ben"_s, u"3"_s, u"Red"_s);
    EXPECT_TRUE(gives());
    // Ben is no leader, so his call gives him no power over Ann. Hers takes his control away.
    ben.mate.call(u"TakebackControls"_s, {request(ann, u"writing"_s, false)});
    ann.mate.call(u"TakebackControls"_s, {request(ben, u"writing"_s, false)});
    time.settle();
    EXPECT_FALSE(ben.mate.mayWrite());
}

TEST_F(InClass, anOfferEndsWhenThePresenterTakesItBack)
{
    // Otherwise her client would answer the offer by itself, and there would be no open offer to
    // take back.
    ann.mate.offers = Classmate::Offers::Ignore;
    petra.mate.call(u"RequestVideoControlAccess"_s, {request(ann, u"video"_s, true), u"x"_s});
    petra.mate.call(u"TakebackControls"_s, {request(ann, u"video"_s, false)});
    time.settle();
    ann.mate.call(u"TransferControl"_s, {request(ann, u"audio"_s, true), u"x"_s}); // too late
    time.settle();
    EXPECT_TRUE(ann.last(u"TransferUserControlUFS"_s).empty());
}

TEST_F(InClass, aControlOnItsWayIsNobodysWhenTheConnectionBreaks)
{
    // A control is on its way in both directions: given but not yet confirmed, or taken back but
    // not yet confirmed.
    for (const bool give : {true, false}) {
        SCOPED_TRACE(give ? "given" : "taken back");
        // Something can be taken back only if she has it, so the second round starts with a grant.
        if (!give)
            room.grant(u"Ann"_s, u"writing"_s);
        time.settle();
        // Without a handler her client doesn't react to what the server sends, so the change stays
        // unconfirmed until the connection is dropped. The handler is put back before she joins
        // again.
        const auto hear = std::exchange(ann.mate.main().onCall, {}); // her network is gone already
        petra.mate.call(give ? u"TransferControl"_s : u"TakebackControls"_s,
                        {request(ann, u"writing"_s, give), u"x"_s});
        time.settle();
        room.dropConnections(u"Ann"_s);
        time.settle();
        ann.mate.main().onCall = hear;
        ann.mate.join(room.attendeeLink(), u"Ann"_s);
        time.advance(6s);
        EXPECT_TRUE(ann.mate.isIn());
        EXPECT_FALSE(ann.mate.mayWrite());
        // Her client and the server have to agree. If only one forgot the control, she could draw
        // without being heard or be allowed without knowing it.
        EXPECT_FALSE(room.classroom().controls().mayWrite(ann.mate.id()));
    }
}

TEST_F(InClass, aPublishedStreamIsAnnouncedUnderTheNameThatTheServerGave)
{
    room.grant(u"Ann"_s, u"video"_s);
    time.settle();
    const ValueList granted = ann.last(u"TransferUserControlUFS"_s);
    // The server gives the name up to the last piece, and the client adds that one. The result has
    // six pieces separated by underscores.
    const QString name = granted.at(3).toText() + "_S1"_L1;
    EXPECT_EQ(name.split(u'_').size(), 6) << "clients read the start time from the fifth piece";

    const auto stream = ann.mate.streaming().stream();
    QStringList codes;
    stream->onStatus = [&](const Record& status) { codes.append(status.text(u"code")); };
    stream->publish(name, rtmp::Stream::Publish::Record);
    time.settle();
    EXPECT_EQ(codes, QStringList({u"NetStream.Publish.Start"_s, u"NetStream.Record.Start"_s}));
    // The record of the grant goes back with the name added, which is how the server learns what
    // to announce to the others.
    Record record = granted.at(0).toRecord();
    record.set(u"streamName", name);
    ann.mate.call(u"TransferControlSuccessfully"_s, {record, u"false"_s, u""_s, u""_s});
    time.settle();
    EXPECT_EQ(petra.last(u"ReceiveStream"_s).at(0), Value(name));
    // The publisher isn't told to receive her own stream.
    EXPECT_TRUE(ann.last(u"ReceiveStream"_s).empty());

    // This asks for all running streams at once, as a client does that wasn't there when they were
    // announced.
    petra.mate.call(u"ReceiveStreams"_s, {petra.mate.id(), false});
    time.settle();
    EXPECT_EQ(petra.last(u"ListenAllStreams"_s).at(0).toList().at(0).toRecord().text(u"userName"), "Ann");

    // A second stream of that name makes her client ask for another one.
    QString bad;
    ann.mate.streaming().onCall = [&](const QString&, const ValueList& arguments) {
        bad = arguments.at(0).toText();
        return Value();
    };
    const auto second = ann.mate.streaming().stream();
    second->publish(name);
    time.settle();
    // The first piece of the name ends in her ID, after 19 other characters. A client compares it
    // with its own to see that the message is meant for it.
    EXPECT_EQ(bad.section(u'_', 0, 0).mid(19), QString::number(ann.mate.id()));

    // Nobody else publishes as Ann.
    const auto pretended = petra.mate.streaming().stream();
    QString code;
    pretended->onStatus = [&](const Record& status) { code = status.text(u"code"); };
    pretended->publish(name);
    time.settle();
    // The name carries Ann's ID, so it is refused on a connection of Petra's.
    EXPECT_EQ(code, "NetStream.Publish.Denied");
}

TEST_F(InClass, thePresenterLengthensTheClassWithinItsAllowance)
{
    petra.mate.call(u"UpdateTimer"_s, {petra.mate.id(), u"300"_s});
    time.settle();
    // The seconds arrive as text and are passed on as a number.
    EXPECT_EQ(ann.last(u"RecieveTimerUpdate"_s), (ValueList{petra.mate.id(), 300}));
    ann.forget();
    // Another hour is more than the presenter may add, and the refusal is silent for the class.
    petra.mate.call(u"UpdateTimer"_s, {petra.mate.id(), u"3600"_s});
    time.settle();
    EXPECT_TRUE(ann.heard.empty());

    time.advance(10s);
    petra.mate.call(u"SyncAllTimers"_s);
    time.settle();
    // Ten seconds have passed, given in milliseconds. The length of 3900 seconds is 3600 and the
    // 300 that were accepted, without the hour that was refused.
    EXPECT_EQ(ann.last(u"UpdateAllTimers"_s), (ValueList{10'000, u"3900"_s, 10'000}));
}

TEST_F(InClass, thePresenterEndsTheClassOnceForAll)
{
    petra.mate.call(u"SessionEnd"_s);
    // Both connections of the presenter end the class, but Ann must hear of it only once.
    petra.mate.streaming().call(u"SessionEnd"_s);
    time.settle();
    EXPECT_EQ(ann.methods().count(u"SessionEnd"_s), 1);
    Visit late(time, room);
    late.mate.join(room.attendeeLink(), u"Late"_s);
    time.settle();
    EXPECT_EQ(late.outBecause, "InValidClassOver");
}

TEST_F(InClass, aBlockedUserHoldsNothing)
{
    room.grant(u"Ann"_s, u"writing"_s);
    room.block(u"Ann"_s);
    time.settle();
    EXPECT_EQ(ann.last(u"BlockAttendeeRequestUFS"_s).at(2), Value(u"blocked"_s));
    // The right outlasts the block for a moment and is gone six seconds later. Both sides of this
    // delay are checked.
    EXPECT_EQ(room.classroom().controls().mayWrite(ann.mate.id()), true) << "a running stroke may end";
    time.advance(6s);
    EXPECT_FALSE(room.classroom().controls().mayWrite(ann.mate.id()));
    // While she is blocked, not even the presenter can give her a control.
    petra.mate.call(u"TransferControl"_s, {request(ann, u"writing"_s, true), u"x"_s});
    time.settle();
    EXPECT_FALSE(room.classroom().controls().mayWrite(ann.mate.id()));
}

TEST_F(InClass, aPollReachesThoseWhoComeLaterAndItsAnswersThePublisher)
{
    // The poll is published before Ann asks for the streams, so what she hears of it can only come
    // from that later request.
    room.publishPoll(u"Petra Stone"_s, {7, u"1001"_s, u"77"_s});
    ann.mate.call(u"ReceiveStreams"_s, {ann.mate.id(), false});
    time.settle();
    EXPECT_EQ(ann.last(u"openPollViewer"_s), (ValueList{petra.mate.id(), u"77"_s, 7, u"1001"_s}));
    EXPECT_EQ(ann.last(u"listenPollHandler"_s).at(0).toList().at(0).toRecord().integer(u"pollID"), 7);
    ann.mate.call(u"PollAnswerToPresenter"_s, {ann.mate.id(), QString::number(petra.mate.id()), 2, 0});
    time.settle();
    // The answer returns with the option as text and with Ann's name, which the server adds. The
    // last argument of her call isn't passed on.
    EXPECT_EQ(petra.last(u"pollAnswerReceiver"_s),
              (ValueList{ann.mate.id(), petra.mate.id(), u"2"_s, u"Ann"_s}));
    EXPECT_TRUE(ann.last(u"pollAnswerReceiver"_s).empty());
}

TEST_F(InClass, measuresTheLinkAsOftenAsAsked)
{
    std::vector<ValueList> reports;
    QStringList heard;
    petra.mate.streaming().onCall = [&](const QString& method, const ValueList& arguments) {
        heard.append(method);
        if (method == "updateLatencyMeter"_L1)
            reports.push_back(arguments);
        return Value(0);
    };
    petra.mate.streaming().call(u"recData"_s, {QString(25600, u'a')});
    petra.mate.streaming().call(u"checkBandwidth"_s);
    time.settle();
    // The order matters here: first the reply to the data, then the check of the bandwidth, then
    // its end.
    EXPECT_EQ(heard, QStringList({u"ack"_s, u"onBWCheck"_s, u"onBWDone"_s}));
    // Asked twice, because clients never stop the first monitor.
    for (int i = 0; i < 2; ++i)
        petra.mate.streaming().call(u"FMSConnectionMonitor.vantel7_0.connect"_s, {2000});
    // An interval of 2000 milliseconds gives three reports in six seconds. Two monitors side by
    // side would give six.
    time.advance(6s);
    ASSERT_EQ(reports.size(), 3u);
    EXPECT_EQ(reports[0].size(), 9u);
}

TEST_F(InClass, anythingThatAClientSendsIsSurvived)
{
    // These values test conversions: nothing at all, a number beyond any integer, a text of
    // separators only, lists within lists and bytes that aren't UTF-8. The record with Ann's real
    // ID gets past the search for a user and reaches the code behind it.
    const Value strange[] = {{},
                             nullptr,
                             -1,
                             1e300,
                             u"²"_s.repeated(40),
                             Record(),
                             Record{{u"clientID"_s, ann.mate.id()}},
                             ValueList{ValueList{}},
                             QByteArray(9, '\xff')};
    // SessionEnd is missing on purpose from these names, because it would end the class and both
    // would be out at the end.
    const QStringList methods =
        u"BroadCastOnlineMessage LoginIntoSession TransferControl RequestVideoControlAccess "
        "AttendeeDeniedVideoControl TransferControlSuccessfully TakebackControls "
        "TakebackControlsSuccessfully "
        "UpdateAudioVideoIcons ReceiveStreams UpdateTimer SyncAllTimers BlockAttendeeSuccessfully "
        "PollAnswerToPresenter sendExtraUserDetailsToServer writeTxtLogs controlPublisher p2pDisconnect "
        "unknown "
        "FMSConnectionMonitor.vantel7_0.connect recData checkBandwidth UpdateAspectAndPremInfo "
        "TabCreation.vantel7_0.PlotTabFso TabCreation.vantel7_0.PlotShapesFso "
        "TabCreation.vantel7_0.PlotFreehandFso TabCreation.vantel7_0.ScrollTabContent"_s.split(u' ');
    // A poll has to be running, so that the calls about polls find one to work on.
    room.publishPoll(u"Ann"_s, {});
    for (const QString& method : methods) {
        for (const Value& value : strange) {
            // No argument, a single one, and 14, which is as many as the call for a tab takes, so
            // that longer argument lists are read to their end too.
            for (const size_t count : {0, 1, 14}) {
                petra.mate.call(method, ValueList(count, value));
                petra.mate.streaming().call(method, ValueList(count, value));
            }
        }
        // Everything that a method set off is finished before the next one is tried.
        time.settle();
    }
    EXPECT_TRUE(petra.mate.isIn());
    EXPECT_TRUE(ann.mate.isIn());
}
