#include "session/receiverlatencyinfo.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "session/bandwidth.h"

using namespace Qt::StringLiterals;

ReceiverLatencyInfo::ReceiverLatencyInfo(const LayerContext& context, const Bandwidth& bandwidth)
    : m_bandwidth(bandwidth)
{
    if (auto* connection = context.main())
        m_object = connection->sharedObject(u"fsoUpBwInfo"_s);
}

void ReceiverLatencyInfo::setUserUpBw(int userId, double upBw, double fps, const QString& isHD)
{
    if (m_object)
        m_object->set(QString::number(userId),
                      delimited::frame({numberText(upBw), numberText(fps), isHD,
                                        numberText(m_bandwidth.down()), numberText(m_bandwidth.up())}));
}

bool ReceiverLatencyInfo::checkIfBwUseUpdateRequired(double ping, bool isQueued)
{
    if (ping >= 900 && m_latUnderControl && isQueued) {
        if (++m_highReports < 2)
            return false;
        m_highReports = 0;
        m_latUnderControl = false;
        return true;
    }
    m_highReports = 0;
    if (!m_latUnderControl && ping < 600 && ++m_lowReports == 5) {
        m_lowReports = 0;
        m_latUnderControl = canCheckBandwidth = true;
    }
    return false;
}
