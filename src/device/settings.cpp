/*
 * Holds settings as texts by name; a later value for a name replaces the earlier one. number(),
 * flag() and noAddresses() all read through text(), so an empty value counts as not set for each
 * of them. unknown() and noAddresses() compare what was set with the two lists of names below and
 * only report.
 */
#include "device/settings.h"

#include "base/numbers.h"

#include <QFile>

namespace {

// All that the program asks for. docs/settings.md explains them.
const QStringList known =
    QStringLiteral(
        "androidApp appUpdate appleStore cameraSettings classroomConfiguration contentApi contentHost "
        "defaultMedia desktopAppSystem dpi language mediaPorts mediaServer movedMediaServer mwHost "
        "newMediaServer nswHost oldMwHost oldNswHost oldOmwHost oldOnswHost omwHost onswHost "
        "operatorMedia operatorStorage organisationMedia organisationStorage os plainHttp pollApi "
        "propertyFile protectedMedia protectedStorage publicAddress restApi secondMediaServer "
        "slideStorage socialDialog socialLoginId socialProfile storageBuckets storageHost streamingDomain "
        "streamingDomainMarker supportAddress timeUpdate trial videoServiceInfo videoServicePlayer "
        "videoServiceShort webService")
        .split(u' ');

// The settings that are addresses of the web.
const QStringList webAddresses =
    QStringLiteral(
        "appUpdate appleStore cameraSettings classroomConfiguration contentApi contentHost pollApi "
        "publicAddress restApi socialDialog socialProfile timeUpdate webService")
        .split(u' ');

} // namespace

QString Settings::text(const QString& name, const QString& fallback) const
{
    const QString value = m_values.value(name);
    // A line "name=" in a settings file therefore brings the fallback back.
    return value.isEmpty() ? fallback : value;
}

int Settings::number(const QString& name, int fallback) const { return readInt(text(name), fallback); }

bool Settings::flag(const QString& name) const { return text(name) == u"1" || text(name) == u"true"; }

bool Settings::load(const QString& file)
{
    QFile source(file);
    // Only a file that can't be opened is a failure; lines that don't fit are passed over.
    if (!source.open(QIODevice::ReadOnly | QIODevice::Text))
        return false;
    while (!source.atEnd()) {
        const QString line = QString::fromUtf8(source.readLine()).trimmed();
        // The first = divides, so a=b=c sets a to b=c. A line that has none or begins with it is
        // skipped. A # further along belongs to the value.
        const auto mark = line.indexOf(u'=');
        if (mark > 0 && !line.startsWith(u'#'))
            set(line.left(mark).trimmed(), line.mid(mark + 1).trimmed());
    }
    return true;
}

QStringList Settings::noAddresses() const
{
    QStringList found;
    for (const QString& name : webAddresses) {
        if (const QString value = text(name); !value.isEmpty() && !value.startsWith(QLatin1String("http")))
            found.append(name + u'=' + value);
    }
    return found;
}

QStringList Settings::unknown() const
{
    QStringList names = m_values.keys();
    names.removeIf([](const QString& name) { return known.contains(name); });
    names.sort();
    return names;
}
