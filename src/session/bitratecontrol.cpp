#include "session/bitratecontrol.h"

#include "base/numbers.h"
#include "session/bandwidth.h"
#include "session/events.h"
#include "session/p2pconnection.h"
#include "session/usagelog.h"
#include "shell/globalinfo.h"
#include "shell/vclogger.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr auto gapAfterLowering = 180s;
constexpr auto gapAfterUpgrade = 60s;
constexpr double shareOfVoice = 60;  // kbit/s, of a stream with a picture
constexpr double noiseOfMeasure = 5; // kbit/s; less is no change
constexpr double leastInLargeClass = 70;
constexpr double leastAmongFew = 20;
constexpr double hardlyVisible = 35;

double audioQuality(double value) { return value > 10 ? 10 : value <= 2 ? 3 : value; }
QString flag(bool on) { return on ? u"1"_s : u"0"_s; }

} // namespace

BitRateControl::BitRateControl(const LayerContext& context, Bandwidth& bandwidth)
    : m_context(context), m_bandwidth(bandwidth)
{
    m_context.calls.take(u"controlPublisherBandwidth"_s, this, &BitRateControl::controlPublisherBandwidth);
}

bool BitRateControl::sendsVideo() const
{
    return m_context.fields.audioVideoGlobalObj.sends(Medium::Picture);
}
bool BitRateControl::sendsAudio() const { return m_context.fields.audioVideoGlobalObj.sends(Medium::Voice); }

bool BitRateControl::isUserVideoPublisher() const
{
    const GlobalInfo& info = m_context.info;
    return sendsVideo() && !info.getIsDenied() && !info.isBlocked() && info.VideoIndex() != -1 &&
           info.HasVideoDevice && info.HasVideoControl;
}
bool BitRateControl::isUserAudioPublisher() const
{
    const GlobalInfo& info = m_context.info;
    return sendsAudio() && !info.getIsMicDenied() && !info.isBlocked() && info.AudioIndex() != -1 &&
           info.HasAudioDevice && info.HasAudioControl;
}

// A voice alone, with nobody there to hear it, needs no control.
bool BitRateControl::isOneOnOneSession() const
{
    const auto& others = m_context.fields.participantColl;
    return (others && others->count() > 0) || !sendsAudio() || sendsVideo();
}

bool BitRateControl::publishAsLowAsPossible() const
{
    const auto& others = m_context.fields.participantColl;
    return !others || others->count() <= m_context.info.cpUserCount;
}

double BitRateControl::getMaxStreamBwLimit() const
{
    const GlobalInfo& info = m_context.info;
    if (!isUserVideoPublisher())
        return isUserAudioPublisher() ? 42 : 130;
    if (info.getIsVideoCntrMaximized())
        return info.isSixteenNine ? 450 : 816;
    return info.isSixteenNine ? 130 : 203;
}

BwDistribution BitRateControl::getBwDistribution(double kbps, bool video, bool audio, bool lowering) const
{
    if (kbps > 80)
        return {kbps - shareOfVoice, 10};
    if (video)
        return audio ? BwDistribution{kbps / 2, audioQuality(kbps / 8)} : BwDistribution{kbps, 0};
    return lowering ? BwDistribution{10, 3} : BwDistribution{kbps, audioQuality(kbps / 4)};
}

void BitRateControl::controlPublisherBandwidth(int availableKbps, const Record& record)
{
    const Value publisher = record.value(u"pubId"), controller = record.value(u"recId");
    // "recId" names the user whose line is too narrow. Whoever asks writes it, and may name anybody.
    const bool isOwnWish = sameId(controller, publisher);
    const Request request{.kbps = availableKbps,
                          .record = record,
                          .isUpgrade = record.contains(u"isUp"),
                          .isOwn = m_told == availableKbps,
                          .video = sendsVideo(),
                          .audio = sendsAudio()};
    if (!m_context.isOwnId(publisher) || !isOneOnOneSession() || !(request.video || request.audio) ||
        (request.isUpgrade && !request.isOwn))
        return;
    if (request.isOwn)
        m_told.reset();
    if (!request.isUpgrade)
        m_context.fields.isDegradeDueToRec = !isOwnWish;

    if (const auto kbps = decide(request))
        apply(request, *kbps);
    const QString name =
        isOwnWish ? m_context.info.UserName : m_context.fields.dicIdToNames.value(controller.toInt());
    // Of a burst of requests only the last one is told.
    m_trace = m_context.platform.scheduler.after(4s, [=, this] { trace(request, name); });
    climb(request);
}

// Nothing when the request changes next to nothing.
std::optional<double> BitRateControl::decide(const Request& request)
{
    ControlsFields& fields = m_context.fields;
    const BwDistribution shares =
        getBwDistribution(request.kbps, request.video, request.audio, !request.isUpgrade);
    fields.audQuality = int(shares.audQuality);
    double kbps = shares.bandwidthToApply;
    if (std::abs(fields.bwInUse - kbps) <= noiseOfMeasure) {
        const double limit = getMaxStreamBwLimit();
        if (!request.isUpgrade || std::abs(kbps - limit) > noiseOfMeasure)
            return {};
        kbps = limit;
    }
    // One bad receiver must not take the picture from a whole class.
    if (request.isOwn || !request.video)
        return kbps;
    if (publishAsLowAsPossible())
        return std::max(kbps, leastAmongFew);
    if (kbps <= leastInLargeClass) {
        kbps = leastInLargeClass;
        fields.audQuality = 6;
    }
    return kbps;
}

void BitRateControl::apply(const Request& request, double kbps)
{
    EventTarget& layer = m_context.layer;
    m_context.fields.bwInUse = kbps;
    if (request.audio) {
        if (kbps <= 150 && !request.isUpgrade)
            leavePeers();
        layer.raise(session::AudioQualUpdate{m_context.fields.audQuality});
    }
    if (request.video) {
        if (request.isUpgrade)
            layer.raise(session::UpgradeVid{kbps});
        else
            layer.raise(session::DegradeVid{kbps});
        layer.raise(session::UpdateBwInd{});
        warn(request);
    }
}

void BitRateControl::leavePeers()
{
    GlobalInfo& info = m_context.info;
    if (isConnected(info.P2PConnection))
        info.P2PConnection->close();
    info.UserP2PStatus = 1;
    info.setUserP2pConcStatus(0);
    info.setUserNetGroupStatus(0);
}

// Once for each class.
void BitRateControl::warn(const Request& request)
{
    ControlsFields& fields = m_context.fields;
    if (request.isUpgrade || request.record.text(u"type").mid(1, 1) != "1"_L1 ||
        fields.bwInUse > hardlyVisible || fields.isAlertGiven)
        return;
    fields.isAlertGiven = true;
    fields.alertType = 2;
    m_context.layer.raise(session::LowBandwidthAlert{});
}

void BitRateControl::trace(const Request& request, const QString& controller) const
{
    const ControlsFields& fields = m_context.fields;
    const QString applied = numberText(fields.bwInUse), quality = QString::number(fields.audQuality);
    m_context.trace(u"***"_s + (request.isUpgrade ? u"UP"_s : u"DE"_s) +
                    u"GRADE controllayer bwValueReceived "_s + QString::number(request.kbps) +
                    u" newAppliedVideoBW "_s + applied + u" audQ "_s + quality + u" nameOfController "_s +
                    controller + u" time "_s + QString::number(m_context.platform.scheduler.now().count()));
    m_context.logger.writeInfo(
        usageLine(u"cp"_s, request.isUpgrade ? u"3"_s : u"2"_s,
                  {flag(sendsVideo()), flag(sendsAudio()), QString::number(request.kbps), applied, quality,
                   request.record.text(u"recId")}),
        true);
}

void BitRateControl::climb(const Request& request)
{
    m_upgrade.cancel();
    const ControlsFields& fields = m_context.fields;
    const bool isVoiceOnly = !request.video;
    const bool isGoodVoice =
        isVoiceOnly && (m_upgradeAudioCount > 0 || (request.isUpgrade && fields.audQuality >= 5));
    if (fields.bwInUse >= getMaxStreamBwLimit() || isGoodVoice)
        return;
    m_upgrade =
        m_context.platform.scheduler.after(request.isUpgrade ? gapAfterUpgrade : gapAfterLowering, [=, this] {
            m_upgradeAudioCount += isVoiceOnly;
            const double kbps =
                ask(m_context.fields.bwInUse, request.kbps < 100, request.video, request.record);
            if (m_context.isOwnId(request.record.value(u"recId")))
                m_bandwidth.setUp(kbps);
        });
}

// Through the server, as a receiver would.
double BitRateControl::ask(double current, bool isSlow, bool video, Record record)
{
    const double kbps =
        std::min(current + (isSlow ? 10 : 30), getMaxStreamBwLimit()) + (video ? shareOfVoice : 0);
    record.set(u"isUp", 1);
    tell(kbps, record);
    return kbps;
}

void BitRateControl::tell(double kbps, const Record& record)
{
    if (m_context.callMain(u"controlPublisher"_s, {kbps, record}))
        m_told = int(kbps);
}

Record BitRateControl::ownRequest() const
{
    const int own = m_context.info.UserID;
    return {{u"pubId"_s, own}, {u"recId"_s, own}, {u"type"_s, flag(sendsAudio()) + flag(sendsVideo())}};
}

void BitRateControl::ownLineCarries(double kbps)
{
    m_bandwidth.setUp(kbps);
    if (m_context.info.getIsCtrlPubApply())
        tell(kbps, ownRequest());
}

void BitRateControl::startUpgradeMode()
{
    m_upgrade = m_context.platform.scheduler.after(gapAfterLowering, [this] {
        const double up = m_bandwidth.up();
        m_bandwidth.setUp(ask(up, up < 100, sendsVideo(), ownRequest()));
    });
}

void BitRateControl::cancelDelays()
{
    m_upgrade.cancel();
    m_trace.cancel();
}
