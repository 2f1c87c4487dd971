#pragma once

#include "base/scheduler.h"

#include <QString>

namespace practice {

struct LessonPlan
{
    QString code; // what peers call the session id; holds no "_", because stream names are split there
    QString title;
    QString presenter;
    QDateTime start; // UTC; a permanent class starts when its presenter comes
    std::chrono::seconds length = 1h;
    std::chrono::minutes allowance = 1h; // by how much the class may become longer
    int seats = 25;                      // for attendees
    bool permanent = false;
    bool cancelled = false;
    enum { NotRecorded, BeingRecorded, Recorded } recording = NotRecorded;
};

// One class, as everybody on this side sees it: the web service, the documents and the media server. ("Class"
// is no name in C++.)
class Lesson
{
public:
    enum class State { Waiting, Live, Over, NotHeld, Cancelled };

    Lesson(const Scheduler& scheduler, LessonPlan plan) : m_scheduler(scheduler), m_plan(std::move(plan)) {}

    const LessonPlan& plan() const { return m_plan; }
    State state() const;
    Scheduler::Duration elapsed() const; // since the start; negative before it
    std::chrono::seconds length() const { return m_plan.length + m_extension; }
    std::chrono::minutes allowance() const; // what is left of it

    void open();                            // the presenter is here
    void hold();                            // somebody was in the class while it was on
    bool extend(std::chrono::seconds more); // false when that is more than allowed
    void end();                             // a permanent class waits for its presenter again
    void endIfDue();                        // a permanent class that nobody has ended
    int timesEnded() const { return m_timesEnded; }

    int seatsTaken = 0; // by attendees who are in the class now
    bool isFull() const { return seatsTaken >= m_plan.seats; }

private:
    const Scheduler& m_scheduler;
    LessonPlan m_plan;
    std::chrono::seconds m_extension{0};
    bool m_held = false;
    bool m_ended = false;
    int m_timesEnded = 0;
};

} // namespace practice
