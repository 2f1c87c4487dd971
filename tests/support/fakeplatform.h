#pragma once

#include "practice/machine/fakemachine.h"
#include "practice/server/timedhttp.h"
#include "tests/support/fakeconnection.h"

#include <optional>

// A web that a test plays. Answers take their time, as everywhere.
class FakeHttp final : public practice::TimedHttp
{
public:
    explicit FakeHttp(Scheduler& scheduler) : TimedHttp(scheduler) {}

    // Asked for each request; nothing: no answer comes in time. Without this function nobody can be reached.
    std::function<std::optional<HttpReply>(const HttpRequest&)> answer;
    Scheduler::Duration latency = 10ms;
    qint64 perSecond = 1 << 30;        // bytes of each answer
    std::vector<HttpRequest> requests; // all that were sent, also those given up since

    static HttpReply page(const QByteArray& body, int status = 200)
    {
        return {HttpReply::Answered, status, "text/xml", body};
    }

private:
    struct Exchange
    {
        HttpRequest request;
        Done done;
        Scheduler::Duration end;
        HttpReply reply = {};
        qint64 at = 0; // bytes that have come
    };

    void begin(const Call& call, const HttpRequest& request, const Done& done) override
    {
        requests.push_back(request);
        const Exchange exchange{request, done, m_scheduler.now() + request.longest()};
        const auto first = std::min(latency, request.timeout);
        after(call, first, [=, this] {
            const auto reply = answer ? answer(exchange.request) : HttpReply{};
            if (reply && reply->body.size() > exchange.request.sizeLimit) {
                finish(call, {.outcome = HttpReply::TooLarge}, exchange.done);
            } else if (reply && first < exchange.request.timeout) {
                Exchange answered = exchange;
                answered.reply = *reply;
                hand(call, answered);
            } else {
                after(call, exchange.request.timeout - first,
                      [=, this] { finish(call, {.outcome = HttpReply::TimedOut}, exchange.done); });
            }
        });
    }
    // The bytes of the next second, and so on.
    void hand(const Call& call, Exchange exchange)
    {
        auto& [request, done, end, reply, at] = exchange;
        const bool isInParts = request.onPart && reply.status / 100 == 2;
        const qint64 size = std::min(reply.body.size() - at, perSecond);
        const Scheduler::Duration takes(size * 1000 / perSecond);
        if (takes == 0ms || m_scheduler.now() >= end) {
            if (takes > 0ms)
                reply = {.outcome = HttpReply::TimedOut};
            else if (reply.outcome != HttpReply::Answered) // the connection broke behind these bytes
                reply = {.outcome = reply.outcome};
            else if (isInParts)
                reply.body.remove(0, at);
            finish(call, reply, done);
            return;
        }
        at += size;
        after(call, std::min(takes, end - m_scheduler.now()), [=, this] {
            if (isInParts)
                exchange.request.onPart(exchange.reply.body.mid(exchange.at - size, size),
                                        exchange.reply.body.size());
            if (!call.expired()) // it may have ended the request
                hand(call, exchange);
        });
    }
};

struct FakeServers
{
    ManualScheduler time;
    FakeHttp http{time};
    FakeServer media{time};
};

// All that lies outside the program, played by a test on a clock of its own.
struct FakePlatform : FakeServers, FakeMachine
{
    FakePlatform() : FakeMachine(time, http, media.maker()) {}
};
