#include "session/fmsconnection.h"

#include "session/servercalls.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

namespace {

constexpr auto retryPause = 3000ms; // before every retry and every reconnect
constexpr int startAllowance = 4;
constexpr int firstServerOnly = 2; // attempts, since a server that has just been lost is often back at once

} // namespace

MediaConnection::MediaConnection(const SessionServices& services, const ServerCalls& client)
    : m_services(services), m_link(services.platform.connections()), m_allowance(startAllowance)
{
    m_link->onCall = [&client](const QString& method, const ValueList& arguments) {
        return client.call(method, arguments);
    };
}

MediaConnection::~MediaConnection() = default;

void MediaConnection::createNetConnection(const QString& address)
{
    m_address = m_lastGood = address;
    attempt();
}

void MediaConnection::closeNetConnection()
{
    m_closeRequested = true;
    m_step.cancel();
    m_link->close();
}

void MediaConnection::tryReconnectHandler()
{
    if (connected())
        return;
    m_allowance += 2;
    m_failedAttempts = 0;
    m_needsUser = false;
    attemptNext();
}

void MediaConnection::addAttempts(const QString& address)
{
    const bool encrypted = m_services.info.getRTMPE() && m_services.platform.device.osCode() == "android"_L1;
    const QStringList protocols =
        encrypted ? QStringList{u"rtmpe"_s, u"rtmpte"_s} : QStringList{u"rtmp"_s, u"rtmpt"_s};
    const QString setPorts = m_services.platform.settings.text(u"mediaPorts"_s);
    const QStringList ports = (setPorts.isEmpty() ? u"1935,80,443"_s : setPorts).split(u',');

    for (const auto& protocol : protocols) {
        for (const auto& port : ports) {
            NetConnectionInfo info{port, m_pool, m_session, protocol, address};
            info.tunnel = protocol == "rtmpt"_L1;
            info.appInstanceName = u"%1://%2:%3/%4/%5"_s.arg(protocol, address.trimmed(), port.trimmed(),
                                                             m_pool.trimmed(), m_session.trimmed());
            m_attempts.push_back(std::make_shared<NetConnectionInfo>(info));
        }
    }
}

// Where it has worked last comes first, unless that has just answered in vain: another server may answer as
// well, and not know the class.
void MediaConnection::attempt()
{
    const auto arguments = connectArguments();
    if (!arguments)
        return;
    QStringList servers{m_lastGood};
    const QString other = m_lastGood == m_address ? secondServer() : m_address;
    if (m_retries >= firstServerOnly && !other.isEmpty() && other != m_lastGood)
        servers.insert(m_isRefusedThere ? 0 : 1, other);
    m_attempts.clear();
    for (const QString& server : servers)
        addAttempts(server);
    QStringList addresses;
    for (const auto& entry : m_attempts)
        addresses.append(entry->appInstanceName);

    stopListening();
    m_link->close(); // ends an attempt that still runs
    m_link->onStatus = [this](const rtmp::Status& status) { hear(status); };
    m_closeRequested = false;
    m_link->connect(addresses, *arguments);
}

void MediaConnection::attemptNext()
{
    m_step.cancel();
    ++m_retries;
    attempt();
}

void MediaConnection::hear(const rtmp::Status& status)
{
    switch (status.kind) {
    case rtmp::Status::Connected:
        return hearSuccess();
    case rtmp::Status::Closed:
        return hearClose();
    case rtmp::Status::Rejected:
        return hearRefusal(status.application);
    case rtmp::Status::Failed:
        return hearFailure(status.isAnswered);
    }
}

void MediaConnection::hearSuccess()
{
    m_step.cancel();
    m_failedAttempts = 0;
    m_retries = 0;
    m_allowance = startAllowance;
    m_connectedOnce = true;
    m_closeRequested = m_needsUser = false;
    if (const auto entry = current())
        m_lastGood = entry->address;
    succeeded();
    tell(u"success"_s);
}

void MediaConnection::hearClose()
{
    m_step.cancel();
    // The other connection reports its own drop meanwhile, and whoever hears that may let this one go.
    const auto life = m_life.watch();
    closeTwin();
    if (life.expired())
        return;
    if (m_closeRequested) {
        stopListening();
        return;
    }
    if (!m_connectedOnce)
        return;
    m_needsUser = false;
    m_step = m_services.platform.scheduler.after(retryPause, [this] { attempt(); });
    tell(u"reconnect"_s);
}

void MediaConnection::hearRefusal(const Value& application)
{
    const auto entry = current();
    if (!entry)
        return;
    const auto code = application.toRecord().value(u"type");
    // Another server than the class's own may not know it.
    if (entry->address != m_lastGood && (m_connectedOnce || code.isNothing())) {
        hearFailure(true);
        return;
    }
    m_step.cancel();
    m_closeRequested = false;
    if (!code.isNothing())
        entry->errorCode = code.toText();
    m_needsUser = true;
    tell(u"reject"_s);
}

void MediaConnection::hearFailure(bool isAnswered)
{
    const auto entry = current();
    m_isRefusedThere = isAnswered && entry && entry->address == m_lastGood;
    m_closeRequested = false;
    m_step = m_services.platform.scheduler.after(retryPause, [this] { attemptNext(); });
    if (m_failedAttempts < m_allowance) {
        ++m_failedAttempts;
    } else if (m_connectedOnce) {
        m_needsUser = true;
        if (onNeedsUser)
            onNeedsUser();
    }
}

std::shared_ptr<NetConnectionInfo> MediaConnection::current() const
{
    const auto found = std::find_if(m_attempts.begin(), m_attempts.end(), [this](const auto& entry) {
        return entry->appInstanceName == m_link->address();
    });
    return found == m_attempts.end() ? nullptr : *found;
}

void MediaConnection::tell(const QString& type)
{
    if (const auto entry = current()) {
        entry->type = type;
        raise(FMSConnectionEvent{entry});
    }
}

void MediaConnection::stopListening() { m_link->onStatus = {}; }

void MediaConnection::closeIfConnected(rtmp::Connection* connection)
{
    if (connection && connection->isConnected())
        connection->close();
}

void FMSConnection::removeFMSObjects()
{
    stopRetries();
    forgetAttempts();
    stopListening();
}

std::optional<ValueList> FMSConnection::connectArguments()
{
    Record& record = m_services.user.userInformationObj;
    if (record.isEmpty())
        return {};
    record.set(u"streamSer", "0");
    return ValueList{record};
}

void FMSConnection::closeTwin() { closeIfConnected(m_services.info.SFMSConnection); }
QString FMSConnection::secondServer() const { return m_services.info.D2FMSIP; }

void SFMSConnection::removeListener()
{
    stopListening();
    closeNetConnection();
}

void SFMSConnection::closeConncOnNewConnection()
{
    m_isRedirect = true;
    closeNetConnection();
}

std::optional<ValueList> SFMSConnection::connectArguments()
{
    const Record& record = m_services.user.userInformationObj;
    if (record.isEmpty())
        return {};
    return ValueList{Record{{u"OS"_s, record.value(u"OS")},
                            {u"ip"_s, record.value(u"ip")},
                            {u"poolName"_s, record.value(u"poolName")},
                            {u"sessionID"_s, record.value(u"sessionID")},
                            {u"streamSer"_s, "1"}}};
}

void SFMSConnection::closeTwin()
{
    if (!std::exchange(m_isRedirect, false))
        closeIfConnected(m_services.info.FMSConnection);
}
