#pragma once

#include "classroom/classroompanels.h"

class MsgStrip;

// Who has a hand up: the user himself, and the others for a presenter, who sees them and lowers them.
class RaisedHands
{
public:
    RaisedHands(const SessionServices& services, ControlsLayer& controls, ClassroomPanels& panels,
                MsgStrip& strip, const EventTarget& container);

    void raiseOwn(); // which locks it for a while
    void unlock();
    bool isOwnUp() const { return m_isOwnUp; } // until a presenter has seen it
    bool isLocked() const { return m_again.active(); }
    QString count() const; // for presenters; empty: none

private:
    void follow(const QString& attendeeId, bool raised);

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    ClassroomPanels& m_panels;
    const EventTarget& m_container;
    bool m_isOwnUp = false;
    Timer m_again;
    Lifetime m_life;
};
