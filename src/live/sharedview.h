#pragma once

#include "base/scheduler.h"
#include "rtmp/connection.h"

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

    void join(rtmp::Connection& connection); // again after a lost one
    void connectionLost() { m_records.reset(); }
    void leave(); // the class
    void allStreamsReceived();
    void maximized(); // the frame reports it
    void restored();
    const QString& idToUse() const { return m_idToUse; }

    std::function<void()> onAllStreamsReceived;
    std::function<void(const QString& userId)> onLarge; // he fills the classroom from now on

private:
    struct Step
    {
        QString writer;
        QString userId; // who is large
        QString action;
    };
    static Step readStep(const QString& text);
    void take(const rtmp::Sync& sync);
    void apply(const Step& step);
    void follow(const Step& step);
    void maximizeSoon(Scheduler::Duration period);

    Scheduler& m_scheduler;
    LiteWindowBox& m_frame;
    VideoRoster& m_roster;
    const int& m_ownId;

    std::unique_ptr<rtmp::SharedObject> m_records; // "rec_receivingFSO"
    // What follows outlives a lost connection: the window stays as it was.
    QString m_idToUse;       // who is big, by the newest record
    QString m_actionToTake;  // of the newest record that says a known one
    bool m_firstTime = true; // the first record is still to come
    bool m_fromSync = false; // a record waits for the streams
    bool m_done = false;
    bool m_wasMaximized = false; // ever
    Timer m_maximize;
};
