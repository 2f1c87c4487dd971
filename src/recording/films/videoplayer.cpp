#include "recording/films/videoplayer.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr Time bufferTime = 2s;
constexpr Time tolerance = 300ms;                 // nobody sees that a film is as far beside the rest
constexpr Time toleranceAtEnd = 1s;               // which few files tell exactly
constexpr Scheduler::Duration patience = 20s;     // with a server that sends nothing
constexpr Scheduler::Duration patienceAtEnd = 3s; // when all seems to have come, and not that far

} // namespace

VideoPlayer::VideoPlayer(const Playback& playback, const QString& address)
    : m_scheduler(playback.platform.scheduler), m_gate(playback.gate),
      m_player(playback.platform.media.filePlayer())
{
    m_player->onReport = [this](media::Report report) { hear(report); };
    m_player->onData = [this](const QString& handler, const ValueList& arguments) {
        take(handler, arguments);
    };
    m_player->setBufferTime(bufferTime);
    m_player->play(address);
    wait();
}

void VideoPlayer::follow(Time place, bool isPlaying)
{
    if (m_hasFailed)
        return;
    doubtLength();
    const bool hasEnded = m_duration > 0ms && place >= m_duration;
    if (std::exchange(m_hasEnded, hasEnded) != hasEnded)
        emit changed();
    if (m_hasEnded) // its last picture stays, also after a jump
        place = std::max(m_duration - tolerance, Time(0));
    const bool isEarly = !m_wait && place >= m_asked && place < m_next;
    setPaused(!isPlaying || m_hasEnded || isEarly || !m_gate.runs());
    if (!m_isReady)
        m_wanted = place;
    else if (!isEarly && std::chrono::abs(place - (m_wait ? m_wanted : m_player->time())) >
                             (m_hasEnded ? toleranceAtEnd : tolerance))
        seek(place);
}

// Some files tell that they are shorter than they are: then more has come already.
void VideoPlayer::doubtLength()
{
    if (m_player->time() + m_player->bufferLength() > m_duration + toleranceAtEnd)
        m_duration = 0ms; // until it has been played to its end
}

void VideoPlayer::playAlone(bool isPlaying)
{
    doubtLength();
    const bool isAtEnd = m_duration > 0ms && m_player->time() + tolerance >= m_duration;
    if (isPlaying && m_isPaused && isAtEnd)
        seek(0ms);
    setPaused(!isPlaying);
}

void VideoPlayer::setPaused(bool isPaused)
{
    if (std::exchange(m_isPaused, isPaused) != isPaused)
        m_player->pause(isPaused);
}

void VideoPlayer::seek(Time place)
{
    m_wanted = m_asked = place;
    m_next = 0ms;
    m_isBeyond = m_hasAllCome = false;
    wait();
    ask();
}

void VideoPlayer::ask()
{
    ++m_awaitedSeeks;
    m_player->seek(m_asked);
}

void VideoPlayer::wait()
{
    if (m_wait)
        return;
    m_loaded = 0;
    m_since = m_scheduler.now();
    m_watch = m_scheduler.every(500ms, [this] { look(); });
    m_wait = m_gate.hold(ReadinessGate::Film);
    emit changed();
}

void VideoPlayer::look()
{
    const auto [bytes, total] = m_player->loaded(); // the same while nobody knows how large it is
    if (std::exchange(m_loaded, bytes) != bytes)
        m_since = m_scheduler.now();
    const auto waited = m_scheduler.now() - m_since;
    if (m_isBeyond && bytes == total && waited >= patienceAtEnd) {
        m_duration = m_player->lastPlace(); // there is no more of it
        return stopWaiting();
    }
    if (waited >= patience)
        return fail();
    if (std::exchange(m_isBeyond, false))
        ask(); // it may have come that far by now
}

void VideoPlayer::stopWaiting()
{
    m_watch.cancel();
    auto wait = std::move(m_wait);
    emit changed();
    wait.release(); // last: everything may start now
}

void VideoPlayer::fail()
{
    m_hasFailed = true;
    m_player->close(); // it may be heard
    m_player->picture().clear();
    stopWaiting();
}

// Where nothing was recorded the film stands at what comes next until the class is there.
void VideoPlayer::goOn()
{
    if (std::chrono::abs(m_wanted - m_asked) > tolerance)
        return seek(m_wanted);
    if (m_wait)
        m_next = m_player->time() > m_asked + tolerance ? m_player->time() : 0ms;
    stopWaiting();
}

// Many files tell a wrong length, or none.
void VideoPlayer::end()
{
    if (!m_hasAllCome && (m_duration == 0ms || m_player->time() + toleranceAtEnd < m_duration)) {
        m_wanted = m_asked = m_player->time();
        return wait();
    }
    m_duration = m_player->time();
    emit ended();
}

void VideoPlayer::hear(media::Report report)
{
    using media::Report;
    if (report == Report::Sought || report == Report::InvalidTime)
        --m_awaitedSeeks;
    const bool isOfTheFile = report == Report::NotFound || report == Report::Failed ||
                             report == Report::Unseen || report == Report::NoRoom;
    if (m_awaitedSeeks > 0 && !isOfTheFile)
        return; // it was about the place before
    switch (report) {
    case Report::Full:
        m_isReady = true;
        goOn();
        break;
    case Report::Flushed:
        m_hasAllCome = true;
        break;
    case Report::Empty:
        end();
        break;
    case Report::NoRoom:
        m_isCut = true;
        break;
    case Report::InvalidTime:
        m_isBeyond = true; // of what has come so far
        break;
    case Report::NotFound:
    case Report::Failed:
    case Report::Unseen:
        fail();
        break;
    default:
        break;
    }
}

void VideoPlayer::take(const QString& handler, const ValueList& arguments)
{
    const Record record = arguments.empty() ? Record() : arguments.front().toRecord();
    if (handler == u"onMetaData"_s) {
        m_duration = Time(qint64(std::clamp(record.number(u"duration"), 0.0, 1e6) * 1000));
    } else if (handler == u"onMouseData"_s) {
        m_hasPointer = true;
        m_pointer = {std::floor(record.number(u"mouseX")), std::floor(record.number(u"mouseY"))};
        emit pointerMoved();
    }
}

} // namespace recording
