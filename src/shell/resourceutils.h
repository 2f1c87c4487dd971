#pragma once

#include <QString>

class DeviceInfo;
class GlobalInfo;
class Texts;

// The languages as the operator numbers them.
class ResourceUtils
{
public:
    ResourceUtils(Texts& texts, const DeviceInfo& device) : m_texts(texts), m_device(device) {}

    // "1" is English, "0" the device's language. An unknown index keeps the locale. In every case the session
    // state tells its listeners to take their texts anew.
    void loadLanguage(const QString& index, GlobalInfo& info);
    const QString& selectedLanguage() const { return m_locale; }

private:
    Texts& m_texts;
    const DeviceInfo& m_device;
    QString m_locale = QStringLiteral("en_Eng");
};
