#pragma once

#include "rtmp/peer.h"

#include <QHash>

namespace practice {

// The live streams of one class: what one client publishes reaches everybody who plays it.
class StreamRelay
{
public:
    using Peer = rtmp::Peer;

    // False when somebody else publishes under this name.
    bool publish(Peer& peer, quint32 stream, const QString& name, rtmp::Stream::Publish mode);
    // A name that nobody publishes yet is waited for.
    void play(Peer& peer, quint32 stream, const QString& name);
    void take(Peer& peer, quint32 stream, const rtmp::MediaView& message);
    void command(Peer& peer, quint32 stream, const QString& command, const ValueList& arguments);
    void close(Peer& peer, quint32 stream);
    void forget(Peer& peer); // it is gone
    size_t players(const QString& name) const { return m_channels.value(name).players.size(); }

private:
    struct End // of a stream, at one client
    {
        Peer* peer = nullptr;
        quint32 stream = 0;
        bool operator==(const End&) const = default;
    };
    struct Player
    {
        End end;
        bool wantsAudio = true;
        bool wantsVideo = true;
        bool paused = false;
        bool seesPicture = false; // a picture can only start with a key frame
    };
    struct Channel
    {
        End publisher;
        std::vector<Player> players;
        // What a decoder needs before anything else.
        rtmp::MediaMessage description{rtmp::MediaMessage::Data};
        rtmp::MediaMessage videoSetup{rtmp::MediaMessage::Video};
        rtmp::MediaMessage audioSetup{rtmp::MediaMessage::Audio};
    };
    static void deliver(Player& player, const rtmp::MediaView& message);
    template <class Predicate>
    void endWhere(Predicate isOver);

    QHash<QString, Channel> m_channels;
};

} // namespace practice
