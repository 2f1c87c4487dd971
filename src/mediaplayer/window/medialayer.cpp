#include "mediaplayer/window/medialayer.h"

#include "mediaplayer/display/displayevents.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {
constexpr auto untilFirstFilm = 500ms; // is told to the usage statistics
} // namespace

MediaLayer::MediaLayer(LiteWindowBox& frame, std::unique_ptr<MediaHost> host)
    : m_host(std::move(host)), m_frame(frame, *this), m_list(*m_host),
      m_library(m_host->display().platform.http), m_addresses(m_host->display().platform.settings)
{
    m_list.on<MediaRefreshed>(this, [this] { launchPlayerInPreviosState(); });
    m_list.on<ValueUpdated>(this, [this](const ValueUpdated& event) { follow(event.change); });
    m_list.on<MediaRefused>(this, [this] { createFso(); });
    m_host->on<WritingControlChanged>(this, [this] { writingControlChanged(); });
    m_library.onAnswer = [this](const std::optional<MediaList>& films) {
        if (m_player && films)
            m_player->setLibListDataProviders(films->types, films->files);
        else if (m_player)
            m_player->library()->hear({});
        if (films)
            return;
        m_host->log(1603);
        m_host->say(u"DVMediaFileUploadErr"_s);
    };
}

MediaLayer::~MediaLayer() = default;

QUrl MediaLayer::view() const { return QUrl(u"qrc:/Classroom/MediaWindow/MediaWindow.qml"_s); }

// The list of the class -------------------------------------------------------------------------------------

void MediaLayer::createFso()
{
    disconnectFso();
    m_list.createFso();
}

void MediaLayer::disconnectFso()
{
    setPlayer(nullptr);
    m_list.disconnectFso();
    m_frame.reset();
    m_isClosed = false;
}

void MediaLayer::setPlayer(std::unique_ptr<DisplayComp> player)
{
    m_pace.leave();
    m_reporter.reset();
    const std::shared_ptr<DisplayComp> old = std::exchange(m_player, std::move(player));
    if (old) {
        old->closeMedia();
        m_host->scheduler().post([old] {}); // its views go first
    }
    emit playerChanged();
}

void MediaLayer::createPlayer()
{
    auto player = std::make_unique<DisplayComp>(m_host->display());
    player->setUserType(m_host->isPresenter() ? u"p"_s : u"a"_s);
    player->setOSType(m_host->display().platform.device.osCode());
    player->setOrgBucketUrl(m_host->organisationMedia());
    player->setTavloBucketUrl(m_host->operatorMedia());
    player->sessionTime = m_host->classTime() - double(m_host->scheduler().now().count());
    setPlayer(std::move(player));
    m_reporter = std::make_unique<FilmReporter>(*m_player, FilmReporter::Uses{*m_host, m_list, m_pace});
    hearPlayer();
    writingControlChanged();
    m_player->library()->on<RefreshMediaLib>(this, [this] { loadLibrary(); });
    if (m_host->isPresenter())
        loadLibrary();
}

void MediaLayer::loadLibrary()
{
    m_player->library()->ask();
    m_library.load(m_host->library());
}

void MediaLayer::writingControlChanged()
{
    const bool mayWrite = m_host->hasWritingControl();
    m_frame.setMovable(mayWrite);
    if (m_player)
        m_player->setHasWritingControl(mayWrite);
}

// Opening and closing, here only ----------------------------------------------------------------------------

void MediaLayer::show()
{
    m_isClosed = false;
    film().takeBack();
    m_frame.show();
    followSize();
}

void MediaLayer::followSize()
{
    const bool maximized = film().isMaximized();
    if (m_frame.isMaximized() != maximized)
        m_frame.setMaximized(maximized);
    m_player->setCbMxMn(maximized);
}

void MediaLayer::closePlayer()
{
    m_isClosed = true;
    m_pace.leave();
    m_player->closeMedia();
    raise(CloseMediaPlayer{});
}

// The film of the class, from its first picture on or where the pace puts it.
void MediaLayer::load()
{
    const MediaInfo& now = film();
    m_pace.leave();
    m_player->isPlaying = now.isPlaying();
    m_player->changeVolume(now.isMuted() ? u"m"_s : u"um"_s);
    if (now.type == "yt"_L1) {
        m_player->loadYouTube(now.url, int(m_pace.place()), false, now.isPlaying(), now.duration);
        m_player->setMediaValues(now.url, now.type, now.label, now.subType); // also if it can't be seen here
    } else
        m_player->playMedia(now.url, now.type, now.label, now.subType);
    m_reporter->tellProgressSoon();
}

// Without a film that was started, the player may stand there empty for one that was added.
void MediaLayer::launchPlayerInPreviosState()
{
    const auto& entries = m_list.latestValueCollection;
    const std::optional<MediaEntry>& latest = m_list.latest;
    film() = latest ? latest->info : std::ranges::max_element(entries, {}, &MediaEntry::writeTime)->info;
    createPlayer();
    std::vector<PlaylistEntry> films;
    for (const auto& [writer, info, changeIn, time] : entries)
        films.push_back({info.url, info.label, info.progress, info.type, info.subType, info.time});
    m_player->populatePlayListAfterRefresh(films);
    if (latest) {
        m_frame.moveTo(latest->info.pos); // or it would cover the board of somebody who can't push it aside
        m_pace.read(*latest);
    }
    m_isClosed = latest ? film().action == "close"_L1 : film().action != "add"_L1;
    if (latest && !m_isClosed) {
        load();
        m_pace.join(*m_player);
    }
    if (!m_isClosed)
        followState();
    else if (m_frame.isShown()) // by a user who was quicker than the list
        m_frame.hide();
    raise(MediaPlayerReady{});
}

void MediaLayer::addComponents()
{
    if (!m_list.objMediaInfo)
        return;
    const bool isFirst = !m_player;
    if (isFirst) {
        createPlayer();
        m_host->log(1620);
    }
    show();
    if (isFirst)
        return;
    m_host->log(1623);
    if (mayTell()) {
        film().action = u"open"_s;
        film().progress = int(m_pace.place());
        m_pace.move(film().progress, false); // the others go there, too
        m_list.updateFso(u"action"_s);
    }
    load();
    m_pace.join(*m_player);
}

void MediaLayer::showMediaPlayer()
{
    if (!m_player || m_isClosed) {
        addComponents();
    } else if (m_frame.isShown()) {
        m_frame.hide();
        m_host->log(1615, {u"min"_s});
        tellState(u"min"_s);
    } else {
        show();
        m_host->log(1617);
        if (mayTell())
            m_reporter->tell(u"state"_s);
    }
}

void MediaLayer::addFileFromContentLibrary(const LibraryFile& file)
{
    if (!m_player || m_isClosed || !m_frame.isShown())
        showMediaPlayer();
    if (!m_player)
        return;
    m_addresses.setOrganisation(m_host->organisationMedia());
    m_addresses.setOperator(m_host->operatorMedia());
    m_player->addContentLibraryFile(file.label, m_addresses.of(file.path), file.type);
    m_host->log(1611, {file.label});
    m_firstFilm = m_host->scheduler().after(untilFirstFilm, [this] {
        if (m_host->isFirstFilm())
            m_host->log(1622);
    });
}

// What the user does ----------------------------------------------------------------------------------------

void MediaLayer::hearPlayer()
{
    DisplayComp& player = *m_player;
    player.on<events::ClosePlayer>(this, [this] { closePressed(); });
    player.on<events::MaxNrestoreEvt>(this, [this] { toggleMaximized(); });
    player.on<events::StartDragPlyr>(this, [this] { m_frame.startDrag(); });
    player.on<events::StopDragPlyr>(this, [this] {
        if (m_frame.stopDrag()) {
            film().pos = m_frame.place();
            m_reporter->tell(u"pos"_s);
        }
    });
}

// Everybody else may look, hide and close the player for himself.
bool MediaLayer::mayTell() const { return m_host->hasWritingControl() || m_host->isPresenter(); }

void MediaLayer::closePressed()
{
    if (mayTell()) {
        film().action = u"close"_s;
        film().medAct = u"pause"_s;
        m_reporter->tell(u"action"_s);
    }
    closePlayer();
}

void MediaLayer::toggleMaximized()
{
    if (!m_host->hasWritingControl())
        return;
    const bool maximized = !m_frame.isMaximized();
    m_host->log(maximized ? 1616 : 1617);
    tellState(maximized ? u"max"_s : u"none"_s);
    followSize();
}

void MediaLayer::tellState(const QString& state)
{
    if (!mayTell())
        return;
    film().state = state + u'~' + film().windowState();
    m_reporter->tell(u"state"_s);
}

// What others do --------------------------------------------------------------------------------------------

void MediaLayer::follow(const MediaEntry& change)
{
    const QString& what = change.changeIn;
    const MediaInfo& info = change.info;
    if (what == "action"_L1) {
        followAction(info);
    } else if (!m_player) {
        return;
    } else if (what == "medAct"_L1 || what == "seek"_L1 || what == "progress"_L1) {
        if (info.url == film().url) // and not the one before, by somebody who hadn't seen it go
            followFilm(change);
    } else if (what == "vol"_L1) {
        film().vol = info.vol;
        m_player->changeVolume(info.vol);
    } else if (what == "state"_L1) {
        film().state = info.state;
        if (!m_isClosed && !m_player->playListCollection().isEmpty())
            followState();
    } else if (what == "pos"_L1) {
        film().pos = info.pos;
        m_frame.moveTo(info.pos);
    } else if (what == "del"_L1) {
        followDeletion(info);
    }
}

void MediaLayer::followFilm(const MediaEntry& change)
{
    const MediaInfo& info = change.info;
    if (change.changeIn == "progress"_L1) {
        film().duration = info.duration;
        m_pace.progress(*m_player, info.progress);
    } else if (change.changeIn == "seek"_L1) {
        film().seek = info.seek;
        m_player->seekPlayer(info.seek);
        m_pace.move(info.seek, film().isPlaying());
    } else {
        if (film().action == "close"_L1) { // somebody was quicker, and it is wanted all the same
            show();
            load();
        }
        film().medAct = info.medAct;
        film().action = u"launch"_s;
        info.isPaused() ? m_player->pausePlayer() : m_player->startPlayer();
        m_pace.turn(info.progress, !info.isPaused());
        m_pace.keep(*m_player);
    }
}

void MediaLayer::followAction(const MediaInfo& info)
{
    const bool isOver = info.action == "close"_L1 || info.action == "end"_L1;
    if (!m_player && isOver)
        return;
    if (!m_player) {
        createPlayer();
        m_host->log(1620);
        film().state = info.state;
        film().vol = info.vol;
    }
    if (isOver) {
        followEnd(info);
    } else if (info.action == "add"_L1) {
        m_player->addFilesToAttendee(info.url, info.type, info.label, info.subType);
        if (!m_frame.isShown())
            show();
    } else {
        followStart(info);
    }
}

void MediaLayer::followStart(const MediaInfo& info)
{
    MediaInfo& now = film();
    now.url = info.url;
    now.type = info.type;
    now.label = info.label;
    now.subType = info.subType;
    now.duration = info.duration;
    now.action = info.action;
    now.medAct = info.action == "launch"_L1 ? u"play"_s : u"pause"_s;
    m_pace.move(info.progress, now.isPlaying());
    show();
    load();
    m_player->seekPlayer(info.progress);
}

void MediaLayer::followEnd(const MediaInfo& info)
{
    MediaInfo& now = film();
    const bool isSameFilm = info.url == now.url;
    if (info.action == "end"_L1 && !isSameFilm)
        return;
    now.action = info.action;
    now.medAct = u"pause"_s;
    m_pace.move(isSameFilm ? info.progress : m_pace.place(), false);
    if (info.action == "end"_L1) { // this client may be a moment behind
        m_player->pausePlayer();
        m_player->seekPlayer(0);
    } else {
        m_host->log(1619);
        closePlayer();
    }
}

void MediaLayer::followState()
{
    const bool isPutAway = film().windowState() == "min"_L1;
    if (!m_frame.isShown()) {
        if (!isPutAway)
            show();
    } else if (isPutAway) {
        m_frame.hide();
    } else {
        followSize();
    }
}

void MediaLayer::followDeletion(const MediaInfo& info)
{
    if (info.del == "CL"_L1)
        m_player->clearAttendeePlaylist();
    else if (info.del == "Y"_L1)
        m_player->deleteInAttendeePlayList(info.url);
    if (m_player->playListCollection().isEmpty() && !m_isClosed)
        closePlayer();
}

} // namespace mediaplayer
