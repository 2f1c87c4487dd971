#pragma once

#include "base/onceaturn.h"
#include "rtmp/connection.h"

class ClassTime;
class LiteWindowBox;
class VideoRoster;

// The view that somebody else in the class prescribes: whose video fills the classroom, or that none does.
// His client writes each of its steps into a shared record, and this one follows.
class SharedView
{
public:
    SharedView(Scheduler& scheduler, const ClassTime& time, LiteWindowBox& frame, VideoRoster& roster,
               const int& ownId)
        : m_scheduler(scheduler), m_time(time), m_frame(frame), m_roster(roster), m_ownId(ownId)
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
    struct Records // of one connection
    {
        Records(std::unique_ptr<rtmp::SharedObject> records, OnceATurn follows)
            : shared(std::move(records)), follow(std::move(follows))
        {}
        std::unique_ptr<rtmp::SharedObject> shared; // "rec_receivingFSO"
        std::vector<Step> unfollowed;
        OnceATurn follow;
    };
    static Step readStep(const QString& text);
    QString newestSlot(const rtmp::Sync& sync) const;
    void take(const rtmp::Sync& sync);
    void put(const Step& step);
    void followAll();
    void apply(const Step& step);
    void follow(const Step& step);
    void maximizeSoon(Scheduler::Duration period);

    Scheduler& m_scheduler;
    const ClassTime& m_time;
    LiteWindowBox& m_frame;
    VideoRoster& m_roster;
    const int& m_ownId;

    std::optional<Records> m_records;
    // What follows outlives a lost connection: the window stays as it was.
    QString m_idToUse;       // who is big, by the newest record
    QString m_actionToTake;  // of the newest record that says a known one
    bool m_firstTime = true; // the first record is still to come
    bool m_fromSync = false; // a record waits for the streams
    bool m_done = false;
    bool m_wasMaximized = false; // ever
    Timer m_maximize;
};
