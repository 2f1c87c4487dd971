#pragma once

#include "shell/nativedeviceinfo.h"

class DeviceInfo;

// What layouts and the branches for single systems ask about the device. Looked up once at start-up.
class CheckDeviceConfig
{
public:
    explicit CheckDeviceConfig(const DeviceInfo& device) : m_device(device) {}

    void getDeviceOS();
    void getDeviceDPI();
    const QString& GetOSType() const { return m_osType; } // "android", "ios", "bb", "windows" or empty
    int GetDPIType() const { return m_dpiType; }          // 160, 240 or 320
    QString operatingSystem() const;                      // as others in the class see it

    NativeDeviceProperties properties; // empty but on Android

private:
    const DeviceInfo& m_device;
    QString m_osType;
    int m_dpiType = 0;
};
