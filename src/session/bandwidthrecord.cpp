#include "session/bandwidthrecord.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "session/classobjects.h"
#include "session/classtime.h"
#include "shell/globalinfo.h"

#include <cmath>

using namespace Qt::StringLiterals;

BandwidthRecord::BandwidthRecord(const LayerContext& context, const std::optional<ClassObjects>& objects)
    : m_context(context), m_objects(objects)
{
    m_context.calls.take(u"updateLatencyMeter"_s, this, &BandwidthRecord::updateLatencyMeter);
}

void BandwidthRecord::updateLatencyMeter(const Value& ping, const Value&, const Value&, const Value&,
                                         const Value&, const Value&, const Value&, const QString& time)
{
    m_silence.begin();
    if (std::isnan(ping.toNumber(ConnectionMonitor::none)) || ++m_latencyCount < 30)
        return;
    m_latencyCount = 0;
    auto* const log = m_objects ? m_objects->onlineRecord.object() : nullptr;
    if (m_context.streaming() && m_context.fields.streamingMonitor && log)
        write(*log, time);
}

void BandwidthRecord::write(rtmp::SharedObject& log, const QString& time) const
{
    const GlobalInfo& info = m_context.info;
    const ConnectionMonitor& monitor = *m_context.fields.streamingMonitor;
    QStringList fields{u"bw"_s, QString::number(info.UserID), delimited::plain(info.UserName)};
    for (const double value :
         {monitor.downHighest, monitor.upHighest, monitor.bandwidthUpHighest, monitor.bandwidthDownHighest,
          monitor.curUpStreamHighest, monitor.curDownStreamHighest, monitor.latencyHighest})
        fields.append(numberText(value));
    fields += {info.AutoAdjustVolume ? u"true"_s : u"false"_s, controlType(), info.UserType(), microphone(),
               numberText(m_context.time.timeInMilliSec()),    time};
    const auto now = m_context.platform.scheduler.now().count();
    log.set(QString::number(now) + u'_' + QString::number(info.UserID), delimited::frame(fields));
}

QString BandwidthRecord::controlType() const
{
    const GlobalInfo& info = m_context.info;
    if (!info.IsSessionOn && !info.isPresenter())
        return {};
    return info.HasVideoControl ? u"video"_s : info.HasAudioControl ? u"audio"_s : u"writing"_s;
}

QString BandwidthRecord::microphone() const
{
    const GlobalInfo& info = m_context.info;
    const bool speex = info.getMicCodec().toLower() == "speex"_L1;
    return u"%1:%2"_s.arg(speex ? info.getMicEncodeQuality() : info.getMicRate()).arg(info.getMicGain());
}
