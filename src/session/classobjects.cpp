#include "session/classobjects.h"

#include "session/receiverlatencyinfo.h"
#include "session/vcstatus.h"
#include "shell/globalinfo.h"
#include "shell/vclogger.h"

using namespace Qt::StringLiterals;

namespace {
constexpr auto longestWithoutLog = 30s; // where there is no board
}

ClassObjects::ClassObjects(const LayerContext& context, VCstatus& status, const Bandwidth& bandwidth)
    : pollSharing(context), onlineRecord(context), m_context(context), m_status(status),
      m_bandwidth(bandwidth)
{
    m_context.logger.expectLog();
    m_logIsDue = m_context.platform.scheduler.after(longestWithoutLog, [this] { openLog(); });
}

ClassObjects::~ClassObjects()
{
    m_status.removeVCStatusSO();
    m_context.logger.closeLog();
}

// Whoever opens it gets all that the class has logged so far. What people wait for has to come before that.
void ClassObjects::openLog()
{
    if (std::exchange(m_isLogOpen, true))
        return;
    auto* const connection = m_context.main();
    if (connection && !m_context.info.getTxtLogs())
        m_context.logger.openLog(
            connection->sharedObject(u"rec_"_s + m_context.info.SessionID, rtmp::Content::Unread));
}

void ClassObjects::open(const Record& ownUser, const Record& addresses)
{
    if (!m_context.info.IsSessionOn)
        openLog(); // nobody waits for a board, and a short visit is told as well
    m_status.connectToFso();
    if (m_context.info.UserType() == "a"_L1)
        pollSharing.createPollSharedObject();
    onlineRecord.start(ownUser, addresses, [this] {
        rcvrLatInfo = std::make_unique<ReceiverLatencyInfo>(m_context, m_bandwidth);
    });
}
