#include "live/receivingstatistics.h"

#include "base/numbers.h"
#include "live/receivedstreams.h"
#include "live/videoroster.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/userexpdata.h"

#include <cmath>

using namespace Qt::StringLiterals;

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
        if (sender != m_uses.streams.dictMetaData.end() && m_uses.controls.isOneOnOneSession())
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
    QString entries;
    for (const auto& [userId, weak] : m_uses.streams.receiverStreamInfo) {
        const auto stream = weak.lock();
        const auto sender = m_uses.streams.dictMetaData.find(userId);
        if (!stream || sender == m_uses.streams.dictMetaData.end())
            continue;
        const bool isVideo = sender->second.number(u"videoControl") == 1;
        videos += isVideo;
        voices += !isVideo && sender->second.number(u"audioControl") == 1;
        if (const auto sample = twoSecDataDic.extract(userId))
            entries +=
                describe(sender->second, stream->name, sample.mapped(), stream->counters().droppedPictures);
    }
    figures.numVideoRunning = videos;
    figures.numAudioRunning = voices;
    figures.modeOfVideo = m_uses.roster.isMaximized() ? 2 : 0;
    figures.receiveStreamInfo = entries;
    ++figures.componentCount;
    averageCounter = 0;
}

QString ReceivingStatistics::describe(const Record& sender, const QString& streamName, const Sample& sample,
                                      double dropped) const
{
    const auto rounded = [](double value) { return numberText(std::floor(value + 0.5)); };
    const QStringList numbers{
        rounded(sample.videoBytes), rounded(sample.audioBytes), rounded(sample.maxBytes),
        rounded(averageCounter > 0 ? sample.pictures / averageCounter : 0), numberText(dropped)};
    const QString time = streamName.isEmpty() ? u"0"_s : streamName.section(u'_', 4, 4);
    return sender.text(u"userType") + sender.text(u"userID") + u'_' + sender.text(u"streamType") + u'_' +
           time + u"_0,"_s + numbers.join(u',') + u':';
}
