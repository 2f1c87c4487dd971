/*
 * Opens a file paused and lets it run when enough of it has come. Requests wait in a queue until
 * the metadata brings a duration. After that play() and seek() start looking at intervals how much
 * is loaded, and endBuffering() lets the film go on once the target is reached.
 */
#include "recording/films/newavplayer.h"

#include "base/numbers.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace recording {

NewAVPlayer::NewAVPlayer(Scheduler& scheduler, media::Engine& engine)
    : m_scheduler(scheduler), m_player(engine.filePlayer())
{
    m_player->onReport = [this](media::Report report) { hear(report); };
    m_player->onData = [this](const QString& handler, const ValueList& arguments) {
        if (handler == u"onMetaData" && !arguments.empty())
            describe(arguments.front().toRecord());
    };
}

void NewAVPlayer::setSource(const QString& address)
{
    m_player->play(address);
    // The file is opened but held, until endBuffering() or playWithoutBufferEvent() releases it.
    m_player->pause(true);
}

void NewAVPlayer::play()
{
    if (!isReady())
        return enqueue({Play, 0});
    m_wasPlaying = true;
    // endBuffering() sees m_wasPlaying when the seek is done.
    if (m_isSeeking)
        return; // it plays from there
    m_poll = m_scheduler.after(150ms, [this] { newPlay(); });
    if (!m_isBuffering)
        startBuffering();
}

void NewAVPlayer::seek(double second)
{
    if (!std::isfinite(second))
        second = 0;
    if (!isReady())
        return enqueue({Seek, second});
    // The player itself stays where it is until newSeek() finds enough loaded beyond the new
    // place.
    m_isSeeking = true;
    m_poll = m_scheduler.after(100ms, [=, this] { newSeek(second); });
    startBuffering();
}

void NewAVPlayer::pause()
{
    // Loading goes on, but endBuffering() won't start the film any more.
    m_wasPlaying = false;
    m_player->pause(true);
}

void NewAVPlayer::playWithoutBufferEvent()
{
    if (isReady() && !m_isBuffering)
        m_player->pause(false);
}

void NewAVPlayer::enqueue(const Request& request)
{
    // The latest request of a kind wins and moves to the back: Seek 5, Play, Seek 9 becomes Play,
    // Seek 9.
    std::erase_if(m_queue, [&](const Request& earlier) { return earlier.action == request.action; });
    m_queue.push_back(request);
}

void NewAVPlayer::readFromQueue()
{
    for (const Request& request : std::exchange(m_queue, {}))
        request.action == Play ? playWithoutBufferEvent() : seek(request.second);
}

void NewAVPlayer::startBuffering()
{
    m_isBuffering = true;
    raise<BufferingStart>();
}

void NewAVPlayer::endBuffering()
{
    m_poll.cancel();
    // With 0 the next newPlay() sets a new target from the place reached by then.
    m_bufferTarget = 0;
    m_isSeeking = false;
    if (m_wasPlaying)
        m_player->pause(false);
    if (std::exchange(m_isBuffering, false))
        raise<BufferingEnd>();
}

void NewAVPlayer::newPlay()
{
    if (!m_isActive)
        return;
    // Never beyond the end, or it would wait for ever: at 20 s of 25, with a bufferTime of 10, the
    // target is 25.
    if (m_bufferTarget == 0)
        m_bufferTarget = std::min(currentTime() + bufferTime, m_duration);
    // Compares what the last look found; tellRemaining() below measures anew for the next one.
    if (m_loadedTime >= m_bufferTarget)
        return endBuffering();
    m_poll = m_scheduler.after(500ms, [this] { newPlay(); });
    tellRemaining();
}

void NewAVPlayer::newSeek(double second)
{
    if (!m_isActive)
        return;
    m_bufferTarget = std::min(second + bufferTime, m_duration);
    if (m_loadedTime >= m_bufferTarget) {
        m_player->seek(media::Player::Time(qint64(std::clamp(second, 0.0, m_duration) * 1000)));
        return endBuffering();
    }
    m_poll = m_scheduler.after(500ms, [=, this] { newSeek(second); });
    tellRemaining();
}

double NewAVPlayer::loadedTime() const
{
    const auto [bytes, total] = m_player->loaded();
    // An estimate that takes the bytes as spread evenly: 2 of 8 MB of a 120 s film count as 30 s.
    return total > 0 ? double(bytes) / double(total) * m_duration : 0;
}

// Last of all: somebody may hear it and let this player go.
void NewAVPlayer::tellRemaining()
{
    m_loadedTime = loadedTime();
    // Target 30 s, loaded 18 s, duration 120 s: 10 % of the film is still to come.
    const double remaining = (m_bufferTarget - m_loadedTime) / m_duration * 100;
    if (remaining < 0)
        return;
    m_remaining = numberText(remaining, 1);
    raise<RemainingBytsToLoad>();
}

void NewAVPlayer::hear(media::Report report)
{
    if (report == media::Report::NotFound || report == media::Report::Failed)
        raise<StreamNotAvailable>();
}

void NewAVPlayer::describe(const Record& file)
{
    m_metadata = file;
    const bool wasReady = isReady();
    // Keeps the longest duration told, so later metadata can't make a ready player unready.
    m_duration = std::max(file.number(u"duration"), m_duration);
    if (!wasReady && isReady()) {
        m_replay = m_scheduler.after(500ms, [this] { readFromQueue(); });
        raise<PlayerReady>();
    }
    raise<MetadataFired>();
}

} // namespace recording
