#include "session/latencyepisode.h"

#include "base/numbers.h"
#include "session/controlslayer.h"
#include "session/usagelog.h"
#include "session/userexpdata.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

void LatencyEpisode::report(double ping)
{
    const auto now = m_context.platform.scheduler.now();
    if (ping >= 1000 && !m_latStartTime) {
        m_latStartTime = now;
        m_isFacingLatency = true;
    }
    if (!m_isFacingLatency)
        return;
    m_maxLatencyFaced = std::max(m_maxLatencyFaced, clampToInt(ping));
    if (ping >= 500)
        return;
    const QStringList fields = summary(now - m_latStartTime.value_or(0ms));
    m_latStartTime.reset();
    m_isFacingLatency = false;
    m_maxLatencyFaced = 0;
    m_controls.writeLogs(usageLine(u"cp"_s, u"0"_s, fields), true);
}

QStringList LatencyEpisode::summary(Scheduler::Duration duration) const
{
    const GlobalInfo& info = m_context.info;
    const UserExpData& figures = m_context.figures;
    const ClassActivity activity = m_context.fields.activity();
    const auto flag = [](bool on) { return on ? u"1"_s : u"0"_s; };
    const auto kilobits = [](double bytes) { return QString::number(clampToInt(bytes / 128)); };
    return {flag(m_controls.isOneOnOneSession()),
            flag(m_controls.publishAsLowAsPossible()),
            flag(m_controls.isUserVideoPublisher()),
            flag(m_controls.isUserAudioPublisher()),
            QString::number(info.getNumAllVideos()),
            QString::number(figures.numAudioRunning),
            flag(info.getIsVideoCntrMaximized()),
            flag(activity.isMPrunning),
            flag(activity.isSSRunning),
            flag(activity.isSSPublisher),
            numberText(m_controls.getDownBandwidth(), 0),
            numberText(m_controls.getUpBandwidth(), 0),
            numberText(figures.dataQueue.value),
            numberText(figures.audioQueue.value),
            numberText(figures.videoQueue.value),
            QString::number(m_maxLatencyFaced),
            QString::number(duration.count()),
            kilobits(figures.wbSentBytesPerMin),
            kilobits(figures.wbRecBytesPerMin),
            activity.ShapeToDraw.left(4)};
}
