#include "recording/films/movieplayer.h"

using namespace Qt::StringLiterals;

namespace recording {

MoviePlayer::MoviePlayer(const Playback& playback, MovieScene::Kind kind)
    : m_playback(playback), m_scene(kind)
{
    playback.gate.on<ReadinessGate::Changed>(m_life, [this] {
        if (!m_playback.gate.isWanted()) // all has stopped, and all goes on together
            goOn();
        follow();
    });
}

void MoviePlayer::open(const Tab& tab)
{
    if (m_scene.kind == MovieScene::LiveVideo)
        m_scene = m_liveStarts.of(m_playback.session, tab.index);
    else
        m_scene = m_movieStarts.of(m_playback.session, tab.index);
}

void MoviePlayer::apply(const EventRecord& record)
{
    const MovieScene before = m_scene;
    m_scene.apply(record);
    if (before.since != m_scene.since) // somebody did something with the film
        m_stoppedAt.reset();
}

void MoviePlayer::goOn()
{
    if (std::exchange(m_stoppedAt, std::nullopt))
        emit changed();
}

void MoviePlayer::mouseClickMoviePlayPauseButton()
{
    if (m_stoppedAt)
        m_stoppedAt.reset();
    else if (m_scene.isPlaying)
        m_stoppedAt = m_scene.placeAt(m_now);
    follow();
    emit changed();
}

void MoviePlayer::show(Time now)
{
    m_now = now;
    const bool isPlayable = !m_scene.isForeign && !m_scene.address.isEmpty();
    const QString address =
        isPlayable && (m_scene.isShown || m_scene.isPlaying) ? m_scene.address : QString();
    const bool isOther = std::exchange(m_address, address) != address;
    if (isOther) {
        m_stoppedAt.reset();
        m_film.reset();
        if (!address.isEmpty()) {
            m_film = std::make_unique<VideoPlayer>(m_playback, address);
            m_film->setMuted(m_isMuted);
        }
    }
    follow();
    const bool isOver = m_scene.kind == MovieScene::LiveVideo && m_film && m_film->hasEnded();
    const bool isShown = m_scene.isOn() && !isOver;
    if (std::exchange(m_wasPlaying, isPlaying()) != isPlaying() ||
        std::exchange(m_isShown, isShown) != isShown || std::exchange(m_box, m_scene.box) != m_scene.box ||
        isOther)
        emit changed();
}

void MoviePlayer::follow()
{
    if (m_film)
        m_film->follow(m_stoppedAt.value_or(m_scene.placeAt(m_now)), isPlaying());
}

void MoviePlayer::end()
{
    m_scene = MovieScene(m_scene.kind);
    show(m_now);
}

void MoviePlayer::setMuted(bool muted)
{
    m_isMuted = muted;
    if (m_film)
        m_film->setMuted(muted);
}

QString MoviePlayer::describe() const
{
    if (!m_scene.isOn())
        return u"no film"_s;
    return u"film %1 %2 at %3 ms"_s.arg(m_scene.name, m_scene.isPlaying ? u"plays"_s : u"stands"_s)
        .arg(m_scene.placeAt(m_now).count());
}

} // namespace recording
