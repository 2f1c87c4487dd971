#include "session/downloadcheck.h"

#include "base/numbers.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/findingbandwidth.h"

using namespace Qt::StringLiterals;

DownloadCheck::DownloadCheck(const LayerContext& context, ControlsLayer& controls)
    : m_context(context), m_controls(controls)
{
    m_context.calls.take(u"ack"_s, this, &DownloadCheck::ack);
    m_context.calls.take(u"onBWCheck"_s, this, &DownloadCheck::onBWCheck);
    m_context.calls.take(u"onBWDone"_s, this, &DownloadCheck::onBWDone);
}

void DownloadCheck::ack()
{
    if (const auto running = m_context.fields.findingBandwidth)
        running->acknowledge();
}

void DownloadCheck::onBWDone(const Value& kbps)
{
    if (!kbps.isUndefined()) {
        m_down = kbps.toNumber();
        m_controls.setDownBandwidth(m_down);
        const QString up = numberText(m_controls.getUpBandwidth()), down = numberText(m_down);
        m_context.trace(
            u"scl Bw Check >> Down bandwidth = %1 Kbps and Up bandwidth = %2 Kbps"_s.arg(down, up));
        m_context.layer.raise(session::SetUpBwValue{});
        m_context.log(3767, {up, down});
    }
    startMonitors();
}

void DownloadCheck::startMonitors()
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
