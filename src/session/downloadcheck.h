#pragma once

#include "session/layercontext.h"

class ControlsLayer;

// The server measures a connection when this client asks for it, and ends each measurement with a call.
class DownloadCheck
{
public:
    DownloadCheck(const LayerContext& context, ControlsLayer& controls, const QString& title);
    double down() const { return m_down; } // kbit/s, on this connection

    std::function<void()> onDone;

private:
    void ack();
    int onBWCheck() { return 0; }
    void onBWDone(const Value& kbps);

    const LayerContext& m_context;
    ControlsLayer& m_controls;
    const QString m_title; // on the diagnostics panel
    double m_down = 0;
};
