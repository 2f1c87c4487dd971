#include "content/contenthosts.h"

#include <algorithm>

using namespace Qt::StringLiterals;

const ContentHosts::Host* ContentHosts::find(const QString& address) const
{
    const QString host = address.section(u"://"_s, 1).section(u'/', 0, 0);
    const auto found = std::find_if(hosts.begin(), hosts.end(), [&](const Host& known) {
        return !known.name.isEmpty() && known.name.compare(host, Qt::CaseInsensitive) == 0;
    });
    return found == hosts.end() ? nullptr : &*found;
}

QString ContentHosts::fileAddress(const QString& address) const
{
    if (const Host* const host = find(address))
        return host->base + address.section(u'/', -1);
    // A class that is reached safely fetches nothing unsafely. The other way round the file stays where it
    // is.
    return scheme == "https://"_L1 ? inScheme(address) : address;
}

QString ContentHosts::folderAddress(const QString& address) const
{
    const Host* const host = find(address);
    return host ? host->base : address;
}

QString ContentHosts::inScheme(const QString& address) const
{
    for (const auto other : {"http://"_L1, "https://"_L1}) {
        if (address.startsWith(other, Qt::CaseInsensitive))
            return scheme + address.mid(other.size());
    }
    return address;
}
