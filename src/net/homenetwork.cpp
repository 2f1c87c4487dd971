#include "net/homenetwork.h"

#include <QHostInfo>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

const HomeNetwork* ofProgram = nullptr;

using Subnets = QList<std::pair<QHostAddress, int>>;

Subnets read(const QStringList& texts)
{
    Subnets subnets;
    for (const QString& text : texts)
        subnets.append(QHostAddress::parseSubnet(text));
    return subnets;
}

bool isIn(const Subnets& subnets, const QHostAddress& address)
{
    return std::any_of(subnets.begin(), subnets.end(),
                       [&](const auto& subnet) { return address.isInSubnet(subnet); });
}

// Several forms of IPv6 only wrap an address of IPv4, and lead to the same machine.
QHostAddress unwrapped(const QHostAddress& address)
{
    static const Subnets wrappers = read({u"::ffff:0:0/96"_s, u"64:ff9b::/96"_s, u"::/96"_s});
    if (address.protocol() != QAbstractSocket::IPv6Protocol || !isIn(wrappers, address))
        return address;
    const Q_IPV6ADDR bytes = address.toIPv6Address();
    return QHostAddress(quint32(bytes[12]) << 24 | quint32(bytes[13]) << 16 | quint32(bytes[14]) << 8 |
                        quint32(bytes[15]));
}

// With IPv6 everything at home has an address that the whole world could reach. Some networks hand them out
// one by one, and the neighbours' begin alike all the same.
Subnets around(const QList<QNetworkAddressEntry>& own)
{
    constexpr int smallestNetwork = 64;
    Subnets subnets;
    for (const QNetworkAddressEntry& entry : own) {
        const bool isLong = entry.ip().protocol() == QAbstractSocket::IPv6Protocol;
        if (const int known = entry.prefixLength(); known > 0)
            subnets.append({entry.ip(), isLong ? std::min(known, smallestNetwork) : known});
    }
    return subnets;
}

// Loopback, private and link-local addresses. "::" and "::1" are unwrapped to 0.0.0.0 and 0.0.0.1.
bool isHome(const QHostAddress& address)
{
    static const Subnets homes =
        read({u"0.0.0.0/8"_s, u"10.0.0.0/8"_s, u"100.64.0.0/10"_s, u"127.0.0.0/8"_s, u"169.254.0.0/16"_s,
              u"172.16.0.0/12"_s, u"192.168.0.0/16"_s, u"fc00::/7"_s, u"fe80::/10"_s, u"fec0::/10"_s});
    return isIn(homes, unwrapped(address));
}

bool isLeftToProxy(const QNetworkProxyQuery& target)
{
    return QNetworkProxyFactory::proxyForQuery(target).value(0).type() != QNetworkProxy::NoProxy;
}

} // namespace

HomeNetwork::HomeNetwork(QStringList servicesHosts, Lookup lookup, OwnAddresses ownAddresses)
    : m_servicesHosts(std::move(servicesHosts)), m_lookup(std::move(lookup)),
      m_ownAddresses(std::move(ownAddresses))
{
    ofProgram = this;
}

HomeNetwork::~HomeNetwork() { ofProgram = nullptr; }

const HomeNetwork* HomeNetwork::current() { return ofProgram; }

void HomeNetwork::findWay(const QNetworkProxyQuery& target, QObject* asker, const Answer& answer) const
{
    const QString host = target.peerHostName();
    if (m_servicesHosts.contains(host, Qt::CaseInsensitive)) {
        answer(Open, {});
        return;
    }
    m_lookup(host, asker, [=, this](const QList<QHostAddress>& addresses) {
        const bool isLeft = isLeftToProxy(target);
        const auto take = [=](Way way) { answer(way, isLeft ? QList<QHostAddress>() : addresses); };
        if (leadsHome(addresses))
            askForService(0, asker, take);
        else
            take(addresses.isEmpty() && !isLeft ? Unknown : Open);
    });
}

void HomeNetwork::askForService(qsizetype next, QObject* asker, const std::function<void(Way)>& answer) const
{
    if (next == m_servicesHosts.size()) {
        answer(Barred);
        return;
    }
    m_lookup(m_servicesHosts[next], asker, [=, this](const QList<QHostAddress>& addresses) {
        if (leadsHome(addresses))
            answer(Open);
        else
            askForService(next + 1, asker, answer);
    });
}

// Any spelling of an address that a socket would understand is understood here too. Qt remembers the answer
// for a minute, so that who connects by the name at once comes to the very addresses that were looked at.
void HomeNetwork::askSystem(const QString& host, QObject* asker, const Found& found)
{
    if (const QHostAddress address(host); !address.isNull())
        found({address});
    else
        QHostInfo::lookupHost(host, asker, [found](const QHostInfo& info) { found(info.addresses()); });
}

QList<QNetworkAddressEntry> HomeNetwork::askInterfaces()
{
    QList<QNetworkAddressEntry> own;
    for (const QNetworkInterface& each : QNetworkInterface::allInterfaces())
        own += each.addressEntries();
    return own;
}

bool HomeNetwork::leadsHome(const QList<QHostAddress>& addresses) const
{
    const Subnets neighbours = around(m_ownAddresses());
    return std::any_of(addresses.begin(), addresses.end(), [&](const QHostAddress& address) {
        return isHome(address) || isIn(neighbours, unwrapped(address));
    });
}
