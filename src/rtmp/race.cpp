/*
 * Tries several ways to a server, each a little after the one before, and reports the first whose
 * link opens. waysBy() makes the list, beginNext() starts a Runner for the next usable way, and
 * runners come back through win() or dropOut(). Either outcome calls stop() before its listener,
 * which ends the timers and the other runners, so nothing can be reported twice.
 */
#include "rtmp/race.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace rtmp {

namespace {

constexpr auto headStart = 500ms; // enough for most lines, so that the others needn't begin
constexpr auto longest = 10s;     // for all of them together

bool isTunnel(const Address& address) { return address.protocol.startsWith("rtmpt"_L1); }
bool isAlike(const Address& one, const Address& other)
{
    return one.port == other.port && isTunnel(one) == isTunnel(other);
}

Handshake::Role roleFor(const Address& address)
{
    return address.protocol.endsWith(u'e') ? Handshake::Role::EncryptingClient : Handshake::Role::Client;
}

} // namespace

std::vector<Way> waysBy(const QStringList& addresses)
{
    std::vector<Way> ways;
    for (const QString& name : addresses) {
        Address address = Address::read(name);
        // Only what follows the last bracket is searched, so the colons within an IPv6 host aren't
        // taken for a port. A name like host:1936 has one and stays a single way.
        const QString host = name.section(u'/', 2, 2).section(u']', -1);
        if (address.host.isEmpty() || host.contains(u':')) {
            ways.push_back({name, address});
            continue;
        }
        const auto add = [&](const std::initializer_list<int>& ports) {
            for (const int port : ports) {
                address.port = port;
                ways.push_back({name, address});
            }
        };
        if (!isTunnel(address)) {
            add({1935, 80, 443});
            // Makes rtmp into rtmpt and rtmpe into rtmpte. A plain name without a port thus gives
            // five ways, a tunnelled one two.
            address.protocol.insert(4, u't');
        }
        add({80, 443});
    }
    return ways;
}

class Race::Runner final : public Link::User
{
public:
    Runner(Race& race, const Way& way, std::unique_ptr<Transport> transport)
        : way(way), link(Link::open(race.m_scheduler, std::move(transport), roleFor(way.address), *this)),
          m_race(race)
    {}
    ~Runner()
    {
        if (link)
            link->leave();
    }

    const Way way;
    std::shared_ptr<Link> link; // none once it has failed

private:
    void linkOpened() override { m_race.win(*this); }
    void linkReceived(const MessageView&) override {}
    void linkLost(const QString& reason) override
    {
        // Given up first, because dropOut() counts the links that remain. It may also destroy this
        // runner, so nothing can follow it.
        link.reset();
        m_race.dropOut(reason);
    }

    Race& m_race;
};

Race::Race(Scheduler& scheduler, const Connector& connector, std::vector<Way> ways, const Address& lastOpen)
    : m_scheduler(scheduler), m_connector(connector), m_ways(std::move(ways)),
      m_limit(scheduler.after(longest, [this] { end(u"The server doesn't answer."_s); }))
{
    const auto open = std::find_if(m_ways.begin(), m_ways.end(),
                                   [&](const Way& way) { return isAlike(way.address, lastOpen); });
    const bool beginsWithTwo = open != m_ways.end() && open != m_ways.begin();
    // Moves the way to second place and keeps the order of the rest: A B C D with C open last
    // becomes A C B D.
    if (beginsWithTwo)
        std::rotate(m_ways.begin() + 1, open, open + 1);
    beginNext();
    if (beginsWithTwo)
        beginNext();
}

Race::~Race() = default;

void Race::beginNext()
{
    while (m_begun < m_ways.size()) {
        const Way& way = m_ways[m_begun++];
        auto transport = way.address.host.isEmpty() ? nullptr : m_connector(way.address);
        if (!transport)
            continue;
        m_runners.push_back(std::make_unique<Runner>(*this, way, std::move(transport)));
        m_next = m_scheduler.after(headStart, [this] { beginNext(); });
        return;
    }
    // Told by a timer even when it is known at once, because the constructor gets here before
    // anyone can have set onLost.
    if (m_runners.empty())
        m_next = m_scheduler.after(0ms, [this] { end(u"There is no way to this address."_s); });
}

void Race::win(Runner& runner)
{
    // Taken out of the runner, whose destructor would otherwise leave the link during stop(). The
    // way is copied for the same reason: the runner is gone after that.
    const auto link = std::exchange(runner.link, nullptr);
    const Way way = runner.way;
    stop();
    const auto won = onWon;
    won(link, way);
}

void Race::dropOut(const QString& reason)
{
    // The next way needn't wait for its head start once one has failed. With none left to begin,
    // the race is lost only when no runner has a link any more.
    if (m_begun < m_ways.size())
        beginNext();
    else if (std::none_of(m_runners.begin(), m_runners.end(), [](auto& each) { return each->link; }))
        end(reason);
}

void Race::end(const QString& reason)
{
    stop();
    // Copied, because the race may be destroyed while its listener runs.
    const auto lost = onLost;
    lost(reason);
}

void Race::stop()
{
    m_next.cancel();
    m_limit.cancel();
    m_runners.clear();
}

} // namespace rtmp
