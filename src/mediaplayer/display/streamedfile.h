#pragma once

#include "base/scheduler.h"
#include "media/player.h"
#include "mediaplayer/display/medium.h"
#include "net/homenetwork.h"
#include "rtmp/connection.h"

namespace media {
class Engine;
}

namespace mediaplayer {

// A film or a sound of the media server, on a connection of its own. Whatever is asked for while there is no
// connection holds once there is one again.
class StreamedFile final : public Medium
{
public:
    struct Source
    {
        rtmp::ConnectionMaker connections;
        media::Engine& engine;
    };
    struct Start
    {
        int second = 0;
        bool isPlaying = true;
    };
    StreamedFile(const Stage& stage, const Name& name, const Source& source, const Start& start);
    ~StreamedFile() override;

    void play() override;
    void pause() override;
    void seek(double second) override;
    bool shift(double seconds) override;
    bool isComing(double second) const override;
    void setMuted(bool muted) override;
    void setVolume(double volume) override;
    void setFollowed(bool followed) override;
    void tryAgain() override;
    int total() const override { return std::max(int(m_length), 0); }
    double elapsed() const override { return place(); }
    bool isWaiting() const override { return !m_isPaused && (!isOpen() || m_patience.active()); }

private:
    static constexpr auto toBegin = 200ms; // of a film must be there before it plays

    void open();
    void connect(); // what is on the screen stays until the film is there
    void connectBy(HomeNetwork::Way way);
    void hearServer(const rtmp::Status& status);
    void begin();
    void hearPlayer(media::Report report);
    void readDescription(const Record& film);
    void started();
    void expectMore(Scheduler::Duration enough = toBegin); // from the server, or say that there is nothing
    void stopExpecting();
    void fillReserve(); // for the unsteadiness of the network
    void letGo();       // of a film that waits for the others
    void fail(const QString& reason, Scheduler::Duration ago = {});
    void lose(const QString& reason, Scheduler::Duration ago = {}); // for the time being

    bool isOpen() const { return m_player && m_connection->isConnected(); }
    bool isLost() const { return !m_connection || (m_player && !m_connection->isConnected()); }
    void serverBeginsAt(double second);
    double serverPlace() const; // in seconds
    bool isLineFull() const;
    bool setPaused(bool paused); // false when it was so already
    double place() const;        // in seconds
    void applyVolume() const;
    void follow();
    void showPlace(double second);
    void endIn(double seconds);
    void end();

    const Source m_source;
    const QString m_address, m_streamName;
    double m_length = -1; // in seconds, as the film itself tells
    bool m_isPaused;
    bool m_isFollowed = true;
    bool m_isMuted = false;
    double m_volume = 10;
    std::optional<double> m_awaited; // place from which the film is to play on
    bool m_hasAllCome = false;
    bool m_hasStarted = false; // on this connection
    // A server sends a film as fast as it plays, and a little ahead.
    Scheduler::Duration m_zero{0}, m_pausedAt{0}; // when it was at the beginning, and stopped
    Scheduler::Duration m_reserve{0};             // that it is asked to send ahead

    std::unique_ptr<QObject> m_asker; // for the way to the server
    std::unique_ptr<rtmp::Connection> m_connection;
    std::unique_ptr<media::Player> m_player;
    std::optional<Scheduler::Duration> m_lostAt;
    Timer m_begin, m_clock, m_patience, m_end, m_retry;
    Timer m_held; // for the others
};

} // namespace mediaplayer
