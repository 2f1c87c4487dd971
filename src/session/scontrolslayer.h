#pragma once

#include "base/events.h"
#include "session/connectionmonitor.h"
#include "session/servercalls.h"
#include "session/services.h"

class ControlsLayer;

// What the streaming server calls over the streaming connection: it confirms itself or sends the client on,
// reports streams that broke, and measures the connection.
class SControlsLayer : public EventTarget
{
public:
    static SControlsLayer& getInstance();
    static void destroyInstance();

    SControlsLayer(const SessionServices& services, ControlsLayer& controls);
    ~SControlsLayer() override;

    const ServerCalls& serverCalls() const;
    double getDownBandwidth() const;
    const ConnectionMonitor* cm() const; // none before the first download check
    bool isFacingLatency() const;

private:
    struct Parts;
    std::unique_ptr<Parts> m_parts;
};
