#pragma once

#include "net/http.h"

namespace practice {

class PracticeRoom;

// Reaches the practice classroom's web pages without a socket, on the scheduler's clock.
class MemoryHttp final : public HttpClient
{
public:
    MemoryHttp(Scheduler& scheduler, PracticeRoom& room) : m_scheduler(scheduler), m_room(room) {}
    HttpCall send(const HttpRequest& request, Done done) override;
    void sendDetached(const HttpRequest& request, Done done) override { start(request, std::move(done)); }

private:
    std::shared_ptr<Timer> start(const HttpRequest& request, Done done);
    HttpReply exchange(const HttpRequest& request);

    Scheduler& m_scheduler;
    PracticeRoom& m_room;
    std::vector<std::shared_ptr<Timer>> m_running;
};

} // namespace practice
