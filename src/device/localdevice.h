#pragma once

#include "base/scheduler.h"
#include "device/deviceinfo.h"
#include "device/settings.h"

// The machine that the program runs on. The settings "os", "dpi", "language" and "propertyFile" let it pose
// as another.
class LocalDevice final : public DeviceInfo
{
public:
    LocalDevice(Scheduler& scheduler, const Settings& settings);

    QString osCode() const override;
    QString osDescription() const override;
    int dpi() const override;
    QString language() const override;
    QString propertyFile() const override;
    double freeMemory() const override;
    double usedMemory() const override;
    double privateMemory() const override;
    QList<NetworkInterface> interfaces() const override;

private:
    const Settings& m_settings;
    QString m_seen;
    Timer m_watch;
};
