/*
 * Moves a hand-driven clock through outages, so that minutes of waiting cost no real time. Outage
 * counts the attempts that Reconnection makes and reports them as failed, then compares the notice
 * with the attempt number. Line puts Connections before a fake server, which the tests let accept,
 * refuse or drop, and notes the events in the order they come, while the gate shows whether the
 * recording may run.
 */
#include "recording/voices/connections.h"
#include "recording/voices/reconnection.h"

#include "base/schedulerworker.h"
#include "tests/support/fakeplatform.h"
#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

const QString seconds = u"Connecting to server in %1 sec..."_s;
const QString minutes = u"Connecting to server in %1 m "_s;
const QString upToUser = u"Click on Retry button "_s;

// Every attempt fails within its second.
struct Outage
{
    // The clock is declared first because reconnection is built from it, and so it is also
    // destroyed after it.
    ManualScheduler time;
    int attempts = 0;
    Reconnection reconnection{time, [this] { ++attempts; }};

    void failUntil(int attempt)
    {
        // One attempt is due in each second after a failure. The ASSERT leaves this helper when
        // none comes; without it the loop would never end, as attempts would stay below its goal.
        while (attempts < attempt) {
            const int before = attempts;
            time.advance(1s);
            ASSERT_EQ(attempts, before + 1);
            reconnection.failed();
        }
    }
    void expect(int attempt, const QString& text, bool canTry = false)
    {
        failUntil(attempt);
        EXPECT_EQ(reconnection.notice().strMsg(), text) << attempt;
        EXPECT_EQ(reconnection.notice().canTry(), canTry) << attempt;
    }
    void expectRest()
    {
        // Ten minutes without a new attempt show that no timer is left running once the user has
        // been asked.
        const int before = attempts;
        time.advance(10min);
        EXPECT_EQ(attempts, before);
    }
    void retry()
    {
        // Counting starts anew with each press, so attempt numbers in the tests belong to the
        // current round of tries.
        attempts = 0;
        reconnection.notice().pressTry();
        EXPECT_EQ(reconnection.notice().strMsg(), u"Trying to reconnect to server..."_s);
        EXPECT_FALSE(reconnection.notice().canTry());
    }
};

TEST(Reconnection, triesForLongerAndLongerAndThenAsks)
{
    Outage outage;
    outage.reconnection.begin();
    outage.expect(0, u"Connecting to server ... "_s);
    // Three countdowns follow each other without a press. Attempt 9 leaves 10 - 9 = 1 second,
    // attempt 10 opens the next with 30, attempt 40 opens the last with 49, and attempt 88 leaves
    // 89 - 88 = 1.
    for (const auto& [attempt, countdown] :
         {std::pair{1, 9}, {9, 1}, {10, 30}, {11, 29}, {39, 1}, {40, 49}, {88, 1}})
        outage.expect(attempt, seconds.arg(countdown));
    outage.expect(89, upToUser, true);
    outage.expectRest();

    outage.retry();
    // After the first press there is a single countdown of 60 seconds, so attempt 10 leaves 50.
    // After the second it is 91 - 1 = 90.
    outage.expect(10, seconds.arg(50));
    outage.expect(60, upToUser, true);
    outage.expectRest();
    outage.retry();
    outage.expect(1, seconds.arg(90));
    outage.expect(91, upToUser, true);
    for (int more = 0; more < 2; ++more) { // and always
        outage.retry();
        // From the third press on minutes are shown, and the button stays usable during the
        // countdown. With 180 - 60 = 120 seconds left it still says 3, with 119 it says 2.
        for (const auto& [attempt, left] : {std::pair{1, 3}, {60, 3}, {61, 2}, {121, 1}, {178, 1}})
            outage.expect(attempt, minutes.arg(left), true);
        outage.expect(179, upToUser, true);
        // One more attempt is made after the text has already changed at 179, and only then is
        // there rest.
        outage.expect(180, upToUser, true);
        outage.expectRest();
    }

    outage.reconnection.end();
    EXPECT_FALSE(outage.reconnection.notice().isShown());
    outage.reconnection.begin();
    outage.attempts = 0;
    outage.expect(1, seconds.arg(9)); // as the first time
    outage.reconnection.end();
}

// As where ports take the question and nothing comes.
TEST(Reconnection, leavesATryTheTimeThatItTakes)
{
    Outage outage;
    outage.reconnection.begin();
    // No failure is reported here, so the first attempt stays the only one while the countdown
    // still moves on to 10 - 7 = 3.
    outage.time.advance(7s);
    EXPECT_EQ(outage.attempts, 1);
    EXPECT_EQ(outage.reconnection.notice().strMsg(), seconds.arg(3));
    outage.reconnection.failed();
    outage.time.advance(1min);
    EXPECT_EQ(outage.attempts, 2);
    // The first ten seconds are long over, but the next countdown begins only with this failure
    // and has its full 30 seconds.
    outage.reconnection.failed();
    EXPECT_EQ(outage.reconnection.notice().strMsg(), seconds.arg(30));
    outage.time.advance(1s);
    EXPECT_EQ(outage.attempts, 3);
    outage.reconnection.end();
}

struct Line
{
    FakePlatform fake;
    ReadinessGate gate;
    std::unique_ptr<Worker> worker = workerFor(fake.time);
    Playback playback{fake.platform, *worker, gate};
    Connections connections{playback};
    QStringList heard;
    Lifetime life;

    Line()
    {
        // The handlers are in place before open(), so nothing that the first connection does can
        // be missed.
        hear<Connections::Opened>();
        hear<Connections::Lost>();
        hear<Connections::Returned>();
        hear<Connections::Renewed>();
        gate.setWanted(true);
        connections.open();
    }
    template <class Event>
    void hear()
    {
        connections.on<Event>(life, [this] { heard.append(QString::fromLatin1(Event::name)); });
    }
    // Each attempt adds a connection, so this is the newest one. Call it again after an attempt
    // instead of keeping the reference.
    FakeServer::Connection& server() { return *fake.media.connections.back(); }
};

TEST(Connections, holdTheClockUntilTheServerIsBack)
{
    Line line;
    EXPECT_FALSE(line.gate.runs());
    line.server().fail();
    EXPECT_TRUE(line.connections.notice().isShown());
    line.fake.time.advance(1s);
    line.server().accept();
    EXPECT_FALSE(line.connections.notice().isShown());
    EXPECT_TRUE(line.gate.runs());
    line.server().drop();
    EXPECT_FALSE(line.gate.runs());
    line.fake.time.advance(1s);
    line.server().refuse();
    line.fake.time.advance(1s);
    line.server().accept();
    EXPECT_TRUE(line.gate.runs());
    // The refusal between the drop and the return adds no second "lost". The first success is
    // "opened" although a failure came before it; only a connection that had been open "returned".
    EXPECT_EQ(line.heard, (QStringList{u"lost"_s, u"opened"_s, u"lost"_s, u"returned"_s}));
}

TEST(Connections, sayNothingOfAServerThatClosesWhenIdle)
{
    Line line;
    line.server().accept();
    line.server().callClient(u"onStatus"_s, {Record{{u"code"_s, u"IdleTimeOut"_s}}});
    line.server().drop();
    EXPECT_FALSE(line.connections.notice().isShown());
    // The clock has not moved since the drop: a renewed connection is asked for at once, without
    // the second that a lost one waits.
    line.server().accept();
    line.server().drop(); // this time it is lost
    EXPECT_TRUE(line.connections.notice().isShown());
    EXPECT_EQ(line.heard, (QStringList{u"opened"_s, u"renewed"_s, u"lost"_s}));
}

} // namespace
