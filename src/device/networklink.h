#pragma once

#include <QHostAddress>
#include <QList>

// What the system knows about one of its network interfaces.
struct NetworkLink
{
    QString name;
    bool running = false;
    bool hardware = true; // and not a bridge, a virtual pair or a tunnel that a program has made
    QList<QHostAddress> addresses;
};

// Names of the interfaces that lead to everywhere else, from the kernel's table of routes.
QStringList waysOut(const QByteArray& routes);

// Bridges and virtual pairs of this machine run and have addresses also when it hangs on no network. Inside a
// container such a pair is the network: then the way out leads through it.
bool isNetwork(const NetworkLink& link, const QStringList& waysOut);
// An address that the machine gave itself, because nobody answered, reaches nobody.
bool isConnected(const NetworkLink& link);
