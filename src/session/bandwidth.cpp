#include "session/bandwidth.h"

#include "base/numbers.h"
#include "session/events.h"
#include "session/findingbandwidth.h"

using namespace Qt::StringLiterals;

Bandwidth::Bandwidth(const LayerContext& context) : m_context(context)
{
    m_context.calls.take(u"ack"_s, this, &Bandwidth::ack);
    m_context.calls.take(u"onBWCheck"_s, this, &Bandwidth::onBWCheck);
    m_context.calls.take(u"onBWDone"_s, this, &Bandwidth::onBWDone);
}

void Bandwidth::setUp(double kbps)
{
    m_up = kbps;
    m_context.layer.raise(session::SetUpBwValue{});
}

void Bandwidth::ack()
{
    if (const auto running = m_context.fields.findingBandwidth)
        running->acknowledge();
}

void Bandwidth::onBWDone(const Value& kbps)
{
    if (!kbps.isUndefined()) {
        setDown(kbps.toNumber());
        m_context.trace(u"Bw Check >> Down bandwidth = %1 Kbps and Up bandwidth = %2 Kbps"_s.arg(
            numberText(m_down), numberText(m_up)));
        m_context.layer.raise(session::SetUpBwValue{});
        m_context.log(3767, {numberText(m_up), numberText(m_down)});
    }
    if (const auto running = m_context.fields.findingBandwidth)
        running->showMessage();
}
