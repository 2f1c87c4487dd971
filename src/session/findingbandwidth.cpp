#include "session/findingbandwidth.h"

#include "session/controlslayer.h"
#include "session/userexpdata.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace {

constexpr std::array steps{200, 500, 800, 1200, 1500}; // kbit/s
constexpr int bytesPerKbit = 128;

// How close the search comes to the limit.
int gapBelow(int kbps) { return kbps <= 100 ? 5 : kbps <= 200 ? 10 : kbps <= 500 ? 15 : 25; }

} // namespace

FindingBandwidth::FindingBandwidth(const SessionServices& services, ControlsLayer& controls)
    : m_services(services), m_controls(controls)
{
    probe(steps[0]);
}

void FindingBandwidth::probe(int kbps)
{
    m_probeBefore = std::exchange(m_probe, kbps);
    m_sentAt = m_services.platform.scheduler.now();
    m_sentBytes += kbps * bytesPerKbit;
    call(u"recData"_s, {QString(kbps * bytesPerKbit, u'a')});
}

void FindingBandwidth::acknowledge()
{
    const bool passed = m_services.platform.scheduler.now() - m_sentAt <= 1s;
    if (m_state == Climbing)
        climb(passed);
    else if (m_state == Searching)
        search(passed);
}

void FindingBandwidth::climb(bool passed)
{
    if (!passed) {
        m_state = Searching;
        m_low = m_step == 0 ? 0 : steps[m_step - 1];
        m_high = steps[m_step];
        probe((m_low + m_high) / 2);
    } else if (++m_step < steps.size()) {
        probe(steps[m_step]);
    } else {
        finish(steps.back());
    }
}

void FindingBandwidth::search(bool passed)
{
    (passed ? m_low : m_high) = m_probe;
    if (m_high - m_low <= gapBelow(m_high))
        finish(std::min(m_probe, m_probeBefore));
    else
        probe((m_low + m_high) / 2);
}

void FindingBandwidth::finish(int kbps)
{
    m_state = Done;
    m_controls.setUpBandwidth(kbps);
    m_services.info.setIsUpBwSet(true);
    m_services.info.raise<UpBwIsGot>();
    raise<UpBandwidthGot>();
    call(u"checkBandwidth"_s);
}

void FindingBandwidth::showMessage() const { m_services.figures.isReady = true; }

void FindingBandwidth::call(const QString& method, const ValueList& arguments) const
{
    auto* connection = m_services.info.SFMSConnection;
    if (connection && connection->isConnected())
        connection->call(method, arguments);
}
