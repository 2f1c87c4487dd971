/*
 * Checks how a session measures its line and watches its two servers. The test plays the servers:
 * it answers probes after the time a given link would need, sends latency reports, or falls
 * silent. Results are read from the session's figures, from raised events and from the log lines
 * kept in shared objects. Time moves only through the test clock, so limits can be checked to the
 * millisecond.
 */
#include "session/findingbandwidth.h"
#include "session/receiverlatencyinfo.h"
#include "tests/session/testclass.h"

namespace {

struct Measured : TestClass
{
    Measured()
    {
        connect();
        join({person(8, u"Ben"_s)});
    }

    // Answers the measurement as a link that carries so much would, and says what was tried.
    std::vector<int> measure(int kbps)
    {
        std::vector<int> probes;
        auto& server = streamingServer();
        // Old calls have to go first, as the loop takes the last call for the current probe.
        server.calls.clear();
        controls.findingBandwidth = std::make_shared<FindingBandwidth>(services, controls);
        // Each acknowledgement may bring the next probe. The loop ends when the last call is
        // something else or nothing was called, and leaves that call in place for the test to look
        // at.
        while (!server.calls.empty() && server.calls.back().name == "recData"_L1) {
            const auto size = int(server.calls.back().arguments[0].toText().size());
            server.calls.clear();
            // 128 bytes are one kilobit, so a text of 25'600 bytes is a probe of 200 kbps.
            probes.push_back(size / 128);
            // The time is rounded up, so that a link doesn't seem faster than it is. A probe of
            // 200 takes 100 ms at 2000 kbps and 1177 ms at 170; one that equals the link takes
            // exactly a second.
            time.advance(std::chrono::milliseconds((size * 1000 + kbps * 128 - 1) / (kbps * 128)));
            server.callClient(u"ack"_s, {0});
        }
        return probes;
    }

    void report(double ping, const QString& queues = u"0|0|0"_s)
    {
        streamingServer().callClient(u"updateLatencyMeter"_s,
                                     {ping, "10", "20", "100", "200", "1", "2", "09:00", queues});
    }
    QStringList lines(const QString& start)
    {
        QStringList found;
        const auto log = media.objects.open(u"rec_c1"_s);
        time.settle();
        for (const auto& slot : log->slotNames()) {
            // Takes the fields 7 to 9 of a record. From a last field like "|1500|900|" the code
            // below then removes all up to the first bar and the closing bar, which leaves
            // "1500|900".
            const QString line = log->value(slot).toText().section(u'²', 7, 9);
            if (line.startsWith(start))
                found.append(line.section(u'|', 1).chopped(1));
        }
        return found;
    }
};

} // namespace

TEST(FindingBandwidth, closesInOnWhatTheLinkCarries)
{
    // After a probe that was too big, the next ones halve the gap. With a link of 1300, 1500
    // fails; then come 1350, 1275, 1312 and 1293, each midway between the best that passed and the
    // least that failed, rounded down. The result is not always the last probe: 170 ends at 162
    // after trying 168.
    const struct
    {
        int link;
        std::vector<int> probes;
        double result;
    } rows[] = {{2000, {200, 500, 800, 1200, 1500}, 1500},
                {170, {200, 100, 150, 175, 162, 168}, 162},
                {100, {200, 100, 150, 125, 112, 106}, 106},
                {20, {200, 100, 50, 25, 12, 18, 21}, 18},
                {1300, {200, 500, 800, 1200, 1500, 1350, 1275, 1312, 1293}, 1293}};
    for (const auto& row : rows) {
        Measured test;
        QStringList heard;
        // The text depends on the flag at the moment of the event: "set" means that no value had
        // been marked as set before.
        test.controls.on<session::SetUpBwValue>(
            test.life, [&] { heard.append(test.info.getIsUpBwSet() ? u"again"_s : u"set"_s); });
        test.info.on<UpBwIsGot>(test.life, [&] { heard.append(u"got"_s); });
        EXPECT_EQ(test.measure(row.link), row.probes) << row.link;
        EXPECT_EQ(test.controls.getUpBandwidth(), row.result);
        EXPECT_EQ(heard, QStringList({"set", "got"}));
        EXPECT_EQ(test.streamingServer().callNames(), QStringList("checkBandwidth"));
        // The one call that is left is checkBandwidth; a late answer must not start another probe.
        test.streamingServer().callClient(u"ack"_s); // one too many
        EXPECT_EQ(test.streamingServer().calls.size(), 1u);
    }
}

TEST(FindingBandwidth, endsWithTheConnection)
{
    Measured test;
    test.controls.findingBandwidth = std::make_shared<FindingBandwidth>(test.services, test.controls);
    // Losing the connection drops the measurement, so the answer that comes afterwards must not
    // lead to a second probe.
    test.controls.connectionLost();
    EXPECT_FALSE(test.controls.findingBandwidth);
    test.streamingServer().callClient(u"ack"_s);
    EXPECT_EQ(test.streamingServer().callNames().count(u"recData"_s), 1);
}

TEST(DownloadCheck, startsTheReportsOnBothConnections)
{
    Measured test;
    // Reports don't count before the download check is done, so the latency stays 0 here, while
    // the same report is taken at the end of the first part.
    test.report(100);
    EXPECT_EQ(test.info.LatencyValue, 0);
    test.measure(2000);
    EXPECT_FALSE(test.figures.isReady);
    EXPECT_EQ(test.streamingServer().callClient(u"onBWCheck"_s, {"aaa"}), Value(0));
    test.streamingServer().callClient(u"onBWDone"_s, {900, 1});
    EXPECT_TRUE(test.figures.isReady);
    EXPECT_EQ(test.controls.getDownBandwidth(), 900);
    // The line holds both results, the 1500 measured for sending and the 900 that the server told.
    EXPECT_EQ(test.lines(u"udd²3767"_s), QStringList("1500|900"));
    for (auto* server : {&test.mainServer(), &test.streamingServer()}) {
        ASSERT_TRUE(server->lastCall(u"FMSConnectionMonitor.vantel7_0.connect"_s));
        EXPECT_EQ(server->calls.back().arguments, ValueList{2000});
    }
    test.report(100);
    EXPECT_EQ(test.info.LatencyValue, 100);

    // Without an argument it says nothing new, and with one connection nobody can report.
    test.mainServer().drop();
    test.streamingServer().callClient(u"onBWDone"_s);
    EXPECT_EQ(test.controls.getDownBandwidth(), 900);
    EXPECT_TRUE(test.streamingLayer.cm() && std::isnan(test.streamingLayer.cm()->latency));
    EXPECT_EQ(test.streamingServer().callNames().count(u"FMSConnectionMonitor.vantel7_0.connect"_s), 1);
}

TEST(LatencyMonitor, tellsTimesOfHighLatency)
{
    Measured test;
    test.streamingServer().callClient(u"onBWDone"_s, {900});
    test.time.advance(2s);
    // Once a time of high latency is over, the next begins at 1000 and not at 999. It lasts while
    // reports stay at 500 or more, and its line is written only when it ends, here at 300 and at
    // 499.
    const struct
    {
        double ping;
        bool isFacing;
        int told;
    } reports[] = {{500, true, 0},  {300, false, 1}, {999, false, 1}, {1000, true, 1},
                   {2500, true, 1}, {500, true, 1},  {499, false, 2}, {100, false, 2}};
    for (const auto& report : reports) {
        test.report(report.ping, u"600|0|0"_s);
        EXPECT_EQ(test.streamingLayer.isFacingLatency(), report.isFacing) << report.ping;
        EXPECT_EQ(test.lines(u"cp²0"_s).size(), report.told) << report.ping;
        test.time.advance(2s);
    }
    const QStringList last = test.lines(u"cp²0"_s).back().split(u'|');
    ASSERT_EQ(last.size(), 20);
    EXPECT_EQ(last[12], "600");  // waiting data
    EXPECT_EQ(last[15], "2500"); // highest latency
    // From the report of 1000 to that of 499 there are three steps of two seconds.
    EXPECT_EQ(last[16], "6000"); // duration
}

TEST(LatencyMonitor, countsReportsAndNoticesWhenTheyStop)
{
    Measured test;
    test.streamingServer().callClient(u"onBWDone"_s, {900});
    int told = 0;
    test.streamingLayer.on<session::FillSelfUserDetails>(test.life, [&] { ++told; });
    // One report for each of the six latency slots.
    for (const double ping : {100, 120, 350, 650, 1000, 1200})
        test.report(ping, u"5|0"_s);
    const UserExpData& figures = test.figures;
    EXPECT_EQ(figures.sumLatSlot, (std::array<unsigned, 6>{1, 1, 1, 1, 1, 1}));
    // Despite its name this holds the sum of the latencies: 100 + 120 + 350 + 650 + 1000 + 1200.
    EXPECT_EQ(figures.avgLatencyPerMin, 3420);
    EXPECT_EQ(figures.maxLatencyPerMin, 1200);
    // Six reports with 200 each, and 100 each for the other direction.
    EXPECT_EQ(figures.scBytesPerMin, 1200);
    EXPECT_EQ(figures.csBytesPerMin, 600);
    // Only the first 5 counts as a rise; the five equal ones after it count as falls.
    EXPECT_EQ(figures.dataQueue.upCount, 1);
    EXPECT_EQ(figures.dataQueue.downCount, 5);
    EXPECT_EQ(figures.videoQueue.upCount, 6); // not told
    EXPECT_EQ(figures.dataQueue.min, 5);

    // Silence begins exactly seven seconds after the last report. It raises the event once more,
    // which makes seven with the six reports.
    test.time.advance(6999ms);
    EXPECT_EQ(test.streamingLayer.cm()->latency, 1200);
    test.time.advance(1ms);
    EXPECT_EQ(test.streamingLayer.cm()->latency, ConnectionMonitor::silent);
    EXPECT_EQ(test.info.LatencyValue, 15000);
    EXPECT_EQ(told, 7);
    // Fills the minute up to thirty reports. The next one starts afresh, so the 1200 from before
    // no longer counts as the highest.
    for (int report = 6; report < 30; ++report)
        test.report(50);
    test.report(60); // the highest of the next minute
    EXPECT_EQ(test.streamingLayer.cm()->latencyHighest, 60);
}

TEST(ReceiverLatencyInfo, seesWhenLatencyGetsOutOfControl)
{
    // High latency alone is not enough: 950 without a queue changes nothing, while two queued
    // reports of 950 in a row at the end mean a loss. The loss at the fourth report isn't told
    // again at the fifth, and a new measurement is allowed only at the eleventh.
    const struct
    {
        double ping;
        bool isQueued, lost, measure;
    } reports[] = {{950, true, false, false},  {950, false, false, false}, {900, true, false, false},
                   {1200, true, true, false},  {1200, true, false, false}, {599, true, false, false},
                   {100, false, false, false}, {100, false, false, false}, {600, false, false, false},
                   {100, false, false, false}, {100, false, false, true},  {950, true, false, false},
                   {950, true, true, false}};
    Measured test;
    test.time.advance(1s);
    auto* rule = test.controls.rcvrLatInfo();
    ASSERT_TRUE(rule);
    int number = 0;
    for (const auto& report : reports) {
        SCOPED_TRACE(++number);
        EXPECT_EQ(rule->checkIfBwUseUpdateRequired(report.ping, report.isQueued), report.lost);
        // Takes the flag back after each report, so that a row sees only what its own report has
        // set.
        EXPECT_EQ(std::exchange(rule->canCheckBandwidth, false), report.measure);
    }
}

TEST(ReceiverLatencyInfo, sharesWhatTheUserCouldSend)
{
    Measured test;
    test.controls.setUpBandwidth(1293);
    test.controls.setDownBandwidth(900.5);
    test.time.advance(1s);
    test.controls.rcvrLatInfo()->setUserUpBw(7, 130, 12.5, u"0"_s);
    test.time.settle();
    // The slot is the user's ID. The three values that were passed come first, then the bandwidths
    // for receiving and sending.
    EXPECT_EQ(test.media.objects.value(u"fsoUpBwInfo"_s, u"7"_s), Value(u"²130²12.5²0²900.5²1293²"_s));
}

// A dead line, or one that only stalls. Whatever comes is a sign of life, and a server that never reports
// isn't waited for.
TEST(SilenceWatch, tellsWhenAServerSaysNothingMore)
{
    Measured test;
    QStringList told;
    Lifetime life;
    const auto hear = [&](EventTarget& layer, const QString& name) {
        // The name is copied because the handler outlives this call, while the list belongs to the
        // test.
        layer.on<session::ServerSilence>(life, [&told, name](const session::ServerSilence& server) {
            told.append(name + (server.isSilent ? u" silent"_s : u" heard"_s));
        });
    };
    hear(test.controls, u"main"_s);
    hear(test.streamingLayer, u"streaming"_s);
    test.streamingServer().callClient(u"onBWDone"_s, {900});
    test.time.advance(1min);
    test.report(50);
    // These calls aren't reports, but coming every six seconds they are enough to keep the server
    // from counting as silent. The main server has not reported yet, so nothing is told about it.
    for (int i = 0; i < 10; ++i) {
        test.time.advance(6s);
        test.streamingServer().callClient(u"anything"_s);
    }
    EXPECT_EQ(told, QStringList());
    EXPECT_EQ(test.streamingServer().doubts, 0);
    test.time.advance(1min);
    EXPECT_EQ(told, QStringList("streaming silent"));
    EXPECT_GT(test.streamingServer().doubts, 0);
    test.streamingServer().callClient(u"anything"_s);
    test.time.advance(1s);
    EXPECT_EQ(told.mid(1), QStringList("streaming heard"));
    // With its first report the main server comes under watch as well, and nine seconds without a
    // word are then too long.
    test.mainServer().callClient(u"updateLatencyMeter"_s, {50, "", "", "", "", "", "", "09:01"});
    test.time.advance(9s);
    EXPECT_TRUE(told.contains("main silent"_L1));
}

TEST(BandwidthRecord, comesEveryThirtyReports)
{
    Measured test;
    test.streamingServer().callClient(u"onBWDone"_s, {900});
    test.report(220);
    test.info.UserName = u"m²"_s;
    test.time.advance(1s);
    const auto records = [&] {
        QStringList found;
        const auto log = test.media.objects.open(u"logInfo"_s);
        test.time.settle();
        for (const auto& slot : log->slotNames())
            found.append(log->value(slot).toText());
        return found.filter(u"²bw²"_s);
    };
    // Only the main server's reports are counted; otherwise the one sent above through the
    // streaming server would make this the thirtieth.
    for (int i = 0; i < 29; ++i)
        test.mainServer().callClient(u"updateLatencyMeter"_s, {50, "", "", "", "", "", "", "09:01"});
    EXPECT_TRUE(records().isEmpty());
    // That makes 59, one short of a second record. The first of these completes the thirty, so the
    // record carries its time, 09:02.
    for (int i = 0; i < 30; ++i)
        test.mainServer().callClient(u"updateLatencyMeter"_s, {50, "", "", "", "", "", "", "09:02"});
    ASSERT_EQ(records().size(), 1);
    const QStringList fields = records().front().split(u'²');
    ASSERT_EQ(fields.size(), 18);
    // The name loses its separator sign, which would otherwise split the field. The figures after
    // it are those of the streaming server's report, as the main server's were empty.
    EXPECT_EQ(fields.mid(2, 9), QStringList({"7", "m2", "200", "100", "10", "20", "1", "2", "220"}));
    EXPECT_EQ(fields.mid(12, 2), QStringList({"writing", "p"}));
    EXPECT_EQ(fields[16], "09:02");
}
