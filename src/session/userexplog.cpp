#include "session/userexplog.h"

#include "base/numbers.h"
#include "session/bandwidth.h"
#include "session/classtime.h"
#include "session/events.h"
#include "session/usagelog.h"
#include "session/userexpdata.h"
#include "session/vcstatus.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"
#include "shell/vclogger.h"

#include <cmath>

using namespace Qt::StringLiterals;

UserExpLog::UserExpLog(const LayerContext& context, const Bandwidth& bandwidth, const VCstatus& status)
    : m_context(context), m_bandwidth(bandwidth), m_status(status)
{
    m_context.layer.on<session::EachSecond>(m_life, [this] { countSecond(); });
}

void UserExpLog::countSecond()
{
    UserExpData& figures = m_context.figures;
    ++figures.dataCollectDuration;
    if (!figures.isReady || figures.componentCount != UserExpData::MAX_COMPONENT)
        return;
    complete();
    writeUserExpLog();
    figures.clearData();
}

void UserExpLog::complete()
{
    UserExpData& figures = m_context.figures;
    const auto& others = m_context.fields.participantColl;
    const DeviceInfo& device = m_context.platform.device;
    figures.avgLatencyPerMin = int(figures.avgLatencyPerMin / figures.dataCollectDuration);
    figures.numUsers = unsigned(others ? others->count() : 0) + 1;
    figures.isSSRunning = m_status.isSharingOn == "on"_L1;
    figures.isMPRunning = m_context.fields.activity().isMPrunning;
    figures.currentVCMinutes = numberText(std::floor(m_context.time.timeElapsedInSeconds() / 60 + 0.5));
    figures.userServerId = m_context.info.inLog(m_context.user.userInformationObj.text(u"userServerID"));
    figures.bwOutInit = m_bandwidth.up();
    figures.bwInInit = m_bandwidth.down();
    figures.memoryFree = device.freeMemory();
    figures.memoryUsed = device.usedMemory();
    figures.memoryPrivate = device.privateMemory();
}

void UserExpLog::writeUserExpLog() const
{
    const UserExpData& f = m_context.figures;
    QStringList slotCounts;
    for (const unsigned count : f.sumLatSlot)
        slotCounts.append(QString::number(count));
    const auto number = [](double value) { return numberText(value); };
    QStringList fields{f.userServerId,
                       number(f.bwOutInit),
                       number(f.bwInInit),
                       number(f.numUsers),
                       number(f.csBytesPerMin),
                       number(f.scBytesPerMin),
                       f.currentVCMinutes,
                       number(f.numAudioRunning),
                       number(f.numVideoRunning),
                       f.pubStreamInfo,
                       f.receiveStreamInfo,
                       number(f.modeOfVideo),
                       number(f.avgMicActPerMin),
                       number(f.avgCamActPerMin),
                       number(f.avgLatencyPerMin),
                       number(f.maxLatencyPerMin),
                       f.timeOfMaxLatency,
                       number(f.isMPRunning),
                       number(f.isSSRunning),
                       number(f.wbSentBytesPerMin),
                       number(f.chatSentBytesPerMin),
                       number(f.initLoadingTime),
                       number(f.initLoadDataSize),
                       number(f.dataCollectDuration),
                       {}, // readers count on an empty one here
                       number(m_context.info.getUserP2pConcStatus()),
                       number(m_context.info.getUserNetGroupStatus()),
                       slotCounts.join(u'_'),
                       number(f.memoryFree) + u'_' + number(f.memoryUsed) + u'_' + number(f.memoryPrivate),
                       f.userOs,
                       f.userIp};
    for (const auto* queue : {&f.videoQueue, &f.audioQueue, &f.dataQueue})
        fields += {number(queue->max), number(queue->min)};
    for (const auto* queue : {&f.videoQueue, &f.audioQueue, &f.dataQueue})
        fields += {number(queue->upCount), number(queue->downCount)};
    m_context.logger.writeInfo(usageLine(u"ued"_s, u"0000"_s, fields), true);
}
