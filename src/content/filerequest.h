#pragma once

#include "net/http.h"

// Whether a file that could not be had may be there another time. One that is too large would only come
// again.
inline bool mayComeLater(const HttpReply& reply)
{
    return !reply.ok() && reply.outcome != HttpReply::TooLarge;
}

// Fetches one file of a class's content. A host that doesn't have it is asked again as often as the rule
// says, but after half a minute without a byte of it, it is given up, whether it refuses or stays silent.
class FileRequest
{
public:
    static constexpr Scheduler::Duration patience = 30s;
    using Done = std::function<void(const HttpReply&)>; // of the last attempt

    static constexpr qint64 largestList = 2 << 20; // of slides or pages; pictures may be larger
    FileRequest(Scheduler& scheduler, HttpClient& http, qint64 largest = largestList)
        : m_scheduler(scheduler), m_http(http), m_largest(largest)
    {}

    // Takes the place of what was asked before.
    void get(const QString& address, const RetryRule& rule, Done done);
    void cancel();
    bool active() const { return m_call.active() || m_again.active(); }

    QString freshKey; // of a query that gets the file past every cache
    std::function<void(const HttpReply&)> onRetry;
    std::function<void(const QByteArray& begun)> onBegun; // with each part that comes: all that is there

private:
    void ask();
    void hear(const HttpReply& reply);

    Scheduler& m_scheduler;
    HttpClient& m_http;
    const qint64 m_largest;
    QString m_address;
    RetryRule m_rule;
    Done m_done;
    int m_attempts = 0;
    Scheduler::Duration m_end{0};
    QByteArray m_body;
    HttpCall m_call;
    Timer m_again;
};
