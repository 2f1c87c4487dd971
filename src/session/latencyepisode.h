#pragma once

#include "session/layercontext.h"

class ControlsLayer;

// A time of high latency. When it ends, the log gets what else went on.
class LatencyEpisode
{
public:
    LatencyEpisode(const LayerContext& context, ControlsLayer& controls)
        : m_context(context), m_controls(controls)
    {}
    void report(double ping);
    bool isRunning() const { return m_isFacingLatency; }

private:
    QStringList summary(Scheduler::Duration duration) const;

    const LayerContext& m_context;
    ControlsLayer& m_controls;
    bool m_isFacingLatency = true; // entering a class counts as one, from the start of the program
    std::optional<Scheduler::Duration> m_latStartTime;
    int m_maxLatencyFaced = 0;
};
