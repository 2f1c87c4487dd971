#include "shell/checkdeviceconfig.h"

#include "device/deviceinfo.h"

using namespace Qt::StringLiterals;

void CheckDeviceConfig::getDeviceOS() { m_osType = m_device.osCode(); }

void CheckDeviceConfig::getDeviceDPI()
{
    const int dpi = m_device.dpi();
    m_dpiType = dpi < 200 ? 160 : dpi <= 280 ? 240 : 320;
}

QString CheckDeviceConfig::operatingSystem() const
{
    if (m_osType != "android"_L1)
        return m_device.osDescription();
    QStringList parts;
    for (const auto& label : {u"OS_NAME"_s, u"OS_VERSION"_s, u"PRODUCT_MODEL"_s}) {
        const QString value = properties.value(label);
        parts.append(value.isNull() ? u"null"_s : value);
    }
    return parts.join(u' ');
}
