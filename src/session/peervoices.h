#pragma once

#include "session/layercontext.h"

// When a peer's voice no longer comes through the peer-to-peer group, it has to be fetched from the server.
class PeerVoices
{
public:
    explicit PeerVoices(const LayerContext& context);

private:
    void listenToGroup();
    void tellOthers();
    void p2pUserDisconnectInfoFromServer(const QString& streamName, const Value& userId);

    const LayerContext& m_context;
    Lifetime m_life;
};
