/*
 * Measures a client's connection when the client asks for it. A bandwidth check times one large
 * message until its reply; a monitor reports at each tick of a timer, from the peer's byte
 * counters and the round trip of an earlier report. Both take their times from the scheduler's
 * clock.
 */
#include "practice/server/linkmeter.h"

#include "base/numbers.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr qsizetype testSize = 16 << 10;
constexpr double fastest = 10'000; // kbit/s; more than that says nothing about a class

} // namespace

bool LinkMeter::answer(const QString& method, const ValueList& arguments)
{
    if (method == "recData"_L1)
        m_peer.call(u"ack"_s, {0});
    else if (method == "checkBandwidth"_L1)
        checkDownload();
    else if (method == "FMSConnectionMonitor.vantel7_0.connect"_L1)
        startReports(std::chrono::milliseconds(
            std::clamp(arguments.empty() ? 0 : arguments.front().toInt(), 500, 60'000)));
    else
        return false;
    return true;
}

void LinkMeter::checkDownload()
{
    const auto asked = m_scheduler.now();
    m_peer.call(u"onBWCheck"_s, {QString(testSize, u'a')}, [this, asked](bool, const Value&) {
        // Bits per millisecond are kbit/s: 16,384 characters make 131,072 bits, so a reply after
        // 100 ms gives 1310, and one after 13 ms gives 10,082, cut to 10,000. At least 1 ms is
        // counted, or an immediate reply would divide by zero.
        const double taken = std::max<double>(1, double((m_scheduler.now() - asked).count()));
        m_peer.call(u"onBWDone"_s, {std::min(fastest, std::floor(testSize * 8 / taken))});
    });
}

// Clients start a monitor after every check and never stop one, so the new one takes the old one's place.
void LinkMeter::startReports(Scheduler::Duration interval)
{
    // Without these starting counts the first report would include all earlier traffic.
    m_received = m_peer.bytesReceived();
    m_sent = m_peer.bytesSent();
    m_reports = m_scheduler.every(interval, [this, interval] { report(interval); });
}

void LinkMeter::report(Scheduler::Duration interval)
{
    const quint64 up = m_peer.bytesReceived() - std::exchange(m_received, m_peer.bytesReceived());
    const quint64 down = m_peer.bytesSent() - std::exchange(m_sent, m_peer.bytesSent());
    const auto perSecond = [&](quint64 bytes) {
        return numberText(double(bytes) / double(interval.count()), 2);
    };
    const auto asked = m_scheduler.now();
    // The latency sent is that of the last report answered, 0 at first.
    m_peer.call(u"updateLatencyMeter"_s,
                {double(m_ping.count()), perSecond(up), perSecond(down), numberText(double(up)),
                 numberText(double(down)), u"0"_s, u"0"_s,
                 m_scheduler.wallClock().toString(Qt::ISODateWithMs), u"0|0|0"_s},
                [this, asked](bool, const Value&) { m_ping = m_scheduler.now() - asked; });
}

} // namespace practice
