#pragma once

#include "session/layercontext.h"

class ControlsLayer;

// The streaming server's measurements of this client. After each of them it reports on both connections.
class DownloadCheck
{
public:
    DownloadCheck(const LayerContext& context, ControlsLayer& controls);
    double down() const { return m_down; } // kbit/s

private:
    void ack();
    int onBWCheck() { return 0; }
    void onBWDone(const Value& kbps);
    void startMonitors();

    const LayerContext& m_context;
    ControlsLayer& m_controls;
    double m_down = 0;
};
