#include "classroom/pollwindows.h"

#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

PollWindows::PollWindows(const SessionServices& services, ControlsLayer& controls, ClassroomPanels& panels)
    : m_services(services), m_controls(controls), m_panels(panels)
{
    controls.on<session::OpenPoll>(m_life, [this](const session::OpenPoll& event) { openPoll(event.poll); });
    controls.on<session::PollResultSharedWithAtt>(
        m_life,
        [this](const session::PollResultSharedWithAtt& event) { pollResultSharedWithAtt(event.isNew); });
    controls.on<session::EnablePollBtn>(m_life, [this] { RemovePollComponent(); });
    panels.pollingObj->on<PollClosed>(m_life, [this] { pollClosed(); });
    panels.pollingObj->on<RemovePollResultFromAtt>(m_life, [this] { removePollResultFromAtt(); });
    panels.pollingObj->on<ClosePollResultForAttendee>(m_life, [this] {
        m_isPutAway = true;
        m_panels.pollingObj.hideWindowBox(); // and stays hidden until the sharing ends
    });
}

void PollWindows::show(Showing what)
{
    m_pollRsltTimeOut.cancel();
    if (m_showing == Question || m_showing == Results)
        m_panels.pollingObj->close();
    if (m_showing == Results && what != Results)
        m_controls.createPollSharedObject(); // nobody else hears now of the next sharing, or of its end
    m_showing = what;
    m_panels.pollingObj.setShown(what == Question || what == Results);
}

void PollWindows::openPoll(const Record& poll)
{
    m_isPutAway = false;
    show(Question);
    m_panels.pollingObj->openPollHandler(poll);
}

// Also told of each vote while the results are shared.
void PollWindows::pollResultSharedWithAtt(bool isNew)
{
    m_isPutAway = m_isPutAway && !isNew;
    if (m_showing == Nothing && !m_isPutAway && m_services.info.IsSessionOn)
        awaitResults(1000ms);
}

void PollWindows::awaitResults(Scheduler::Duration delay)
{
    show(ResultsDue);
    m_pollRsltTimeOut = m_services.platform.scheduler.after(delay, [this] { openResults(); });
}

void PollWindows::openResults()
{
    const GlobalInfo& info = m_services.info;
    const bool isConnected = info.FMSConnection && info.FMSConnection->isConnected();
    if (!isConnected || !m_controls.isPollResultPublishedToAtt) {
        show(Nothing);
        return;
    }
    show(Results);
    m_controls.nullifyPollSharedObject(); // further changes are for the window
    m_panels.pollingObj->readValuesFromFSO();
}

void PollWindows::pollClosed()
{
    if (m_showing == Nothing)
        return;
    show(Nothing);
    if (m_controls.isPollResultPublishedToAtt)
        awaitResults(700ms);
}

void PollWindows::removePollResultFromAtt()
{
    m_isPutAway = false;
    m_controls.createPollSharedObject(); // so that a later sharing is heard
    if (m_showing == Results)
        RemovePollComponent();
}

void PollWindows::RemovePollComponent()
{
    if (m_showing != Nothing)
        show(Nothing);
}

void PollWindows::removePollEventListeners()
{
    m_controls.off(m_life);
    RemovePollComponent();
    m_controls.isPollResultPublishedToAtt = false;
}
