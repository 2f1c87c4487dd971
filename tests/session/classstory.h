#pragma once

#include "practice/server/practiceroom.h"
#include "session/attendeecontrolacceptor.h"
#include "session/controlslayer.h"
#include "shell/globalinfo.h"
#include "tests/support/story.h"

// What stories about a class share: how its connections are lost, and who holds what in the end.

// Before the last deed has reached the servers or after it was done, and each connection by itself. One more:
// both without a word before anything was done.
constexpr int waysToLoseWires = 4;
inline void letWiresFallSilent(rtmp::MemoryWire& main, rtmp::MemoryWire& streaming, int way)
{
    if (way != 4)
        return;
    main.fallSilent();
    streaming.fallSilent();
}
inline void loseWires(ManualScheduler& time, rtmp::MemoryWire& main, rtmp::MemoryWire& streaming, int way)
{
    time.advance(way == 4 ? 10s : way == 1 ? 1s : 10ms);
    if (way != 3)
        main.drop();
    if (way != 2)
        streaming.drop();
    time.advance(20s);
}

// What the user of this client may do, and how he sees the others.
inline void describeClient(Outcome& outcome, const GlobalInfo& info, ControlsLayer& controls)
{
    outcome.add("may use camera, microphone, board",
                {info.HasVideoControl, info.HasAudioControl, info.HasWrittingControl()});
    outcome.add("blocked", {info.GetBlockStatus() == u"blocked"});
    outcome.add("asked", {int(controls.acceptor().state())});
    outcome.add("name and group", {info.UserName, info.UserGroupID, info.UserGroupName, info.UserGroupType});
    QStringList others;
    for (const Record& entry : controls.participantColl->records()) {
        const Record user = entry.record(u"userInfo");
        others.append(Outcome::line("sees", {user.value(u"userName"), user.value(u"userWriting"),
                                             user.value(u"userBlocked"), user.value(u"groupName")}));
        // A presenter of the practice classroom never tells that his camera runs.
        if (user.text(u"userType") != u"p")
            others.last() += Outcome::line("with", {user.value(u"userVideo"), user.value(u"userAudio"),
                                                    user.value(u"videoStatus"), user.value(u"audioStatus")});
    }
    outcome.addInAnyOrder(others);
}

inline void describeServer(Outcome& outcome, practice::PracticeRoom& room)
{
    QStringList users;
    for (const auto& user : room.classroom().audience().users) {
        const Record& record = user->record;
        QStringList controls = user->controls.values();
        controls.sort();
        users.append(Outcome::line("server", {user->isOnline(), record.value(u"userName"),
                                              record.value(u"userBlocked"), record.value(u"groupName"),
                                              controls.join(u' '), user->stream.value(u"streamType")}));
        if (!controls.isEmpty()) // otherwise it tells of what was
            users.last() +=
                Outcome::line("with", {record.value(u"videoStatus"), record.value(u"audioStatus")});
    }
    outcome.addInAnyOrder(users);
}
