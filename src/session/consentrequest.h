#pragma once

#include "session/layercontext.h"

class ControlRequests;
class NoResponseWatch;

// The presenter offers audio or video: this client asks its user, and answers for him after a minute.
class ConsentRequest
{
public:
    ConsentRequest(const LayerContext& context, ControlRequests& requests, NoResponseWatch& watch)
        : m_context(context), m_requests(requests), m_watch(watch)
    {}
    void close(); // the pop-up, if it is open, and the watch with it

private:
    [[maybe_unused]] const LayerContext& m_context;
    [[maybe_unused]] ControlRequests& m_requests;
    [[maybe_unused]] NoResponseWatch& m_watch;
};
