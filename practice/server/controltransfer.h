#pragma once

#include "practice/server/audience.h"

namespace practice {

// How audio, video and writing control pass from the presenter to attendees and back. Clients claim a lot in
// their records; what counts is what the class allowed.
class ControlTransfer
{
public:
    ControlTransfer(const Scheduler& scheduler, Audience& audience, QString session)
        : m_scheduler(scheduler), m_audience(audience), m_session(std::move(session))
    {}
    void answer(CallTable& calls);

    // The user's client hears what it may do now, and confirms when it does it.
    void grant(User& user, const QString& type, const Record& request);
    // Controls go without the client's consent: it is blocked, or gone.
    void revoke(User& user, const QString& type);
    // Who leaves keeps what he had. What was on its way to him, or from him, is not his when he returns.
    void settle(User& user) const;
    bool mayWrite(const Value& userId) const;
    // Whoever may publish does so under a name that tells who it is.
    User* publisher(const QString& streamName) const;

private:
    void offer(const Call& call);
    void denied(const Call& call);
    void transfer(const Call& call);
    void transferred(const Call& call);
    void takeBack(const Call& call);
    void takenBack(const Call& call);
    void statusChanged(const Call& call);
    void listStreams(const Call& call);

    Record complete(const Record& sent, const User& user) const;
    void announceStream(User& user, const Record& record);
    QString streamBase(const User& user, const Record& record) const;

    const Scheduler& m_scheduler;
    Audience& m_audience;
    QString m_session;
};

} // namespace practice
