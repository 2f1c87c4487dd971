#include "mediaplayer/display/displaycomp.h"

#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/servicevideo.h"
#include "mediaplayer/display/streamedfile.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

DisplayComp::DisplayComp(const Uses& uses)
    : m_uses(uses), m_library(uses.platform.settings), m_osType(uses.platform.device.osCode())
{
    m_library.on<AddPlayLibFile>(
        this, [this] { startFromLibrary(m_library.filePath, m_library.fileLabel, m_library.fileType); });
    m_library.on<CloseMediaLib>(this, [this] { closeLibrary(); });
    hearReports();
}

DisplayComp::~DisplayComp() = default;

Stage DisplayComp::stage()
{
    return {m_uses.platform.scheduler, m_uses.texts, m_screen, m_controls, m_uses.reports};
}

// Reports ---------------------------------------------------------------------------------------------------

void DisplayComp::hearReports()
{
    m_uses.reports.on<reports::SeekUpdate>(this, [this] {
        readReport();
        seekValue = m_uses.reports.seekTime;
        const QPointer<DisplayComp> self(this);
        raise<events::Seek>();
        if (self)
            seekValue = 0; // or the next film would begin there
    });
    passOn<reports::MediaAction, events::MediaActionChange>(false);
    passOn<reports::ProgUpdate, events::ProgUpdate>(true);
    passOn<reports::VolUpdate, events::VolUpdate>(true);
    passOn<reports::VideoEnd, events::VidEnd>(true);
}

template <class Report, class Event>
void DisplayComp::passOn(bool fromPresenterOnly)
{
    m_uses.reports.on<Report>(this, [this, fromPresenterOnly] {
        if (fromPresenterOnly && !isPresenter())
            return;
        readReport();
        raise<Event>();
    });
}

void DisplayComp::readReport()
{
    const CommonEventDispatcher& told = m_uses.reports;
    urlStr = told.ytLink;
    labelToDisplay = told.mediaLabel;
    loadPlayer = told.playerLoaded;
    fileSubType = told.libSubType;
    mediaAction = told.medAct;
    volStatus = told.volChange;
    currentTime = told.timeElapsed;
    timeDuration = told.totalTime;
}

// For the window --------------------------------------------------------------------------------------------

void DisplayComp::playMedia(const QString& source, const QString& kind, const QString& label,
                            const QString& subType)
{
    if (source.isEmpty())
        return;
    closeMedium();
    allowControls();
    setMediaValues(source, kind, label, subType);
    m_screen.setTitle(label);
    if (kind != "wp"_L1)
        return;
    m_medium = std::make_unique<StreamedFile>(
        stage(), Medium::Name{source, label, kind, subType},
        StreamedFile::Source{m_uses.platform.connections, m_uses.platform.media},
        StreamedFile::Start{std::exchange(seekValue, 0), isPlaying});
    m_controls.setPaused(!isPlaying);
    m_volume.begin();
    emit changed();
}

void DisplayComp::loadYouTube(const QString& link, int from, bool, bool inPlayState, int total)
{
    auto* video = dynamic_cast<ServiceVideo*>(m_medium.get());
    if (!video)
        closeMedium();
    if (m_osType.toLower() != "android"_L1 || !m_uses.videoService) {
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
    m_screen.hideError();
    allowControls();
    setMediaValues(link, u"yt"_s, link, u"yt"_s);
    m_screen.setTitle(link);
    video->load(link, {from, inPlayState, total});
    emit changed();
}

void DisplayComp::startPlayer()
{
    m_controls.setPaused(false);
    if (!m_medium)
        return;
    isPlaying = true;
    m_medium->play();
}

void DisplayComp::pausePlayer()
{
    m_controls.setPaused(true);
    if (m_medium)
        m_medium->pause();
}

void DisplayComp::seekPlayer(double second)
{
    seekValue = 0;
    if (m_medium)
        m_medium->seek(second);
}

void DisplayComp::closeMedium()
{
    m_medium.reset();
    emit changed();
    m_controls.reset();
    m_screen.setBusy(false);
    m_screen.setSound(false);
    m_screen.hideError();
}

void DisplayComp::closeMedia()
{
    closeMedium();
    m_volume.reset();
    m_screen.setTitle({});
    currentUrl.clear();
    seekValue = 0;
}

double DisplayComp::elapsed() const
{
    return m_medium && m_medium->name().kind == "wp"_L1 ? m_medium->elapsed() : 0;
}

int DisplayComp::getTotalTime() const { return m_medium ? std::max(m_medium->total(), 0) : 0; }

void DisplayComp::setMediaValues(const QString& link, const QString& kind, const QString& label,
                                 const QString& subType)
{
    currentUrl = link;
    currentType = kind;
    currentLabel = label;
    currentSubType = subType;
}

// Rights ----------------------------------------------------------------------------------------------------

void DisplayComp::setUserType(const QString& type)
{
    m_userType = type;
    emit changed();
}

void DisplayComp::setHasWritingControl(bool may)
{
    m_mayWrite = may;
    if (!currentUrl.trimmed().isEmpty())
        m_controls.setEnabled(may);
    emit changed();
}

void DisplayComp::allowControls()
{
    if (m_mayWrite)
        m_controls.setEnabled(true);
}

void DisplayComp::setCbMxMn(bool maximized)
{
    if (std::exchange(m_isMaximized, maximized) != maximized)
        emit changed();
}

void DisplayComp::setHasWindowButtons(bool has)
{
    if (std::exchange(m_hasWindowButtons, has) != has)
        emit changed();
}

// The user's doing ------------------------------------------------------------------------------------------

void DisplayComp::changePlayPause(bool paused)
{
    if (!m_medium)
        return;
    const Medium::Name name = m_medium->name();
    const int position = m_medium->position();
    paused ? pausePlayer() : startPlayer();
    m_uses.reports.mediaActionChangeHandler(paused ? u"pause"_s : u"play"_s, name.link, name.label, position,
                                            name.kind, name.subType);
}

void DisplayComp::pressSlider()
{
    if (m_medium)
        m_medium->setFollowed(false);
}

void DisplayComp::releaseSlider()
{
    if (m_medium)
        m_medium->setFollowed(true);
}

int DisplayComp::secondAt(double percent) const { return int(getTotalTime() * int(percent) * 0.01); }

QString DisplayComp::timeAt(double percent) const { return PlaybackControls::timeText(secondAt(percent)); }

void DisplayComp::seekTo(double percent)
{
    if (!m_medium)
        return;
    const int second = secondAt(percent);
    const Medium::Name name = m_medium->name();
    if (m_medium->seekByUser(second))
        m_uses.reports.updateSeekValue(second, name.link, name.label, name.kind);
}

void DisplayComp::changeMute(bool muted)
{
    m_volume.muteByUser(muted);
    reportMute();
}

void DisplayComp::updatePlayerVolume(double volume)
{
    if (m_volume.slide(volume))
        reportMute();
}

void DisplayComp::reportMute()
{
    if (!m_medium)
        return;
    const Medium::Name name = m_medium->name();
    m_uses.reports.muteUnmuteChange(m_controls.isMuted() ? u"m"_s : u"um"_s, m_medium->position(), name.link,
                                    name.label, name.kind);
}

void DisplayComp::tryAgain()
{
    if (m_medium)
        m_medium->tryAgain();
}

void DisplayComp::done()
{
    pausePlayer();
    raise<events::ClosePlayer>();
}

// Library and playlist --------------------------------------------------------------------------------------

void DisplayComp::setLibListDataProviders(const QStringList& types, const MediaFiles& files)
{
    m_library.hear(MediaList{types, files});
}

void DisplayComp::openLibrary()
{
    m_isLibraryOpen = true;
    emit changed();
}

void DisplayComp::closeLibrary()
{
    m_isLibraryOpen = false;
    emit changed();
}

void DisplayComp::addContentLibraryFile(const QString& name, const QString& path, const QString& type)
{
    startFromLibrary(path, name, type);
}

void DisplayComp::startFromLibrary(const QString& path, const QString& name, const QString& type)
{
    const auto tell = [&] {
        urlStr = path;
        labelToDisplay = m_playlist.find(path)->label;
        loadPlayer = u"wp"_s;
        fileSubType = type;
        currentTime = 0;
    };
    isPlaying = true;
    seekValue = 0;
    if (addToPlaylist(path, u"wp"_s, name, type)) {
        tell();
        raise<events::FileAdded>();
    }
    playMedia(path, u"wp"_s, name, type);
    tell();
    raise<events::PlayStart>();
}

bool DisplayComp::addToPlaylist(const QString& link, const QString& kind, const QString& label,
                                const QString& subType)
{
    const double now = sessionTime + double(m_uses.platform.scheduler.now().count());
    return m_playlist.add({link, label.isEmpty() ? link : label, 0, kind, subType, now});
}

void DisplayComp::addFilesToAttendee(const QString& link, const QString& kind, const QString& label,
                                     const QString& subType)
{
    if (addToPlaylist(link, kind, label, subType) && !m_medium)
        setMediaValues(link, kind, label, subType);
}

void DisplayComp::populatePlayListAfterRefresh(const std::vector<PlaylistEntry>& entries)
{
    for (const PlaylistEntry& entry : entries)
        m_playlist.add(entry);
}

void DisplayComp::deleteInAttendeePlayList(const QString& link)
{
    if (m_playlist.remove(link) && m_playlist.isEmpty())
        m_screen.setSound(false);
}

void DisplayComp::clearAttendeePlaylist()
{
    m_playlist.clear();
    m_screen.setSound(false);
}

void DisplayComp::showAlert(const QString& message, bool bothButtons)
{
    m_question = message;
    m_hasTwoAnswers = bothButtons;
    emit changed();
}

void DisplayComp::onAlertClose(bool commit)
{
    m_question.clear();
    emit changed();
    const QString link = std::exchange(delItemUrl, {});
    if (!commit)
        return;
    if (link.isEmpty())
        clearPlaylist();
    else
        deleteFilm(link);
}

void DisplayComp::clearPlaylist()
{
    setMediaValues({}, {}, {}, {});
    clearAttendeePlaylist();
    closeMedium();
    raise<events::ClearList>();
}

// The one beside it takes its place, and waits at its start.
void DisplayComp::deleteFilm(const QString& link)
{
    const PlaylistEntry* const found = m_playlist.find(link);
    if (!found)
        return;
    urlStr = link;
    loadPlayer = found->playerType;
    const std::optional<PlaylistEntry> next = m_playlist.beside(link);
    seekValue = 0;
    deleteInAttendeePlayList(link);
    if (link == currentUrl) {
        isPlaying = false;
        closeMedium();
        setMediaValues({}, {}, {}, {});
        if (next && next->playerType == "yt"_L1)
            loadYouTube(next->link, 0);
        else if (next)
            playMedia(next->link, next->playerType, next->label, next->subType);
    }
    raise<events::PlaylistItemDeleted>();
}

} // namespace mediaplayer
