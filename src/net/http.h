#pragma once

#include "base/scheduler.h"

#include <QByteArray>
#include <QList>
#include <QUrl>
#include <functional>

struct HttpRequest
{
    enum Method { Get, Post };
    Method method = Get;
    QUrl url;                                // http and https only; anything else fails
    QList<std::pair<QString, QString>> form; // body of a POST, url-encoded
    QByteArray body;                         // of a POST that is no form, as it stands, with its type
    QByteArray bodyType;
    bool changesNothing = false;             // though it is a POST: may reach the server twice, as a GET may
    QByteArray token;                        // by which the host knows who asks; no other host gets it
    qint64 from = 0;                         // asks for the rest of a file; some servers send all of it again
    std::chrono::milliseconds timeout = 30s; // since the last byte, however long the whole takes
    qint64 sizeLimit = 8 << 20;
    // Takes the body of a good answer as it comes, with its whole size or -1; the reply has only what is left
    // then. May end the request.
    std::function<void(const QByteArray& part, qint64 total)> onPart = {};

    // For all of it, so that a host that drips on purpose ends as well: on the slowest line that a class can
    // be held on, the largest answer has come by then.
    std::chrono::milliseconds longest() const
    {
        constexpr qint64 slowestLine = 10; // bytes in a millisecond
        return timeout + std::chrono::milliseconds(sizeLimit / slowestLine);
    }
};

struct HttpReply
{
    enum Outcome { Answered, Refused, NoAnswer, TimedOut, TooLarge };
    Outcome outcome = NoAnswer;
    int status = 0;
    QByteArray contentType;
    QByteArray body;
    bool ok() const { return outcome == Answered && status >= 200 && status < 300; }
};

// A running request that somebody waits for. Destroyed or replaced, it is aborted and its answer never comes.
class HttpCall
{
public:
    HttpCall() = default;
    // `pending` lives until the answer has been given; `abort` is called only before that.
    HttpCall(std::weak_ptr<const void> pending, std::function<void()> abort);
    HttpCall(HttpCall&&) noexcept = default;
    HttpCall& operator=(HttpCall&& other) noexcept;
    ~HttpCall() { cancel(); }

    bool active() const { return !m_pending.expired(); }
    void cancel();

private:
    std::weak_ptr<const void> m_pending;
    std::function<void()> m_abort;
};

class HttpClient
{
public:
    using Done = std::function<void(const HttpReply&)>;
    virtual ~HttpClient() = default;

    // The answer never comes inside the call. Redirects are followed, never from https to http.
    [[nodiscard]] virtual HttpCall send(const HttpRequest& request, Done done) = 0;
    // For what must reach the server whatever becomes of the screen that asked: lives as long as the client.
    virtual void sendDetached(const HttpRequest& request, Done done = {}) = 0;
};

// How often and after which pauses something is asked again.
struct RetryRule
{
    int tries = 1; // all in all
    Scheduler::Duration afterFail{0};
    Scheduler::Duration afterNoReply{0};
};
