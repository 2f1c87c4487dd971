/*
 * Checks how the client deals with its streaming server: which one it accepts, what it passes on
 * from others, and how it publishes again after a stream was lost. The tests play the server by
 * calling client methods such as ConnectedServerIP, and watch the events, the calls to the main
 * server and the log. Redirects and republishing depend on what came before, so the order of the
 * calls matters.
 */
#include "tests/session/testclass.h"

// The server tells its address. If it isn't the one that was asked for and changes are allowed,
// the client is sent on and SFMSVal stays 0. Otherwise the server is confirmed, and its second
// argument, s2, is stored there.
TEST(SControlsLayer, confirmsTheServerOrSendsTheClientOn)
{
    const struct
    {
        const char* why;
        bool mayChange;
        QString address;
        int confirmed, redirected;
    } rows[] = {{"the server that was asked for", true, u"stream.test"_s, 1, 0},
                {"another one", true, u"other.test"_s, 0, 1},
                {"another one, but changes are off", false, u"other.test"_s, 1, 0}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        TestClass test;
        test.openStreaming();
        test.streamingServer().accept();
        test.info.setStrmSChnge(row.mayChange);
        int confirmed = 0, redirected = 0;
        test.streamingLayer.on<session::StreamingConcSuccess>(test.life, [&] { ++confirmed; });
        test.streamingLayer.on<session::NewSSConc>(test.life, [&] { ++redirected; });
        test.streamingServer().callClient(u"ConnectedServerIP"_s, {row.address, "s2"});
        EXPECT_EQ(confirmed, row.confirmed);
        EXPECT_EQ(redirected, row.redirected);
        EXPECT_EQ(test.info.SFMSVal, row.confirmed ? "s2" : "0");
    }
}

// The limit keeps servers that point elsewhere from sending the client round for ever. Calls 1 to
// 3 redirect, and call 4 is confirmed although the address is still another one. That starts the
// count again, so the fifth call redirects.
TEST(SControlsLayer, takesWhatItGetsAfterThreeRedirects)
{
    TestClass test;
    int confirmed = 0, redirected = 0;
    test.streamingLayer.on<session::StreamingConcSuccess>(test.life, [&] { ++confirmed; });
    test.streamingLayer.on<session::NewSSConc>(test.life, [&] { ++redirected; });
    test.openStreaming();
    for (int i = 0; i < 4; ++i) {
        test.streamingServer().accept(); // each redirect has led to a new connection
        test.streamingServer().callClient(u"ConnectedServerIP"_s, {"other.test"});
    }
    EXPECT_EQ(redirected, 3);
    EXPECT_EQ(confirmed, 1);

    // A later connection may be sent on again.
    test.streamingServer().callClient(u"ConnectedServerIP"_s, {"other.test"});
    EXPECT_EQ(redirected, 4);
}

TEST(SControlsLayer, passesOnWhatOthersSend)
{
    TestClass test;
    test.connect();
    test.join();
    QStringList heard;
    test.streamingLayer.on<session::StreamControlInfoFromFMS>(
        test.life, [&](const auto& event) { heard.append(event.info.text(u"userID")); });
    // Control information that names the own user, 7, is dropped; that of 8 is passed on.
    test.streamingServer().callClient(u"fmsMetaDataHandlerControlLogic"_s, {Record{{u"userID"_s, "7"}}});
    test.streamingServer().callClient(u"fmsMetaDataHandlerControlLogic"_s, {Record{{u"userID"_s, "8"}}});
    EXPECT_EQ(heard, QStringList("8"));
}

// The question may come over either connection, but the answer goes over the main one. The second
// argument is the user who is asked for, so the question about 8 stays without an answer.
TEST(ViewerDetails, goToWhoAsksForThisUser)
{
    TestClass test;
    test.connect();
    test.join();
    test.controls.setUpBandwidth(640);
    for (auto* server : {&test.mainServer(), &test.streamingServer()}) {
        // Without this, the answer from the first round would pass for one in the second.
        test.mainServer().calls.clear();
        server->callClient(u"getExtraUserDetailsFromClient"_s, {"1", "8"});
        EXPECT_TRUE(test.mainServer().calls.empty());
        server->callClient(u"getExtraUserDetailsFromClient"_s, {"1", "7"});
        const auto* sent = test.mainServer().lastCall(u"sendExtraUserDetailsToServer"_s);
        ASSERT_TRUE(sent);
        EXPECT_EQ(sent->arguments[2].toRecord().integer(u"bandwidthUp"), 640);
        EXPECT_EQ(sent->arguments[2].toRecord().integer(u"p2pStatus"), 0);
    }
}

// The control type and the mode are chosen apart. A stopped video with audio allowed is still of
// type video but has the mode _a_, which gives |video_p7_c1_a_-1_ in the log. Without video the
// type is audio, and without either nothing is published.
TEST(Republish, givesALostStreamANewName)
{
    const struct
    {
        const char* why;
        QString video, videoStatus, audio, expected; // the control type and the mode in the stream name
    } rows[] = {{"running video", u"true"_s, u"videoStarted"_s, u"true"_s, u"video _v_"_s},
                {"stopped video", u"true"_s, u"videoStopped"_s, u"true"_s, u"video _a_"_s},
                {"audio alone", u"false"_s, {}, u"true"_s, u"audio _a_"_s},
                {"nothing to publish", u"false"_s, {}, u"false"_s, {}}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.why);
        TestClass test;
        test.connect();
        test.own.set(u"userVideo", row.video);
        test.own.set(u"videoStatus", row.videoStatus);
        test.own.set(u"userAudio", row.audio);
        test.join();
        test.time.advance(1s);

        test.streamingServer().callClient(u"dataServerConcLost"_s, {"gone"});
        test.time.advance(1s);
        // The filler is 18 characters long, and the part that tells the user, p8 or p7, starts
        // right after it.
        test.streamingServer().callClient(u"BadNameLog"_s, {"eighteen characterp8_c1_a_"}); // somebody else's
        test.streamingServer().callClient(u"BadNameLog"_s, {"eighteen characterp7_c1_a_"});
        // By now 2,999 ms have passed since the loss but 1,999 since the report about the own
        // name, so the 2 seconds run from the report.
        test.time.advance(1999ms);
        EXPECT_EQ(test.logged().count(u"8002"_s), 0);
        test.time.advance(1ms);
        EXPECT_EQ(test.logged().count(u"8000"_s), 0);
        EXPECT_EQ(test.logged().count(u"8002"_s), row.expected.isEmpty() ? 0 : 1);
        if (row.expected.isEmpty())
            continue;
        // The log is a shared object: it has to settle after it was opened, and its last slot
        // holds the line to check.
        const auto log = test.media.objects.open(u"rec_c1"_s);
        test.time.settle();
        const QString line = log->value(log->slotNames().last()).toText();
        const QStringList expected = row.expected.split(u' ');
        EXPECT_TRUE(line.contains(u"|%1_p7_c1%2-1_"_s.arg(expected[0], expected[1]))) << qPrintable(line);
    }
}

// Publishing again waits after the loss, and what counts is which controls the user has when the
// wait ends. Here audio and video are both taken back in between, so no video may be announced.
TEST(Republish, leavesAloneWhatWasTakenBackMeanwhile)
{
    TestClass test;
    test.connect();
    test.own.set(u"userVideo", "true");
    test.own.set(u"userAudio", "true");
    test.own.set(u"videoStatus", "videoStarted");
    test.join();
    int counted = 0;
    test.controls.on<session::VideoControlTransfer>(test.life, [&] { ++counted; });
    test.streamingServer().callClient(u"dataServerConcLost"_s, {"gone"});
    test.mainServer().callClient(u"TakebackUserControlUFS"_s, {Record{{u"clientID"_s, 7},
                                                                      {u"controlType"_s, "video"},
                                                                      {u"audioControl"_s, "false"},
                                                                      {u"videoControl"_s, "false"}}});
    test.time.advance(2s);
    EXPECT_EQ(counted, 0) << "or the window shows a place for a camera that nobody sends";
}
