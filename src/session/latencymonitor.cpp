#include "session/latencymonitor.h"

#include "base/numbers.h"
#include "session/controlslayer.h"
#include "session/downloadcheck.h"
#include "session/events.h"
#include "session/findingbandwidth.h"
#include "session/receiverlatencyinfo.h"
#include "session/userexpdata.h"
#include "shell/globalinfo.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr int reportsPerMinute = 30;
constexpr double endOfScale = 15000; // shown as no bar at all

double number(QStringView text) { return readNumber(text).value_or(ConnectionMonitor::none); }

void add(double& sum, const QString& text)
{
    const double value = number(text);
    if (!std::isnan(value))
        sum += value;
}

} // namespace

LatencyMonitor::LatencyMonitor(const LayerContext& context, ControlsLayer& controls,
                               const DownloadCheck& check)
    : m_context(context), m_controls(controls), m_check(check)
{
    m_context.calls.take(u"updateLatencyMeter"_s, this, &LatencyMonitor::updateLatencyMeter);
}

void LatencyMonitor::startMonitors()
{
    const auto monitor = std::make_shared<ConnectionMonitor>();
    m_context.fields.streamingMonitor = monitor;
    auto *main = m_context.main(), *streaming = m_context.streaming();
    if (!main || !streaming)
        return;
    monitor->connect(*streaming);
    monitor->connect(*main); // its reports only pace a record
    if (const auto running = m_context.fields.findingBandwidth)
        running->showMessage();
}

void LatencyMonitor::updateLatencyMeter(const Value& pingValue, const QString& upBW, const QString& downBW,
                                        const QString& up, const QString& down, const QString& curUpStream,
                                        const QString& curDownStream, const QString& time,
                                        const QString& queues)
{
    const auto monitor = m_context.fields.streamingMonitor;
    const double ping = pingValue.toNumber(ConnectionMonitor::none);
    if (!monitor || std::isnan(ping))
        return;
    UserExpData& figures = m_context.figures;
    if (ping > monitor->latencyHighest) {
        monitor->latencyHighest = ping;
        monitor->upHighest = number(up);
        monitor->downHighest = number(down);
        monitor->bandwidthUpHighest = number(upBW);
        monitor->bandwidthDownHighest = number(downBW);
        monitor->curUpStreamHighest = number(curUpStream);
        monitor->curDownStreamHighest = number(curDownStream);
        figures.maxLatencyPerMin = clampToInt(ping);
        figures.timeOfMaxLatency = time;
    }
    const bool isQueued = countQueues(queues) && ping > 900;
    m_context.info.LatencyValue = monitor->latency = ping;
    monitor->bandwidthUp = number(upBW);
    monitor->bandwidthDown = number(downBW);
    count(ping, up, down, time);
    m_episode.report(ping);
    m_context.layer.raise(session::FillSelfUserDetails{});

    checkUse(ping, isQueued);
    if (++m_latencyCount == reportsPerMinute) {
        m_latencyCount = 0;
        monitor->latencyHighest = monitor->upHighest = monitor->downHighest = 0;
        monitor->curUpStreamHighest = monitor->curDownStreamHighest = 0;
    }
    m_silence.begin();
    m_watchdog = m_context.platform.scheduler.after(7s, [this] { fallSilent(); });
}

void LatencyMonitor::count(double ping, const QString& up, const QString& down, const QString& time)
{
    UserExpData& figures = m_context.figures;
    figures.avgLatencyPerMin = clampToInt(figures.avgLatencyPerMin + std::trunc(ping));
    figures.currentServerTime = time;
    add(figures.csBytesPerMin, up);
    add(figures.scBytesPerMin, down);
    constexpr std::array slotEnds{100, 300, 500, 700, 1000};
    ++figures.sumLatSlot[size_t(
        std::count_if(slotEnds.begin(), slotEnds.end(), [&](int end) { return ping > end; }))];
}

// Says whether much is waiting at the server for this client.
bool LatencyMonitor::countQueues(const QString& queues)
{
    UserExpData& figures = m_context.figures;
    const QStringList values = queues.split(u'|');
    figures.dataQueue.add(values[0].isEmpty() ? 0 : number(values[0]));
    figures.audioQueue.add(number(values.value(1)));
    figures.videoQueue.add(number(values.value(2)));
    return figures.dataQueue.value >= 500 || figures.audioQueue.value >= 500 ||
           figures.videoQueue.value >= 1000;
}

void LatencyMonitor::checkUse(double ping, bool isQueued)
{
    auto* rule = m_controls.rcvrLatInfo();
    if (!rule || m_controls.isOneOnOneSession())
        return;
    const bool outOfControl = rule->checkIfBwUseUpdateRequired(ping, isQueued);
    if (std::exchange(rule->canCheckBandwidth, false))
        m_context.callStreaming(u"checkBandwidth"_s);
    if (outOfControl)
        m_context.log(3775, {numberText(m_check.down()), numberText(m_controls.getUpBandwidth())});
}

void LatencyMonitor::fallSilent()
{
    const auto monitor = m_context.fields.streamingMonitor;
    if (!monitor)
        return;
    monitor->latency = ConnectionMonitor::silent;
    m_context.info.LatencyValue = endOfScale;
    m_context.layer.raise(session::FillSelfUserDetails{});
}
