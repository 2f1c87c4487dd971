#include "live/receivingstatistics.h"

#include "base/numbers.h"
#include "live/receivedstreams.h"
#include "live/streamname.h"
#include "live/videoroster.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/userexpdata.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Of one stream, behind the name of its user.
QString entry(const QString& type, const QString& streamName, const QString& isPeer,
              std::initializer_list<double> numbers)
{
    QString text = u'_' + type + u'_' + streamname::time(streamName) + u'_' + isPeer;
    for (const double number : numbers)
        text += u',' + numberText(std::floor(number + 0.5));
    return text + u':';
}

} // namespace

ReceivingStatistics::ReceivingStatistics(const Uses& uses) : m_uses(uses)
{
    m_uses.controls.on<session::EachSecond>(m_life, [this] { twoSecondPingHandler(); });
    m_uses.controls.on<session::EachMinute>(m_life, [this] { oneMinPingHandler(); });
}

void ReceivingStatistics::Sample::add(const StreamRates& rates)
{
    audioBytes += rates.audioBytes;
    videoBytes += rates.videoBytes;
    pictures += rates.pictures;
    maxBytes = std::max(maxBytes, rates.maxBytes);
}

void ReceivingStatistics::twoSecondPingHandler()
{
    const bool isReady = m_uses.services.figures.isReady;
    averageCounter += isReady;
    // A judgement may stop a video or end a stream, so the list is a copy.
    for (const auto& [userId, weak] : std::map(m_uses.streams.receiverStreamInfo)) {
        const auto stream = weak.lock();
        if (!stream)
            continue;
        const StreamRates rates = stream->meter.second(stream->counters());
        if (!isReady)
            continue;
        twoSecDataDic[userId].add(rates);
        const auto sender = m_uses.streams.dictMetaData.find(userId);
        if (!m_uses.streams.findPeer(userId) && sender != m_uses.streams.dictMetaData.end() &&
            m_uses.controls.isOneOnOneSession())
            judge(stream->name, rates, Record(sender->second));
    }
}

void ReceivingStatistics::judge(const QString& streamName, const StreamRates& rates, const Record& sender)
{
    const QString userId = sender.text(u"userID");
    ReceiverQuality* quality = nullptr;
    if (sender.number(u"videoControl") == 1) {
        if (const auto* holder = m_uses.roster.findVideoByUserId(userId))
            quality = holder->quality.get();
    } else if (sender.number(u"audioControl") == 1) {
        if (const auto* holder = m_uses.streams.findAudioByUserId(userId))
            quality = holder->quality.get();
    }
    if (quality)
        quality->controlStreamByQoS(streamName, rates, sender);
}

void ReceivingStatistics::oneMinPingHandler()
{
    UserExpData& figures = m_uses.services.figures;
    if (!figures.isReady)
        return;
    unsigned videos = 0, voices = 0;
    QString entries, peers;
    for (const auto& [userId, weak] : m_uses.streams.receiverStreamInfo) {
        const auto stream = weak.lock();
        if (const auto* const peer = m_uses.streams.findPeer(userId); peer && stream) {
            if (const auto sample = twoSecDataDic.extract(userId))
                peers += peer->userType + userId +
                         entry(u"a"_s, stream->name, u"1"_s,
                               {0, sample.mapped().audioBytes, sample.mapped().maxBytes, 0, 0});
            continue;
        }
        const auto sender = m_uses.streams.dictMetaData.find(userId);
        if (!stream || sender == m_uses.streams.dictMetaData.end())
            continue;
        const bool isVideo = sender->second.number(u"videoControl") == 1;
        videos += isVideo;
        voices += !isVideo && sender->second.number(u"audioControl") == 1;
        if (const auto sample = twoSecDataDic.extract(userId))
            entries += describe(sender->second, *stream, sample.mapped());
    }
    figures.numVideoRunning = videos;
    figures.numAudioRunning = voices;
    figures.modeOfVideo = m_uses.roster.isMaximized() ? 2 : 0;
    figures.receiveStreamInfo = entries + peers;
    ++figures.componentCount;
    averageCounter = 0;
}

QString ReceivingStatistics::describe(const Record& sender, const PlayedStream& stream,
                                      const Sample& sample) const
{
    return sender.text(u"userType") + sender.text(u"userID") +
           entry(sender.text(u"streamType"), stream.name, u"0"_s,
                 {sample.videoBytes, sample.audioBytes, sample.maxBytes,
                  averageCounter > 0 ? sample.pictures / averageCounter : 0,
                  stream.counters().droppedPictures});
}
