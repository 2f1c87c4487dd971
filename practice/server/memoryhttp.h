#pragma once

#include "practice/server/timedhttp.h"

namespace practice {

class PracticeRoom;

// Reaches the practice classroom's web pages without a socket.
class MemoryHttp final : public TimedHttp
{
public:
    MemoryHttp(Scheduler& scheduler, PracticeRoom& room) : TimedHttp(scheduler), m_room(room) {}

private:
    void begin(const Call& call, const HttpRequest& request, const Done& done) override;
    HttpReply exchange(const HttpRequest& request);

    PracticeRoom& m_room;
};

} // namespace practice
