#include "live/receivedstreams.h"

#include "live/streamname.h"
#include "live/videoreceivingcontainer.h"
#include "session/controlslayer.h"
#include "session/p2pconnection.h"
#include "shell/checkdeviceconfig.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

void ReceivedStreams::receiveFMSVideo(VideoReceivingContainer& holder, const QString& streamName)
{
    audioStreamArr.erase(holder.id);
    // Android plays what others send from the file that the server writes of it.
    const bool fromFile = holder.isPlaying() && !holder.isIPadUserExist &&
                          m_uses.services.platform.device.osCode() == "android"_L1;
    if (auto stream =
            play(serverStream(), fromFile ? u"mp4:"_s + streamName + u".f4v"_s : streamName, streamName)) {
        receiverStreamInfo[holder.id] = stream;
        holder.play(std::move(stream));
    }
    m_uses.services.info.debug(u"ReceiveFMSVideo : streamName: %1 ,userName: %2 ,streamType: video"_s.arg(
        streamName, holder.name()));
}

void ReceivedStreams::receiveAudio(const Record& entry)
{
    const GlobalInfo& info = m_uses.services.info;
    const QString user = entry.text(u"userID");
    const QString name = entry.text(u"stream");
    const bool isPeer =
        entry.flag(u"p2pStatus") && info.UserP2PStatus == 2 && isConnected(info.P2PConnection);
    if (auto stream = play(isPeer ? info.P2PConnection->stream() : serverStream(), name, name)) {
        receiverStreamInfo[user] = stream;
        audioStreamArr[user] = {user, entry.text(u"userType"), isPeer ? u"true"_s : u"false"_s,
                                std::move(stream),
                                std::make_unique<ReceiverQuality>(m_uses, ReceiverQuality::Of::Audio)};
    }
    info.debug(u"%1 : streamName: %2 ,streamType: %3 ,userName : %4 ,p2pStatus : %5"_s.arg(
        isPeer ? u"ReceiveP2PAudio"_s : u"ReceiveFMSAudio"_s, name, entry.text(u"streamType"),
        entry.text(u"userName"), isPeer ? u"true"_s : u"false"_s));
}

void ReceivedStreams::leavePeers(const QString& streamName)
{
    for (auto& [user, holder] : audioStreamArr) {
        const bool isMeant = streamName.isEmpty() || (holder.myNs && holder.myNs->name == streamName);
        if (holder.p2pStatus != "true"_L1 || !isMeant || !holder.myNs)
            continue;
        const QString name = holder.myNs->name;
        holder.p2pStatus = u"false"_s;
        holder.myNs = play(serverStream(), name, name);
        receiverStreamInfo[user] = holder.myNs;
    }
}

std::unique_ptr<rtmp::Stream> ReceivedStreams::serverStream() const
{
    rtmp::Connection* const connection = m_uses.services.info.SFMSConnection;
    return connection && connection->isConnected() ? connection->stream() : nullptr;
}

std::shared_ptr<PlayedStream> ReceivedStreams::play(std::unique_ptr<rtmp::Stream> source,
                                                    const QString& playName, const QString& streamName)
{
    if (streamName.isEmpty() || !source)
        return nullptr;
    auto stream = std::make_shared<PlayedStream>();
    stream->name = streamName;
    auto& pace = m_paces[streamname::user(streamName)];
    if (!pace)
        pace = std::make_shared<media::LivePace>();
    stream->player = m_engine.player(std::move(source), pace);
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
    } else if (report == media::Report::SlowLine) {
        m_uses.controls.log(3758, {stream->name});
    } else if (report == media::Report::Unpublished) {
        const auto known = receiverStreamInfo.find(streamname::user(stream->name));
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
    m_paces.erase(userId);
}

void ReceivedStreams::keepOnly(const std::function<bool(const QString& userId)>& isHere)
{
    const auto isGone = [&](const auto& entry) { return !isHere(entry.first); };
    std::erase_if(audioStreamArr, isGone);
    std::erase_if(receiverStreamInfo, isGone);
    std::erase_if(dictMetaData, isGone);
    std::erase_if(m_paces, isGone);
}

const AudioReceivingContainer* ReceivedStreams::findAudioByUserId(const QString& userId) const
{
    const auto found = audioStreamArr.find(userId);
    return found == audioStreamArr.end() ? nullptr : &found->second;
}

const AudioReceivingContainer* ReceivedStreams::findPeer(const QString& userId) const
{
    const auto* const voice = findAudioByUserId(userId);
    return voice && voice->p2pStatus == "true"_L1 ? voice : nullptr;
}
