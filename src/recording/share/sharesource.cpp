#include "recording/share/sharesource.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

QString withSlashes(const QString& path) { return QString(path).replace(u'\\', u'/'); }

QString fileName(const QString& path) { return path.section(u'/', -1).section(u'.', 0, -2); }

QString serverKey(const QString& path)
{
    return path.count(u'_') > 1 ? path.section(u'_', 1, 1) : path.section(u'_', 0, 0) + u'_';
}

} // namespace

QString getSSVideoURL(const QString& path)
{
    const QString clean = withSlashes(path);
    if (!clean.contains(u'.'))
        return clean;
    const QString type = clean.section(u'.', -1).toLower();
    return (type == "mp4"_L1 || type == "flv"_L1 ? u"flv:"_s : QString()) + fileName(clean);
}

std::optional<ShareSource> ShareSource::find(const QString& path, const Configuration& configuration,
                                             bool playsFiles)
{
    const QString name = getSSVideoURL(path);
    if (!path.contains(u'_'))
        return ShareSource{name.contains("java"_L1) ? configuration.olderShares : configuration.streams,
                           name};
    const auto server = configuration.shareServers.constFind(serverKey(path));
    if (server == configuration.shareServers.cend())
        return {};
    if (name.contains("javaSS"_L1))
        return ShareSource{server->streams, name};
    const QString file = fileName(withSlashes(path)) + u".mp4"_s;
    return playsFiles ? ShareSource{{}, server->files + u'/' + file}
                      : ShareSource{server->streams, u"mp4:"_s + file};
}

} // namespace recording
