#pragma once

#include "rtmp/connection.h"

#include <limits>

// What the server reported about its connection to this client.
struct ConnectionMonitor
{
    static constexpr double none = std::numeric_limits<double>::quiet_NaN();
    static constexpr double silent = 5335;
    static constexpr auto interval = 2s;

    double latency = none;     // ms; `silent` when the reports stopped
    double bandwidthUp = none; // kilobytes per second
    double bandwidthDown = none;

    // The report with the highest latency of the last minute.
    double latencyHighest = 0;
    double upHighest = none, downHighest = none;
    double bandwidthUpHighest = none, bandwidthDownHighest = none;
    double curUpStreamHighest = none, curDownStreamHighest = none;

    // Asks for reports. The server never ends them by itself.
    void connect(rtmp::Connection& connection) const
    {
        connection.call(QStringLiteral("FMSConnectionMonitor.vantel7_0.connect"),
                        {double(std::chrono::milliseconds(interval).count())});
    }
};
