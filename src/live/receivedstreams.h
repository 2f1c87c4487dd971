#pragma once

#include "live/playedstream.h"
#include "live/receiverquality.h"
#include "media/engine.h"
#include "session/services.h"

#include <map>

class VideoReceivingContainer;

// The stream of somebody who is heard and not seen.
struct AudioReceivingContainer
{
    QString userID, userType;
    QString p2pStatus = QStringLiteral("false"); // "true": it comes from the peer group
    std::shared_ptr<PlayedStream> myNs;          // none while nothing is played
    std::unique_ptr<ReceiverQuality> quality;
};

// The streams of the others that are played. A user sends one at a time, so a new one replaces the last:
// nobody is heard twice.
class ReceivedStreams
{
public:
    ReceivedStreams(const ReceiverQuality::Uses& uses, media::Engine& engine) : m_uses(uses), m_engine(engine)
    {}

    void receiveFMSVideo(VideoReceivingContainer& holder, const QString& streamName);
    void receiveAudio(const Record& entry); // from the peer group, where he is in it and this user too
    void leavePeers(const QString& streamName = {}); // that stream, or all, come from the server now
    void forget(const QString& userId);              // he has left
    void keepOnly(const std::function<bool(const QString& userId)>& isHere);

    const AudioReceivingContainer* findAudioByUserId(const QString& userId) const;
    const AudioReceivingContainer* findPeer(const QString& userId) const; // whose voice comes from the group
    // By user id: what is played of him now, and what his client last told about it.
    std::map<QString, std::weak_ptr<PlayedStream>> receiverStreamInfo;
    std::map<QString, Record> dictMetaData;

private:
    std::unique_ptr<rtmp::Stream> serverStream() const; // none while the server can't be reached
    std::shared_ptr<PlayedStream> play(std::unique_ptr<rtmp::Stream> stream, const QString& playName,
                                       const QString& streamName);
    void heardOf(const std::weak_ptr<PlayedStream>& stream, media::Report report);

    ReceiverQuality::Uses m_uses;
    media::Engine& m_engine;
    // By user id.
    std::map<QString, AudioReceivingContainer> audioStreamArr;
    std::map<QString, std::shared_ptr<media::LivePace>> m_paces;
};
