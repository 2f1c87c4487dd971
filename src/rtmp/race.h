#pragma once

#include "rtmp/link.h"

#include <QStringList>

namespace rtmp {

// One of the ways that may lead to a server.
struct Way
{
    QString name; // as it was asked for
    Address address;
};

// An address that names no port leads by each that networks leave open.
std::vector<Way> waysBy(const QStringList& addresses);

// Looks for an open way to a server. Networks close ports, swallow what goes to them, or take a connection
// and bring nothing, so each way begins a little after the one before, and counts once the server has shaken
// hands. The others are let go: they have said nothing that a server would notice.
class Race
{
public:
    using Won = std::function<void(const std::shared_ptr<Link>&, const Way&)>; // the link awaits its user
    using Lost = std::function<void(const QString& reason)>;

    // The way that led through this network last begins at once, beside the first one.
    Race(Scheduler& scheduler, const Connector& connector, std::vector<Way> ways, const Address& lastOpen);
    ~Race();

    // Either is called, once. The race may be destroyed inside.
    Won onWon;
    Lost onLost;

private:
    class Runner;
    void beginNext();
    void win(Runner& runner);
    void dropOut(const QString& reason);
    void end(const QString& reason);
    void stop();

    Scheduler& m_scheduler;
    Connector m_connector;
    std::vector<Way> m_ways;
    size_t m_begun = 0;
    std::vector<std::unique_ptr<Runner>> m_runners;
    Timer m_next;
    Timer m_limit;
};

} // namespace rtmp
