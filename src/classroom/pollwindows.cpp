#include "classroom/pollwindows.h"

#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

PollWindows::PollWindows(const SessionServices& services, ControlsLayer& controls, ClassroomPanels& panels)
    : m_services(services), m_controls(controls), m_panels(panels)
{
    controls.on<session::OpenPoll>(m_life, [this](const session::OpenPoll& event) { openPoll(event.poll); });
    controls.on<session::PollResultSharedWithAtt>(m_life, [this] { pollResultSharedWithAtt(); });
    controls.on<session::EnablePollBtn>(m_life, [this] { RemovePollComponent(); });
    panels.pollingObj->on<PollClosed>(m_life, [this] { pollClosed(); });
    panels.pollingObj->on<RemovePollResultFromAtt>(m_life, [this] { removePollResultFromAtt(); });
    panels.pollingObj->on<ClosePollResultForAttendee>(m_life, [this] {
        m_pollRsltTimeOut.cancel();
        m_panels.pollingObj.hideWindowBox(); // and stays hidden until the sharing ends
    });
}

void PollWindows::show(Showing what)
{
    if (m_showing != Nothing)
        m_panels.pollingObj->close();
    if (m_showing == Results && what != Results)
        m_controls.createPollSharedObject(); // nobody else hears now of the next sharing, or of its end
    m_showing = what;
    m_panels.pollingObj.setShown(what != Nothing);
}

void PollWindows::openPoll(const Record& poll)
{
    show(Question);
    m_panels.pollingObj->openPollHandler(poll);
}

void PollWindows::pollResultSharedWithAtt()
{
    if (m_showing != Nothing || !m_services.info.IsSessionOn)
        return;
    m_controls.nullifyPollSharedObject(); // further changes are for the window
    m_pollRsltTimeOut = m_services.platform.scheduler.after(1000ms, [this] { openResults(); });
}

void PollWindows::openResults()
{
    GlobalInfo& info = m_services.info;
    if (!info.FMSConnection || !info.FMSConnection->isConnected())
        return;
    show(Results);
    info.AccountNo = info.GetDataObj().text(u"accountNo");
    m_panels.pollingObj->readValuesFromFSO();
}

void PollWindows::pollClosed()
{
    if (m_showing == Nothing)
        return;
    show(Nothing);
    if (!m_controls.isPollResultPublishedToAtt)
        return;
    m_controls.nullifyPollSharedObject();
    m_pollRsltTimeOut = m_services.platform.scheduler.after(700ms, [this] { openResults(); });
}

void PollWindows::removePollResultFromAtt()
{
    m_controls.createPollSharedObject(); // so that a later sharing is heard
    if (m_showing == Results)
        RemovePollComponent();
}

void PollWindows::RemovePollComponent()
{
    if (m_showing == Nothing)
        return;
    m_pollRsltTimeOut.cancel();
    show(Nothing);
}

void PollWindows::removePollEventListeners()
{
    m_controls.off(m_life);
    RemovePollComponent();
    m_pollRsltTimeOut.cancel();
    m_controls.isPollResultPublishedToAtt = false;
}
