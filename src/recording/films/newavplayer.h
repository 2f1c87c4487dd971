#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "media/engine.h"

#include <QHash>

namespace recording {

// Plays a recorded stream that lies as a file on a web server. What is asked for before anything is known of
// the file waits, and it plays on only when enough of it has come. No past class uses it yet: the cameras and
// microphones come from media servers (voices/audiovideoplayer.h).
class NewAVPlayer final : public EventTarget
{
public:
    struct PlayerReady
    {
        static constexpr auto name = "playerReady";
    };
    struct BufferingStart
    {
        static constexpr auto name = "bufferingStart";
    };
    struct BufferingEnd
    {
        static constexpr auto name = "bufferingEnd";
    };
    struct RemainingBytsToLoad // has changed
    {
        static constexpr auto name = "remainingBytsToLoad";
    };
    struct StreamNotAvailable
    {
        static constexpr auto name = "streamNotAvailable";
    };
    struct MetadataFired
    {
        static constexpr auto name = "metadataFired";
    };

    NewAVPlayer(Scheduler& scheduler, media::Engine& engine);

    void setSource(const QString& address);
    void play();
    void seek(double second);
    void pause(); // at once, also while it is being loaded
    void playWithoutBufferEvent();
    void setVolume(double volume) { m_player->setVolume(volume); }
    void setActive(bool active) { m_isActive = active; } // an inactive one doesn't look whether more has come

    bool isReady() const { return m_duration > 0; }
    bool isBuffering() const { return m_isBuffering; }
    double currentTime() const { return double(m_player->time().count()) / 1000; }
    double duration() const { return m_duration; }
    QString remainingBytsToLoad() const { return m_remaining; } // % of the file
    const Record& dicMetaData() const { return m_metadata; }
    media::Picture& picture() { return m_player->picture(); }

    double bufferTime = 10; // s that have to be there beyond the place

private:
    enum Action { Play, Seek };
    struct Request
    {
        Action action;
        double second;
    };
    void enqueue(const Request& request);
    void readFromQueue();
    void startBuffering();
    void endBuffering();
    void newPlay();
    void newSeek(double second);
    double loadedTime() const;
    void tellRemaining();
    void hear(media::Report report);
    void describe(const Record& file);

    Scheduler& m_scheduler;
    std::unique_ptr<media::Player> m_player;
    double m_duration = 0;
    Record m_metadata;
    std::vector<Request> m_queue; // at most one of each action, in the order of their latest requests
    bool m_isBuffering = false;
    bool m_wasPlaying = false; // goes on when enough has come
    bool m_isSeeking = false;  // to a place that has not come yet
    bool m_isActive = true;
    double m_bufferTarget = 0; // s; 0: none
    double m_loadedTime = 0;   // s, when it last looked
    QString m_remaining;
    Timer m_replay, m_poll;
};

} // namespace recording
