#pragma once

#include "session/layercontext.h"

// What a client tells the server about controls: its own, or as presenter those of others.
class ControlRequests
{
public:
    explicit ControlRequests(const LayerContext& context) : m_context(context) {}

    // False: nothing was sent, and no answer will come.
    bool requestVideoControlAccessFromAttendee(const Record& record);
    bool UserControlUFC(const Record& record);
    void UserAudioVideoStatus(const Record& record);
    void ReceiveStreams(int userId, bool p2p);

private:
    const LayerContext& m_context;
};
