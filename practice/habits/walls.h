#pragma once

#include "practice/habits/habits.h"
#include "rtmp/memorywire.h"

namespace practice {

// Whether this way to a media server leads through the wall.
inline rtmp::MemoryWire::Gate gateIn(Wall wall, bool isTunnel, int port)
{
    using Gate = rtmp::MemoryWire::Gate;
    switch (wall) {
    case Wall::without1935:
        return port == 1935 ? Gate::Closed : Gate::Open;
    case Wall::silentPorts:
        return port == 1935 || port == 80 ? Gate::Silent : Gate::Open;
    case Wall::onlyWebRequests:
        return isTunnel ? Gate::Open : Gate::Closed;
    case Wall::onlyTheLastTunnel:
        return isTunnel && port == 443 ? Gate::Open : Gate::Silent;
    default:
        return Gate::Open;
    }
}

// Everybody who connects by this wire comes from behind the wall, whichever it is at that moment.
inline void standBefore(rtmp::MemoryWire& wire, const Wall& wall)
{
    wire.gate = [&wall](const rtmp::Address& address) {
        return gateIn(wall, address.protocol.startsWith(QLatin1String("rtmpt")), address.port);
    };
}

} // namespace practice
