/*
 * Shows the film of a scene in a VideoPlayer and lets the user stop or play it apart from the
 * class. open() and apply() change only the scene; show() then loads or drops the film, follow()
 * hands on place and state, and tell() reports differences. While m_isPlayingAlone has a value it
 * overrules the class.
 */
#include "recording/films/movieplayer.h"

using namespace Qt::StringLiterals;

namespace recording {

MoviePlayer::MoviePlayer(const Playback& playback, MovieScene::Kind kind)
    : m_playback(playback), m_scene(kind)
{
    playback.gate.on<ReadinessGate::Changed>(m_life, [this] {
        const bool isWanted = m_playback.gate.isWanted();
        // The gate may report a change that leaves isWanted() as it was; the user's own choice
        // outlasts that.
        if (std::exchange(m_wasWanted, isWanted) != isWanted)
            m_isPlayingAlone.reset();
        follow();
        tell();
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
    // A record that moves the clock changes `since`. One that merely repeats what is known, such
    // as "z" for the film that is on, leaves it and the user's choice alone.
    const Time before = m_scene.since;
    m_scene.apply(record);
    if (before != m_scene.since) // somebody did something with the film
        m_isPlayingAlone.reset();
}

void MoviePlayer::beginAnew()
{
    m_isPlayingAlone.reset();
    if (m_film && m_film->hasFailed())
        m_address.clear(); // show() loads it again
}

void MoviePlayer::mouseClickMoviePlayPauseButton()
{
    if (!m_film)
        return;
    const bool plays = !isPlaying();
    // Starting what the class plays means joining it again, at its place and not where the user
    // stopped.
    if (plays && classPlays())
        m_isPlayingAlone.reset();
    else
        m_isPlayingAlone = plays;
    follow();
    tell();
}

void MoviePlayer::show(Time now)
{
    m_now = now;
    const bool isPlayable = !m_scene.isForeign && !m_scene.address.isEmpty();
    // A minimized film that still runs keeps its player. One that is hidden and stands still is
    // dropped, and loaded again when it comes back.
    const QString address =
        isPlayable && (m_scene.isShown || m_scene.isPlaying) ? m_scene.address : QString();
    if (std::exchange(m_address, address) != address) {
        m_isPlayingAlone.reset();
        m_film.reset();
        if (!address.isEmpty()) {
            m_film = std::make_unique<VideoPlayer>(m_playback, address);
            m_film->setMuted(m_isMuted);
            connect(m_film.get(), &VideoPlayer::ended, this, [this] {
                // Asks whether there is a choice, not which. It then becomes false instead of
                // being reset, because follow() would otherwise take the film from its end to the
                // class's place.
                if (!m_isPlayingAlone)
                    return;
                m_isPlayingAlone = false;
                follow();
                tell();
            });
        }
        emit changed();
    }
    follow();
    tell();
}

void MoviePlayer::follow()
{
    if (m_film && m_isPlayingAlone)
        m_film->playAlone(*m_isPlayingAlone);
    else if (m_film)
        m_film->follow(m_scene.placeAt(m_now), m_scene.isPlaying);
}

void MoviePlayer::tell()
{
    // A live video that has run out disappears although no record closed it; a film stays at its
    // end.
    const bool isOver = m_scene.kind == MovieScene::LiveVideo && m_film && m_film->hasEnded();
    const bool isShown = m_scene.isOn() && !isOver;
    const bool isOther = std::exchange(m_wasPlaying, isPlaying()) != isPlaying();
    if (std::exchange(m_isShown, isShown) != isShown || std::exchange(m_box, box()) != box() || isOther)
        emit changed();
}

void MoviePlayer::setRoom(const QSizeF& room)
{
    m_room = room;
    tell();
}

void MoviePlayer::end()
{
    // The new scene has no address, so show() lets the film go.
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
