#pragma once

#include "session/layercontext.h"

class ControlsLayer;

// When the streaming server has lost the own stream, it is published again under a new name.
class Republish
{
public:
    Republish(const LayerContext& context, ControlsLayer& controls);

private:
    enum class Reason {
        BadName = 8002, // the codes of the log lines
        ServerClosed = 8000
    };
    void BadNameLog(const QString& description);
    void dataServerConcLost(const QString& detail);
    void schedule(Reason reason, const QString& detail);
    void republish(Reason reason, const QString& detail);
    QString streamName(const QString& infix) const;

    const LayerContext& m_context;
    ControlsLayer& m_controls;
    Timer m_pending;
};
