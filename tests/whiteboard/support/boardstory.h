#pragma once

#include "tests/support/otherhabits.h"
#include "tests/support/story.h"
#include "tests/whiteboard/support/board.h"

// Two people at one board. In its stories one of them loses the connection at some step.
struct TwoBoards : testing::Test, Breakable
{
    TwoBoards() { WorkSpace::uniqueNameIncrementer = 1; }
    void SetUp() override { all.time.advance(1s); }
    void settle()
    {
        all.time.advance(1s);
        endStep();
    }

    static constexpr int waysToBreak = 2;
    void goElsewhere() override { takeHabits(all.habits); }
    void breakConnection(int way) override { (way == 0 ? ann : ben).loseConnection(); }
    void describe(Outcome& outcome) override
    {
        all.time.advance(1s);
        Board late(all, QStringLiteral("3"));
        all.time.advance(1s);
        for (Board* board : {&ann, &ben, &late}) {
            board->canvas->removeStageEventListeners(); // nobody writes any more
            const QImage picture = board->picture();
            outcome.add("picture", {double(qHashBits(picture.constBits(), size_t(picture.sizeInBytes())))});
            outcome.add("shapes", {board->shapes().remove(shapeNames)});
            outcome.add("undo, redo", {board->canvas->UndoPossible(), board->canvas->RedoPossible()});
        }
    }

    practice::MemoryClass all;
    Board ann{all, QStringLiteral("1")};
    Board ben{all, QStringLiteral("2")};
};
