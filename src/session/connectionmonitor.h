#pragma once

#include <limits>

// What the streaming server reported last about its connection to this client.
struct ConnectionMonitor
{
    static constexpr double none = std::numeric_limits<double>::quiet_NaN();

    double latency = none;     // ms; 5335 when the reports stopped
    double bandwidthUp = none; // kilobytes per second
    double bandwidthDown = none;
};
