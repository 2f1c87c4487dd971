#pragma once

#include "session/layercontext.h"

// The shared object "vcStatus": who doesn't answer, and whether a screen is shared.
class VCstatus : public EventTarget
{
public:
    explicit VCstatus(const LayerContext& context) : m_context(context) {}
    void connectToFso(); // does nothing while the main connection is down
    void updateVCstatus(const QString& slot, const QString& value);
    void removeVCStatusSO() { m_object.reset(); }

    QString isSharingOn; // "on", "launch", "off"

private:
    void synced(const rtmp::Sync& sync);
    void changed(const QString& slot, const QString& value);
    void takeSharing(const QString& value);

    const LayerContext& m_context;
    std::unique_ptr<rtmp::SharedObject> m_object;
};
