#pragma once

#include "session/layercontext.h"

// What a client tells the server about controls: its own, or as presenter those of others.
class ControlRequests
{
public:
    explicit ControlRequests(const LayerContext& context) : m_context(context) {}

    // False: nothing was sent, and no answer will come.
    bool requestVideoControlAccessFromAttendee(const ControlRecord& record);
    bool UserControlUFC(const ControlRecord& record);
    void UserAudioVideoStatus(const ControlRecord& record);
    void ReceiveStreams(int userId, bool p2p);

private:
    const LayerContext& m_context;
};
