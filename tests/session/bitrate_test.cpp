/*
 * Checks how a publisher fits picture and voice to the bandwidth that receivers or its own line
 * can carry, how it climbs back when trouble is over, and what the log of each minute holds.
 * Requests go to the simulated server and are handed back to the client by the test, since only
 * their return changes what is sent. Tests then look at the bandwidth in use, the voice quality
 * and the events raised.
 */
#include "tests/session/testclass.h"

namespace {

// Ann publishes with others in the class.
struct Publisher : TestClass
{
    // The two digits stand for voice and picture, in this order. The user himself has the ID 7,
    // and the others are numbered from 8.
    explicit Publisher(const QString& media = u"11"_s, int others = 2)
    {
        connect();
        std::vector<Record> class_;
        for (int i = 0; i < others; ++i)
            class_.push_back(person(8 + i, u"Ben"_s));
        join(class_);
        ControlRecord& own = controls.audioVideoGlobalObj;
        own.turn(Medium::Voice, media[0] == u'1' ? ControlRecord::On : ControlRecord::Off);
        own.turn(Medium::Picture, media[1] == u'1' ? ControlRecord::On : ControlRecord::Off);
        info.HasVideoDevice = info.HasAudioDevice = true;
        info.HasVideoControl = info.HasAudioControl = true;
        info.setVideoIndex(0);
        info.setAudioIndex(0);
        controls.on<session::DegradeVid>(life, [this] { heard.append(u"lower"_s); });
        controls.on<session::UpgradeVid>(life, [this] { heard.append(u"higher"_s); });
        controls.on<session::AudioQualUpdate>(life, [this] { heard.append(u"audio"_s); });
        controls.on<session::LowBandwidthAlert>(life, [this] { heard.append(u"alert"_s); });
        type = media;
    }
    void receive(int kbps, int from, const Value& isUp = {})
    {
        Record request{{u"pubId"_s, "7"}, {u"recId"_s, from}, {u"type"_s, type}};
        // The field is left out unless given, because a request that has it is treated differently
        // from one without.
        if (!isUp.isUndefined())
            request.set(u"isUp", isUp);
        mainServer().callClient(u"controlPublisherBandwidth"_s, {kbps, request, true});
    }
    void ownLineCarries(int kbps)
    {
        info.setIsCtrlPubApply(true);
        controls.ownLineCarries(kbps);
        relay();
    }
    // What the client has asked the server for since; the server hands it back to it.
    QString relay()
    {
        const auto* call = mainServer().lastCall(u"controlPublisher"_s);
        if (!call)
            return {};
        // A copy is needed, as clearing the calls destroys the one that the pointer refers to.
        // Clearing also means that the next relay finds only newer requests.
        const auto arguments = call->arguments;
        mainServer().calls.clear();
        mainServer().callClient(u"controlPublisherBandwidth"_s, arguments);
        return arguments[0].toText();
    }

    QString type;
    QStringList heard;
};

} // namespace

TEST(BitRateControl, sharesABandwidthBetweenPictureAndVoice)
{
    // With both media, up to 80 kbps the picture gets half; above that, 60 are taken off, so 80
    // gives 40 but 81 gives only 21. Voice quality is an eighth of the whole, held between 3 and
    // 10: 60 gives 7.5, and 16 gives 3 rather than 2.
    const struct
    {
        double kbps;
        bool video, audio, lowering;
        BwDistribution shares;
    } rows[] = {{80, true, true, true, {40, 10}},    {60, true, true, false, {30, 7.5}},
                {16, true, true, true, {8, 3}},      {80, true, false, true, {80, 0}},
                {80, false, true, true, {10, 3}},    {20, false, true, false, {20, 5}},
                {8, false, true, false, {8, 3}},     {81, true, true, true, {21, 10}},
                {200, false, true, false, {140, 10}}};
    Publisher test;
    for (const auto& row : rows) {
        const auto shares = test.controls.getBwDistribution(row.kbps, row.video, row.audio, row.lowering);
        EXPECT_EQ(shares.bandwidthToApply, row.shares.bandwidthToApply) << row.kbps;
        EXPECT_EQ(shares.audQuality, row.shares.audQuality) << row.kbps;
    }
}

TEST(BitRateControl, lowersWhatTheClassCannotReceive)
{
    // In a class with four others, one weak receiver can't push the bandwidth below 70, though 75
    // would otherwise give 37.5. The publisher's own line can: 90 less 60 gives 30, with an alert.
    // If nothing is sent or nobody is there to receive it, the initial 999999 stays.
    const struct
    {
        const char* why;
        QString media;
        int others, kbps, from;
        double inUse;
        int quality;
        QStringList heard;
    } rows[] = {
        {"fits", u"11"_s, 2, 200, 8, 140, 10, {"audio", "lower"}},
        {"few receivers", u"11"_s, 2, 75, 8, 37.5, 9, {"audio", "lower"}},
        {"one of many", u"11"_s, 4, 75, 8, 70, 6, {"audio", "lower"}},
        {"own connection", u"11"_s, 4, 90, 7, 30, 10, {"audio", "lower", "alert"}},
        {"voice only", u"10"_s, 2, 60, 8, 10, 3, {"audio"}},
        {"picture only", u"01"_s, 2, 60, 8, 60, 0, {"lower"}},
        {"sends nothing", u"00"_s, 2, 60, 8, 999999, 10, {}},
        {"nobody listens", u"10"_s, 0, 60, 7, 999999, 10, {}},
    };
    // Each row needs its own session, because the bandwidth in use and the alerts carry over from
    // one request to the next.
    for (const auto& row : rows) {
        Publisher test(row.media, row.others);
        if (row.from == 7)
            test.ownLineCarries(row.kbps);
        else
            test.receive(row.kbps, row.from);
        EXPECT_EQ(test.controls.bwInUse, row.inUse) << row.why;
        EXPECT_EQ(test.controls.audQuality, row.quality) << row.why;
        EXPECT_EQ(test.heard, row.heard) << row.why;
    }
}

// Anybody can call the server, and name whomever he likes.
TEST(BitRateControl, isNotSwitchedOffByWhatOthersSay)
{
    // A request for 0 must not stop the sending: it ends at 70 in a class with twelve others and
    // at 20 in a small one. As a wish for more it changes nothing, so the 120 stays.
    const struct
    {
        const char* why;
        int others, from;
        Value isUp;
        double inUse;
    } rows[] = {{"in his own name", 12, 8, {}, 70},
                {"in the sender's name", 12, 7, {}, 70},
                {"as if the sender wanted more", 12, 7, 1, 120},
                {"in a small class", 2, 7, {}, 20}};
    for (const auto& row : rows) {
        Publisher test(u"11"_s, row.others);
        // 180 less the 60 taken off above 80 gives the 120 that the rows start from.
        test.receive(180, 8);
        ASSERT_EQ(test.controls.bwInUse, 120);
        test.receive(0, row.from, row.isUp);
        EXPECT_EQ(test.controls.bwInUse, row.inUse) << row.why;
    }
}

TEST(BitRateControl, warnsOnceAndIgnoresSmallChanges)
{
    Publisher test;
    test.receive(90, 7);
    test.heard.clear();
    // A change of only 4 kbps is ignored altogether, without even an event.
    test.receive(94, 7);
    EXPECT_TRUE(test.heard.isEmpty());
    // Further drops are applied, but the user was already warned by the first one.
    test.receive(80, 7);
    test.receive(70, 7);
    EXPECT_FALSE(test.heard.contains(u"alert"_s));
    test.time.advance(4s);
    EXPECT_EQ(test.logged().count(u"2"_s), 1); // the last of the burst
}

TEST(BitRateControl, climbsBackStepByStep)
{
    Publisher test;
    test.info.isSixteenNine = true;
    test.receive(180, 8);
    EXPECT_EQ(test.controls.bwInUse, 120);
    test.time.advance(179s);
    // The same value again starts the three minutes anew, so the next 179 seconds bring nothing
    // and the climb comes one second later.
    test.receive(180, 8); // changes nothing, but is a sign of trouble
    test.time.advance(179s);
    EXPECT_EQ(test.relay(), "");
    test.time.advance(1s);
    EXPECT_EQ(test.relay(), "190");
    // 190 less 60 is 130, the limit for a wide picture that isn't maximized, so ten more minutes
    // bring no further request.
    EXPECT_EQ(test.controls.bwInUse, 130);
    EXPECT_EQ(test.heard.back(), "higher");
    test.time.advance(10min);
    EXPECT_EQ(test.relay(), "");

    test.info.setIsVideoCntrMaximized(true); // more is allowed now
    test.receive(200, 7);
    // The first step takes three minutes, from 200 to 230; the following one comes after a single
    // minute.
    test.time.advance(3min);
    EXPECT_EQ(test.relay(), "230");
    EXPECT_EQ(test.controls.getUpBandwidth(), 230); // an own wish
    test.time.advance(1min);
    EXPECT_EQ(test.relay(), "260");
}

TEST(BitRateControl, raisesAVoiceOnlyOnce)
{
    Publisher test(u"10"_s);
    test.receive(60, 8);
    test.time.advance(3min);
    // From 10 the voice goes straight to 20, with quality 5, and stays there however long the line
    // is quiet.
    EXPECT_EQ(test.relay(), "20");
    EXPECT_EQ(test.controls.bwInUse, 20);
    EXPECT_EQ(test.controls.audQuality, 5);
    test.time.advance(10min);
    EXPECT_EQ(test.relay(), "");
}

TEST(BitRateControl, limitsWhatTheViewShows)
{
    // The limit depends on what is sent as well as on the view: voice alone is held to 42 even
    // when maximized and wide, while picture and voice in that view may use 450.
    const struct
    {
        QString media;
        bool maximized, wide;
        double limit;
    } rows[] = {{u"10"_s, true, true, 42},  {u"11"_s, false, true, 130}, {u"11"_s, false, false, 203},
                {u"11"_s, true, true, 450}, {u"01"_s, true, false, 816}, {u"00"_s, true, false, 130}};
    for (const auto& row : rows) {
        Publisher test(row.media);
        test.info.setIsVideoCntrMaximized(row.maximized);
        test.info.isSixteenNine = row.wide;
        EXPECT_EQ(test.controls.getMaxStreamBwLimit(), row.limit);
    }
}

TEST(BitRateControl, asksForMoreAfterASlowStart)
{
    Publisher test;
    // Nothing has been lowered here. The low start alone is the reason to ask, and the new value
    // counts for the own line as soon as the request is made.
    test.controls.setUpBandwidth(90);
    test.controls.startUpgradeMode();
    test.time.advance(3min);
    const auto* call = test.mainServer().lastCall(u"controlPublisher"_s);
    ASSERT_TRUE(call);
    EXPECT_EQ(call->arguments[0], Value(160));
    EXPECT_EQ(call->arguments[1].toRecord(),
              (Record{{u"pubId"_s, 7}, {u"recId"_s, 7}, {u"type"_s, "11"}, {u"isUp"_s, 1}}));
    EXPECT_EQ(test.controls.getUpBandwidth(), 160);
    // Removing the listeners has to end the waiting too, so the second start must not lead to
    // another request.
    test.controls.startUpgradeMode();
    test.controls.removeCLEventListenersSO();
    test.time.advance(3min);
    EXPECT_EQ(test.mainServer().callNames().count(u"controlPublisher"_s), 1);
}

TEST(UserExpLog, writesAMinuteASecondAfterItsEnd)
{
    TestClass test;
    test.connect();
    test.join(
        {TestClass::person(8, u"Ben"_s), TestClass::person(9, u"Cat"_s), TestClass::person(10, u"Dan"_s)});
    test.figures.initLoadingTime = 1500;
    // The count goes on from one run to the next, so the numbers given are seconds since the
    // start, not lengths.
    int seconds = 0;
    const auto runUntil = [&](int end) {
        while (seconds < end) {
            // Seconds are raised by hand and not through the test clock, which leaves the log as
            // good as alone with its count.
            test.controls.raise(session::EachSecond{});
            if (++seconds % 60 == 0)
                test.figures.componentCount += 2; // publisher and receivers report each minute
        }
    };
    const auto records = [&] {
        QStringList found;
        const auto log = test.media.objects.open(u"rec_c1"_s);
        test.time.settle();
        for (const auto& slot : log->slotNames()) {
            if (const QString line = log->value(slot).toText(); line.contains(u"ued²0000²"_s))
                found.append(line.section(u'²', 9, 9));
        }
        return found;
    };
    // These five seconds are why the first record tells 61 seconds. It is written at the 61st and
    // not at the 60th, when the reports of the minute are only just coming in.
    runUntil(5); // counted, though nothing is ready
    test.figures.isReady = true;
    runUntil(60);
    EXPECT_TRUE(records().isEmpty());
    runUntil(61);
    // Set after the first record, so it belongs to the second: 6600 over 60 seconds gives 110.
    test.figures.avgLatencyPerMin = 30 * 220; // the sum of the reports
    runUntil(130);
    ASSERT_EQ(records().size(), 2);
    const QStringList first = records()[0].split(u'|'), next = records()[1].split(u'|');
    ASSERT_EQ(first.size(), 45); // a mark before the first field and one after the last
    EXPECT_EQ(first[4], "4");    // users
    EXPECT_EQ(first[22], "1500");
    EXPECT_GT(first[23].toInt(), 500); // size of the join
    EXPECT_EQ(first[24], "61");
    EXPECT_EQ(first[25], "");
    EXPECT_EQ(first[28], "0_0_0_0_0_0");
    EXPECT_EQ(first[29], "1000000000_200000000_100000000");
    EXPECT_EQ(first[31], "10.0.0.7");
    EXPECT_EQ(first[33], "Infinity");
    // Loading time and join size are told only once, so they are back to 0 in the second record,
    // and the address is left out.
    EXPECT_EQ(next[22] + next[23] + next[30] + next[31], "00");
    EXPECT_EQ(next[24], "60");
    EXPECT_EQ(next[15], "110"); // latency for each counted second
}
