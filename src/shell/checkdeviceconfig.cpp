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
    const auto told = [this](const QString& label, const QString& otherwise) {
        const QString value = properties.value(label);
        return value.isNull() ? otherwise : value;
    };
    // Newer devices keep the file from programs. By the name the others know whom to ask before they see him.
    return QStringList{told(u"OS_NAME"_s, u"Android"_s), told(u"OS_VERSION"_s, u"null"_s),
                       told(u"PRODUCT_MODEL"_s, u"null"_s)}
        .join(u' ');
}
