#include "classroom/loadinggate.h"

#include "session/controlslayer.h"
#include "session/usagelog.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

void LoadingGate::start()
{
    m_tick = m_services.platform.scheduler.every(500ms, [this] { loadComponents(); });
}

void LoadingGate::loadComponents()
{
    if (m_connections.fmsConcStatus() != ClassroomConnections::Confirmed)
        return;
    if (m_connections.sFmsConcStatus() != ClassroomConnections::Confirmed) {
        countToFailover();
        return;
    }
    stop();
    m_ticks = 0;
    if (std::exchange(m_connections.isRoute53Failed, false)) {
        const GlobalInfo& info = m_services.info;
        m_controls.writeLogs(usageLine(1313, {info.getSPoolName(), info.SessionID, info.SFMSIP}).chopped(1),
                             true);
    }
    onPassed();
}

// Only once: from then on the connection looks for a port that is open, and a new one would begin again.
void LoadingGate::countToFailover()
{
    if (!m_connections.isRoutedByDomain() || m_connections.isRoute53Failed ||
        !(++m_ticks >= m_ticksToFailover))
        return;
    m_connections.isRoute53Failed = true;
    m_connections.sFmsFailover();
}
