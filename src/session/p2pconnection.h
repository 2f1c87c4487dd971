#pragma once

#include "base/events.h"
#include "rtmp/stream.h"

// The peer-to-peer group of a class, over which voices could travel without the streaming server. Nothing
// here makes one: classes are held without it, and all voices come from the server. It raises "p2pClosed".
class P2PConnection : public EventTarget
{
public:
    virtual bool isConnected() const = 0;
    virtual void close() = 0;
    virtual std::unique_ptr<rtmp::Stream> stream() { return nullptr; } // to or from those in the group

    int maxPeerConnections = 8;
};

inline bool isConnected(const P2PConnection* group) { return group && group->isConnected(); }
