#include "live/publisherreports.h"

#include "base/numbers.h"
#include "live/owndevices.h"
#include "live/publishingquality.h"
#include "live/streamname.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/findingbandwidth.h"
#include "session/userexpdata.h"
#include "shell/globalinfo.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr int mostSecondsAbove = 20;
constexpr int mostPoorSeconds = 5;
constexpr int manyDropped = 3;     // pictures in a second
constexpr double leastTaken = 640; // bytes in a second; with less the line stands still
constexpr int secondsOfCalm = 10;

QString flag(bool on) { return on ? u"1"_s : u"0"_s; }
QString rounded(double value) { return numberText(std::round(value)); }

} // namespace

PublisherReports::PublisherReports(const Uses& uses) : m_uses(uses), m_info(uses.services.info)
{
    m_uses.controls.on<session::EachSecond>(m_life, [this] { second(); });
    m_uses.controls.on<session::EachMinute>(m_life, [this] { minute(); });
}

void PublisherReports::second()
{
    const QString before = m_stream ? m_stream->name : QString();
    m_stream = m_uses.streams.current();
    if (m_stream && m_stream->name != before) {
        m_meter = {};
        m_waitingBefore = 0; // went with the other one
    }
    if (m_stream)
        m_rates = m_meter.second(m_stream->counters);
    if (!m_uses.services.figures.isReady)
        return;
    ++m_seconds;
    if (m_stream) {
        sendMetadata();
        m_audioBytes += m_rates.audioBytes;
        m_videoBytes += m_rates.videoBytes;
        m_pictures += m_rates.pictures;
        watchQuality();
        watchDrops();
    }
    if (const auto* microphone = m_uses.devices.microphone())
        m_microphoneActivity += microphone->activityLevel();
    else if (m_uses.status.state(Medium::Voice) == ControlRecord::Off)
        m_microphoneActivity -= 2;
    if (m_uses.devices.camera()) // it moves, or it doesn't
        m_cameraActivity += m_rates.pictures > 0 ? 100 : 0;
}

void PublisherReports::sendMetadata()
{
    rtmp::Connection* const connection = m_info.SFMSConnection;
    if (!connection || !connection->isConnected())
        return;
    const ControlRecord& status = m_uses.status;
    Record record{{u"userID"_s, QString::number(m_info.UserID)},
                  {u"userType"_s, QString()},
                  {u"audioControl"_s, flag(status.sends(Medium::Voice))},
                  {u"videoControl"_s, flag(status.sends(Medium::Picture))},
                  {u"pMaxB"_s, rounded(m_rates.maxKbps())},
                  {u"df"_s, m_rates.droppedPictures - std::exchange(m_droppedTold, m_rates.droppedPictures)}};
    const bool isVideo = status.isAbout(Medium::Picture);
    if (isVideo && status.sends(Medium::Picture))
        record.set(u"streamType", "v");
    else if (status.isAbout(Medium::Voice) ||
             (isVideo && status.state(Medium::Picture) == ControlRecord::Off))
        record.set(u"streamType", "a");
    connection->call(u"StreamControlInformation"_s, {record});
}

// A picture that is held at its quality must not cost too much for too long.
void PublisherReports::watchQuality()
{
    if (!m_uses.quality.isQualityMode())
        return;
    const bool isMaximized = m_info.getIsVideoCntrMaximized();
    m_secondsAbove = m_rates.maxKbps() > (isMaximized ? 600 : 200) ? m_secondsAbove + 1 : 0;
    if (m_secondsAbove < mostSecondsAbove)
        return;
    m_secondsAbove = 0;
    m_uses.quality.holdBelow(isMaximized ? 450 : 130);
    m_uses.controls.log(5000, {numberText(m_rates.maxKbps())});
}

// Pictures that are dropped again and again say what the upload really carries. After a loss the upload test
// runs beside them, and fills every line: one that carries enough for any stream meanwhile isn't slow.
void PublisherReports::watchDrops()
{
    if (!m_uses.controls.isOneOnOneSession())
        return;
    const double dropped = m_rates.droppedPictures - std::exchange(m_droppedSeen, m_rates.droppedPictures);
    const double waits = m_stream->waitingBytes - std::exchange(m_waitingBefore, m_stream->waitingBytes);
    const auto& test = m_uses.controls.findingBandwidth;
    const double tested = test ? test->takeSentBytes() : 0;
    const double taken = m_rates.audioBytes + m_rates.videoBytes + tested - waits;
    const bool isOnlyTested = tested > 0 && isEnough(taken / 128);
    const bool isPoor = dropped >= manyDropped && !isOnlyTested, standsStill = isPoor && taken < leastTaken;
    if (!isPoor)
        m_slow = {};
    auto carried = isPoor && !standsStill ? m_slow.add(taken) : std::nullopt;
    if (!carried)
        carried = m_stalling.add(taken, isPoor, standsStill);
    if (carried)
        m_uses.controls.ownLineCarries(*carried / 128);
}

bool PublisherReports::isEnough(double kbps) const
{
    const ControlsLayer& controls = m_uses.controls;
    return controls.getBwDistribution(kbps, true, true, true).bandwidthToApply >=
           controls.getMaxStreamBwLimit();
}

std::optional<double> PublisherReports::Slow::add(double taken)
{
    bytes += taken;
    if (++seconds < mostPoorSeconds)
        return std::nullopt;
    return std::exchange(*this, {}).bytes / mostPoorSeconds;
}

// A good line that stalls once for some seconds is a good one afterwards. One that soon stalls again carries
// what it has taken since the first time.
std::optional<double> PublisherReports::Stalling::add(double taken, bool isPoor, bool standsStill)
{
    const bool begins = standsStill && !std::exchange(stoodStill, true);
    stoodStill = standsStill;
    if (begins && seconds > 0) {
        const Stalling before = std::exchange(*this, {});
        return before.bytes / before.seconds;
    }
    if (begins || seconds > 0) {
        ++seconds;
        bytes += taken;
        calm = isPoor ? 0 : calm + 1;
    }
    if (calm >= secondsOfCalm)
        *this = {};
    return std::nullopt;
}

void PublisherReports::minute()
{
    UserExpData& figures = m_uses.services.figures;
    if (!figures.isReady)
        return;
    const auto average = [this](double sum) { return m_seconds > 0 ? int(std::lround(sum / m_seconds)) : 0; };
    figures.avgCamActPerMin = average(m_cameraActivity);
    figures.avgMicActPerMin = average(m_microphoneActivity);
    figures.pubStreamInfo = describeStream();
    ++figures.componentCount;
    m_seconds = 0;
    m_audioBytes = m_videoBytes = m_pictures = 0;
    m_microphoneActivity = m_cameraActivity = 0;
}

QString PublisherReports::describeStream() const
{
    if (!m_stream)
        return {};
    const ControlRecord& control = m_uses.controls.audioVideoGlobalObj;
    const bool hasVideo = control.may(Medium::Picture);
    const auto video = control.state(Medium::Picture);
    const QString mode = hasVideo && video == ControlRecord::On                                    ? u"v"_s
                         : (hasVideo && video == ControlRecord::Off) || control.may(Medium::Voice) ? u"a"_s
                                                                                                   : u"w"_s;
    const bool hasCamera = m_uses.devices.hasCamera(), hasMicrophone = m_uses.devices.hasMicrophone();
    const media::CameraMode& camera = m_uses.devices.cameraMode();
    const QStringList fields{m_info.UserType() + QString::number(m_info.UserID) + u'_' + mode + u'_' +
                                 streamname::time(m_stream->name),
                             rounded(m_videoBytes),
                             rounded(m_audioBytes),
                             numberText(m_stream->counters.droppedPictures),
                             QString::number(hasCamera ? camera.quality : 0),
                             QString::number(hasCamera ? camera.bandwidth : 0),
                             rounded(m_seconds > 0 ? m_pictures / m_seconds : 0),
                             QString::number(hasMicrophone ? m_info.getMicRate() : 0),
                             QString::number(hasMicrophone ? m_info.getMicGain() : 0),
                             u"0"_s,
                             u"0"_s}; // of the peer group
    return fields.join(u',');
}
