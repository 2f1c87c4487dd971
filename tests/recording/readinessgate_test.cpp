#include "recording/playback/readinessgate.h"

#include <gtest/gtest.h>

using recording::ReadinessGate;

namespace {

TEST(ReadinessGate, runsWhenWantedAndNotHeld)
{
    ReadinessGate gate;
    EXPECT_FALSE(gate.runs());
    gate.setWanted(true);
    EXPECT_TRUE(gate.runs());
    auto slide = gate.hold(ReadinessGate::Content);
    {
        const auto share = gate.hold(ReadinessGate::Share);
        slide.release();
        EXPECT_FALSE(gate.runs());
        EXPECT_TRUE(gate.isHeldBy(ReadinessGate::Share));
    }
    EXPECT_TRUE(gate.runs());
    EXPECT_TRUE(gate.isWanted());
}

TEST(ReadinessGate, staysClosedFromOneHoldToTheNext)
{
    ReadinessGate gate;
    gate.setWanted(true);
    bool ran = false;
    auto hold = gate.hold(ReadinessGate::Content);
    Lifetime life;
    gate.on<ReadinessGate::Changed>(life, [&] { ran |= gate.runs(); });
    hold = gate.hold(ReadinessGate::Seek);
    hold = gate.hold(ReadinessGate::Seek);
    EXPECT_FALSE(ran);
    hold = {};
    EXPECT_TRUE(ran);
}

TEST(ReadinessGate, mayGoBeforeWhoHeldIt)
{
    auto gate = std::make_unique<ReadinessGate>();
    const auto hold = gate->hold(ReadinessGate::Film);
    gate.reset();
}

} // namespace
