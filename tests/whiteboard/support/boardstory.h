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
        beginStep();
    }

    static constexpr int waysToBreak = 4;
    void goElsewhere() override { takeHabits(all.habits); }
    void fallSilent(int way) override
    {
        isSilent = way >= 2;
        if (isSilent)
            whoLoses(way).host.fallSilent();
    }
    void breakConnection(int way) override
    {
        whoLoses(way).loseConnection();
        isSilent = false;
    }
    Board& whoLoses(int way) { return way % 2 == 0 ? ann : ben; }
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

    bool isSilent = false; // one of them hears nothing in this step, and nobody hears him
    practice::MemoryClass all;
    Board ann{all, QStringLiteral("1")};
    Board ben{all, QStringLiteral("2")};
};
