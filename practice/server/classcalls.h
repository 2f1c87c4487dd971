#pragma once

#include "practice/habits/habits.h"
#include "practice/server/audience.h"
#include "practice/server/controltransfer.h"
#include "practice/server/lesson.h"
#include "practice/server/sharedobjects.h"

namespace practice {

// The calls about the class as a whole: who is here, its clock and its end, blocking.
class ClassCalls
{
public:
    ClassCalls(Lesson& lesson, Audience& audience, ControlTransfer& controls, const Habits& habits)
        : m_lesson(lesson), m_audience(audience), m_controls(controls), m_habits(habits)
    {}
    void answer(CallTable& calls);

    void announce(const User& user); // to all others
    void end();
    void block(User& user, bool blocked);
    void rename(User& user, const QString& name);
    void setGroup(User& user, const QString& id, const QString& name, bool leads);
    void announceRecording(const User& user);

private:
    void tellTime(User& user, Scheduler::Duration elapsed) const; // as clients' clocks take it
    void extend(const Call& call);
    void passDetails(const Call& call) const;
    void limitPublisher(const Call& call) const;

    Lesson& m_lesson;
    Audience& m_audience;
    ControlTransfer& m_controls;
    const Habits& m_habits;
};

} // namespace practice
