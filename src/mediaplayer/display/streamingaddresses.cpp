#include "mediaplayer/display/streamingaddresses.h"

#include "device/settings.h"
#include "shell/addresses.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {

// Older storages are called "os1.…" as well as "os.…": whatever one character follows.
bool liesOn(const QString& file, const QString& host)
{
    for (const auto scheme : {"http://"_L1, "https://"_L1}) {
        const qsizetype at = file.indexOf(scheme + host, 0, Qt::CaseInsensitive);
        if (!host.isEmpty() && at >= 0 && at + scheme.size() + host.size() < file.size())
            return true;
    }
    return false;
}

} // namespace

StreamingAddresses::StreamingAddresses(const Settings& settings)
{
    const auto storage = [&](const QString& name, const QString& host, const QString& base) {
        return Storage{settings.text(name, host), base};
    };
    const QString path = u"/cfx/st/"_s;
    m_base = addresses::media(settings, u"defaultMedia"_s, path);
    m_storages = {
        storage(u"organisationStorage"_s, u"os"_s, m_base), storage(u"operatorStorage"_s, u"s"_s, m_base),
        storage(u"protectedStorage"_s, u"ps"_s,
                settings.text(u"protectedMedia"_s, u"rtmpe://"_s + addresses::mediaServer(settings) + path))};
}

QString StreamingAddresses::of(const QString& file)
{
    const auto found = std::find_if(m_storages.begin(), m_storages.end(),
                                    [&](const Storage& storage) { return liesOn(file, storage.host); });
    if (found != m_storages.end())
        m_base = found->base;
    return m_base + streamName(file);
}

QString StreamingAddresses::streamName(const QString& file)
{
    const QString path = QString(file).replace(u'\\', u'/');
    if (!path.contains(u'.'))
        return file;
    const QString last = path.section(u'/', -1);
    const qsizetype dot = last.lastIndexOf(u'.');
    const QString name = last.left(dot); // all of it without a dot
    const QString ending = dot < 0 ? QString() : last.mid(dot + 1).toLower();
    if (ending == "mp4"_L1 || ending == "f4v"_L1)
        return u"mp4:%1.%2"_s.arg(name, ending);
    return ending == "flv"_L1 ? u"flv:"_s + name : name;
}

} // namespace mediaplayer
