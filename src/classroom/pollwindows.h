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
    enum Showing { Nothing, Question, ResultsDue, Results };

    void openPoll(const Record& poll);
    void pollResultSharedWithAtt(bool isNew);
    void awaitResults(Scheduler::Duration delay);
    void openResults();
    void pollClosed();
    void removePollResultFromAtt();
    void show(Showing what);

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    ClassroomPanels& m_panels;
    Showing m_showing = Nothing;
    bool m_isPutAway = false; // the user has closed the results, and wants none before others are shared
    Timer m_pollRsltTimeOut;
    Lifetime m_life;
};
