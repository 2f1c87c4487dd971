#pragma once

#include "classroom/containerevents.h"
#include "session/fmsconnection.h"

class ControlsLayer;
class SControlsLayer;

// The two connections of a class and whether they count: the class opens only when both are confirmed.
class ClassroomConnections : public EventTarget
{
public:
    struct Route
    {
        QString streaming; // the assigned streaming server
        QString domain;    // of the streaming service
        bool byDomain = false;
    };

    ClassroomConnections(const SessionServices& services, ControlsLayer& controls, SControlsLayer& streaming);
    ~ClassroomConnections() override;

    void open(const Record& session, const Route& route);
    void sFmsFailover(); // the domain brought no streaming server: take the assigned one
    void tryReconnectFMS();
    void close();

    enum Status { NotConfirmed, Confirmed, Gone };
    Status fmsConcStatus() const { return m_main; }
    Status sFmsConcStatus() const { return m_streaming; }
    bool isFmsConnected() const { return m_main == Confirmed; }
    bool areBothUp() const { return m_main == Confirmed && m_streaming == Confirmed; }
    bool isPakUser() const { return m_isPakUser; }
    bool isRoutedByDomain() const { return m_route.byDomain; }
    bool isRoute53Failed = false; // set by the loading gate until it passes

private:
    void describeUser(const Record& session);
    void createSFMSConnection(const QString& address);
    void hearMain(const NetConnectionInfo& attempt);
    void hearStreaming(const NetConnectionInfo& attempt);
    void connectedSuccessfully();
    void lost();
    void refused(const QString& code);
    void redirected();
    void confirmed();
    void showNotice();
    bool isOver() const; // an alert says so, and leads out of the class

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    SControlsLayer& m_streamingControls;
    std::unique_ptr<FMSConnection> m_fms;
    std::shared_ptr<SFMSConnection> m_sfms;
    Route m_route;
    Status m_main = NotConfirmed;
    Status m_streaming = NotConfirmed;
    bool m_isMainSilent = false, m_isStreamingSilent = false; // the line may be dead
    bool m_firstEntry = true;                                 // until the first loss
    bool m_isPakUser = false;
    Lifetime m_life;
};
