#pragma once

#include "classroom/classbeginning.h"
#include "classroom/classlibrary.h"
#include "classroom/connectionquality.h"
#include "classroom/inclassnotices.h"
#include "classroom/loadinggate.h"
#include "session/timercontainer.h"

// A class as its user is in it: the layers, the windows and the tools beside them. Every join opens it anew,
// as soon as both connections are there. It is freed as a whole, after the event that ends it.
class ClassSession : public QObject
{
    Q_OBJECT
public:
    ClassSession(const SessionServices& services, Application& application, const ClassroomWindows& windows,
                 const Record& session, double ticksToFailover);

    void resize(const QSizeF& screen);
    void leave();

    const SessionServices services;
    ControlsLayer& controls;
    SControlsLayer& streaming;
    VirtualClassContainer container;
    TimerContainer clock;
    SettingsPopUpMediator extendTime;
    ControlBar bar;
    InClassNotices notices;
    ConnectionQuality quality;
    ClassLibrary library;

signals:
    void loaded();              // both connections are there
    void shown(bool isWaiting); // until the class begins

private:
    void joined();
    void loadCompleteVC();
    void showVCComponents();
    void sessionStartsHandler();
    void silentDisconnectHandler();
    void closeCntrHandler();

    LoadingGate m_gate;
    ClassBeginning m_beginning;
    Scheduler::Duration m_joinedAt{0};
    Timer m_show;
};
