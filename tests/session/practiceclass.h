/*
 * Lets a test client attend a class in the practice room with no network in between. PracticeClass
 * joins the client's two connections to the room over memory wires, and enter opens them in the
 * order on which the choice of wire depends. InPracticeClass adds the steps of a story: waiting,
 * changing habits, breaking the wires, and writing down how client and server ended up.
 */
#pragma once

#include "practice/classmate/classmate.h"
#include "practice/habits/walls.h"
#include "practice/server/practiceroom.h"
#include "tests/session/classclient.h"
#include "tests/session/classstory.h"
#include "tests/support/otherhabits.h"

// The client in a class of the practice classroom, all in memory. Its two connections have a wire each, so
// that a test can cut them apart.
struct PracticeClass : ClassClient
{
    PracticeClass()
    {
        for (auto* wire : {&mainWire, &streamingWire}) {
            wire->onAccept = [this](auto transport) { room.accept(std::move(transport)); };
            practice::standBefore(*wire, room.school().wall);
        }
        platform.connections = [this] {
            // The factory isn't told which connection it makes, so it judges by main: the main
            // wire while main is null, the streaming wire after that.
            return rtmp::makeConnection(time, (main ? streamingWire : mainWire).connector());
        };
    }
    void enter(const QString& name, bool asPresenter = false)
    {
        const auto& plan = room.lesson().plan();
        prepare({{u"sessionID"_s, plan.code},
                 {u"userName"_s, name},
                 {u"userType"_s, asPresenter ? "p" : "a"},
                 {u"userStaticID"_s, asPresenter ? room.school().presenterId(room.lesson()) : u"none"_s},
                 {u"poolName"_s, "CPool1"}});
        info.SFMSIP = u"stream.test"_s;
        // The main connection has to be opened first, or the streaming one would take its wire.
        openMain(u"main.test"_s);
        openStreaming();
    }
    bool isInClass() const
    {
        return info.FMSConnection && info.FMSConnection->isConnected() && info.SFMSConnection &&
               info.SFMSConnection->isConnected() && controls.participantColl;
    }

    practice::PracticeRoom room{time};
    rtmp::MemoryWire mainWire{time, 20ms}, streamingWire{time, 20ms};
};

// A story in such a class; who else is there comes with the test.
struct InPracticeClass : testing::Test, PracticeClass, Breakable
{
    void wait(Scheduler::Duration duration = 1s)
    {
        endStep();
        time.advance(duration);
    }
    static constexpr int waysToBreak = waysToLoseWires;
    void goElsewhere() override { takeHabits(room.school().habits); }
    void goBehind(practice::Wall wall) override { room.school().wall = wall; }
    void breakConnection(int way) override { loseWires(time, mainWire, streamingWire, way); }
    void describe(Outcome& outcome) override
    {
        // 15 seconds pass before the state is read, so that what is still under way can show in
        // the outcome.
        time.advance(15s);
        describeClient(outcome, info, controls);
        describeServer(outcome, room);
        outcome.add("alert", {alert.isOpen() ? alert.message() : QString()});
    }
};
