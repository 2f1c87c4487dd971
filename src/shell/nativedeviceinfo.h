#pragma once

#include "base/events.h"

#include <QHash>

// The properties that an Android device tells about itself, by their label: "OS_NAME", "PRODUCT_MODEL" …
class NativeDeviceProperties
{
public:
    struct Property
    {
        const char* label;
        const char* configKey;
    };
    static const std::array<Property, 15> DEVICE_PROPERTIES;

    QString value(const QString& label) const { return m_values.value(label); } // null when unknown
    void set(const QString& label, const QString& value) { m_values.insert(label, value); }

private:
    QHash<QString, QString> m_values;
};

struct PropertiesParsed // nobody listens yet
{
    static constexpr auto name = "NativeDeviceInfoEvent.PROPERTIES_PARSED";
};

// Reads the build properties of an Android device into the table.
class NativeDeviceInfo : public EventTarget
{
public:
    explicit NativeDeviceInfo(NativeDeviceProperties& table,
                              const QString& file = QStringLiteral("/system/build.prop"))
        : m_table(table), m_file(file)
    {}
    void parse();

private:
    NativeDeviceProperties& m_table;
    QString m_file;
};
