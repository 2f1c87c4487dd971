#pragma once

#include "session/layercontext.h"

class Bandwidth;
class VCstatus;

// Writes the figures of UserExpData into the usage log, a second after each minute of the class.
class UserExpLog
{
public:
    UserExpLog(const LayerContext& context, const Bandwidth& bandwidth, const VCstatus& status);

private:
    void countSecond();
    void complete();
    void writeUserExpLog() const;

    const LayerContext& m_context;
    const Bandwidth& m_bandwidth;
    const VCstatus& m_status;
    Lifetime m_life;
};
