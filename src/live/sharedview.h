#pragma once

#include "base/delimited.h"
#include "base/scheduler.h"
#include "rtmp/sharedobject.h"

class LiteWindowBox;
class VideoRoster;

// The view that somebody else in the class prescribes: whose video fills the classroom, or that none does.
// His client writes each of its steps into a shared record, and this one follows.
class SharedView
{
public:
    SharedView(Scheduler& scheduler, LiteWindowBox& frame, VideoRoster& roster, const int& ownId)
        : m_scheduler(scheduler), m_frame(frame), m_roster(roster), m_ownId(ownId)
    {}

    void take(const rtmp::SharedObject& records, const rtmp::Sync& sync);
    void allStreamsReceived();
    void beginAnew(); // the class is left
    void maximized(); // the frame reports it
    void restored();
    const QString& idToUse() const { return m_idToUse; }

    std::function<void()> onAllStreamsReceived;
    std::function<void(const QString& userId)> onLarge; // he fills the classroom from now on

private:
    void apply(const delimited::Fields& record);
    void follow(const QString& action, const QString& userId);
    void maximizeSoon(Scheduler::Duration period);

    Scheduler& m_scheduler;
    LiteWindowBox& m_frame;
    VideoRoster& m_roster;
    const int& m_ownId;

    QString m_idToUse;       // who is big, by the newest record
    QString m_actionToTake;  // of the newest record that says a known one
    bool m_firstTime = true; // the first record is still to come
    bool m_fromSync = false; // a record waits for the streams
    bool m_done = false;
    bool m_wasMaximized = false; // ever
    Timer m_maximize;
};

// Shared objects whose slots are a history: the newest record has the greatest name, read as text.
QString newestSlot(const rtmp::Sync& sync);
