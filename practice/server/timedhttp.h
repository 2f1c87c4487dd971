#pragma once

#include "net/http.h"

#include <vector>

namespace practice {

// A web on the scheduler's clock, without a network. It keeps the books of what is running; whoever plays the
// web says when which answer comes.
class TimedHttp : public HttpClient
{
public:
    HttpCall send(const HttpRequest& request, Done done) final
    {
        const Call call = start(request, std::move(done));
        return HttpCall(call, [this, call] { std::erase(m_running, call.lock()); });
    }
    void sendDetached(const HttpRequest& request, Done done = {}) final { start(request, std::move(done)); }

protected:
    explicit TimedHttp(Scheduler& scheduler) : m_scheduler(scheduler) {}

    // Gone when the answer has been given, or when nobody waits for it any more. What the timer runs goes
    // with it.
    using Call = std::weak_ptr<Timer>;
    virtual void begin(const Call& call, const HttpRequest& request, const Done& done) = 0;
    template <class Step>
    void after(const Call& call, Scheduler::Duration time, Step step)
    {
        *call.lock() = m_scheduler.after(time, std::move(step));
    }
    void finish(const Call& call, const HttpReply& reply, const Done& done)
    {
        const auto held = call.lock(); // with what is running now
        const Done report = done;
        std::erase(m_running, held);
        if (report)
            report(reply);
    }

    Scheduler& m_scheduler;

private:
    Call start(const HttpRequest& request, Done done)
    {
        const Call call = m_running.emplace_back(std::make_shared<Timer>());
        begin(call, request, done);
        return call;
    }

    std::vector<std::shared_ptr<Timer>> m_running;
};

} // namespace practice
