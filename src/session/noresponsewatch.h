#pragma once

#include "session/layercontext.h"

class VCstatus;

// Tells the presenter through "vcStatus" when this user doesn't answer an offer, or his stream doesn't come
// up.
class NoResponseWatch
{
public:
    NoResponseWatch(const LayerContext& context, VCstatus& status) : m_context(context), m_status(status) {}
    void start(const QString& controlType);
    void stop() { m_tick.cancel(); }

private:
    [[maybe_unused]] const LayerContext& m_context;
    [[maybe_unused]] VCstatus& m_status;
    Timer m_tick;
};
