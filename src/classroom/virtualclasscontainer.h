#pragma once

#include "classroom/classroomconnections.h"
#include "classroom/classroomwiring.h"
#include "classroom/windowlayout.h"
#include "shell/notices/msgstrip.h"

class Application;

// The classroom itself: its windows, their connections to the class, and what they tell each other.
class VirtualClassContainer : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the live class makes it")
    Q_PROPERTY(LiteWindowBox* wbContainer READ wbContainer CONSTANT)
    Q_PROPERTY(LiteWindowBox* videoContainer READ videoContainer CONSTANT)
    Q_PROPERTY(LiteWindowBox* chatContainer READ chatContainer CONSTANT)
    Q_PROPERTY(LiteWindowBox* attendeeListContainer READ attendeeListContainer CONSTANT)
    Q_PROPERTY(QObject* whiteboard READ whiteboard CONSTANT)
    Q_PROPERTY(QObject* video READ video CONSTANT)
    Q_PROPERTY(QObject* chat READ chat CONSTANT)
    Q_PROPERTY(QObject* attendees READ attendees CONSTANT)
    Q_PROPERTY(QUrl whiteboardView READ whiteboardView CONSTANT)
    Q_PROPERTY(QUrl toolbarView READ toolbarView CONSTANT)
    Q_PROPERTY(QUrl videoView READ videoView CONSTANT)
    Q_PROPERTY(QUrl chatView READ chatView CONSTANT)
    Q_PROPERTY(QUrl attendeesView READ attendeesView CONSTANT)
    Q_PROPERTY(WindowLayout* layout READ layoutPointer CONSTANT)
    Q_PROPERTY(MsgStrip* strip READ strip CONSTANT)
    Q_PROPERTY(bool enabled READ isEnabled NOTIFY enabledChanged)
public:
    VirtualClassContainer(const SessionServices& services, Application& application, ControlsLayer& controls,
                          SControlsLayer& streaming, const ClassroomWindows& windows);

    void open(const Record& session, const ClassroomConnections::Route& route);
    void disconnectFromFms(); // the class is left

    ClassroomPanels panels;
    MsgStrip msgObj;
    WindowLayout layout;
    ClassroomConnections connections;
    ClassroomWiring wiring;

    void blockedByPresenter();
    void unblockedByPresenter();
    bool isEnabled() const { return m_enabled; }

signals:
    void enabledChanged();

private:
    void hearVideo();
    void hearPublisher();
    void hearRaisedHands();
    void showRaisedHand(const QString& attendeeId, bool raised);
    void mainConnectionLost();
    void writtingPermissionChanged();
    void publishedSuccessfully();
    void noAccessOnVideo();
    void setEnabled(bool enabled);

    LiteWindowBox* wbContainer() { return &panels.wbContainer; }
    LiteWindowBox* videoContainer() { return &panels.videoContainer; }
    LiteWindowBox* chatContainer() { return &panels.chatContainer; }
    LiteWindowBox* attendeeListContainer() { return &panels.attendeeListContainer; }
    QObject* whiteboard() const { return panels.whiteboard->object(); }
    QObject* video() const { return panels.video->object(); }
    QObject* chat() const { return panels.chat->object(); }
    QObject* attendees() const { return panels.attendees->object(); }
    QUrl whiteboardView() const { return panels.whiteboard->view(); }
    QUrl toolbarView() const { return panels.whiteboard->toolbarView(); }
    QUrl videoView() const { return panels.video->view(); }
    QUrl chatView() const { return panels.chat->view(); }
    QUrl attendeesView() const { return panels.attendees->view(); }
    WindowLayout* layoutPointer() { return &layout; }
    MsgStrip* strip() { return &msgObj; }

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    bool m_enabled = true;
    Timer m_streamsAgain;
};
