#pragma once

#include "classroom/classroompanels.h"

// Connects the windows to the shared objects of the class, once for each join: the presenter's own ones at
// once, everybody's when the class is on.
class ClassroomWiring
{
public:
    ClassroomWiring(const SessionServices& services, ControlsLayer& controls, ClassroomPanels& panels,
                    const EventTarget& container)
        : m_services(services), m_controls(controls), m_panels(panels), m_container(container)
    {}

    void joined() { m_first = m_second = false; }
    void connectComponentsToFso();
    void connectComponents2FsoPostLogin();
    void listenAllStreams();

private:
    void tellAspect();
    void aVUpdateForUser();

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    ClassroomPanels& m_panels;
    const EventTarget& m_container;
    bool m_first = false;
    bool m_second = false;
};

// The control record with who gets what, ready to be sent. The record itself is changed.
Record getUpdatedAVInfoObj(Record record, const QString& controlType, int userId);
