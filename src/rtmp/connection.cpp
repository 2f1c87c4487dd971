#include "rtmp/connection.h"

#include "rtmp/calls.h"
#include "rtmp/media.h"
#include "rtmp/race.h"
#include "rtmp/remoteobjects.h"
#include "rtmp/remotestreams.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace rtmp {

namespace {

constexpr double connectNumber = 1;
constexpr qsizetype mostEarlyBytes = 8 << 20; // the join of a full class has a kilobyte for everybody in it
constexpr auto lastChance = 5s;               // for a line that was only held up

Record connectRecord(const Address& address)
{
    return {{u"app"_s, address.app},
            {u"flashVer"_s, u"LNX 11,2,202,235"_s}, // servers look at its form
            {u"tcUrl"_s, address.text()},
            {u"fpad"_s, false},
            {u"capabilities"_s, 239},
            {u"audioCodecs"_s, 0x0fff},
            {u"videoCodecs"_s, 0x00ff},
            {u"videoFunction"_s, 1},
            {u"objectEncoding"_s, int(Encoding::Amf3)}};
}

class ClientConnection final : public Connection, private Link::User
{
public:
    ClientConnection(Scheduler& scheduler, Connector connector, std::shared_ptr<Address> lastOpen)
        : m_scheduler(scheduler), m_connector(std::move(connector)), m_lastOpen(std::move(lastOpen))
    {}
    ~ClientConnection() override { end(); }

    void connect(const QStringList& addresses, const ValueList& arguments) override
    {
        end();
        m_way = {addresses.value(0), {}};
        m_ways = waysBy(addresses);
        m_arguments = arguments;
        m_race = std::make_unique<Race>(m_scheduler, m_connector, m_ways, *m_lastOpen);
        m_race->onLost = [this](const QString& reason) { linkLost(reason); };
        m_race->onWon = [this](const std::shared_ptr<Link>& link, const Way& way) { use(link, way); };
    }

    void doubt() override
    {
        if (!m_isConnected || m_race || m_verdict.active())
            return;
        // Whoever has moved into another network may find this way closed there, and others open.
        std::vector<Way> ways;
        std::copy_if(m_ways.begin(), m_ways.end(), std::back_inserter(ways),
                     [this](const Way& way) { return way.address.host == m_way.address.host; });
        m_race = std::make_unique<Race>(m_scheduler, m_connector, std::move(ways), m_way.address);
        m_race->onLost = [this](auto&) { m_race.reset(); };
        m_race->onWon = [this](const std::shared_ptr<Link>& link, const Way& way) {
            m_race.reset();
            *m_lastOpen = way.address;
            link->leave();
            m_verdict = m_scheduler.after(lastChance, [this, before = bytesReceived()] {
                if (bytesReceived() == before)
                    linkLost(u"The connection has died without a word."_s);
            });
        };
    }

    void close() override
    {
        const bool wasConnected = m_isConnected;
        end();
        if (wasConnected)
            report({Status::Closed, u"NetConnection.Connect.Closed"_s});
    }

    bool isConnected() const override { return m_isConnected; }
    QString address() const override { return m_way.name; }
    quint64 bytesReceived() const override { return m_link ? m_link->bytesReceived() : 0; }
    bool isReceiving() const override { return m_link && m_link->isReceiving(); }

    void call(const QString& method, const ValueList& arguments, Answer answer) override
    {
        if (m_isConnected)
            m_calls->call(method, arguments, std::move(answer));
    }
    std::unique_ptr<SharedObject> sharedObject(const QString& name, Content content) override
    {
        return m_isConnected ? m_objects->open(name, content) : RemoteObjects::openNothing(name);
    }
    std::unique_ptr<Stream> stream() override
    {
        return m_isConnected ? m_streams->open() : RemoteStreams::openNothing();
    }

private:
    void use(const std::shared_ptr<Link>& link, const Way& way)
    {
        m_race.reset();
        m_way = way;
        *m_lastOpen = way.address;
        m_link = link;
        m_link->serve(*this);
        m_calls = std::make_shared<Calls>(m_link);
        m_objects = std::make_shared<RemoteObjects>(m_scheduler, m_link);
        m_streams = std::make_shared<RemoteStreams>(m_link, m_calls);
        m_link->send(writeCommand({u"connect"_s, connectNumber, connectRecord(way.address), m_arguments},
                                  Encoding::Amf0));
    }

    void linkOpened() override {} // before it came here
    void linkReceived(const MessageView& message) override
    {
        if (message.type == Message::Command || message.type == Message::Command3) {
            if (const auto command = readCommand(message)) {
                if (m_isConnected)
                    take(*command, message.stream);
                else
                    takeEarly(*command, message);
            }
        } else if (message.type == Message::Object || message.type == Message::Object3)
            m_objects->take(message);
        else if (isMedia(message.type))
            m_streams->take(message);
    }

    void linkLost(const QString& reason) override
    {
        const bool wasConnected = m_isConnected, isAnswered = m_link != nullptr;
        end();
        if (wasConnected)
            report({Status::Closed, u"NetConnection.Connect.Closed"_s, reason});
        else
            report({Status::Failed, u"NetConnection.Connect.Failed"_s, reason, {}, isAnswered});
    }

    void takeEarly(const Command& command, const MessageView& message)
    {
        const bool isSuccess = command.name == "_result"_L1;
        if (command.number == connectNumber && (isSuccess || command.name == "_error"_L1)) {
            takeAnswer(isSuccess, command.arguments.empty() ? Record() : command.arguments[0].toRecord());
            return;
        }
        m_earlyBytes += message.payload.size();
        if (m_earlyBytes > mostEarlyBytes) {
            linkLost(u"The server says too much before it accepts."_s);
            return;
        }
        m_early.push_back({message.type, message.stream, message.timestamp, message.payload.toByteArray()});
    }

    void take(const Command& command, quint32 stream)
    {
        if (stream != 0 && command.name == "onStatus"_L1)
            m_streams->takeStatus(stream, command);
        else
            m_calls->take(command, onCall);
    }

    void takeAnswer(bool isSuccess, const Record& info)
    {
        const auto link = m_link;
        Status status{Status::Connected, info.text(u"code"), info.text(u"description"),
                      info.value(u"application")};
        if (!isSuccess) {
            end();
            status.kind = Status::Rejected;
            report(status);
            return;
        }
        m_isConnected = true;
        link->settle();
        link->encoding =
            info.integer(u"objectEncoding") == int(Encoding::Amf3) ? Encoding::Amf3 : Encoding::Amf0;
        link->announceSizes();
        const auto early = std::exchange(m_early, {});
        report(status);
        for (const Message& message : early) {
            if (!link->isOpen()) // and this object may be gone
                return;
            take(*readCommand(message), message.stream);
        }
    }

    void end()
    {
        m_isConnected = false;
        m_race.reset();
        m_verdict.cancel();
        m_early.clear();
        m_earlyBytes = 0;
        m_streams.reset();
        m_objects.reset();
        m_calls.reset();
        if (const auto link = std::exchange(m_link, nullptr))
            link->leave();
    }

    void report(const Status& status) const
    {
        if (const auto report = onStatus)
            report(status);
    }

    Scheduler& m_scheduler;
    Connector m_connector;
    std::shared_ptr<Address> m_lastOpen; // whichever connection found it
    std::vector<Way> m_ways;             // all that were asked for
    Way m_way;                           // the one that got through last
    ValueList m_arguments;
    bool m_isConnected = false;
    std::vector<Message> m_early; // calls that overtook the server's answer
    qsizetype m_earlyBytes = 0;
    std::shared_ptr<Link> m_link;
    std::shared_ptr<Calls> m_calls;
    std::shared_ptr<RemoteObjects> m_objects;
    std::shared_ptr<RemoteStreams> m_streams;
    std::unique_ptr<Race> m_race; // on the way to the server, or to learn whether it is still there
    Timer m_verdict;
};

} // namespace

std::unique_ptr<Connection> makeConnection(Scheduler& scheduler, const Connector& connector)
{
    return connectionMaker(scheduler, connector)();
}

ConnectionMaker connectionMaker(Scheduler& scheduler, const Connector& connector)
{
    return [&scheduler, connector, lastOpen = std::make_shared<Address>()] {
        return std::make_unique<ClientConnection>(scheduler, connector, lastOpen);
    };
}

} // namespace rtmp
