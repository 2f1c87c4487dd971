#include "mediaplayer/window/sharedfilm.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {
constexpr auto untilProgress = 1500ms;
}

SharedFilm::SharedFilm(const Uses& uses)
    : host(uses.host), list(uses.list), frame(uses.frame), info(*list.objMediaInfo()),
      player(std::make_shared<DisplayComp>(host.display())), pace(host, *player, uses.delays)
{
    player->setUserType(host.isPresenter() ? u"p"_s : u"a"_s);
    player->setOrgBucketUrl(host.organisationMedia());
    player->setTavloBucketUrl(host.operatorMedia());
    player->sessionTime = host.classTime() - double(host.scheduler().now().count());
}

// Without a film that was started, the player may stand there empty for one that was added.
void SharedFilm::resume(const MediaRefreshed& found)
{
    const std::optional<MediaEntry>& latest = found.latest;
    info = latest ? latest->info : std::ranges::max_element(found.films, {}, &MediaEntry::writeTime)->info;
    std::vector<PlaylistEntry> films;
    for (const auto& [writer, film, changeIn, time] : found.films)
        films.push_back({film.url, film.label, film.progress, film.type, film.subType, film.time});
    player->populatePlayListAfterRefresh(films);
    m_isClosed = latest ? info.action == "close"_L1 : info.action != "add"_L1;
    if (latest) {
        frame.moveTo(info.pos); // or it would cover the board of somebody who can't push it aside
        pace.read(*latest);
    }
    if (latest && !m_isClosed) {
        load();
        pace.join();
    }
    if (!m_isClosed)
        followState();
    else if (frame.isShown()) // by a user who was quicker than the list
        frame.hide();
}

void SharedFilm::load()
{
    pace.leave();
    player->isPlaying = info.isPlaying();
    player->changeVolume(info.isMuted() ? u"m"_s : u"um"_s);
    if (info.type == "yt"_L1) {
        player->loadYouTube(info.url, int(pace.place()), false, info.isPlaying(), info.duration);
        // What this user does next is told as done to this film, also when his system can't show it.
        player->setMediaValues(info.url, info.type, info.label, info.subType);
    } else {
        player->playMedia(info.url, info.type, info.label, info.subType);
    }
    tellProgressSoon();
}

void SharedFilm::show()
{
    m_isClosed = false;
    info.takeBack();
    frame.show();
    followSize();
}

void SharedFilm::close()
{
    m_isClosed = true;
    m_progress.cancel();
    pace.leave();
    player->closeMedia();
    frame.close();
}

void SharedFilm::followState()
{
    const bool isPutAway = info.windowState() == "min"_L1;
    if (!frame.isShown()) {
        if (!isPutAway)
            show();
    } else if (isPutAway) {
        frame.hide();
    } else {
        followSize();
    }
}

void SharedFilm::followSize()
{
    const bool maximized = info.isMaximized();
    if (frame.isMaximized() != maximized)
        frame.setMaximized(maximized);
    player->setCbMxMn(maximized);
}

// Only files tell exactly where they are, and a video of the service may not even be seen here.
double SharedFilm::placeToTell(const QString& changeIn)
{
    if (player->currentType == "wp"_L1)
        return player->elapsed();
    if (info.action == "end"_L1)
        return 0;
    return changeIn == "seek"_L1 ? info.seek : pace.place();
}

// With every change the others hear which film is on, and where it stands.
void SharedFilm::tell(const QString& changeIn)
{
    if (!player->currentUrl.isEmpty()) {
        info.url = player->currentUrl;
        info.type = player->currentType;
        info.label = player->currentLabel;
        info.subType = player->currentSubType;
        // Who changes the window or the sound doesn't move the film, which may still be late here.
        const bool isAboutFilm = !MediaEntry{.changeIn = changeIn}.standsAlone();
        const double second = isAboutFilm ? placeToTell(changeIn) : pace.place();
        info.progress = int(second);
        if (isAboutFilm)
            pace.move(second, info.isPlaying());
        if (const PlaylistEntry* entry = player->playListCollection().find(info.url))
            info.time = entry->addTime;
    }
    list.updateFso(changeIn);
}

// A film starts sooner on a fast line than on a slow one, and the first regular report is some seconds away.
// As those, this one is about a full second.
void SharedFilm::tellProgressSoon()
{
    m_progress.cancel();
    if (!host.isPresenter() || !info.isPlaying())
        return;
    m_progress = host.scheduler().after(untilProgress, [this] {
        if (player->isWaiting()) { // nobody knows yet how late it will be
            tellProgressSoon();
            return;
        }
        const double place = player->elapsed();
        const auto rest = std::chrono::milliseconds(qint64((std::ceil(place) - place) * 1000) + 10);
        m_progress = host.scheduler().after(rest, [this] {
            const double now = player->elapsed();
            if (info.isPlaying() && now - std::floor(now) < 0.1) // nobody has moved it since
                tell(u"progress"_s);
        });
    });
}

} // namespace mediaplayer
