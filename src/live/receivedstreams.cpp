#include "live/receivedstreams.h"

#include "live/videoreceivingcontainer.h"
#include "session/controlslayer.h"
#include "shell/checkdeviceconfig.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace {

// Behind the letter of his role and before the first mark.
QString userIn(const QString& streamName) { return streamName.section(u'_', 0, 0).mid(1); }

} // namespace

void ReceivedStreams::receiveFMSVideo(VideoReceivingContainer& holder, const QString& streamName)
{
    audioStreamArr.erase(holder.id);
    // Android plays what others send from the file that the server writes of it.
    const bool fromFile = holder.isPlaying() && !holder.isIPadUserExist &&
                          m_uses.services.platform.device.osCode() == "android"_L1;
    if (auto stream = play(fromFile ? u"mp4:"_s + streamName + u".f4v"_s : streamName, streamName)) {
        receiverStreamInfo[holder.id] = stream;
        holder.play(std::move(stream));
    }
    m_uses.services.info.debug(u"ReceiveFMSVideo : streamName: %1 ,userName: %2 ,streamType: video"_s.arg(
        streamName, holder.name()));
}

void ReceivedStreams::receiveFMSAudio(const Record& entry)
{
    const QString user = entry.text(u"userID");
    const QString name = entry.text(u"stream");
    if (auto stream = play(name, name)) {
        receiverStreamInfo[user] = stream;
        audioStreamArr[user] = {user, entry.text(u"userType"), u"false"_s, std::move(stream),
                                std::make_unique<ReceiverQuality>(m_uses, ReceiverQuality::Of::Audio)};
    }
    m_uses.services.info.debug(
        u"ReceiveFMSAudio : streamName: %1 ,streamType: %2 ,userName : %3 ,p2pStatus : false"_s.arg(
            name, entry.text(u"streamType"), entry.text(u"userName")));
}

std::shared_ptr<PlayedStream> ReceivedStreams::play(const QString& playName, const QString& streamName)
{
    rtmp::Connection* const connection = m_uses.services.info.SFMSConnection;
    if (streamName.isEmpty() || !connection || !connection->isConnected())
        return nullptr;
    auto stream = std::make_shared<PlayedStream>();
    stream->name = streamName;
    stream->player = m_engine.player(connection->stream());
    stream->player->onReport = [this, weak = std::weak_ptr(stream)](media::Report report) {
        heardOf(weak, report);
    };
    stream->player->play(playName, true);
    return stream;
}

void ReceivedStreams::heardOf(const std::weak_ptr<PlayedStream>& weak, media::Report report)
{
    const auto stream = weak.lock();
    if (!stream)
        return;
    if (report == media::Report::Full) {
        stream->player->setBufferTime(0ms);
    } else if (report == media::Report::Unpublished) {
        const auto known = receiverStreamInfo.find(userIn(stream->name));
        // The notice about an old stream may come after the new one has begun.
        if (known == receiverStreamInfo.end() || known->second.lock() != stream)
            return;
        dictMetaData.erase(known->first);
        receiverStreamInfo.erase(known);
    }
}

void ReceivedStreams::forget(const QString& userId)
{
    audioStreamArr.erase(userId);
    receiverStreamInfo.erase(userId);
    dictMetaData.erase(userId);
}

void ReceivedStreams::keepOnly(const std::function<bool(const QString& userId)>& isHere)
{
    const auto isGone = [&](const auto& entry) { return !isHere(entry.first); };
    std::erase_if(audioStreamArr, isGone);
    std::erase_if(receiverStreamInfo, isGone);
    std::erase_if(dictMetaData, isGone);
}

const AudioReceivingContainer* ReceivedStreams::findAudioByUserId(const QString& userId) const
{
    const auto found = audioStreamArr.find(userId);
    return found == audioStreamArr.end() ? nullptr : &found->second;
}
