/*
 * Runs one film at a time through a common interface, be it a streamed file or a video of the
 * service. Calls from the window act on the medium directly, while the user's actions act on it
 * and are then reported to the dispatcher. The player also listens to that dispatcher and turns
 * reports into events for its own window, some of them only when its user is a presenter.
 */
#include "mediaplayer/display/filmplayer.h"

#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/servicevideo.h"
#include "mediaplayer/display/streamedfile.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

FilmPlayer::FilmPlayer(const Uses& uses) : m_uses(uses), m_osType(uses.platform.device.osCode())
{
    hearReports();
}

FilmPlayer::~FilmPlayer() = default;

Stage FilmPlayer::stage()
{
    return {m_uses.platform.scheduler, m_uses.texts, m_screen, m_controls, m_uses.reports};
}

// Reports ---------------------------------------------------------------------------------------------------

void FilmPlayer::hearReports()
{
    m_uses.reports.on<reports::SeekUpdate>(this, [this] { raise(events::Seek{m_uses.reports.seekTime}); });
    m_uses.reports.on<reports::MediaAction>(
        this, [this] { raise(events::MediaActionChange{m_uses.reports.medAct}); });
    // The others go by the presenter's player.
    m_uses.reports.on<reports::ProgUpdate>(this, [this] {
        // Asked at each report and not when subscribing, so a later setUserType() counts from the
        // next report on.
        if (isPresenter())
            raise(events::ProgUpdate{m_uses.reports.timeElapsed, m_uses.reports.totalTime});
    });
    m_uses.reports.on<reports::VolUpdate>(this, [this] {
        if (isPresenter())
            raise(events::VolUpdate{m_uses.reports.volChange});
    });
    m_uses.reports.on<reports::VideoEnd>(this, [this] {
        if (isPresenter())
            raise<events::VidEnd>();
    });
}

// For the window --------------------------------------------------------------------------------------------

void FilmPlayer::playMedia(const QString& source, const QString& kind, const QString& label,
                           const QString& subType)
{
    // An empty source leaves the film that is open untouched.
    if (source.isEmpty())
        return;
    // This resets the controls and the screen, so the rights, the title and the paused state have
    // to be set after it.
    closeMedium();
    allowControls();
    setMediaValues(source, kind, label, subType);
    m_screen.setTitle(label);
    // Any other kind ends here: the film is named by its values and title, but there is no medium
    // and hasFilm() stays false.
    if (kind != "wp"_L1)
        return;
    // The start second is used up: with seekValue at 90 this file begins at 90 and the next one at
    // 0, unless it is set again. isPlaying keeps its value.
    m_medium = std::make_unique<StreamedFile>(
        stage(), Medium::Name{source, label, kind, subType},
        StreamedFile::Source{m_uses.platform.connections, m_uses.platform.media},
        StreamedFile::Start{std::exchange(seekValue, 0), isPlaying});
    m_controls.setPaused(!isPlaying);
    m_volume.begin();
    emit changed();
}

void FilmPlayer::loadYouTube(const QString& link, int from, bool, bool inPlayState, int total)
{
    // A service video that is open is kept and only gets another link. A streamed file, or no
    // medium at all, gives null here and leads to closeMedium().
    auto* video = dynamic_cast<ServiceVideo*>(m_medium.get());
    if (!video)
        closeMedium();
    // An empty videoService counts like a wrong system. Either way the message is shown and the
    // current values stay as they were.
    if (m_osType.toLower() != "android"_L1 || !m_uses.videoService) {
        m_screen.setTitle({});
        m_screen.showError(u"Youtube video cannot be played in the iPad version of this app."_s);
        return;
    }
    if (!video) {
        const Platform& platform = m_uses.platform;
        m_medium =
            std::make_unique<ServiceVideo>(stage(), YTPlayer::Uses{platform.scheduler, platform.http,
                                                                   platform.settings, m_uses.videoService});
        video = static_cast<ServiceVideo*>(m_medium.get());
    }
    // Needed when the video was kept, since closeMedium(), which hides the error otherwise, wasn't
    // called then.
    m_screen.hideError();
    allowControls();
    setMediaValues(link, u"yt"_s, link, u"yt"_s);
    m_screen.setTitle(link);
    video->load(link, {from, inPlayState, total});
    emit changed();
}

void FilmPlayer::startPlayer()
{
    // The button follows even without a medium, but isPlaying doesn't, so the choice made for the
    // next file stays.
    m_controls.setPaused(false);
    if (!m_medium)
        return;
    isPlaying = true;
    m_medium->play();
}

void FilmPlayer::pausePlayer()
{
    // isPlaying isn't touched: it tells how the next file begins, not whether this one runs.
    m_controls.setPaused(true);
    if (m_medium)
        m_medium->pause();
}

void FilmPlayer::seekPlayer(double second)
{
    // A seek also drops a start second that was kept for the next file, even when no medium is
    // open.
    seekValue = 0;
    if (m_medium)
        m_medium->seek(second);
}

void FilmPlayer::closeMedium()
{
    // The medium is given the same screen and controls by stage(), so it goes before they are
    // reset; in the other order it could still change them.
    m_medium.reset();
    emit changed();
    m_controls.reset();
    m_screen.setBusy(false);
    m_screen.setSound(false);
    m_screen.hideError();
}

void FilmPlayer::closeMedia()
{
    // Goes further than the change from one film to the next: volume, title, link and start second
    // go too. The type and the labels stay until setMediaValues().
    closeMedium();
    m_volume.reset();
    m_screen.setTitle({});
    currentUrl.clear();
    seekValue = 0;
}

double FilmPlayer::elapsed() const
{
    // Only a medium of kind "wp" tells its time here; a service video gives 0.
    return m_medium && m_medium->name().kind == "wp"_L1 ? m_medium->elapsed() : 0;
}

// A negative total becomes 0, which seekTo() takes as unknown.
int FilmPlayer::getTotalTime() const { return m_medium ? std::max(m_medium->total(), 0) : 0; }

void FilmPlayer::setMediaValues(const QString& link, const QString& kind, const QString& label,
                                const QString& subType)
{
    currentUrl = link;
    currentType = kind;
    currentLabel = label;
    currentSubType = subType;
}

// Rights ----------------------------------------------------------------------------------------------------

void FilmPlayer::setUserType(const QString& type)
{
    m_userType = type;
    emit changed();
}

void FilmPlayer::setHasWritingControl(bool may)
{
    m_mayWrite = may;
    // Without a current link the controls stay as they are, and allowControls() enables them once
    // a film is loaded.
    if (!currentUrl.trimmed().isEmpty())
        m_controls.setEnabled(may);
    emit changed();
}

void FilmPlayer::allowControls()
{
    // Only enables, so this call doesn't take away controls that the window has enabled for a user
    // without the right.
    if (m_mayWrite)
        m_controls.setEnabled(true);
}

// The user's doing ------------------------------------------------------------------------------------------

void FilmPlayer::changePlayPause(bool paused)
{
    if (!m_medium)
        return;
    // Read before the medium is told, so the report carries the second at which the user pressed.
    const Medium::Name name = m_medium->name();
    const int position = m_medium->position();
    paused ? pausePlayer() : startPlayer();
    // Reported here and not in startPlayer() or pausePlayer(), which the window calls too;
    // otherwise what others did would go out as this user's doing.
    m_uses.reports.mediaActionChangeHandler(paused ? u"pause"_s : u"play"_s, name.link, name.label, position,
                                            name.kind, name.subType);
}

void FilmPlayer::pressSlider()
{
    if (m_medium)
        m_medium->setFollowed(false);
}

void FilmPlayer::releaseSlider()
{
    if (m_medium)
        m_medium->setFollowed(true);
}

// The percent loses its fraction first, then the second does: 50.9 of a film of 245 seconds counts
// as 50, makes 122.5 and gives 122.
int FilmPlayer::secondAt(double percent) const { return int(getTotalTime() * int(percent) * 0.01); }

QString FilmPlayer::timeAt(double percent) const { return PlaybackControls::timeText(secondAt(percent)); }

void FilmPlayer::seekTo(double percent)
{
    if (!m_medium || getTotalTime() == 0) // nobody knows which place is meant
        return;
    const int second = secondAt(percent);
    const Medium::Name name = m_medium->name();
    // If the medium turns the seek down, nothing is reported and the others stay where they are.
    if (m_medium->seekByUser(second))
        m_uses.reports.updateSeekValue(second, name.link, name.label, name.kind);
}

void FilmPlayer::changeMute(bool muted)
{
    // Comes before the report, which reads the mute state back from the controls.
    m_volume.muteByUser(muted);
    reportMute();
}

void FilmPlayer::updatePlayerVolume(double volume)
{
    // The report tells only muted or not, never the level, and goes out only when slide() returns
    // true.
    if (m_volume.slide(volume))
        reportMute();
}

void FilmPlayer::reportMute()
{
    if (!m_medium)
        return;
    const Medium::Name name = m_medium->name();
    m_uses.reports.muteUnmuteChange(m_controls.isMuted() ? u"m"_s : u"um"_s, m_medium->position(), name.link,
                                    name.label, name.kind);
}

void FilmPlayer::tryAgain()
{
    if (m_medium)
        m_medium->tryAgain();
}

} // namespace mediaplayer
