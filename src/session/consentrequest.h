#pragma once

#include "session/attendeecontrolacceptor.h"
#include "session/layercontext.h"

class ControlRequests;
class NoResponseWatch;

// The presenter offers audio or video: this client asks its user, and answers for him after a minute.
class ConsentRequest
{
public:
    ConsentRequest(const LayerContext& context, ControlRequests& requests, NoResponseWatch& watch);
    void close(); // the pop-up, if it is open, and the watch with it

    AttendeeControlAcceptor acceptor;

private:
    void VideoAccessFromPresenter(const Record& record);
    AttendeeControlAcceptor::State question(const ControlRecord& offer) const;
    bool isOpen() const { return acceptor.state() != AttendeeControlAcceptor::Closed; }
    void accepted();
    void denied();

    const LayerContext& m_context;
    ControlRequests& m_requests;
    NoResponseWatch& m_watch;
    Lifetime m_life;
};
