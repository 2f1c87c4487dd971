#pragma once

#include "session/layercontext.h"

// The shared object "fsoUpBwInfo": at which rate each user could send. Also decides when latency is out of
// control.
class ReceiverLatencyInfo
{
public:
    explicit ReceiverLatencyInfo(const LayerContext& context) : m_context(context) {}
    void setUserUpBw(int userId, double upBw, double fps, const QString& isHD);

private:
    [[maybe_unused]] const LayerContext& m_context;
};
