#include "live/receiverquality.h"

#include "session/connectionmonitor.h"
#include "session/controlslayer.h"
#include "session/scontrolslayer.h"
#include "session/usagelog.h"
#include "shell/globalinfo.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr int mostPoorSeconds = 5;
constexpr int warmUpSeconds = 7;
constexpr double leastVideo = 640;     // bytes a second; below it nothing is shown that could be judged
constexpr double latestPicture = 5000; // ms
constexpr int mostWithoutPicture = 5;  // seconds, of a camera that begins
constexpr double poorVoice = 3;        // kbit/s that are missing
constexpr double leastForPicture = 70;
constexpr double mostForVoice = 44;
constexpr double slowLatency = 700;  // ms
constexpr double fullLatency = 1500; // ms, of a line on which much waits
constexpr auto videoRest = 180s;
constexpr int mostResumes = 3;

} // namespace

void ReceiverQuality::controlStreamByQoS(const QString& streamName, const StreamRates& rates,
                                         const Record& sender)
{
    const double sent = sender.number(u"pMaxB"), difference = std::trunc(sent - rates.maxKbps());
    const bool isQueued = difference >= 0 && rates.videoBytes >= leastVideo && isLineFull(); // and stays so
    const bool isPictureLate = rates.audioBytes > 0 && rates.pictureDelay > latestPicture;
    // Some clients count a camera as on that isn't permitted, also where the microphone is off. Whoever drops
    // pictures has some.
    const bool hasNoPicture = rates.videoBytes == 0 && difference < poorVoice;
    const double dropped = sender.number(u"df");
    m_secondsWithoutPicture = hasNoPicture && dropped <= 0 ? m_secondsWithoutPicture + 1 : 0;
    const Second now{.arrives = rates.maxKbps(),
                     .difference = difference,
                     .dropped = dropped,
                     .audio = sender.number(u"audioControl") == 1,
                     .video = sender.number(u"videoControl") == 1,
                     .isLate = (isQueued && rates.audioBytes > 0) || (isPictureLate && !hasNoPicture)};
    // A line that stands still for a while doesn't say how much it carries.
    const bool carries = m_of == Of::Video && now.video ? rates.videoBytes >= leastVideo || now.isLate
                                                        : rates.audioBytes + rates.videoBytes > 0;
    if (countPoorSeconds(streamName, now, sent, carries))
        askForLess(now, sender);
    if (m_secondsWithoutPicture > mostWithoutPicture && onNoPicture)
        onNoPicture();
}

bool ReceiverQuality::countPoorSeconds(const QString& streamName, const Second& now, double sent,
                                       bool carries)
{
    // While the gap is closing there is hope.
    if (now.difference - m_prevDiff < -3)
        m_poorReceiverCount = std::max(0, m_poorReceiverCount - 1);
    m_prevDiff = now.difference;
    // What he tells is a second old: while he sends less and less, it is more than can arrive.
    const double lowered = std::max(0., std::exchange(m_prevSent, sent) - sent);
    const bool isVideo = m_of == Of::Video;
    if (!carries || countFirstSeconds(streamName, now, sent))
        return false;

    const double limit = !isVideo ? poorVoice : now.video ? 10 : now.audio ? poorVoice : 9999;
    // Whoever drops pictures himself has a slow line of his own.
    const bool isPoor = (now.difference - lowered >= limit || (isVideo && now.video && now.isLate)) &&
                        (!isVideo || now.dropped <= 2);
    m_poorReceiverCount = isPoor ? m_poorReceiverCount + 1 : 0;
    if (m_poorReceiverCount < mostPoorSeconds)
        return false;
    m_poorReceiverCount = 0;
    return true;
}

bool ReceiverQuality::countFirstSeconds(const QString& streamName, const Second& now, double sent)
{
    if (m_isWarm.contains(streamName))
        return false;
    const bool carriesMore = m_of == Of::Audio && now.audio && sent > mostForVoice;
    if (!carriesMore)
        ++m_poorReceiverCount;
    if (m_poorReceiverCount >= warmUpSeconds || now.difference <= 1) {
        m_isWarm.insert(streamName);
        m_poorReceiverCount = 0;
    }
    return true;
}

void ReceiverQuality::askForLess(const Second& now, const Record& sender)
{
    m_uses.controls.setDownBandwidth(now.arrives);
    if (m_of == Of::Video && now.video) {
        m_lessThanSeventyCount = isTooLittleForVideo(now) ? m_lessThanSeventyCount + 1 : 0;
        if (m_lessThanSeventyCount >= 2) {
            m_lessThanSeventyCount = 0;
            stopVideo();
        }
    }
    const GlobalInfo& info = m_uses.services.info;
    if (!info.FMSConnection || !info.FMSConnection->isConnected() || !info.getIsCtrlPubApply())
        return;
    const bool isOwnFault = m_of == Of::Video || isOwnConnectionSlow();
    info.FMSConnection->call(
        u"controlPublisher"_s,
        {now.arrives, Record{{u"pubId"_s, sender.value(u"userID")},
                             {u"recId"_s, isOwnFault ? Value(info.UserID) : sender.value(u"userID")},
                             {u"type"_s, sender.text(u"audioControl") + sender.text(u"videoControl")}}});
}

bool ReceiverQuality::isTooLittleForVideo(const Second& now) const
{
    const ControlsLayer& controls = m_uses.controls;
    return controls.getBwDistribution(now.arrives, true, now.audio, true).bandwidthToApply <
               leastForPicture &&
           !controls.publishAsLowAsPossible();
}

// Where hardly less arrives than is sent, all of it comes later and later, and voices are torn. Whoever sends
// pictures himself may only be late with his own.
bool ReceiverQuality::isLineFull() const
{
    const ConnectionMonitor* const monitor = m_uses.streaming.cm();
    return monitor && monitor->latency > fullLatency && monitor->latency != ConnectionMonitor::silent &&
           !m_uses.controls.isUserVideoPublisher();
}

bool ReceiverQuality::isOwnConnectionSlow() const
{
    const ConnectionMonitor* const monitor = m_uses.streaming.cm();
    return !monitor || !(monitor->latency < slowLatency); // not yet measured counts as slow
}

void ReceiverQuality::stopVideo()
{
    onVideo(true);
    m_uses.controls.writeLogs(usageLine(u"cp"_s, u"4"_s), true);
    if (m_resumes >= mostResumes)
        return;
    m_restartTimeOut = m_uses.services.platform.scheduler.after(videoRest, [this] {
        ++m_resumes;
        onVideo(false);
    });
}
