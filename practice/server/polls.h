#pragma once

#include "practice/server/audience.h"
#include "practice/server/sharedobjects.h"

namespace practice {

// What a poll asks. There are a few to choose from by the poll's id: short, long, with many options, Arabic.
struct PollQuestion
{
    QString text;
    QStringList options;
    static const PollQuestion& of(int poll);
};

// The polls of one class: one at a time, and everybody has one answer.
class Polls
{
public:
    struct Poll
    {
        int id = 0;
        QString account;
        QString userCode;
    };

    Polls(Audience& audience, SharedObjects& objects) : m_audience(audience), m_objects(objects) {}
    void answer(CallTable& calls);

    void publish(const User& publisher, const Poll& poll); // ends the one before
    void close();
    void shareResults(bool shared); // of the poll that is open

private:
    void list(const User& user) const;
    void take(const Call& call);
    // Clients read the poll from the fifth field and the option from the eighth; the first one names who
    // answered.
    QString record(const QString& user, const QString& name, const QString& option = {}) const;

    Audience& m_audience;
    SharedObjects& m_objects;
    std::optional<Poll> m_poll;
    int m_publisher = 0;
    bool m_sharesResults = false;
};

} // namespace practice
