#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "base/worker.h"
#include "media/livepace.h"
#include "media/player.h"
#include "media/sounddecoder.h"
#include "media/soundtrack.h"
#include "media/videodecoder.h"
#include "rtmp/stream.h"

#include <variant>

namespace media {

// What has come of a stream or a file, and where playing is in it. Time passes only in play(); what happened
// meanwhile waits to be taken.
class Playout
{
public:
    enum class Kind { Live, Recorded };
    using FindWorker = std::function<Worker&()>;

    // Pictures that take long are decoded by a worker, if there can be one.
    explicit Playout(FindWorker findWorker = {});

    void begin(Kind kind);   // another stream
    void seek(qint64 place); // what comes from now on belongs there; of a recorded one
    void add(const rtmp::MediaView& message);
    void finish(); // all has come
    void keep(std::shared_ptr<LivePace> pace) { m_pace = std::move(pace); }
    void pause(bool paused);
    void hold(bool held) { m_isHeld = held; }
    void skip(qint64 length); // as far as a recorded one has come
    void expectRepeats();     // some servers begin anew after a pause
    void setBufferTime(qint64 time) { m_bufferTime = time; }
    qint64 bufferTime() const { return m_bufferTime; }
    void tell(Report report) { m_events.push_back(report); } // among its own
    void dropSound();
    void dropPictures(); // the next one begins with a key frame

    // Time goes on by one block. True when there is sound in it.
    bool play(Block& block, std::chrono::milliseconds latency);
    // One picture that is due. Each takes a while, so they are asked for one by one; false: there is none, or
    // a worker has not done the last one yet.
    bool decodePicture();

    using Event = std::variant<Report, QByteArray>; // the latter is a data message as it came
    std::vector<Event> takeEvents() { return std::exchange(m_events, {}); }
    Frame takePicture() { return std::exchange(m_picture, {}); } // the newest one that is due

    qint64 time() const { return qint64(m_position); }
    qint64 duration() const { return m_duration; } // 0 when the stream doesn't tell
    qint64 bufferLength() const { return std::max<qint64>(m_newest - time(), 0); }
    bool isTooFull() const { return m_waitingBytes > mostWaiting; }
    double activity() const { return m_activity; }
    qint64 pictureDelay() const; // of what has come live, behind its voice
    quint64 shownPictures() const { return m_shown; }
    quint64 droppedPictures() const { return m_dropped; }

private:
    static constexpr qsizetype mostWaiting = 32 << 20;
    enum class State { Idle, Waiting, Playing, Ended };
    struct Message
    {
        qint64 time = 0;
        bool isSetup = false;
        QByteArray payload;
    };
    struct Lane // sounds or pictures
    {
        std::deque<Message> messages;
        qint64 newest = -1;           // nothing yet
        std::optional<quint32> stamp; // the last one
        bool mayRepeat = false;
        bool isKnown = false; // at least one message could be read
        int refused = 0;      // messages that could not, before the first that could
    };

    void clear();
    qint64 placeOf(quint32 stamp, Lane& lane);
    qint64 dataPlaceOf(quint32 stamp) const;
    void addMedia(Lane& lane, const rtmp::MediaView& message, bool isSetup);
    void refuse(Lane& lane);
    void addData(const rtmp::MediaView& message);
    Message takeFirst(Lane& lane);
    static qsizetype sizeOf(const Message& message);

    void wait();
    void skipGap();
    bool advanceLive(double lead, Block& block);
    bool advanceRecorded(double lead, Block& block);
    void dropSoundsBefore(double time);
    void decodeSound(double until);
    double seen() const; // up to where pictures are due
    bool needsPicture() const;
    bool lacksPicture() const { return needsPicture() && (m_isDecoding || !m_pictures.messages.empty()); }
    void leaveOutLate();
    struct Decoded
    {
        bool isTaken = false, waitsForKey = false;
        std::deque<VideoDecoder::Picture> pictures;
    };
    using Decode = std::function<bool(VideoDecoder&, std::deque<VideoDecoder::Picture>&)>;
    void beginDecoding();
    void decode(const Decode& work);
    void take(Decoded& decoded);
    void refusePicture(bool waitsForKey);
    void showDue();
    void reportDue();

    Kind m_kind = Kind::Recorded;
    State m_state = State::Idle;
    bool m_isPaused = false;
    bool m_isHeld = false;
    bool m_isComplete = false;
    bool m_hasToldEnd = false;
    bool m_hasShown = false; // a picture since it began or was sought
    double m_shownAt = 0;    // the newest picture
    qint64 m_bufferTime = 100;
    double m_position = 0;
    qint64 m_newest = 0;
    qint64 m_duration = 0; // as the stream itself tells

    std::optional<quint32> m_stamp; // the last one, and its place
    qint64 m_stampPlace = 0;

    Lane m_sounds, m_pictures;
    std::deque<Message> m_data; // as it came: read, it can take a hundred times as much memory
    qsizetype m_dataBytes = 0;
    qsizetype m_waitingBytes = 0; // of sounds and pictures

    std::shared_ptr<LivePace> m_pace = std::make_shared<LivePace>();
    std::chrono::milliseconds m_silence{0}; // since the last sound came
    SoundDecoder m_soundDecoder;
    double m_soundRoom = 0; // ms that may be decoded now
    SoundTrack m_track;
    double m_activity = 0;
    const FindWorker m_findWorker;
    Worker* m_worker = nullptr;                   // has the decoder, since a picture took long
    std::shared_ptr<VideoDecoder> m_videoDecoder; // of this stream
    bool m_isDecoding = false;                    // beside the event loop
    std::unique_ptr<Lifetime> m_place;            // until it goes on elsewhere
    bool m_isDrained = true;
    std::deque<VideoDecoder::Picture> m_decoded;
    bool m_hasDecoded = false; // a picture since it began
    int m_undecoded = 0;       // pictures that could not be, since the last that could
    Frame m_picture;
    quint64 m_shown = 0, m_dropped = 0;
    std::vector<Event> m_events;
};

} // namespace media
