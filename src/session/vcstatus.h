#pragma once

#include "session/layercontext.h"

// The shared object "vcStatus": who doesn't answer, and whether a screen is shared.
class VCstatus : public EventTarget
{
public:
    explicit VCstatus(const LayerContext& context) : m_context(context) {}
    void connectToFso();
    void removeVCStatusSO();

    QString statusData;  // of the slot that changed last
    QString isSharingOn; // "on", "launch", "off"

private:
    [[maybe_unused]] const LayerContext& m_context;
};
