#pragma once

#include "classroom/classroompanels.h"

// Opens the poll window when the presenter asks the class, or shares what it answered. There is one at a
// time, and the class waits behind it.
class PollWindows
{
public:
    PollWindows(const SessionServices& services, ControlsLayer& controls, ClassroomPanels& panels);

    void RemovePollComponent(); // also when the connection is lost
    void removePollEventListeners();

private:
    enum Showing { Nothing, Question, Results };

    void openPoll(const Record& poll);
    void pollResultSharedWithAtt();
    void openResults();
    void pollClosed();
    void removePollResultFromAtt();
    void show(Showing what);

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    ClassroomPanels& m_panels;
    Showing m_showing = Nothing;
    Timer m_pollRsltTimeOut;
    Lifetime m_life;
};
