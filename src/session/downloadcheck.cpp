/*
 * Takes the calls with which the server accompanies a bandwidth measurement, passes on the
 * acknowledgement, stores and announces the down rate, and reports the end through onDone.
 */
#include "session/downloadcheck.h"

#include "base/numbers.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/findingbandwidth.h"

using namespace Qt::StringLiterals;

DownloadCheck::DownloadCheck(const LayerContext& context, ControlsLayer& controls, const QString& title)
    : m_context(context), m_controls(controls), m_title(title)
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
    // An undefined rate leaves the earlier value alone and raises no event, but the measurement
    // still ends. A rate of 0 counts as measured.
    if (!kbps.isUndefined()) {
        m_down = kbps.toNumber();
        m_controls.setDownBandwidth(m_down);
        const QString up = numberText(m_controls.getUpBandwidth()), down = numberText(m_down);
        m_context.trace(m_title + u" >> Down bandwidth = "_s + down + u" Kbps and Up bandwidth = "_s + up +
                        u" Kbps"_s);
        m_context.layer.raise(session::SetUpBwValue{});
        m_context.log(3767, {up, down});
    }
    // Must be set before the server can call: an empty std::function throws.
    onDone();
}
