#pragma once

#include "practice/server/audience.h"
#include "practice/server/controltransfer.h"
#include "practice/server/lesson.h"
#include "practice/server/sharedobjects.h"

namespace practice {

// The calls about the class as a whole: who is here, its clock and its end, blocking, polls.
class ClassCalls
{
public:
    ClassCalls(Lesson& lesson, Audience& audience, SharedObjects& objects, ControlTransfer& controls)
        : m_lesson(lesson), m_audience(audience), m_objects(objects), m_controls(controls)
    {}
    void answer(CallTable& calls);

    void announce(const User& user); // to all others
    void end();
    void block(User& user, bool blocked);
    void rename(User& user, const QString& name);
    void setGroup(User& user, const QString& id, const QString& name);
    void announceRecording(const User& user);

    struct Poll
    {
        int id = 0;
        QString account;
        QString userCode;
    };
    void publishPoll(const User& publisher, const Poll& poll);
    void closePoll();
    void shareResults(bool shared);

private:
    ValueList time(Scheduler::Duration elapsed) const; // as clients' clocks take it
    void extend(const Call& call);
    void answerPoll(const Call& call);
    void passDetails(const Call& call) const;
    void limitPublisher(const Call& call) const;
    void listPoll(const User& user) const;

    Lesson& m_lesson;
    Audience& m_audience;
    SharedObjects& m_objects;
    ControlTransfer& m_controls;
    std::optional<Poll> m_poll;
    int m_publisher = 0;
    bool m_sharesResults = false;
};

} // namespace practice
