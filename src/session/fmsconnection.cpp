#include "session/fmsconnection.h"

#include "session/servercalls.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

namespace {

constexpr auto retryPause = 3000ms; // before every retry and every reconnect
constexpr int startAllowance = 4;
constexpr int firstEntryOnly = 6; // up to this allowance, for a connection that has worked once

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
    buildAttempts(address);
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
    m_hasGivenUp = false;
    attemptNext();
}

void MediaConnection::tryOnceMore()
{
    const bool wasRefused = m_failedAttempts < m_allowance;
    if (m_hasGivenUp && !wasRefused)
        attemptNext();
}

void MediaConnection::buildAttempts(const QString& address)
{
    const bool encrypted = m_services.info.getRTMPE() && m_services.platform.device.osCode() == "android"_L1;
    const QStringList protocols =
        encrypted ? QStringList{u"rtmpe"_s, u"rtmpte"_s} : QStringList{u"rtmp"_s, u"rtmpt"_s};
    const QString setPorts = m_services.platform.settings.text(u"mediaPorts"_s);
    const QStringList ports = (setPorts.isEmpty() ? u"1935,80,443"_s : setPorts).split(u',');

    m_attempts.clear();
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

void MediaConnection::attempt()
{
    const auto arguments = connectArguments();
    if (!arguments || m_current >= m_attempts.size())
        return;
    stopListening();
    m_link->close(); // ends an attempt that still runs
    m_link->onStatus = [this](const rtmp::Status& status) { hear(status); };
    m_closeRequested = false;
    m_link->connect(m_attempts[m_current]->appInstanceName, *arguments);
}

void MediaConnection::attemptNext()
{
    m_step.cancel();
    ++m_retries;
    chooseNextEntry();
    const QString second = m_retries > 1 ? secondServer() : QString();
    if (!second.isEmpty())
        buildAttempts(second);
    attempt();
}

void MediaConnection::chooseNextEntry()
{
    ++m_current;
    if (m_current >= m_attempts.size() || (m_connectedOnce && m_allowance <= firstEntryOnly))
        m_current = 0;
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
        return hearFailure();
    }
}

void MediaConnection::hearSuccess()
{
    m_step.cancel();
    m_failedAttempts = 0;
    m_retries = 0;
    m_allowance = startAllowance;
    m_connectedOnce = true;
    m_closeRequested = m_hasGivenUp = false;
    succeeded();
    const auto entry = m_attempts[std::exchange(m_current, 0)]; // a later reconnect begins with the first one
    entry->type = u"success"_s;
    raise(FMSConnectionEvent{entry});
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
    m_hasGivenUp = false;
    m_step = m_services.platform.scheduler.after(retryPause, [this] { attempt(); });
    tell(u"reconnect"_s);
}

void MediaConnection::hearRefusal(const Value& application)
{
    m_step.cancel();
    m_closeRequested = false;
    if (m_attempts.empty())
        return;
    const auto code = application.toRecord().value(u"type");
    if (!code.isNothing())
        m_attempts[m_current]->errorCode = code.toText();
    m_hasGivenUp = true;
    tell(u"reject"_s);
}

void MediaConnection::hearFailure()
{
    m_step.cancel();
    m_closeRequested = false;
    if (m_failedAttempts >= m_allowance && m_connectedOnce) {
        m_hasGivenUp = true;
        if (onGivenUp)
            onGivenUp();
        return;
    }
    m_failedAttempts = std::min(m_failedAttempts + 1, m_allowance);
    m_step = m_services.platform.scheduler.after(retryPause, [this] { attemptNext(); });
}

void MediaConnection::tell(const QString& type)
{
    if (m_attempts.empty())
        return;
    const auto entry = m_attempts[m_current];
    entry->type = type;
    raise(FMSConnectionEvent{entry});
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
