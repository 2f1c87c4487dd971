#pragma once

#include "practice/habits/habits.h"
#include "practice/server/recordedstreams.h"
#include "rtmp/linewatch.h"

#include <map>

namespace practice {

// The streams of one class: what one client publishes reaches everybody who plays it, and lies ready later if
// the client wanted it recorded.
class StreamRelay
{
public:
    using Peer = rtmp::Peer;

    StreamRelay(Scheduler& scheduler, const Habits& habits, RecordedStreams& recorded)
        : m_scheduler(scheduler), m_habits(habits), m_recorded(recorded)
    {}

    // False when somebody else publishes under this name.
    bool publish(Peer& peer, quint32 stream, const QString& name, rtmp::Stream::Publish mode);
    // From 0 on a recorded one is meant, else a live one. A name that nobody publishes yet is waited for.
    void play(Peer& peer, quint32 stream, const QString& name, double start);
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
        auto operator<=>(const End&) const = default;
    };
    struct Player
    {
        End end;
        bool wantsAudio = true;
        bool wantsVideo = true;
        bool paused = false;
        bool seesPicture = false;  // a picture can only start with a key frame
        bool hasJustTurned = true; // to this picture: he needn't wait for the next one
        rtmp::LineWatch line;
    };
    struct Channel
    {
        End publisher;
        std::vector<Player> players;
        // What a decoder needs before anything else.
        rtmp::MediaMessage description{rtmp::MediaMessage::Data};
        rtmp::MediaMessage videoSetup{rtmp::MediaMessage::Video};
        rtmp::MediaMessage audioSetup{rtmp::MediaMessage::Audio};
        std::optional<Recording> recording;
        qsizetype recordedBytes = 0;
        std::optional<size_t> lastKeyFrame; // its place in the recording
    };
    void playRecorded(Peer& peer, quint32 stream, const QString& name);
    void deliver(Player& player, const rtmp::MediaView& message) const;
    void showAtOnce(Player& player, const Channel& channel) const;
    void keep(const QString& name, Channel& channel);
    template <class Predicate>
    void endWhere(Predicate isOver);

    Scheduler& m_scheduler;
    const Habits& m_habits;
    RecordedStreams& m_recorded;
    QHash<QString, Channel> m_channels;
    std::map<End, std::shared_ptr<RecordedPlay>> m_plays;
    std::map<End, std::chrono::milliseconds> m_bufferLengths;
};

} // namespace practice
