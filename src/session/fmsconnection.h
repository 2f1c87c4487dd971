#pragma once

#include "base/events.h"
#include "session/services.h"

class ServerCalls;

// One of the ways on which a connection is tried: a protocol and a port of a server.
struct NetConnectionInfo
{
    QString port;
    QString pool;
    QString session;
    QString protocol;
    QString address;
    bool tunnel = false;
    QString appInstanceName; // the whole address
    QString type;            // once reported: "success", "reconnect" or "reject"
    QString errorCode;       // of a refusal; null when the server gave none
};
using SNetConnectionInfo = NetConnectionInfo;

struct FMSConnectionEvent
{
    static constexpr auto name = "connectionStatus";
    std::shared_ptr<NetConnectionInfo> ncInfo;
};
using SFMSConnectionEvent = FMSConnectionEvent;

// A connection to a media server that tries again by itself, for as long as it takes: on the way into a class
// and after each drop. In each attempt all protocols and ports have their turn, shortly one after the other
// (rtmp/race). FMSConnection and SFMSConnection say in what the two of a class differ.
class MediaConnection : public EventTarget
{
public:
    MediaConnection(const SessionServices& services, const ServerCalls& client);
    ~MediaConnection() override;

    void setPoolName(const QString& pool) { m_pool = pool; }
    void setSessionName(const QString& session) { m_session = session; }
    void createNetConnection(const QString& address);
    void closeNetConnection();  // raises nothing and does not come back
    void tryReconnectHandler(); // at once

    // For remote calls, shared objects and streams. The session state names it once it is confirmed.
    rtmp::Connection& link() { return *m_link; }
    bool connected() const { return m_link->isConnected(); }

    // It has failed so often that the user may want to do something, or was refused.
    bool needsUser() const { return m_needsUser; }
    std::function<void()> onNeedsUser; // after each failure too many; a refusal is an event

protected:
    virtual std::optional<ValueList> connectArguments() = 0; // nothing: no attempt can be made now
    virtual void closeTwin() = 0;
    virtual QString secondServer() const { return {}; } // for when the first is lost; empty: none
    virtual void succeeded() {}

    void stopListening();
    void stopRetries() { m_step.cancel(); }
    void forgetAttempts() { m_attempts.clear(); }
    static void closeIfConnected(rtmp::Connection* connection);

    SessionServices m_services;

private:
    void addAttempts(const QString& address);
    void attempt();
    void attemptNext();
    void hear(const rtmp::Status& status);
    void hearSuccess();
    void hearClose();
    void hearRefusal(const Value& application);
    void hearFailure(bool isAnswered);
    std::shared_ptr<NetConnectionInfo> current() const; // the one that got through last, or none
    void tell(const QString& type);

    std::unique_ptr<rtmp::Connection> m_link;
    QString m_pool;
    QString m_session;
    QString m_address;  // of the server that was asked for
    QString m_lastGood; // of the one that worked last, at first the same
    std::vector<std::shared_ptr<NetConnectionInfo>> m_attempts;
    int m_failedAttempts = 0;      // counted against the allowance
    int m_allowance;               // failures before the user is asked; grows with every "Try again"
    int m_retries = 0;             // since the start or the last success
    bool m_isRefusedThere = false; // the server that worked last answers, and doesn't let in
    bool m_connectedOnce = false;
    bool m_needsUser = false;
    bool m_closeRequested = false;
    Timer m_step; // the next attempt
    Lifetime m_life;
};

// The main connection: remote calls of the control layer and the shared objects of the class. From its second
// retry on it also tries the second server.
class FMSConnection final : public MediaConnection
{
public:
    using MediaConnection::MediaConnection;
    void removeFMSObjects(); // before the last close: nothing is reported any more

private:
    std::optional<ValueList> connectArguments() override;
    void closeTwin() override;
    QString secondServer() const override;
};

// The streaming connection: cameras, voices, the upload test and the latency reports.
class SFMSConnection final : public MediaConnection
{
public:
    using MediaConnection::MediaConnection;
    void removeListener();            // closes and reports nothing any more
    void closeConncOnNewConnection(); // makes way for another streaming server; the main connection stays

private:
    std::optional<ValueList> connectArguments() override;
    void closeTwin() override;
    void succeeded() override { m_isRedirect = false; }

    bool m_isRedirect = false;
};
