#include "live/receiverquality.h"

#include "tests/session/testclass.h"

// What Ben sends and what arrives of it, second by second.
struct SlowLine : testing::Test, TestClass
{
    SlowLine()
    {
        connect();
        join({person(8, u"Ben"_s), person(9, u"Cem"_s), person(10, u"Dee"_s)});
        info.setIsCtrlPubApply(true);
    }
    struct Second
    {
        double sent, arrives; // kbit/s
        double dropped = 0;   // pictures, by Ben himself
        const char* video = "1";
        double late = 0; // ms, the picture behind the voice
        bool hasPicture = true;
    };
    void run(ReceiverQuality& quality, int seconds, const Second& second, const QString& stream = u"a8_v"_s)
    {
        for (int i = 0; i < seconds; ++i)
            quality.controlStreamByQoS(stream,
                                       {.audioBytes = second.late > 0 ? 5000. : 0,
                                        .videoBytes = second.hasPicture ? second.arrives * 128 : 0,
                                        .maxBytes = second.arrives * 128,
                                        .pictureDelay = second.late},
                                       {{u"userID"_s, 8},
                                        {u"audioControl"_s, "1"},
                                        {u"videoControl"_s, second.video},
                                        {u"pMaxB"_s, QString::number(second.sent)},
                                        {u"df"_s, second.dropped}});
    }
    int requests() { return int(mainServer().callNames().count(u"controlPublisher"_s)); }
    ReceiverQuality make(ReceiverQuality::Of of) { return {{services, controls, streamingLayer}, of}; }
};

TEST_F(SlowLine, asksForLessAfterFivePoorSeconds)
{
    const struct
    {
        const char* why;
        std::vector<std::pair<int, Second>> seconds;
        int requests;
    } rows[] = {
        {"five poor ones", {{5, {200, 180}}}, 1},
        {"the sixth begins anew", {{9, {200, 180}}}, 1},
        {"a good one between", {{4, {200, 180}}, {1, {200, 195}}, {4, {200, 180}}}, 0},
        {"cut to whole numbers: 9 is no gap", {{10, {100, 90.5}}}, 0},
        {"he drops pictures himself", {{10, {200, 180, 3}}}, 0},
        {"the picture stands still, and the voice comes", {{5, {200, 4, 0, "1", 5001}}}, 1},
        {"his camera gives no picture", {{10, {42, 41, 0, "1", 5001, false}}}, 0},
        {"only his picture doesn't arrive", {{5, {60, 41, 0, "1", 5001, false}}}, 1},
        {"the gap closes", {{4, {200, 150}}, {1, {200, 160}}, {1, {200, 160}}}, 1},
        {"nothing to see that could be judged", {{10, {200, 4}}}, 0},
        {"it comes a little late", {{5, {200, 195, 0, "1", 5000}}}, 0},
    };
    for (const auto& row : rows) {
        const int before = requests();
        auto quality = make(ReceiverQuality::Of::Video);
        quality.onVideo = [](bool) {};
        run(quality, 1, {100, 100}); // warm at once
        for (const auto& [seconds, second] : row.seconds)
            run(quality, seconds, second);
        EXPECT_EQ(requests() - before, row.requests) << row.why;
    }
    const auto* asked = mainServer().lastCall(u"controlPublisher"_s);
    EXPECT_EQ(asked->arguments[0].toNumber(), 160);
    EXPECT_EQ(asked->arguments[1].describe(),
              Value(Record{{u"pubId"_s, 8}, {u"recId"_s, 7}, {u"type"_s, "11"}}).describe());
}

TEST_F(SlowLine, saysWhoSendsNoPicture)
{
    const struct
    {
        const char* why;
        int seconds;
        Second second;
        bool isSaid;
    } rows[] = {{"only his voice", 6, {42, 41, 0, "1", 5001, false}, true},
                {"his camera begins", 5, {0, 0}, false},
                {"not even his voice", 6, {0, 0}, true},
                {"his own line is slow", 10, {21, 25, 15, "1", 6572, false}, false},
                {"nothing of it arrives", 10, {100, 0}, false}};
    for (const auto& row : rows) {
        bool isSaid = false;
        auto quality = make(ReceiverQuality::Of::Video);
        quality.onNoPicture = [&] { isSaid = true; };
        run(quality, row.seconds, row.second);
        EXPECT_EQ(isSaid, row.isSaid) << row.why;
    }
}

// As much arrives as is sent, and waits on its way.
TEST_F(SlowLine, asksForLessWhereALineIsOnlyJustFull)
{
    controls.streamingMonitor = std::make_shared<ConnectionMonitor>();
    auto quality = make(ReceiverQuality::Of::Video);
    run(quality, 1, {100, 100});
    const struct
    {
        double latency, arrives;
        int requests;
    } rows[] = {{1500, 95, 0},
                {1501, 95, 1},
                {1501, 101, 0}, // what has waited comes, and the line gets free
                {ConnectionMonitor::silent, 95, 0}};
    for (const auto& row : rows) {
        const int before = requests();
        controls.streamingMonitor->latency = row.latency;
        run(quality, 5, {100, row.arrives, 0, "1", 40});
        EXPECT_EQ(requests() - before, row.requests) << row.latency << ' ' << row.arrives;
    }
}

// Somebody else has asked him, and what he tells is a second old.
TEST_F(SlowLine, asksForNothingWhileTheSenderSendsLessAndLess)
{
    const struct
    {
        ReceiverQuality::Of of;
        const char* video;
        double step; // kbit/s
    } rows[] = {{ReceiverQuality::Of::Video, "1", 16}, {ReceiverQuality::Of::Audio, "0", 4}};
    for (const auto& row : rows) {
        auto quality = make(row.of);
        run(quality, 1, {170, 170, 0, row.video});
        for (double sent = 170 - row.step; sent > 50; sent -= row.step)
            run(quality, 1, {sent, sent - row.step, 0, row.video});
        EXPECT_EQ(requests(), 0) << row.video;
    }
}

TEST_F(SlowLine, givesEachNewStreamItsFirstSeconds)
{
    auto quality = make(ReceiverQuality::Of::Video);
    run(quality, 7, {200, 180});
    EXPECT_EQ(requests(), 0);
    run(quality, 5, {200, 180});
    EXPECT_EQ(requests(), 1);
    run(quality, 7, {200, 180}, u"a8_v2"_s);
    EXPECT_EQ(requests(), 1);
}

TEST_F(SlowLine, stopsAPictureThatHasNoRoomAndBringsItBack)
{
    QList<bool> paused;
    auto quality = make(ReceiverQuality::Of::Video);
    quality.onVideo = [&](bool stop) { paused.append(stop); };
    run(quality, 1, {100, 100});
    run(quality, 5, {200, 130}); // leaves 70
    run(quality, 5, {200, 100});
    EXPECT_TRUE(paused.isEmpty());
    run(quality, 5, {200, 100});
    EXPECT_EQ(paused, QList<bool>{true});
    EXPECT_EQ(requests(), 3);
    time.advance(180s);
    EXPECT_EQ(paused, (QList<bool>{true, false}));

    for (int stop = 0; stop < 3; ++stop) {
        run(quality, 10, {200, 100});
        time.advance(180s);
    }
    EXPECT_EQ(paused.count(true), 4);
    EXPECT_EQ(paused.count(false), 3); // then only the user brings it back
}

TEST_F(SlowLine, neverStopsAPictureInASmallClass)
{
    join({person(8, u"Ben"_s), person(9, u"Cem"_s)});
    auto quality = make(ReceiverQuality::Of::Video);
    quality.onVideo = [](bool) { ADD_FAILURE(); };
    run(quality, 1, {100, 100});
    run(quality, 20, {200, 75});
    EXPECT_EQ(requests(), 4);
}

TEST_F(SlowLine, blamesWhoseConnectionIsSlowForABadVoice)
{
    const Second poor{40, 36, 0, "0"};
    auto quality = make(ReceiverQuality::Of::Audio);
    const auto blamed = [&] {
        run(quality, 5, poor);
        return mainServer().lastCall(u"controlPublisher"_s)->arguments[1].toRecord().integer(u"recId");
    };
    run(quality, 1, {40, 40, 0, "0"});
    EXPECT_EQ(blamed(), 7); // nothing measured yet
    controls.streamingMonitor = std::make_shared<ConnectionMonitor>();
    controls.streamingMonitor->latency = 699;
    EXPECT_EQ(blamed(), 8);
    controls.streamingMonitor->latency = 700;
    EXPECT_EQ(blamed(), 7);
}

TEST_F(SlowLine, tellsNothingOfAVoiceThatStandsStill)
{
    auto quality = make(ReceiverQuality::Of::Audio);
    run(quality, 1, {40, 40, 0, "0"});
    run(quality, 8, {40, 0, 0, "0"});
    EXPECT_EQ(requests(), 0);
}

TEST_F(SlowLine, waitsForAVoiceThatCarriesMoreThanAVoice)
{
    auto quality = make(ReceiverQuality::Of::Audio);
    run(quality, 30, {45, 41, 0, "0"});
    EXPECT_EQ(requests(), 0);
    run(quality, 1, {45, 44, 0, "0"});
    run(quality, 5, {45, 41, 0, "0"});
    EXPECT_EQ(requests(), 1);
}
