#pragma once

#include "session/layercontext.h"

class ControlRequests;

// An Android client publishes H.264 video differently as soon as somebody watches on an iPhone.
class PhoneViewers
{
public:
    PhoneViewers(const LayerContext& context, ControlRequests& requests)
        : m_context(context), m_requests(requests)
    {}
    void joined(const Record& ownUser); // what the server says about the class at the join
    void check(const Record& newUser);

private:
    const LayerContext& m_context;
    ControlRequests& m_requests;
};
