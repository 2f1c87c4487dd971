#pragma once

#include "practice/machine/fakemachine.h"
#include "practice/server/practiceroom.h"

struct PracticeServers
{
    ManualScheduler time;
    practice::PracticeRoom room{time};
};

// All that lies outside the program, which asks everything of the practice classroom.
struct PracticePlatform : PracticeServers, FakeMachine
{
    PracticePlatform() : FakeMachine(time, room.http(), room.connector())
    {
        for (const char* service : {"webService", "socialDialog", "socialProfile"})
            settings.set(service, "http://127.0.0.1");
        settings.set("mediaServer", "127.0.0.1");
        settings.set("socialLoginId", "1");
    }
};
