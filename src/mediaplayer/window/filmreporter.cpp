#include "mediaplayer/window/filmreporter.h"

#include "mediaplayer/display/displayevents.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {
constexpr auto untilProgress = 1500ms;
}

FilmReporter::FilmReporter(DisplayComp& player, const Uses& uses) : m_player(player), m_uses(uses)
{
    player.on<events::FileAdded>(m_life, [this](const events::FileAdded& event) { added(event.film); });
    player.on<events::PlayStart>(m_life, [this] { started(); });
    player.on<events::MediaActionChange>(m_life, [this](const events::MediaActionChange& event) {
        film().medAct = event.action;
        film().action = u"launch"_s;
        tell(u"medAct"_s);
        m_uses.host.log(1612, {event.action});
    });
    player.on<events::Seek>(m_life, [this](const events::Seek& event) {
        film().seek = event.second;
        tell(u"seek"_s);
        m_uses.host.log(1614, {QString::number(film().seek)});
    });
    player.on<events::VolUpdate>(m_life, [this](const events::VolUpdate& event) {
        film().vol = event.state;
        m_player.changeVolume(film().vol); // holds for everybody, here too
        tell(u"vol"_s);
        m_uses.host.log(1613, {film().vol});
    });
    player.on<events::ClearList>(m_life, [this] { cleared(); });
    player.on<events::PlaylistItemDeleted>(
        m_life, [this](const events::PlaylistItemDeleted& event) { deleted(event.film); });
    player.on<events::ProgUpdate>(m_life, [this](const events::ProgUpdate& event) {
        film().duration = event.total;
        tell(u"progress"_s);
    });
    player.on<events::VidEnd>(m_life, [this] {
        film().action = u"end"_s;
        film().medAct = u"pause"_s;
        tell(u"action"_s);
    });
}

// It is not on yet: "launch" follows.
void FilmReporter::added(const PlaylistEntry& film)
{
    MediaInfo& now = this->film();
    now.url = film.link;
    now.type = film.playerType;
    now.label = film.label;
    now.subType = film.subType;
    now.time = m_uses.host.classTime();
    now.progress = 0;
    now.action = u"add"_s;
    if (now.pos.isEmpty())
        now.pos = u"0.259~0.099"_s;
    if (now.dim.isEmpty())
        now.dim = u"0.48~0.8"_s;
    m_uses.list.updateFso(u"action"_s);
}

void FilmReporter::started()
{
    film().medAct = u"play"_s;
    film().action = u"launch"_s;
    tell(u"action"_s);
    tellProgressSoon();
}

void FilmReporter::cleared()
{
    forget();
    takeOff(film(), u"CL"_s);
    m_uses.host.log(1610);
}

void FilmReporter::forget() { film() = {.pos = film().pos, .dim = film().dim}; }

void FilmReporter::deleted(const PlaylistEntry& entry)
{
    MediaInfo gone = film();
    gone.url = entry.link;
    gone.type = entry.playerType;
    takeOff(gone, u"Y"_s);
    m_uses.host.log(1607, {gone.url});
    if (m_player.currentUrl.isEmpty()) {
        forget();
    } else if (m_player.currentUrl != film().url) {
        film().medAct = u"pause"_s;
        film().action = u"afterDel"_s;
        tell(u"action"_s);
    }
}

// Everything else that is told of a film says that it is on the list.
void FilmReporter::takeOff(MediaInfo film, const QString& how)
{
    film.del = how;
    const MediaInfo now = std::exchange(this->film(), film);
    m_uses.list.updateFso(u"del"_s);
    this->film() = now;
}

// Only files tell exactly where they are, and a video of the service may not even be seen here.
double FilmReporter::place(const QString& changeIn)
{
    if (m_player.currentType == "wp"_L1)
        return m_player.elapsed();
    if (film().action == "end"_L1)
        return 0;
    return changeIn == "seek"_L1 ? film().seek : m_uses.pace.place();
}

// With every change the others hear which film is on, and where it stands.
void FilmReporter::tell(const QString& changeIn)
{
    MediaInfo& now = film();
    if (!m_player.currentUrl.isEmpty()) {
        now.url = m_player.currentUrl;
        now.type = m_player.currentType;
        now.label = m_player.currentLabel;
        now.subType = m_player.currentSubType;
        const double second = place(changeIn);
        now.progress = int(second);
        m_uses.pace.move(second, now.isPlaying());
        if (const PlaylistEntry* entry = m_player.playListCollection().find(now.url))
            now.time = entry->addTime;
    }
    m_uses.list.updateFso(changeIn);
}

// A film starts sooner on a fast line than on a slow one, and the first regular report is some seconds away.
// As those, this one is about a full second.
void FilmReporter::tellProgressSoon()
{
    m_progress.cancel();
    if (!m_uses.host.isPresenter() || !film().isPlaying())
        return;
    m_progress = m_uses.host.scheduler().after(untilProgress, [this] {
        const double place = m_player.elapsed();
        const auto rest = std::chrono::milliseconds(qint64((std::ceil(place) - place) * 1000) + 10);
        m_progress = m_uses.host.scheduler().after(rest, [this] {
            const double now = m_player.elapsed();
            if (film().isPlaying() && now - std::floor(now) < 0.1) // nobody has moved it since
                tell(u"progress"_s);
        });
    });
}

} // namespace mediaplayer
