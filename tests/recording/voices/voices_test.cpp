/*
 * Plays recorded classes through the PastClass fixture and checks that everybody stays together
 * with the recording's clock. A test opens an XML timetable, lets time run, disturbs the line, the
 * server or the gate, and then compares three things: who is on, how far now has come, and how
 * long it stood. Resetting stood in the middle of a test limits that last check to what follows.
 */
#include "pastclass.h"
#include "tests/support/printing.h"

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

// The bound for farthest in these tests, the same for good lines and bad ones.
constexpr auto nearby = 100ms;
// Ann is on from 0 to 38 s, Ben from 5 to 20, Carl from 5 to 30 and Dora from 25 to 40. The tests
// choose their moments by these edges: three people at 7 s, Ann and Dora at 34 s, Dora alone after
// 38 s.
constexpr auto fourPeople = R"(<r et="40000">
    <m m="ann" st="0" et="38000" d="38000" name="Ann"/>
    <m m="ben" st="5000" et="20000" d="15000" pm="ann" name="Ben"/>
    <m m="carl" st="5000" et="30000" d="25000" pm="ann" name="Carl"/>
    <m m="dora" st="25000" et="40000" d="15000" pm="ann,carl" name="Dora"/>
</r>)";

TEST_F(PastClass, keepsEverybodyTogether)
{
    open(fourPeople);
    run(7s);
    EXPECT_EQ(voices->describe(), u"ann ben carl"_s);
    for (const Time pause : {20ms, 300ms, 3000ms, 20'000ms}) { // a slide that loads, or somebody who has left
        const Time before = now;
        {
            // The hold needs a name and a scope of its own: it lasts until the closing brace, and
            // the second after it has to run freely.
            const auto hold = gate.hold(ReadinessGate::Content);
            run(pause);
        }
        EXPECT_EQ(now, before);
        run(1s);
    }
    // The places go forwards and backwards, to the very start, and once only 100 ms ahead. Of the
    // two seconds that run afterwards, less than one may be lost to starting again.
    for (const Time place : {26'000ms, 12'345ms, 12'445ms, 0ms, 35'000ms, 6'000ms}) {
        jump(place);
        run(2s);
        EXPECT_GT(now, place + 1s);
    }
    for (int i = 0; i < 30; ++i) { // somebody who looks for a moment
        // The products scatter the places and pauses but are the same in each run. For i = 5 the
        // jump goes to 39,595 - 38,000 = 1,595 ms and is left after 65 ms, so a new jump often
        // meets an unfinished one.
        jump(Time(i * 7919 % 38'000));
        run(Time(i * 13 % 100));
    }
    jump(12s);
    run(1s);
    EXPECT_EQ(voices->describe(), u"ann ben carl"_s);
    EXPECT_GT(now, 12s);
    EXPECT_LT(farthest, nearby) << qPrintable(farthestName);
}

// Whoever comes is ready before it is his turn, also on a long way.
struct FarClass : PastClass
{
    FarClass() : PastClass(300ms) {}
};
TEST_F(FarClass, doesNotStopForWhoeverBegins)
{
    open(fourPeople);
    run(4s);
    EXPECT_EQ(voices->describe(), u"ann"_s);
    // The start may take its time; from here on no wait is allowed. The next 30 seconds contain
    // the arrivals of Ben, Carl and Dora and the departures of Ben and Carl.
    stood = 0ms;
    run(30s);
    EXPECT_EQ(voices->describe(), u"ann dora"_s);
    EXPECT_EQ(stood, 0ms);
    EXPECT_LT(farthest, nearby) << qPrintable(farthestName);
}

TEST_F(PastClass, showsTheSameAfterPlayingAndAfterAJump)
{
    open(fourPeople);
    std::map<Time, QString> played;
    for (int second = 1; second < 40; ++second) {
        // Steps follow the recording's clock rather than the time run, as both differ by whatever
        // it stood. Samples lie half a second from the timetable's edges, so the 200 ms after a
        // jump cannot cross one.
        while (now < Time(second * 1000 + 500))
            run(tick);
        played[now] = voices->describe();
    }
    for (const auto& [time, who] : played) {
        jump(time);
        run(200ms);
        EXPECT_EQ(voices->describe(), who) << time.count();
    }
    // The map is ordered by time, so its last entry is the sample from about 39.5 s.
    EXPECT_EQ(played.rbegin()->second, u"dora"_s);
}

TEST_F(PastClass, goesOnWithoutWhoeverIsMissing)
{
    open(
        R"(<r et="40000"><m m="nobody" st="0" et="40000" d="40000"/><m m="ben" st="2000" et="8000" d="6000"/></r>)");
    run(3s);
    EXPECT_EQ(voices->describe(), u"ben"_s);
    // Somebody on the list without a recording may cost a moment, but must not hold up Ben, who
    // begins at 2 s.
    EXPECT_LT(stood, 500ms);
    run(10s);
    EXPECT_EQ(voices->describe(), QString());
    EXPECT_GT(now, 12s);
}

TEST_F(PastClass, goesOnWhenTheServerSendsNothing)
{
    open(fourPeople);
    run(3s);
    room.setSilent(true);
    run(10s); // Ben and Carl don't come
    // Passing 6 s means that the clock went beyond 5 s, where two people were due who never came.
    EXPECT_GT(now, 6s);
    EXPECT_LT(stood, 6s);
    EXPECT_LT(farthest, nearby) << qPrintable(farthestName);
}

// What was said is heard, however long the line held it back.
TEST_F(PastClass, standsStillWhileNothingComes)
{
    auto ann = practice::record(practice::Scene::Camera, 40s, {.tellsLength = false});
    room.recorded().add(u"ann"_s, std::move(ann));
    for (const QByteArray& others :
         {QByteArray(), QByteArray(R"(<m m="ben" st="0" et="38000" d="38000"/>)")}) {
        for (const Time stall : {8s, 30s}) {
            // Each combination starts with a new class, so nothing buffered in the one before can
            // help.
            voices.reset();
            ran = 0ms;
            open(R"(<r et="40000"><m m="ann" st="0" et="38000" d="38000"/>)" + others + "</r>");
            run(6s);
            wire.stall(stall);
            // Without a handler no new connection is let in, so the player cannot get round the
            // stall by opening another one.
            const auto accept = std::exchange(wire.onAccept, {});
            const Time before = now;
            run(stall);
            EXPECT_LT(now, before + 4s); // what had come already
            // A stall of 8 s passes without a notice, while one of 30 s shows it.
            EXPECT_EQ(connections.notice().isShown(), stall > 20s);
            wire.onAccept = accept;
            const Time stopped = now;
            run(3s);
            EXPECT_EQ(voices->describe(), others.isEmpty() ? u"ann"_s : u"ann ben"_s);
            EXPECT_GT(now, stopped + 1s);
            // In three seconds the clock can gain at most three seconds and one step. More would
            // mean that it had skipped what was held back.
            EXPECT_LT(now, stopped + 3s + tick);
            EXPECT_TRUE(voices->time()) << "somebody is heard";
            EXPECT_FALSE(connections.notice().isShown());
            EXPECT_LT(farthest, nearby) << qPrintable(farthestName);
        }
    }
}

// As after each change of network: nobody tells that the connection is dead, and new ones are good.
TEST_F(PastClass, leavesDeadConnectionsAndSkipsNothing)
{
    open(fourPeople);
    run(6s);
    // The pauses vary how soon the next connection dies, down to half a second after the recovery.
    for (const Time untilNext : {3000ms, 500ms, 6000ms}) {
        wire.fallSilent();
        // What is already buffered may play out first, so stopped is normally the place where the
        // clock came to rest.
        run(4s);
        const Time stopped = now;
        // Runs until the clock moves again. The limit of one minute ends the loop if it never
        // does, and the next check then fails.
        while (now == stopped && stood < 1min)
            run(tick);
        EXPECT_LT(stood, 7s);
        // Going on less than a second after the stop shows that nothing was left out to catch up.
        EXPECT_LT(now, stopped + 1s);
        EXPECT_FALSE(connections.notice().isShown());
        EXPECT_EQ(voices->describe(), u"ann ben carl"_s);
        run(untilNext);
        EXPECT_LT(farthest, nearby) << qPrintable(farthestName);
        stood = 0ms;
    }
}

// A film has a connection of its own, and waits longer.
TEST_F(PastClass, leavesADeadConnectionWhileSomethingElseHoldsTheClass)
{
    open(fourPeople);
    run(6s);
    wire.fallSilent();
    {
        const auto film = gate.hold(ReadinessGate::Film);
        run(9s);
    }
    // The wait for the film is not counted. The dead connection must have been replaced during the
    // hold, so that playing goes on without any further wait.
    stood = 0ms;
    run(6s);
    EXPECT_EQ(stood, 0ms);
    EXPECT_EQ(voices->describe(), u"ann ben carl"_s);
    EXPECT_LT(farthest, nearby) << qPrintable(farthestName);
}

// On a long way the new connection takes more than a moment to open.
struct DistantClass : PastClass
{
    DistantClass() : PastClass(700ms) {}
};
TEST_F(DistantClass, leavesADeadConnectionWhileSomethingElseHoldsTheClass)
{
    open(fourPeople);
    run(18s);
    wire.fallSilent();
    {
        const auto film = gate.hold(ReadinessGate::Film);
        run(12s);
    }
    stood = 0ms;
    // These twelve seconds begin near 18 s and so take in Dora's start at 25 s, which needs a
    // connection that works.
    run(12s);
    EXPECT_EQ(stood, 0ms);
}

TEST_F(PastClass, goesOnWithoutAServerThatNeverAnswers)
{
    // The connection gets a second to come up before the server falls silent. Opening the class
    // comes after that, so no request for it is ever answered.
    run(1s);
    room.setSilent(true);
    open(R"(<r et="40000"><m m="ann" st="0" et="38000" d="38000"/></r>)");
    for (int second = 0; second < 60; ++second) {
        run(1s);
        ASSERT_FALSE(connections.notice().isShown()) << second; // it isn't the connection
    }
    EXPECT_GT(now, 10s);
}

// Not even whether there can be a stream. Once it does, everybody is heard again.
TEST_F(PastClass, goesOnWithoutAServerThatOnlyLetsIn)
{
    std::vector<Timer> silences;
    // Each connection is let in as usual and falls silent 130 ms later. The handler refers to the
    // local silences, so the usual one has to be back before this test ends.
    const auto accept = std::exchange(wire.onAccept, [&](auto transport) {
        room.accept(std::move(transport));
        silences.push_back(fake.time.after(130ms, [this] { wire.fallSilent(); }));
    });
    open(fourPeople);
    run(1min);
    EXPECT_LT(stood, 20s);
    wire.onAccept = accept;
    run(1min);
    // After two minutes the 40 seconds of the recording may be over, so a jump leads back to where
    // people are on.
    jump(6s);
    run(15s);
    EXPECT_GT(now, 8s);
    EXPECT_TRUE(voices->time()) << "somebody is heard";
}

// It stands still for a while, but whoever spoke is heard.
TEST_F(PastClass, leavesNobodyOutOnASlowLine)
{
    open(
        R"(<r et="40000"><m m="ann" st="0" et="38000" d="38000"/><m m="ben" st="0" et="38000" d="38000"/></r>)");
    wire.narrow(30'500); // both together need 33,000
    // The loop ends by the recording's clock, however long it has to stand in between.
    while (now < 37s) {
        run(tick);
        // Cameras are looked at only while the gate lets the class run; during a wait the list is
        // empty and nobody has to be playing.
        for (QObject* const camera : gate.runs() ? voices->container()->cameras() : QList<QObject*>())
            ASSERT_TRUE(static_cast<const StreamTile*>(camera)->player.isRunning()) << now.count();
    }
}

// Of a microphone that is off nothing is recorded.
TEST_F(PastClass, keepsAVoiceInItsPlaceAfterASilence)
{
    auto voice = practice::record(practice::Scene::Voice, 40s);
    // Messages between 3 and 20 seconds are taken out while the rest keep their timestamps, so the
    // voice has to return at 20 s and not right after 3 s.
    std::erase_if(voice.messages,
                  [](auto& each) { return each.timestamp > 3'000 && each.timestamp < 20'000; });
    room.recorded().add(u"ben_a_1"_s, std::move(voice));
    const QByteArray ann = R"(<m m="ann" st="0" et="38000" d="38000"/>)";
    const QByteArray ben = R"(<m m="ben_a_1" st="0" et="40000" d="40000"/>)";
    // With Ann present the clock has somebody to follow through the gap. When the silent voice is
    // alone, up to five seconds of waiting are accepted.
    const struct
    {
        QByteArray who;
        Time wait;
    } rows[] = {{ann + ben, 1s}, {ben, 5s}};
    for (const auto& row : rows) {
        stood = 0ms;
        open("<r et='40000'>" + row.who + "</r>");
        run(32s);
        EXPECT_LT(stood, row.wait);
        EXPECT_GT(now, 24s);
        stood = 0ms;
        // The jump lands inside the gap, and 15 more seconds lead beyond its end at 20 s.
        jump(8s);
        run(15s);
        EXPECT_LT(stood, 2500ms);
        EXPECT_LT(farthest, nearby) << qPrintable(farthestName);
    }
}

// One that ends long before its time holds nobody up when others come and go.
TEST_F(FarClass, forgetsWhoHasEndedUntilTheNextJump)
{
    room.recorded().add(u"short"_s, practice::record(practice::Scene::Camera, 10s));
    open(R"(<r et="40000">
        <m m="ann" st="0" et="38000" d="38000"/><m m="short" st="0" et="38000" d="38000"/>
        <m m="ben" st="15000" et="20000" d="5000" pm="ann,short"/>
        <m m="carl" st="25000" et="30000" d="5000" pm="ann,short"/></r>)");
    // The recording of "short" ends at 10 s although the timetable keeps it until 38 s. By 13 s it
    // is no longer named.
    while (now < 13s)
        run(tick);
    EXPECT_EQ(voices->describe(), u"ann"_s);
    stood = 0ms;
    run(20s);
    EXPECT_EQ(stood, 0ms);
    // Before its end the short one has something to show again, so the jump has to undo that it
    // was given up.
    jump(5s);
    run(1s);
    EXPECT_EQ(voices->describe(), u"ann short"_s);
}

// Whoever is on now begins anew there: his old place says nothing about the time.
TEST_F(PastClass, goesBackToJustBeforeSomebodyBegins)
{
    open(R"(<r et="40000"><m m="ann" st="3000" et="40000" d="37000"/></r>)");
    run(20s);
    jump(500ms);
    run(2s);
    // The clock must count up from 500 ms and so reach at most 2.5 s. Taking over Ann's old place,
    // near 20 s, would throw it far past her start.
    EXPECT_LT(now, 3s);
    run(2s);
    EXPECT_EQ(voices->describe(), u"ann"_s);
    EXPECT_LT(now, 5s);
    EXPECT_LT(farthest, nearby) << qPrintable(farthestName);
}

TEST_F(PastClass, waitsForALostConnectionAndGoesOnTogether)
{
    open(fourPeople);
    run(8s);
    const Time before = now;
    // New connections get no answer until the handler is put back, which keeps the line down for
    // as long as the test wants.
    const auto accept = std::exchange(wire.onAccept, {});
    wire.drop();
    run(5s);
    EXPECT_TRUE(connections.notice().isShown());
    // A lost connection stops the clock on the spot; what is still buffered is not played out.
    EXPECT_EQ(now, before);
    wire.onAccept = accept;
    run(3s);
    EXPECT_FALSE(connections.notice().isShown());
    EXPECT_GT(now, before + 6s);
    EXPECT_EQ(voices->describe(), u"ann ben carl"_s);
    EXPECT_LT(farthest, nearby) << qPrintable(farthestName);
}

TEST(XMLParsed, tellsWhoIsOn)
{
    const auto list = XMLParsed::ParseVideoInfoXML(*XmlNode::read(R"(<r et="70000">
        <m m="A" st="0" et="60000" d="60000" pm=""/>
        <m m="B" st="10000" et="30000" d="20000" pm="A"/>
        <m m="C" st="10000" et="50000" d="40000" pm="A,gone"/>
        <m st="20000" et="90000"/>
        <m m="D" st="40000" et="70000" d="30000" pm="A,C"/></r>)"));
    // An end still counts as on, so B is there at 30,000 and the change comes at 30,001. A start
    // is announced 4 seconds ahead: D begins at 40,000, and at 35,000 the next change is 36,000.
    // The entry without a name appears neither among the names nor among the changes.
    const struct
    {
        int time;
        QString names;
        int next;
    } rows[] = {{5'000, u"A"_s, 6'000},    {10'000, u"ABC"_s, 30'001}, {30'000, u"ABC"_s, 30'001},
                {35'000, u"AC"_s, 36'000}, {40'000, u"ACD"_s, 50'001}, {50'000, u"ACD"_s, 50'001},
                {65'000, u"D"_s, 70'001},  {70'000, u"D"_s, 70'001},   {70'001, {}, 0}};
    for (const auto& row : rows) {
        QString names;
        for (const RecordedStream* each : list.runningAt(Time(row.time)))
            names += each->vidName;
        EXPECT_EQ(names, row.names) << row.time;
        // After the last end there is no next change, which the table writes as 0.
        EXPECT_EQ(list.nextChange(Time(row.time)).value_or(0ms).count(), row.next) << row.time;
    }
    // The length given by the root wins, even though the nameless entry reaches 90 s. Without one,
    // as below, the latest end of the entries counts, nameless ones included.
    EXPECT_EQ(list.recDuration, 70s);
    EXPECT_EQ(
        XMLParsed::ParseVideoInfoXML(*XmlNode::read(R"(<r><m et="9000"/><m m="A" et="7"/></r>)")).recDuration,
        9s);
}

} // namespace
