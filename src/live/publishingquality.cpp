#include "live/publishingquality.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "live/layoutslots.h"
#include "live/owndevices.h"
#include "session/classtime.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/receiverlatencyinfo.h"
#include "session/scontrolslayer.h"
#include "shell/globalinfo.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double rateUnmeasured = 50;
constexpr auto afterLayoutChange = 700ms; // the one who is large now chooses first

struct VoiceRow
{
    double lowest, highest;
    int encodeQuality;
};
constexpr VoiceRow voiceRows[] = {
    {0, 35, 3}, {35.01, 52, 5}, {52.01, 59, 7}, {59.01, 70, 9}, {70.01, 1500, 10}};

// The class's record of who fills its screens.
struct LargeVideo
{
    QString action; // "add": he does, "res": nobody does any more
    QString userId, groupId;
};
LargeVideo readLargeVideo(const QString& text)
{
    enum Field { Action = 2, UserId, GroupId };
    const delimited::Fields fields(text);
    return {.action = fields.text(Action), .userId = fields.text(UserId), .groupId = fields.text(GroupId)};
}

enum ModeField { Quality = 2, FramesPerSecond = 3, Kbps = 4 };

// The tables aren't sorted; the last row that fits counts.
const CameraSettings::Mode* lastFitting(const CameraSettings::Modes& modes, double kbps)
{
    const auto found =
        std::find_if(modes.rbegin(), modes.rend(), [&](const auto& mode) { return mode[Kbps] <= kbps; });
    return found == modes.rend() ? nullptr : &*found;
}

} // namespace

PublishingQuality::PublishingQuality(const Uses& uses)
    : m_services(uses.services), m_controls(uses.controls), m_devices(uses.devices), m_status(uses.status)
{
    m_controls.on<session::AudioQualUpdate>(m_life, [this] { audioQualUpdate(); });
    m_controls.on<session::DegradeVid>(m_life, [this] { degrade(); });
    m_controls.on<session::UpgradeVid>(m_life, [this] { upgrade(); });
    for (EventTarget* layer : std::initializer_list<EventTarget*>{&m_controls, &uses.streaming})
        layer->on<session::SetUpBwValue>(m_life, [this] { setUpBwValueToFso(); });
    m_controls.on<session::SetHDData>(m_life, [this] {
        m_usesHd = true;
        isBlockEvent = false;
        setUpBwValueToFso();
    });
    m_services.info.on<UpBwIsGot>(m_life, [this] { tryOneOnOneUpgradeCode(); });
}

// Asked for each time: the camera settings may arrive late.
PublishingQuality::Tables PublishingQuality::tables() const
{
    const GlobalInfo& info = m_services.info;
    const bool isHd = m_usesHd || !info.getH264Publish() || info.getIPadOSUser();
    const std::vector<double>& numbers = info.getLowBandwidthMatrix();
    const size_t first = isHd ? 9 : 11;
    const double allowances = numbers.size() > first + 1 ? int(numbers[first]) + int(numbers[first + 1]) : 64;
    return {isHd ? info.getPopInHDMatrix() : info.getPopInH264Matrix(),
            isHd ? info.getMaxHDMatrix() : info.getMaxH264Matrix(), allowances};
}

bool PublishingQuality::isMaximized() const { return m_services.info.getIsVideoCntrMaximized(); }
bool PublishingQuality::isOwnLarge() const { return sameId(m_idInBig, m_services.info.UserID); }

void PublishingQuality::checkVideoBandwidth()
{
    const double upload = m_controls.getUpBandwidth();
    if (!m_services.info.getIsUpBwSet()) {
        m_isUnmeasured = true;
        updateCameraQuality(rateUnmeasured, 0);
        if (m_devices.hasCamera()) {
            updateCameraMode();
            logCamera(3711);
        }
    } else if (upload >= GlobalInfo::lowestBwFrVideo) {
        setBwInModes();
    } else if (m_devices.hasCamera()) {
        updateCameraMode();
        updateCameraQuality(upload, 0);
        logCamera(3711);
    }
    checkAudioBandwidth();
}

void PublishingQuality::setBwInModes()
{
    const bool isSmall = !isMaximized() || (m_sync == "add"_L1 && !isOwnLarge());
    applyBest(isSmall ? tables().popIn : tables().maximized);
    if (m_devices.hasCamera())
        logCamera(isSmall ? 3714 : 3716);
}

void PublishingQuality::applyBest(const Modes& modes)
{
    const auto* best = lastFitting(modes, m_controls.getUpBandwidth() - tables().allowances);
    if (!best || (*best)[Kbps] == 0)
        return;
    updateCameraQuality((*best)[Kbps], int((*best)[Quality]));
    updateCameraMode();
}

void PublishingQuality::updateCameraQuality(double kbps, int quality)
{
    if (!m_devices.hasCamera())
        return;
    media::CameraMode mode = m_devices.cameraMode();
    mode.quality = m_isQualityMode && quality == 0 ? GlobalInfo::camQuality : quality;
    // Without any rate the camera would be free to send what it likes: the worst line gets the least.
    mode.bandwidth = m_isQualityMode ? 0 : std::max(1, int(kbps * 128));
    m_devices.setCameraMode(mode);
}

void PublishingQuality::updateCameraMode()
{
    GlobalInfo& info = m_services.info;
    if (!m_devices.hasCamera())
        return;
    media::CameraMode mode = m_devices.cameraMode();
    const bool wide = info.isSixteenNine;
    mode.size = isMaximized() && isOwnLarge() ? QSize(640, wide ? 360 : 480) : QSize(256, wide ? 144 : 192);
    mode.framesPerSecond = 15;
    mode.keyFrameInterval = 48;
    m_devices.setCameraMode(mode);

    const bool presents = info.UserType() == "p"_L1;
    if (isMaximized() && !(presents ? info.getMaxViewValue() : m_sync == "res"_L1))
        return;
    isBlockEvent = true;
    info.setMaxViewValue(false);
    onNewStreamNeeded();
}

void PublishingQuality::checkAudioBandwidth()
{
    const bool isMeasured = m_services.info.getIsUpBwSet();
    const double upload = m_controls.getUpBandwidth();
    const auto* const row =
        std::find_if(std::begin(voiceRows), std::end(voiceRows),
                     [&](const VoiceRow& each) { return upload >= each.lowest && upload <= each.highest; });
    const bool isKnown = !isMeasured || row != std::end(voiceRows);
    if (isKnown && m_devices.hasMicrophone() && !m_controls.audioVideoGlobalObj.isEmpty() &&
        m_status.state(Medium::Voice) != ControlRecord::Off) {
        const int quality = isMeasured ? row->encodeQuality : GlobalInfo::micEncodeQual;
        m_devices.setEncodeQuality(quality);
        m_controls.log(3712, {QString::number(quality)});
    }
    tryOneOnOneUpgradeCode();
}

// Whoever sends less than he might tries more after a while.
void PublishingQuality::tryOneOnOneUpgradeCode()
{
    const GlobalInfo& info = m_services.info;
    const bool sends = m_status.sends(Medium::Picture) || m_status.sends(Medium::Voice);
    if (!m_controls.isOneOnOneSession() || m_controls.audioVideoGlobalObj.isEmpty() ||
        !info.getIsCtrlPubApply() || !sends)
        return;
    const double upload = m_controls.getUpBandwidth();
    m_controls.bwInUse = upload;
    const bool couldBeBetter = upload < m_controls.getMaxStreamBwLimit() ||
                               info.getMicEncodeQuality() < GlobalInfo::micEncodeQual || m_isUnmeasured;
    if (!info.getIsUpBwSet() || !couldBeBetter)
        return;
    m_isUnmeasured = false;
    m_controls.startUpgradeMode();
}

void PublishingQuality::audioQualUpdate()
{
    if (m_devices.hasMicrophone() &&
        m_controls.audioVideoGlobalObj.state(Medium::Voice) != ControlRecord::Off &&
        m_controls.audQuality != m_services.info.getMicEncodeQuality())
        m_devices.setEncodeQuality(m_controls.audQuality);
}

void PublishingQuality::degrade()
{
    if (m_isQualityMode) {
        m_controls.log(5001, {numberText(m_controls.bwInUse)});
        m_services.info.debug(u"Quality mode OFF"_s);
    }
    holdBelow(m_controls.bwInUse);
}

void PublishingQuality::holdBelow(double kbps)
{
    m_isQualityMode = false;
    updateCameraQuality(kbps, 0);
}

void PublishingQuality::upgrade()
{
    m_isQualityMode = m_isQualityMode || m_controls.bwInUse >= (isMaximized() ? 300 : 120);
    updateCameraQuality(m_controls.bwInUse, 0);
    if (m_isQualityMode)
        m_controls.log(5002, {numberText(m_controls.bwInUse)});
}

void PublishingQuality::videoCntrRestoredHandler()
{
    m_services.info.isStrmRepublished = false;
    checkVideoBandwidth();
}

void PublishingQuality::videoSizeFSOEventHandler()
{
    const GlobalInfo& info = m_services.info;
    QString newest;
    for (const Value& slot : info.getVideoSizeChangeList())
        newest = newerSlot(newest, slot.toText(), m_services.time);
    if (newest.isEmpty())
        return;
    const LargeVideo large = readLargeVideo(info.getVideoSizeResult().text(newest));
    m_sync = large.action;
    if (large.groupId != info.UserGroupID)
        return;
    if (m_sync == "add"_L1) {
        m_idInBig = large.userId;
        if (isOwnLarge())
            checkVideoBandwidth();
        else
            chooseLater();
    } else if (m_sync == "res"_L1) {
        m_idInBig.clear();
        chooseLater();
    }
}

void PublishingQuality::chooseLater()
{
    std::erase_if(m_later, [](const Timer& timer) { return !timer.active(); });
    m_later.push_back(
        m_services.platform.scheduler.after(afterLayoutChange, [this] { checkVideoBandwidth(); }));
}

void PublishingQuality::setUpBwValueToFso()
{
    const GlobalInfo& info = m_services.info;
    double kbps = info.getIsUpBwSet() ? m_controls.getUpBandwidth() : rateUnmeasured;
    double framesPerSecond = 0;
    const Tables now = tables();
    if (const auto* mode = isMaximized() ? nullptr : lastFitting(now.popIn, kbps - now.allowances)) {
        kbps = (*mode)[Kbps];
        framesPerSecond = (*mode)[FramesPerSecond];
    }
    if (kbps > 0 && m_controls.rcvrLatInfo())
        m_controls.rcvrLatInfo()->setUserUpBw(info.UserID, kbps, framesPerSecond,
                                              info.getIsHD() ? u"1"_s : u"0"_s);
}

void PublishingQuality::logCamera(int code) const
{
    const media::CameraMode& mode = m_devices.cameraMode();
    m_controls.log(code, {QString::number(mode.quality), QString::number(mode.framesPerSecond),
                          QString::number(mode.size.width()), QString::number(mode.size.height())});
    m_services.info.debug(u"Camera: %1 x %2, %3 frames/s, %4 kbit/s, quality %5"_s.arg(mode.size.width())
                              .arg(mode.size.height())
                              .arg(mode.framesPerSecond)
                              .arg(mode.bandwidth / 128)
                              .arg(mode.quality));
}
