#pragma once

#include "classroom/classroompanels.h"
#include "session/controlrecord.h"

// Knows whether the class is open here, and connects the windows to its shared objects, once for each join:
// the presenter's own ones at once, everybody's when the class is on.
class ClassroomWiring
{
public:
    ClassroomWiring(const SessionServices& services, ControlsLayer& controls, ClassroomPanels& panels,
                    const EventTarget& container)
        : m_services(services), m_controls(controls), m_panels(panels), m_container(container)
    {}

    void close() { m_reached = Closed; } // a connection is missing
    void open();                         // both connections are there
    bool isOpen() const { return m_reached != Closed; }
    void connectWhatIsDue();
    void listenAllStreams();

private:
    void connectComponentsToFso();
    void connectComponents2FsoPostLogin();
    void tellAspect();
    void aVUpdateForUser();

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    ClassroomPanels& m_panels;
    const EventTarget& m_container;
    enum { Closed, Open, OwnWindows, AllWindows } m_reached = Closed;
};

// The control record with who gets what, ready to be sent. The record itself is changed.
ControlRecord& getUpdatedAVInfoObj(ControlRecord& record, Medium medium, int userId);
