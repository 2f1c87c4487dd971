/*
 * Checks what a join leaves behind in the client: its state, its own control record, the attendee
 * list, the events and the logs. A test sets fields of own, which describe this user in the
 * server's answer, and join then delivers them along with the other people. connect has to come
 * first, and listeners are added before join because the events are raised while it is handled.
 * The logs are read from the shared objects on the streaming side, after the clock has moved on.
 */
#include "tests/session/testclass.h"

TEST(Join, fillsTheStateTheControlRecordAndTheList)
{
    TestClass test;
    test.connect();
    QStringList heard;
    test.controls.on<session::GetUpdatedUserID>(test.life, [&] { heard.append(u"id"_s); });
    test.controls.on<session::UnBlockedByPresenter>(test.life, [&] { heard.append(u"unblocked"_s); });
    // Notes how long the list is at that moment. "load 0" below shows that the layout is told to
    // load before the attendees are filled in.
    test.controls.on<session::LayoutStartLoading>(
        test.life, [&] { heard.append(u"load %1"_s.arg(test.controls.participantColl->count())); });
    // The capital letter is meant: "True" has to count as a granted control just as "true" does.
    test.own.set(u"userAudio", "True");
    test.own.set(u"audioStatus", "audioUnMuted");
    test.own.set(u"sessionDuration", 3600);
    test.own.set(u"sessionExtendTime", 30);

    // Id 8 comes twice. The later record wins and takes the later place, so the list reads Cat,
    // Ben again, and the name kept for 8 is the new one.
    test.join({TestClass::person(8, u"Ben"_s), TestClass::person(9, u"Cat"_s),
               TestClass::person(8, u"Ben again"_s)});

    EXPECT_EQ(heard, QStringList({"id", "unblocked", "load 0"}));
    EXPECT_EQ(test.names(), QStringList({"Cat", "Ben again"}));
    EXPECT_EQ(test.controls.dicIdToNames.value(8), "Ben again");
    EXPECT_EQ(test.info.UserID, 7);
    EXPECT_TRUE(test.info.HasAudioControl);
    EXPECT_FALSE(test.info.HasVideoControl);
    EXPECT_TRUE(test.info.IsSessionOn);
    EXPECT_EQ(test.info.SessionTotalTime, 3600);
    EXPECT_EQ(test.info.sessionExtensionLimit, 30);
    EXPECT_EQ(test.info.getUserIP(), "10.0.0.7");
    EXPECT_TRUE(test.info.AutoAdjustVolume);

    const Record own = test.controls.audioVideoGlobalObj.toRecord();
    EXPECT_EQ(own.text(u"audioControl"), "True");
    EXPECT_EQ(own.text(u"userSettings"), "allow");
    EXPECT_EQ(own.integer(u"videoDeviceIndex"), -1);
    EXPECT_FALSE(own.contains(u"isIPadUserExist"));

    // With these a client that comes back is taken for the same user.
    EXPECT_EQ(test.stores.open(u"VC_iPadVc"_s).value(u"c1_p"_s), Value(u"srv7|²|7"_s));
    EXPECT_EQ(test.user.userInformationObj.text(u"userServerID"), "srv7");
    EXPECT_GT(test.figures.initLoadDataSize, 500);
}

TEST(Join, leavesABlockedUserWithoutControls)
{
    TestClass test(u"a"_s);
    test.connect();
    int blocked = 0;
    test.controls.on<session::BlockedByPresenter>(test.life, [&] { ++blocked; });
    // All three rights are granted in the record, so it is the block alone that withholds them.
    for (const auto control : {u"userAudio", u"userVideo", u"userWriting"})
        test.own.set(control, "true");
    test.own.set(u"userBlocked", "blocked");
    // With -5000 the session isn't on yet. In the test above the default makes it on.
    test.join({}, -5000);
    EXPECT_EQ(blocked, 1);
    EXPECT_FALSE(test.info.HasAudioControl || test.info.HasVideoControl || test.info.HasWrittingControl());
    EXPECT_EQ(test.info.GetBlockStatus(), "blocked");
    EXPECT_FALSE(test.info.IsSessionOn);

    // The rights were left in the record, so a second join without the block gives the audio
    // control at once.
    test.own.set(u"userBlocked", "unblock"); // while his connection was lost
    test.join();
    EXPECT_TRUE(test.info.HasAudioControl);
    EXPECT_NE(test.info.GetBlockStatus(), "blocked");
}

TEST(Join, startsAnewAfterAReconnect)
{
    TestClass test;
    test.connect();
    test.join({TestClass::person(8, u"Ben"_s)});
    // Holds on to the list object itself, since the join after the reconnect puts another one in
    // its place.
    const auto old = test.controls.participantColl;
    int oldChanges = 0;
    QObject::connect(old.get(), &RecordList::countChanged, [&] { ++oldChanges; });

    test.mainServer().drop();
    // A drop alone doesn't empty the list. The people stay on view until the next join brings new
    // ones.
    EXPECT_EQ(test.names(), QStringList("Ben"));
    test.time.advance(3s);
    test.mainServer().accept();
    test.join({TestClass::person(9, u"Cat"_s)});

    EXPECT_EQ(test.names(), QStringList("Cat"));
    EXPECT_EQ(old->count(), 0);
    // The old list is emptied in one step, so whoever still watches it hears of a single change.
    // The names by id are kept, and 8 is still known as Ben.
    EXPECT_EQ(oldChanges, 1);
    EXPECT_EQ(test.controls.dicIdToNames.value(8), "Ben");
}

TEST(Join, writesWithWhatEachClientCame)
{
    TestClass test;
    test.connect();
    test.own.set(u"userStaticID", 41);
    // The name holds the separator of the log's fields. It has to be written as "m2", or the
    // fields after it would move by one and there would be 27 of them.
    test.own.set(u"userName", u"m²"_s);
    test.join();
    test.time.advance(1s);
    EXPECT_EQ(test.logged(), QStringList({"3200", "3201"}));

    // The log is opened only now, so the clock has to move before its slots can be read.
    const auto records = test.media.objects.open(u"logInfo"_s);
    test.time.advance(2s);
    ASSERT_EQ(records->slotNames().size(), 1);
    const QStringList fields = records->value(records->slotNames().first()).toText().split(u'²');
    ASSERT_EQ(fields.size(), 26);
    EXPECT_EQ(fields.mid(1, 4), QStringList({"online", "7", "m2", "p"}));
    EXPECT_EQ(fields[7], "rtmp://stream.test:1935/SPool1/c1_stream.test");
    EXPECT_EQ(fields[24], "5");
}

// With these two somebody enters the class in this user's place, and some servers show everybody the log.
TEST(Join, leavesAMarkInTheLogInsteadOfTheIdsOfThisUser)
{
    TestClass test;
    test.connect();
    // The id is set in the state and in the record, so that it can't reach a log from either of
    // them unnoticed.
    test.info.staticId = 41417;
    test.own.set(u"userStaticID", 41417);
    test.own.set(u"userServerID", "srv-of-ann");
    test.join();
    test.time.advance(3s);
    test.figures.isReady = true;
    test.figures.componentCount = 2;
    test.controls.raise(session::EachSecond{}); // the record of this minute

    const QString mark = test.info.logMark;
    ASSERT_EQ(mark.size(), 16);
    QStringList first; // fields of what has been written
    // The two logs differ in their layout. Counted from 0, an "online" entry has the mark in field
    // 5 and the others have it in field 1.
    for (const auto& name : {u"rec_c1"_s, u"logInfo"_s}) {
        const auto log = test.media.objects.open(name);
        test.time.settle();
        for (const auto& slot : log->slotNames()) {
            const QString entry = log->value(slot).toText();
            EXPECT_FALSE(entry.contains(u"41417"_s) || entry.contains(u"srv-of-ann"_s)) << qPrintable(entry);
            const bool isOnline = entry.section(u'²', 1, 1) == "online"_L1;
            EXPECT_EQ(entry.section(u'²', isOnline ? 5 : 1, isOnline ? 5 : 1), mark) << qPrintable(entry);
            if (const QString fields = entry.section(u'²', 9, 9); fields.startsWith(u'|' + mark + u'|'))
                first.append(entry.section(u'²', 8, 8));
        }
    }
    // With no entries at all the checks in the loop would pass. This list proves that the entry of
    // the join and the record of the minute were there.
    EXPECT_EQ(first, QStringList({"3200", "0000"}));
}

TEST(Join, publishesItsH264VideoAnewForTheFirstIPhone)
{
    TestClass test;
    test.device.os = u"android"_s;
    test.connect();
    test.own.set(u"userVideo", "true");
    test.own.set(u"videoStatus", "videoStarted");
    test.join();
    test.controls.audioVideoGlobalObj.setUser(7);
    // Two phones come in, 8 and then 9, but only the first one may cause the video to be published
    // anew.
    int heard = 0;
    test.controls.on<session::SetHDData>(test.life, [&] { ++heard; });
    for (int id : {8, 9}) {
        Record phone = TestClass::person(id, u"Ben"_s);
        phone.set(u"OS", "iPhone OS 9");
        test.mainServer().callClient(u"OnlineMessage"_s, {Record{{u"user"_s, phone}}});
    }
    EXPECT_EQ(heard, 1);
    EXPECT_TRUE(test.info.getIPadOSUser());
    const auto* sent = test.mainServer().lastCall(u"TransferControl"_s);
    ASSERT_TRUE(sent);
    EXPECT_EQ(sent->arguments[0].toRecord().text(u"controlType"), "video");
    EXPECT_EQ(sent->arguments[1], Value("c1"));
}

TEST(ControlsLayer, existsOnce)
{
    TestClass test;
    // The layer inside test is still alive, so building a second one has to throw.
    EXPECT_THROW(ControlsLayer second(test.services), std::logic_error);
}
