#pragma once

#include "base/value.h"
#include "practice/habits/habits.h"

#include <QStringList>
#include <gtest/gtest.h>

// What everybody sees, holds and may do at the end of a story: a line for each thing.
struct Outcome
{
    static QString line(const char* what, const ValueList& values)
    {
        QStringList texts{QLatin1String(what)};
        for (const Value& value : values)
            texts.append(value.toText());
        return texts.join(u' ');
    }
    void add(const char* what, const ValueList& values) { lines.append(line(what, values)); }
    void addInAnyOrder(QStringList more)
    {
        more.sort();
        lines += more;
    }
    QStringList lines;
};

// A fixture for stories that are told once and lived many times: undisturbed at first, then with a connection
// that is lost, and found again, at each of their steps. They have to end as they do undisturbed.
class Breakable
{
public:
    virtual ~Breakable() = default;
    virtual void describe(Outcome& outcome) = 0; // when all has come to rest

    struct Break
    {
        int step = 0;                               // none
        int way = 0;                                // one of those that the fixture knows
        practice::Wall wall = practice::Wall::none; // from then on
    };
    Break breaksAt;

    // Every story is also told in another school, which does what is left to it in another way.
    virtual void goElsewhere() = 0;
    int steps() const { return m_steps; }

protected:
    // Each step of a story ends with it, before its time passes.
    void endStep()
    {
        if (++m_steps != breaksAt.step)
            return;
        goBehind(breaksAt.wall);
        breakConnection(breaksAt.way);
    }
    // And the next one begins when that has passed.
    void beginStep()
    {
        if (m_steps + 1 == breaksAt.step)
            fallSilent(breaksAt.way);
    }
    // The way back may be another one: tablets are carried into other networks.
    virtual void goBehind(practice::Wall /*wall*/) {}
    virtual void breakConnection(int way) = 0; // and have it back
    // A line can die without a word. It takes everything that is done in the step and gives nothing, until
    // the client notices and the connection is lost.
    virtual void fallSilent(int /*way*/) {}

    // People try again when nothing has come of it.
    static void insist(const std::function<bool()>& isDone, const std::function<void()>& deed)
    {
        for (int tries = 0; tries < 3 && !isDone(); ++tries)
            deed();
    }

private:
    int m_steps = 0;
};

template <class Story>
void liveThroughBreaks()
{
    int steps = 0;
    const auto live = [&](const Breakable::Break& at, bool elsewhere = false) {
        Story story;
        story.breaksAt = at;
        if (elsewhere)
            story.goElsewhere();
        story.live();
        steps = story.steps();
        Outcome outcome;
        story.describe(outcome);
        return outcome.lines.join(u'\n').toStdString();
    };
    const std::string undisturbed = live({});
    const int last = steps;
    {
        SCOPED_TRACE("in another school");
        EXPECT_EQ(live({}, true), undisturbed);
    }
    for (int step = 1; step <= last && !testing::Test::HasFailure(); ++step) {
        for (int way = 0; way < Story::waysToBreak; ++way) {
            const int wall = (step + way) % (int(practice::Wall::onlyTheLastTunnel) + 1); // each has its turn
            SCOPED_TRACE(testing::Message()
                         << "connection lost in step " << step << ", way " << way << ", wall " << wall);
            EXPECT_EQ(live({step, way, practice::Wall(wall)}), undisturbed);
        }
    }
}

// As TEST_F, for a fixture that is Breakable and says how many waysToBreak it knows.
#define STORY(Fixture, name)                                                                                 \
    struct Fixture##_##name final : Fixture                                                                  \
    {                                                                                                        \
        void live()                                                                                          \
        {                                                                                                    \
            SetUp();                                                                                         \
            TestBody();                                                                                      \
        }                                                                                                    \
        void TestBody() override;                                                                            \
    };                                                                                                       \
    TEST(Fixture##Story, name) { liveThroughBreaks<Fixture##_##name>(); }                                    \
    void Fixture##_##name::TestBody()
