#include "recording/board/content/contentaddress.h"

using namespace Qt::StringLiterals;

namespace recording {

// "bucket=http://host bucket=http://host …": a cloud names a bucket in the path or in the host.
static QString movedAddress(const Settings& settings, const QString& recorded)
{
    const QString cloud = settings.text(u"storageHost"_s);
    for (const QString& row : settings.text(u"storageBuckets"_s).split(u' ', Qt::SkipEmptyParts)) {
        const QString bucket = row.section(u'=', 0, 0);
        if (recorded.contains("//"_L1 + cloud + u'/' + bucket + u'/') ||
            recorded.contains("//"_L1 + bucket + u'.' + cloud + u'/'))
            return row.section(u'=', 1) + u'/' + recorded.section(u'/', -1);
    }
    return recorded;
}

QString contentAddress(const Playback& playback, const QString& recorded)
{
    const QString address = movedAddress(playback.platform.settings, recorded);
    return address.contains("://"_L1) ? address : "http://"_L1 + address;
}

PlayerSettings playerSettings(const Playback& playback, const QString& recorded)
{
    const Platform& platform = playback.platform;
    const bool isSafe = contentAddress(playback, recorded).startsWith("https://"_L1, Qt::CaseInsensitive);
    return {.scheduler = platform.scheduler,
            .http = platform.http,
            .worker = playback.worker,
            .hosts = {{}, isSafe ? u"https://"_s : u"http://"_s},
            .writeLogs = [](int, const QStringList&) {}}; // nobody reads the log of a class that is over
}

} // namespace recording
