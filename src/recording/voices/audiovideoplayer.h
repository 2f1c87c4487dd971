#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "media/picture.h"
#include "media/player.h"

#include <QPoint>

namespace recording {

// One recorded stream. Told to play, it fills its buffer and waits until it is let go, so that several begin
// in the same moment; what it buffers goes on coming meanwhile.
class AudioVideoPlayer final : public EventTarget
{
public:
    using Time = std::chrono::milliseconds;
    struct BufferingStart
    {
        static constexpr auto name = "bufferingStart";
    };
    struct BufferingEnd // nobody has to wait for it any longer
    {
        static constexpr auto name = "bufferingEnd";
    };
    struct BufferEmpty // in the middle of the stream: the network is slow, or nothing was recorded here
    {
        static constexpr auto name = "bufferEmpty";
    };
    struct VideoComplete // or nothing lies at this place of the stream
    {
        static constexpr auto name = "videoComplete";
        enum Reason { Over, Missing, NoRoom } reason = Over; // NoRoom: on the disk, for the rest of a file
    };
    struct PicturesUnseen // this device can't show them, though there may be something to hear
    {
        static constexpr auto name = "picturesUnseen";
    };
    struct MouseData // the pointer on a shared screen
    {
        static constexpr auto name = "mouseData";
        QPoint place;
    };

    AudioVideoPlayer(Scheduler& scheduler, std::unique_ptr<media::Player> stream, QString videoId);

    Time videoDuration{0}; // as others tell it, for a stream that doesn't; 0: they don't either
    // The other streams on the same line tell why this one gets nothing. When none of them gets anything, the
    // line holds the server's answer back. When one of them fills its buffer, the line is slow, and this one
    // waits for its turn.
    struct Line
    {
        std::function<quint64()> received; // by all, in bytes
        std::function<bool()> isBusy;
        std::function<bool()> doubt; // whether it is there at all; false: nothing will come
    };
    std::optional<Line> line; // without it the server is taken to be there

    void play(Time place);
    void beginBuffering(); // where it is
    // Keeps it at the place of a clock that runs or stands. After a jump it buffers there.
    void follow(Time place, bool runs);
    void setVolume(double level) { m_stream->setVolume(level); }

    bool isBuffering() const { return m_state == Buffering; }
    bool isFed() const;     // something comes, if only slowly
    bool isFilling() const; // its buffer
    bool isRunning() const { return m_state == Running; }
    bool hasReserve() const; // it runs, and not from hand to mouth
    Time currentTime() const;
    quint64 received() const; // bytes
    media::Picture* picture() const { return &m_stream->picture(); }

private:
    // Silent: nothing comes, and the others go on without it. Of a microphone that is switched off nothing is
    // recorded.
    enum State { Idle, Buffering, Waiting, Running, Silent };

    void hear(media::Report report);
    void hearData(const QString& handler, const ValueList& arguments);
    void playWithoutBufferEvent();
    void pause();
    void seek();
    void starve();
    void complete(VideoComplete::Reason reason = VideoComplete::Over);
    void endBuffering(State state);
    void listen();
    void watch();
    bool mayStillCome() const;
    bool isLineSilent() const;
    void limitReserve();
    bool isThere() const { return m_state == Waiting || m_state == Running; } // it has something to play
    bool isAtEnd() const;
    bool isLoading() const;

    Scheduler& m_scheduler;
    std::unique_ptr<media::Player> m_stream;
    QString m_videoId;
    State m_state = Idle;
    Time m_wanted{0};        // the clock's place
    Time m_place{0};         // where it buffers
    int m_awaitedSeeks = 0;  // that the server hasn't answered
    bool m_isPaused = false; // the server
    bool m_hasStarted = false;
    bool m_hasAnswered = false; // the server, to what it was asked for last
    bool m_isFlushed = false;
    bool m_isCut = false;       // the disk was full
    double m_totalDuration = 0; // s
    quint64 m_received = 0;     // bytes
    Time m_lastReceived{0};
    quint64 m_receivedByAll = 0;
    Time m_lastSign{0}; // of the server
    Timer m_patience, m_reserve, m_news, m_again;
};

} // namespace recording
