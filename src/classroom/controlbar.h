#pragma once

#include "classroom/ownswitches.h"
#include "classroom/settingspopupmediator.h"
#include "classroom/virtualclasscontainer.h"

// The tools beside the classroom: the user's own microphone and camera, raised hands, attendees, messages,
// time and more. It follows what the class tells about this user's rights.
class ControlBar : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the live class makes it")
    Q_PROPERTY(BarControl audio MEMBER togBttnAudio NOTIFY changed)
    Q_PROPERTY(BarControl video MEMBER togBttnVideo NOTIFY changed)
    Q_PROPERTY(BarControl raiseHand READ cbRaisehandTopBarBtn NOTIFY changed)
    Q_PROPERTY(BarControl mediaPlayer MEMBER iconMP NOTIFY changed)
    Q_PROPERTY(BarControl boardActivity READ wbIconMsg NOTIFY changed)
    Q_PROPERTY(BarControl messages READ imgMsgCount NOTIFY changed)
    Q_PROPERTY(QString messageCount READ lblMsgCnt NOTIFY changed)
    Q_PROPERTY(QString raisedHands READ numRaiseHands NOTIFY changed)
    Q_PROPERTY(bool attendeesShown READ areAttendeesShown NOTIFY changed)
    Q_PROPERTY(bool timeEnabled READ isTimeEnabled NOTIFY changed)
    Q_PROPERTY(bool smallTimerShown READ isTimerShown NOTIFY changed)
    Q_PROPERTY(bool echoAdviceShown READ isEchoAdviceShown NOTIFY changed)
    Q_PROPERTY(bool userControlsEnabled MEMBER vGrpUserControls NOTIFY changed)
    Q_PROPERTY(bool connected READ isConnected NOTIFY changed)
public:
    ControlBar(const SessionServices& services, ControlsLayer& controls, VirtualClassContainer& container,
               SettingsPopUpMediator& extendTime);

    // Taps.
    Q_INVOKABLE void tapAudio();
    Q_INVOKABLE void tapVideo();
    Q_INVOKABLE void tapRaiseHand();
    Q_INVOKABLE void tapAttendees();
    Q_INVOKABLE void tapMessages();
    Q_INVOKABLE void tapBoardActivity();
    Q_INVOKABLE void tapSessionTime();
    Q_INVOKABLE void tapMediaPlayer();
    Q_INVOKABLE void okEchoAdvice();
    bool leaveMaximizedWindow(); // by the system's back key; false when no window is maximized

    void showUserCtrlInfo(const QString& textKey, Scheduler::Duration time);
    void removeMsgStrip() { m_strip.hideInformativeMsg(); }
    void closeInfoMsgs();
    void connectionLost();
    Q_INVOKABLE void closeAttListComp();
    void showTimerFor(Scheduler::Duration time);
    void openEchoHeadSetMsg();
    void takeFirstState();   // of the toggles, when this user is connected to the class
    void takeControlsAway(); // while the presenter blocks this user
    void giveControlsBack();

    BarControl cbRaisehandTopBarBtn() const { return scene().raiseHand; }
    bool isConnected() const { return m_connections.isFmsConnected(); }

    BarControl togBttnAudio, togBttnVideo, iconMP;
    bool vGrpUserControls = true;
    bool isVCCompsLoaded = false; // changes of control are not shown while this holds

signals:
    void changed();
    void screenShareStarted();

private:
    enum EchoAdvice { Due, Open, Read }; // due again once the notices are cleared

    void updateIconsControl(const ControlRecord& control, const QString& controlType);
    void showSwitches(const ControlRecord& control);
    bool hasDevices();
    void openEchoAdvice();
    void setEchoAdvice(EchoAdvice advice);
    void scrnShLaunched_closeCompHandler();
    void hideTimer();

    SceneView scene() const; // what shows now
    BarControl wbIconMsg() const { return scene().boardActivity; }
    BarControl imgMsgCount() const { return scene().messages; }
    QString lblMsgCnt() const;
    QString numRaiseHands() const { return m_hands.count(); }
    bool areAttendeesShown() const { return m_panels.attendeeListContainer.isShown(); }
    bool isTimeEnabled() const { return isConnected() && !scene().waiting; } // which tells the time, too
    bool isTimerShown() const { return m_timerShown && !scene().waiting; }
    bool isEchoAdviceShown() const { return m_echoAdvice == Open; }

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    ClassroomPanels& m_panels;
    WindowLayout& m_layout;
    RaisedHands& m_hands;
    const ClassroomConnections& m_connections;
    SettingsPopUpMediator& m_extendTime;
    MsgStrip& m_strip;
    EchoAdvice m_echoAdvice = Due;
    bool m_timerShown = false;
    Timer m_hideTimer;
};
