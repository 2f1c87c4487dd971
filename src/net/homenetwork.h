#pragma once

#include <QHostAddress>
#include <QNetworkInterface>
#include <QNetworkProxyQuery>
#include <QObject>
#include <QStringList>
#include <functional>

// Keeps what people wrote in a class from leading into the network of whoever looks at it: every client asks
// for a picture, a document or a film wherever it is said to lie, and a router or a printer at home answers
// whoever asks from within. Only where the service itself lies in such a network its files may do so too.
class HomeNetwork final
{
public:
    enum Way {
        Open,
        Barred,
        Unknown // nobody here knows the host, now at least
    };
    // The addresses are those that were looked at: who connects to them needn't ask again, when another
    // answer could come. None where the service itself is meant, or a proxy finds the way.
    using Answer = std::function<void(Way, const QList<QHostAddress>& addresses)>;
    using Found = std::function<void(const QList<QHostAddress>&)>; // nothing when the host isn't known
    using Lookup = std::function<void(const QString& host, QObject* asker, const Found& found)>;
    using OwnAddresses = std::function<QList<QNetworkAddressEntry>()>;

    explicit HomeNetwork(QStringList servicesHosts, Lookup lookup = askSystem,
                         OwnAddresses ownAddresses = askInterfaces);
    ~HomeNetwork();

    // May answer inside the call; never once the asker is gone. In many schools only a proxy knows the hosts
    // outside. It is the proxy's network that they could lead into then, and not the one here.
    void findWay(const QNetworkProxyQuery& target, QObject* asker, const Answer& answer) const;

    // That of the program. A test has none, and may ask everywhere.
    static const HomeNetwork* current();

private:
    static void askSystem(const QString& host, QObject* asker, const Found& found);
    static QList<QNetworkAddressEntry> askInterfaces();
    void askForService(qsizetype next, QObject* asker, const std::function<void(Way)>& answer) const;
    bool leadsHome(const QList<QHostAddress>& addresses) const;

    const QStringList m_servicesHosts;
    const Lookup m_lookup;
    const OwnAddresses m_ownAddresses;
};
