/*
 * Tells from the text of the route table and from a link's own fields whether an interface counts
 * as a network and whether it is connected.
 */
#include "device/networklink.h"

#include <algorithm>

QStringList waysOut(const QByteArray& routes)
{
    QStringList names;
    for (const auto& line : routes.split('\n')) {
        const auto columns = line.simplified().split(' ');
        // value() gives an empty text for a blank line, where there is no second column.
        if (columns.value(1) == "00000000")
            names.append(QString::fromLatin1(columns.first()));
    }
    return names;
}

bool isNetwork(const NetworkLink& link, const QStringList& waysOut)
{
    return link.hardware || waysOut.contains(link.name);
}

bool isConnected(const NetworkLink& link)
{
    return link.running && std::any_of(link.addresses.begin(), link.addresses.end(),
                                       [](const QHostAddress& address) { return !address.isLinkLocal(); });
}
