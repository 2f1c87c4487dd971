/*
 * Holds the parts of a live classroom as direct members and gives QML pointers to them.
 * VirtualClassView listens on the connections first and then calls open() with the route it has
 * worked out. The layout arranges the panels, and whether QML sees the classroom as enabled
 * follows from the connections alone.
 */
#pragma once

#include "classroom/classroomconnections.h"
#include "classroom/classroomwiring.h"
#include "classroom/ownstream.h"
#include "classroom/pollwindows.h"
#include "classroom/raisedhands.h"
#include "classroom/windowlayout.h"
#include "shell/notices/msgstrip.h"

class Application;

// The classroom itself: its windows, their connections to the class, and what they tell each other.
class VirtualClassContainer : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the live class makes it")
    Q_PROPERTY(QObjectList windows READ windows CONSTANT) // ClassroomPanels, from the lowest up
    Q_PROPERTY(QObjectList popUps READ popUps CONSTANT)   // those that everything else waits for
    Q_PROPERTY(ClassroomPanel* wbContainer READ wbContainer CONSTANT)
    Q_PROPERTY(ClassroomPanel* attendeeList READ attendeeList CONSTANT)
    Q_PROPERTY(QUrl toolbarView READ toolbarView CONSTANT)
    Q_PROPERTY(WindowLayout* layout READ layoutPointer CONSTANT)
    Q_PROPERTY(MsgStrip* strip READ strip CONSTANT)
    Q_PROPERTY(bool enabled READ isEnabled NOTIFY enabledChanged)
public:
    VirtualClassContainer(const SessionServices& services, Application& application, ControlsLayer& controls,
                          SControlsLayer& streaming, const ClassroomWindows& windows);

    void open(const Record& session, const ClassroomConnections::Route& route);
    void connectionLost();
    void disconnectFromFms(); // the class is left

    // Members are built in this order and destroyed in reverse. The constructor of WindowLayout
    // already subscribes to panels and arranges them, so panels and msgObj have to stay above
    // layout.
    ClassroomPanels panels;
    MsgStrip msgObj;
    WindowLayout layout;
    PollWindows polls;
    RaisedHands hands;
    OwnStream stream;
    ClassroomConnections connections;
    ClassroomWiring wiring;

    void blockedByPresenter();
    void unblockedByPresenter();
    // Nothing is stored here, so enabledChanged has to follow each change of the connection, or
    // QML keeps the old value.
    bool isEnabled() const { return connections.isFmsConnected(); }

signals:
    void enabledChanged();

private:
    void hearVideo();
    void hearMediaPlayer();
    void writtingPermissionChanged();

    QObjectList windows() const { return panels.ofKind({ClassroomPanel::Docked, ClassroomPanel::Floating}); }
    QObjectList popUps() const { return panels.ofKind({ClassroomPanel::PopUp}); }
    ClassroomPanel* wbContainer() { return &panels.wbContainer; }
    ClassroomPanel* attendeeList() { return &panels.attendeeListContainer; }
    // The arrow reaches the content inside the panel; the dot used above gives its frame.
    QUrl toolbarView() const { return panels.wbContainer->toolbarView(); }
    WindowLayout* layoutPointer() { return &layout; }
    MsgStrip* strip() { return &msgObj; }

    // Only a reference is kept: the object passed to the constructor has to live as long as this
    // container.
    const SessionServices& m_services;
    ControlsLayer& m_controls;
    Timer m_streamsAgain;
};
