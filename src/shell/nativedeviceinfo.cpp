/*
 * Fills the property table from a text file of key=value lines. Parsing goes line by line and
 * looks for the first entry of the table whose key occurs in the line, then stores the value under
 * the entry's label, and raises one event at the end.
 */
#include "shell/nativedeviceinfo.h"

#include <QFile>

using namespace Qt::StringLiterals;

// The order counts: a line goes to the first entry that matches.
const std::array<NativeDeviceProperties::Property, 15> NativeDeviceProperties::DEVICE_PROPERTIES{{
    {"OS_NAME", "net.bt.name"},
    {"OS_VERSION", "ro.build.version.release"},
    {"OS_BUILD", "ro.build.display.id"},
    {"OS_SDK_VERSION", "ro.build.version.sdk"},
    {"OS_SDK_DESCRIPTION", "ro.build.description"},
    {"PRODUCT_MODEL", "ro.product.model"},
    {"PRODUCT_BRAND", "ro.product.brand"},
    {"PRODUCT_NAME", "ro.product.name"},
    {"PRODUCT_VERSION", "ro.product.version"},
    {"PRODUCT_BOARD", "ro.product.board"},
    {"PRODUCT_CPU", "ro.product.cpu.abi"},
    {"PRODUCT_MANUFACTURER", "ro.product.manufacturer"},
    {"OPENGLES_VERSION", "ro.opengles.version"},
    {"LCD_DENSITY", "ro.sf.lcd_density"},
    {"DALVIK_HEAPSIZE", "dalvik.vm.heapsize"},
}};

void NativeDeviceInfo::parse()
{
    QFile file(m_file);
    // An unreadable file leaves the table as it was and raises no event.
    if (!file.open(QIODevice::ReadOnly))
        return;
    const QString text = QString::fromUtf8(file.readAll()).replace("\r\n"_L1, "\n"_L1);
    for (const QString& line : text.split(u'\n')) {
        // A # anywhere drops the whole line, not just the rest of it.
        if (line.contains(u'#'))
            continue;
        for (const auto& property : NativeDeviceProperties::DEVICE_PROPERTIES) {
            if (!line.contains(QLatin1StringView(property.configKey)))
                continue;
            // The value ends at a second equals sign: "key=a=b" gives "a". A line without one
            // gives an empty text. A later line for the same label replaces the value.
            m_table.set(QString::fromLatin1(property.label), line.split(u'=').value(1));
            break;
        }
    }
    raise<PropertiesParsed>();
}
