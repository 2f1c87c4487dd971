#include "session/classobjects.h"

#include "session/receiverlatencyinfo.h"
#include "session/vcstatus.h"
#include "shell/globalinfo.h"
#include "shell/vclogger.h"

using namespace Qt::StringLiterals;

ClassObjects::ClassObjects(const LayerContext& context, VCstatus& status, const Bandwidth& bandwidth)
    : pollSharing(context), onlineRecord(context), m_context(context), m_status(status),
      m_bandwidth(bandwidth)
{
    auto* connection = m_context.main();
    if (connection && !m_context.info.getTxtLogs())
        m_context.logger.errorSharedObjects = connection->sharedObject(u"rec_"_s + m_context.info.SessionID);
}

ClassObjects::~ClassObjects()
{
    m_status.removeVCStatusSO();
    m_context.logger.errorSharedObjects.reset();
}

void ClassObjects::open(const Record& ownUser, const Record& addresses)
{
    m_status.connectToFso();
    if (m_context.info.UserType() == "a"_L1)
        pollSharing.createPollSharedObject();
    onlineRecord.start(ownUser, addresses, [this] {
        rcvrLatInfo = std::make_unique<ReceiverLatencyInfo>(m_context, m_bandwidth);
    });
}
