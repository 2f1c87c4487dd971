#include "recording/voices/audiovideoplayer.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr auto bufferTime = 2s;
constexpr auto mostReserve = 8s; // that the server sends ahead while the clock is held
constexpr auto someReserve = 500ms;

constexpr auto patience = 5s;          // with a server that answers others
constexpr auto patienceWithLine = 35s; // when nobody hears of it; by then a line that is dead has been lost
constexpr auto longestSilence = 4s;    // of the whole line, while somebody waits
constexpr auto patienceForMore = 2s;   // once it has answered, and sends nothing: nothing was recorded here
constexpr auto longestPause = 1500ms;  // of a stream that comes, if slowly; the server sends 2 s ahead
constexpr auto betweenLooks = 250ms;
constexpr auto longGap = 500ms;

constexpr auto longestStep = 1s; // of a clock that runs
constexpr auto tolerance = 40ms;

} // namespace

AudioVideoPlayer::AudioVideoPlayer(Scheduler& scheduler, std::unique_ptr<media::Player> stream,
                                   QString videoId)
    : m_scheduler(scheduler), m_stream(std::move(stream)), m_videoId(std::move(videoId))
{
    m_stream->onReport = [this](media::Report report) { hear(report); };
    m_stream->onData = [this](const QString& handler, const ValueList& arguments) {
        hearData(handler, arguments);
    };
    m_stream->setBufferTime(bufferTime);
    m_stream->hold(true);
}

void AudioVideoPlayer::play(Time place)
{
    m_stream->hold(true);
    m_place = m_wanted = place;
    const bool isFirst = m_state == Idle;
    if (isFirst)
        m_stream->play(m_videoId);
    else if (std::exchange(m_isPaused, false))
        m_stream->pause(false);
    if (!isFirst || place > 0ms)
        seek();
    beginBuffering();
}

void AudioVideoPlayer::seek()
{
    if (!m_again.active()) // otherwise this one takes its turn
        ++m_awaitedSeeks;
    m_again.cancel();
    m_isFlushed = false;
    m_stream->seek(m_place);
}

// Of a microphone that was off nothing is recorded: a stream that is ahead after that waits for the clock.
void AudioVideoPlayer::follow(Time place, bool runs)
{
    listen();
    const bool isJump = place < m_wanted || place > m_wanted + longestStep;
    m_wanted = place;
    const Time lead = currentTime() - place;
    if (isJump ? std::chrono::abs(lead) > tolerance : isThere() && lead < -tolerance)
        play(place);
    else if (!runs || lead > (isRunning() ? tolerance : 0ms))
        pause();
    else
        playWithoutBufferEvent();
}

void AudioVideoPlayer::playWithoutBufferEvent()
{
    if (m_state != Waiting)
        return;
    m_state = Running;
    m_reserve.cancel();
    if (std::exchange(m_isPaused, false))
        m_stream->pause(false);
    m_stream->hold(false);
}

void AudioVideoPlayer::pause()
{
    if (m_state != Running)
        return;
    m_state = Waiting;
    m_stream->hold(true);
    m_reserve = m_scheduler.every(1s, [this] { limitReserve(); });
}

void AudioVideoPlayer::limitReserve()
{
    if (m_isPaused || m_stream->bufferLength() < mostReserve)
        return;
    m_isPaused = true;
    m_stream->pause(true);
}

void AudioVideoPlayer::starve()
{
    m_state = Silent;
    m_place = currentTime();
    m_stream->hold(true);
    raise<BufferEmpty>();
}

void AudioVideoPlayer::beginBuffering()
{
    m_news.cancel();
    m_reserve.cancel();
    m_lastReceived = m_lastSign = m_scheduler.now();
    m_hasAnswered = false;
    m_patience = m_scheduler.every(betweenLooks, [this] { watch(); });
    if (std::exchange(m_state, Buffering) != Buffering)
        raise<BufferingStart>();
}

// In a turn of its own: whoever is let go on this then begins with the same block of sound.
void AudioVideoPlayer::endBuffering(State state)
{
    m_patience.cancel();
    m_news = m_scheduler.after(0ms, [this, state] {
        m_state = state;
        if (state == Waiting)
            m_reserve = m_scheduler.every(1s, [this] { limitReserve(); });
        raise<BufferingEnd>();
    });
}

void AudioVideoPlayer::listen()
{
    const quint64 received = this->received();
    if (std::exchange(m_received, received) != received)
        m_lastReceived = m_scheduler.now();
}

// What runs dry in the middle of a stream may lack what was never recorded, or what the line holds back. The
// server knows: it is asked for this place. Nobody waits for what follows only later in the stream.
void AudioVideoPlayer::watch()
{
    listen();
    const quint64 byAll = line ? line->received() : m_received;
    if (std::exchange(m_receivedByAll, byAll) < byAll)
        m_lastSign = m_scheduler.now();
    const Time silence = m_scheduler.now() - m_lastReceived;
    const bool isHopeless = line && m_scheduler.now() - m_lastSign >= longestSilence && !line->doubt();
    const bool hasAsked = m_hasAnswered || m_awaitedSeeks > 0 || !m_hasStarted;
    if (isHopeless || currentTime() > m_place + longGap)
        endBuffering(Silent);
    else if (!hasAsked && silence >= (isLineSilent() ? patienceForMore : patience))
        seek(); // which drops what is on its way
    else if (hasAsked && silence >= (m_hasAnswered ? patienceForMore : patience) && !mayStillCome())
        endBuffering(Silent);
}

bool AudioVideoPlayer::mayStillCome() const
{
    const Time now = m_scheduler.now();
    if (!line || now - m_lastReceived >= patienceWithLine)
        return false;
    return m_hasAnswered ? line->isBusy() : m_hasStarted || isLineSilent();
}

bool AudioVideoPlayer::isLineSilent() const { return m_scheduler.now() - m_lastSign >= patienceForMore; }
bool AudioVideoPlayer::isFed() const { return m_scheduler.now() - m_lastReceived < longestPause; }
bool AudioVideoPlayer::isFilling() const { return isBuffering() && isFed(); }

void AudioVideoPlayer::hear(media::Report report)
{
    using media::Report;
    const bool isRefused = report == Report::InvalidTime;
    if (isRefused && m_awaitedSeeks == 1 && isLoading()) {
        m_again = m_scheduler.after(betweenLooks, [this] { m_stream->seek(m_place); });
        return;
    }
    if (report == Report::Sought || isRefused)
        m_awaitedSeeks = std::max(m_awaitedSeeks - 1, 0);
    m_hasStarted |= report == Report::Started;
    if (report == Report::Started || report == Report::Sought) {
        m_lastReceived = m_scheduler.now();
        m_hasAnswered = m_awaitedSeeks == 0;
    }
    m_isCut |= report == Report::NoRoom;
    if (report == Report::NotFound || report == Report::Failed)
        complete(VideoComplete::Missing);
    else if (report == Report::Unseen)
        raise<PicturesUnseen>();
    else if (m_awaitedSeeks > 0)
        return; // it was about the place before
    else if (report == Report::Full && (m_state == Buffering || m_state == Silent))
        endBuffering(Waiting);
    else if (report == Report::Flushed)
        m_isFlushed = true;
    else if (report == Report::Empty && !isAtEnd())
        starve();
    else if (report == Report::Empty || isRefused)
        complete();
}

void AudioVideoPlayer::complete(VideoComplete::Reason reason)
{
    m_patience.cancel();
    m_news.cancel();
    m_again.cancel();
    m_awaitedSeeks = 0;
    m_state = Silent;
    raise(VideoComplete{m_isCut ? VideoComplete::NoRoom : reason});
}

void AudioVideoPlayer::hearData(const QString& handler, const ValueList& arguments)
{
    const Record data = arguments.empty() ? Record() : arguments.front().toRecord();
    if (handler == "onMetaData"_L1)
        m_totalDuration = data.number(u"duration");
    else if (handler == "onMouseData"_L1)
        raise(MouseData{{data.integer(u"mouseX"), data.integer(u"mouseY")}});
}

// Where nobody knows how long it is, only the server can tell.
bool AudioVideoPlayer::isAtEnd() const
{
    const double told = m_totalDuration > 0 ? m_totalDuration : double(videoDuration.count()) / 1000;
    const double now = double(m_stream->time().count()) / 1000;
    return m_isFlushed || (told > 0 && std::ceil(now) >= std::floor(told));
}

// A file, of which the place may still be on its way. Not every server tells how large it is.
bool AudioVideoPlayer::isLoading() const
{
    const auto loaded = m_stream->loaded();
    return m_videoId.startsWith("http"_L1) &&
           (!m_hasStarted || loaded.bytes < loaded.total || m_scheduler.now() - m_lastReceived < 1s);
}

bool AudioVideoPlayer::hasReserve() const { return isRunning() && m_stream->bufferLength() > someReserve; }

quint64 AudioVideoPlayer::received() const
{
    const auto statistics = m_stream->statistics();
    return statistics.audioBytes + statistics.videoBytes + quint64(m_stream->loaded().bytes);
}

AudioVideoPlayer::Time AudioVideoPlayer::currentTime() const
{
    return m_awaitedSeeks > 0 ? m_place : m_stream->time();
}

} // namespace recording
