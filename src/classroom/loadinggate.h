#pragma once

#include "classroom/classroomconnections.h"

// Holds a class back until both connections count. Every join runs it anew.
class LoadingGate
{
public:
    LoadingGate(const SessionServices& services, ControlsLayer& controls, ClassroomConnections& connections,
                double ticksToFailover)
        : m_services(services), m_controls(controls), m_connections(connections),
          m_ticksToFailover(ticksToFailover)
    {}

    void start();
    void stop() { m_tick.cancel(); }
    std::function<void()> onPassed;

private:
    void loadComponents();
    void countToFailover();

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    ClassroomConnections& m_connections;
    const double m_ticksToFailover; // while routing by domain; not a number: never
    double m_ticks = 0;
    Timer m_tick;
};
