#pragma once

#include "base/events.h"
#include "rtmp/stream.h"
#include "shell/events.h"

// The peer-to-peer group of a class, over which voices could travel without the streaming server. Nothing
// here makes one: classes are held without it, and all voices come from the server. It raises "p2pClosed".
class P2PConnection : public EventTarget
{
public:
    virtual bool isConnected() const = 0;
    virtual void close() = 0;
    virtual std::unique_ptr<rtmp::Stream> stream() { return nullptr; } // to or from those in the group

    // For those who ask at every join or with every stream: most often it is the same group as before.
    template <class Function>
    void onClosed(const Lifetime& owner, Function function)
    {
        off<P2pClosed>(owner);
        on<P2pClosed>(owner, std::move(function));
    }

    int maxPeerConnections = 8;
};

inline bool isConnected(const P2PConnection* group) { return group && group->isConnected(); }
