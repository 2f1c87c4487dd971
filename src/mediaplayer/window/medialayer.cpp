#include "mediaplayer/window/medialayer.h"

#include "mediaplayer/window/followothers.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {
constexpr auto untilFirstFilm = 500ms; // is told to the usage statistics
} // namespace

MediaLayer::MediaLayer(LiteWindowBox& frame, std::unique_ptr<MediaHost> host)
    : m_host(std::move(host)), m_frame(frame, *this), m_list(*m_host),
      m_library(m_host->display().platform.http), m_addresses(m_host->display().platform.settings),
      m_follow(m_host->scheduler(), [this] { followAll(); })
{
    m_list.on<MediaRefreshed>(this, [this](const MediaRefreshed& found) {
        m_openedAt = found.openedAt;
        open().resume(found);
        m_openedAt.reset(); // whatever comes from now on is new
        raise(MediaPlayerReady{});
    });
    m_list.on<ValueUpdated>(this, [this](const ValueUpdated& event) {
        m_unfollowed.push_back(event.change);
        m_follow.ask();
    });
    m_list.on<MediaRefused>(this, [this] { joined(); });
    m_host->on<WritingControlChanged>(this, [this] { allowWriting(); });
    m_library.onAnswer = [this](const std::optional<MediaList>& films) { hearLibrary(films); };
}

MediaLayer::~MediaLayer() = default;

std::optional<double> MediaLayer::openedAt() const { return m_openedAt; }

QUrl MediaLayer::view() const { return QUrl(u"qrc:/Classroom/MediaWindow/MediaWindow.qml"_s); }

DisplayComp* MediaLayer::player() const { return m_opened ? m_opened->film.player.get() : nullptr; }

void MediaLayer::joined()
{
    connectionLost(); // the list may have been refused
    m_list.createFso();
}

void MediaLayer::connectionLost()
{
    m_unfollowed.clear();
    replace(nullptr);
    m_list.disconnectFso();
    m_frame.reset();
}

void MediaLayer::replace(std::unique_ptr<Opened> next)
{
    const std::unique_ptr<Opened> old = std::exchange(m_opened, std::move(next));
    if (old) {
        old->film.player->closeMedia();
        m_host->scheduler().post([player = old->film.player] {}); // its views go first
    }
    emit playerChanged();
}

SharedFilm& MediaLayer::open()
{
    replace(std::make_unique<Opened>(SharedFilm::Uses{*m_host, m_list, m_frame, m_delays}));
    allowWriting();
    player()->library()->on<RefreshMediaLib>(this, [this] { loadLibrary(); });
    if (m_host->isPresenter())
        loadLibrary();
    return m_opened->film;
}

void MediaLayer::allowWriting()
{
    const bool mayWrite = m_host->hasWritingControl();
    m_frame.setMovable(mayWrite);
    if (m_opened)
        player()->setHasWritingControl(mayWrite);
}

void MediaLayer::followAll()
{
    for (const MediaEntry& change : whatHolds(std::exchange(m_unfollowed, {})))
        follow(change);
}

void MediaLayer::follow(const MediaEntry& change)
{
    if (!m_opened) {
        if (change.changeIn != "action"_L1 || change.info.isOver())
            return;
        SharedFilm& film = open();
        m_host->log(1620);
        film.info.state = change.info.state;
        film.info.vol = change.info.vol;
    }
    followOthers(m_opened->film, change);
}

void MediaLayer::showMediaPlayer()
{
    if (m_opened) {
        m_opened->reporter.toggle();
    } else if (m_list.objMediaInfo()) {
        SharedFilm& film = open();
        m_host->log(1620);
        film.show();
    }
}

// The library -----------------------------------------------------------------------------------------------

void MediaLayer::loadLibrary()
{
    player()->library()->ask();
    m_library.load(m_host->library());
}

void MediaLayer::hearLibrary(const std::optional<MediaList>& films)
{
    if (m_opened)
        player()->library()->hear(films);
    if (films)
        return;
    m_host->log(1603);
    m_host->say(u"DVMediaFileUploadErr"_s);
}

void MediaLayer::addFileFromContentLibrary(const LibraryFile& file)
{
    if (!m_opened || m_opened->film.isClosed() || !m_frame.isShown())
        showMediaPlayer();
    if (!m_opened)
        return;
    m_addresses.setOrganisation(m_host->organisationMedia());
    m_addresses.setOperator(m_host->operatorMedia());
    player()->addContentLibraryFile(file.label, m_addresses.of(file.path), file.type);
    m_host->log(1611, {file.label});
    m_firstFilm = m_host->scheduler().after(untilFirstFilm, [this] {
        if (m_host->isFirstFilm())
            m_host->log(1622);
    });
}

} // namespace mediaplayer
