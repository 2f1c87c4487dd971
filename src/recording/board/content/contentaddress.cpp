#include "recording/board/content/contentaddress.h"

using namespace Qt::StringLiterals;

namespace recording {

QString contentAddress(const QString& recorded)
{
    return recorded.contains("://"_L1) ? recorded : "http://"_L1 + recorded;
}

// "bucket=http://host bucket=http://host …": a cloud names a bucket in the path or in the host.
QString presentationAddress(const Settings& settings, const QString& recorded)
{
    const QString cloud = settings.text(u"storageHost"_s);
    for (const QString& row : settings.text(u"storageBuckets"_s).split(u' ', Qt::SkipEmptyParts)) {
        const QString bucket = row.section(u'=', 0, 0);
        if (recorded.contains("//"_L1 + cloud + u'/' + bucket + u'/') ||
            recorded.contains("//"_L1 + bucket + u'.' + cloud + u'/'))
            return contentAddress(row.section(u'=', 1) + u'/' + recorded.section(u'/', -1));
    }
    return contentAddress(recorded);
}

PlayerSettings playerSettings(const Playback& playback, const QString& address)
{
    const Platform& platform = playback.platform;
    const bool isSafe = address.startsWith("https://"_L1, Qt::CaseInsensitive);
    return {.scheduler = platform.scheduler,
            .http = platform.http,
            .worker = playback.worker,
            .hosts = {{}, isSafe ? u"https://"_s : u"http://"_s},
            .writeLogs = [](int, const QStringList&) {}}; // nobody reads the log of a class that is over
}

} // namespace recording
