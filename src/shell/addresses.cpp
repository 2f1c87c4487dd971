#include "shell/addresses.h"

#include "device/settings.h"

using namespace Qt::StringLiterals;

namespace addresses {

bool isServiceKnown(const Settings& settings)
{
    return !settings.text(u"webService"_s).isEmpty() || !settings.text(u"restApi"_s).isEmpty();
}

QString web(const Settings& settings, const QString& name, const QString& path)
{
    return settings.text(name, settings.text(u"webService"_s, u"https://classroom.example"_s) + path);
}

QString mediaServer(const Settings& settings)
{
    return settings.text(u"mediaServer"_s, u"media.classroom.example"_s);
}

QString media(const Settings& settings, const QString& name, const QString& path)
{
    return settings.text(name, u"rtmp://"_s + mediaServer(settings) + path);
}

QString support(const Settings& settings) { return settings.text(u"supportAddress"_s); }

} // namespace addresses
