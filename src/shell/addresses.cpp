#include "shell/addresses.h"

#include "device/settings.h"

using namespace Qt::StringLiterals;

namespace addresses {

QString web(const Settings& settings, const QString& name, const QString& path)
{
    const QString own = settings.text(name);
    if (!own.isEmpty())
        return own;
    const QString operatorsHost = settings.text(u"webService"_s);
    return (operatorsHost.isEmpty() ? u"https://classroom.example"_s : operatorsHost) + path;
}

QString mediaServer(const Settings& settings)
{
    const QString host = settings.text(u"mediaServer"_s);
    return host.isEmpty() ? u"media.classroom.example"_s : host;
}

QString media(const Settings& settings, const QString& name, const QString& path)
{
    const QString own = settings.text(name);
    return own.isEmpty() ? u"rtmp://"_s + mediaServer(settings) + path : own;
}

} // namespace addresses
