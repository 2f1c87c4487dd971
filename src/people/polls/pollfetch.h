#pragma once

#include "net/http.h"
#include "people/polls/pollpaper.h"

namespace people {

// Asks the poll service for a poll. The class waits behind the poll's window meanwhile, so this always comes
// to an end.
class PollFetch
{
public:
    static constexpr int tries = 5;
    struct Wanted
    {
        QString account, userCode, id;
        PollPaper::Stat stat = PollPaper::MustBeOk;
    };

    PollFetch(Scheduler& scheduler, HttpClient& http) : m_scheduler(scheduler), m_http(http) {}
    void load(const QString& service, const Wanted& wanted); // gives up what was asked before
    void cancel();

    std::function<void(const PollPaper&)> onLoaded;
    std::function<void()> onRetry;
    std::function<void()> onGivenUp;

private:
    void request();
    void hear(const HttpReply& reply);

    Scheduler& m_scheduler;
    HttpClient& m_http;
    QString m_service;
    Wanted m_wanted;
    int m_requests = 0;
    HttpCall m_call;
    Timer m_again;
};

} // namespace people
