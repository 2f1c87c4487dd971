#pragma once

#include "base/onceaturn.h"
#include "rtmp/connection.h"

class ClassTime;
class GlobalInfo;
class LiteWindowBox;
class VideoRoster;

// The view that somebody else in the class prescribes: whose video fills the classroom, or that none does.
// His client writes each of its steps into a shared record, and the newest one counts. A video stays large
// while the writer is in the class, since only he can make it small again, and while whom it shows can be
// seen. So everybody has the same view, in whatever order they came or came back. The user can put a large
// video away for himself.
class SharedView
{
public:
    struct Uses
    {
        Scheduler& scheduler;
        const ClassTime& time;
        LiteWindowBox& frame;
        VideoRoster& roster;
        GlobalInfo& info;
        std::function<bool(const QString& userId)> arranges; // this user is here, with a client that can
    };
    explicit SharedView(Uses uses) : m_uses(std::move(uses)) {}

    void join(rtmp::Connection& connection); // again after a lost one
    void connectionLost() { m_records.reset(); }
    void leave();         // the class
    void peopleChanged(); // somebody is here or can be seen now, or no longer
    void maximized();     // the frame reports it
    void restored();
    const QString& idToUse() const { return m_idToUse; }
    std::optional<double> openedAt() const { return m_openedAt; } // see IWindow

    std::function<void(const QString& userId)> onLarge; // he fills the classroom from now on

private:
    struct Step
    {
        QString writer;
        QString userId; // who is large
        QString action;
        bool isLate = false;        // it stands for all that went before this user came, or while he was away
        std::optional<double> time; // of the class
    };
    struct Records // of one connection
    {
        std::unique_ptr<rtmp::SharedObject> shared; // "rec_receivingFSO"
        std::vector<Step> unfollowed;
        OnceATurn follow;
    };
    static Step readStep(const QString& text);
    QString newestSlot(const rtmp::Sync& sync) const;
    void take(const rtmp::Sync& sync);
    void put(const Step& step);
    void followAll();
    void catchUp(const Step& step);
    void follow(const Step& step);
    void note(const Step& step, bool isArranged);
    bool isArrangerHere() const;
    void show();
    void makeSmall();
    void tellPublisher();

    Uses m_uses;
    std::optional<Records> m_records;
    // What follows outlives a lost connection: the window stays as it was.
    QString m_newest;            // record, with its slot
    QString m_writer;            // of the newest record
    QString m_idToUse;           // who is big in it
    bool m_isArranged = false;   // it makes him large
    bool m_isLarge = false;      // for the class: the writer is here
    bool m_isSeen = false;       // he has a video
    bool m_isPutAway = false;    // by this user, who looks at the board
    bool m_wasMaximized = false; // ever
    std::optional<double> m_openedAt;
    Scheduler::Duration m_delay{0};
    Timer m_maximize;
};
