/*
 * Holds the state that turns server reports on the streaming connection into latency episodes: a
 * count, a watchdog timer, a watch for silence and the episode itself, whose running state
 * isFacingLatency() passes on.
 */
#pragma once

#include "session/latencyepisode.h"
#include "session/silencewatch.h"

class DownloadCheck;

// Makes sense of the server's reports about the streaming connection.
class LatencyMonitor
{
public:
    LatencyMonitor(const LayerContext& context, ControlsLayer& controls, const DownloadCheck& check);
    void startMonitors(); // after each download check; the ones before it are forgotten
    bool isFacingLatency() const { return m_episode.isRunning(); }

private:
    void updateLatencyMeter(const Value& ping, const QString& upBW, const QString& downBW, const QString& up,
                            const QString& down, const QString& curUpStream, const QString& curDownStream,
                            const QString& time, const QString& queues);
    void count(double ping, const QString& up, const QString& down, const QString& time);
    bool countQueues(const QString& queues);
    void checkUse(double ping, bool isQueued);
    void fallSilent();

    const LayerContext& m_context;
    ControlsLayer& m_controls;
    const DownloadCheck& m_check;
    // Built from m_context and m_controls, so both must stay declared above it: members are
    // initialised in the order of declaration.
    LatencyEpisode m_episode{m_context, m_controls};
    int m_latencyCount = 0;
    Timer m_watchdog;
    SilenceWatch m_silence{m_context, &LayerContext::streaming};
};
