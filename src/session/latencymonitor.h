#pragma once

#include "session/layercontext.h"

// Asks the server for reports about the streaming connection and makes sense of them.
class LatencyMonitor
{
public:
    explicit LatencyMonitor(const LayerContext& context) : m_context(context) {}
    bool isFacingLatency() const { return true; }

private:
    [[maybe_unused]] const LayerContext& m_context;
};
