#include "mediaplayer/window/filmreporter.h"

#include "mediaplayer/display/displayevents.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

FilmReporter::FilmReporter(SharedFilm& film) : m_film(film)
{
    hearWindow();
    hearFilm();
}

// The window ------------------------------------------------------------------------------------------------

void FilmReporter::hearWindow()
{
    DisplayComp& player = *m_film.player;
    player.on<events::ClosePlayer>(m_life, [this] { close(); });
    player.on<events::MaxNrestoreEvt>(m_life, [this] { toggleMaximized(); });
    player.on<events::StartDragPlyr>(m_life, [this] { m_film.frame.startDrag(); });
    player.on<events::StopDragPlyr>(m_life, [this] {
        if (m_film.frame.stopDrag()) {
            m_film.info.pos = m_film.frame.place();
            m_film.tell(u"pos"_s);
        }
    });
}

// Everybody else may look, hide and close the player for himself.
bool FilmReporter::mayTell() const { return m_film.host.hasWritingControl() || m_film.host.isPresenter(); }

void FilmReporter::toggle()
{
    if (m_film.isClosed()) {
        open();
    } else if (m_film.frame.isShown()) {
        m_film.frame.hide();
        m_film.host.log(1615, {u"min"_s});
        tellState(u"min"_s);
    } else {
        m_film.show();
        m_film.host.log(1617);
        if (mayTell())
            m_film.tell(u"state"_s);
    }
}

void FilmReporter::open()
{
    m_film.show();
    m_film.host.log(1623);
    if (mayTell()) {
        MediaInfo& info = m_film.info;
        info.action = u"open"_s;
        info.progress = int(m_film.pace.place());
        m_film.pace.move(info.progress, false); // the others go there, too
        m_film.list.updateFso(u"action"_s);
    }
    m_film.load();
    m_film.pace.join();
}

void FilmReporter::close()
{
    if (mayTell()) {
        m_film.info.action = u"close"_s;
        m_film.info.medAct = u"pause"_s;
        m_film.tell(u"action"_s);
    }
    m_film.close();
}

void FilmReporter::toggleMaximized()
{
    if (!m_film.host.hasWritingControl())
        return;
    const bool maximized = !m_film.frame.isMaximized();
    m_film.host.log(maximized ? 1616 : 1617);
    tellState(maximized ? u"max"_s : u"none"_s);
    m_film.followSize();
}

void FilmReporter::tellState(const QString& state)
{
    if (!mayTell())
        return;
    m_film.info.state = state + u'~' + m_film.info.windowState();
    m_film.tell(u"state"_s);
}

// The film --------------------------------------------------------------------------------------------------

void FilmReporter::hearFilm()
{
    DisplayComp& player = *m_film.player;
    player.on<events::FileAdded>(m_life, [this](const events::FileAdded& event) { added(event.film); });
    player.on<events::PlayStart>(m_life, [this] {
        m_film.info.medAct = u"play"_s;
        m_film.info.action = u"launch"_s;
        m_film.tell(u"action"_s);
        m_film.tellProgressSoon();
    });
    player.on<events::MediaActionChange>(m_life, [this](const events::MediaActionChange& event) {
        m_film.info.medAct = event.action;
        m_film.info.action = u"launch"_s;
        m_film.tell(u"medAct"_s);
        m_film.host.log(1612, {event.action});
    });
    player.on<events::Seek>(m_life, [this](const events::Seek& event) {
        m_film.info.seek = event.second;
        m_film.tell(u"seek"_s);
        m_film.tellProgressSoon();
        m_film.host.log(1614, {QString::number(event.second)});
    });
    player.on<events::VolUpdate>(m_life, [this](const events::VolUpdate& event) {
        m_film.info.vol = event.state;
        m_film.player->changeVolume(event.state); // holds for everybody, here too
        m_film.tell(u"vol"_s);
        m_film.host.log(1613, {event.state});
    });
    player.on<events::ProgUpdate>(m_life, [this](const events::ProgUpdate& event) {
        m_film.info.duration = event.total;
        m_film.tell(u"progress"_s);
    });
    player.on<events::VidEnd>(m_life, [this] {
        m_film.info.action = u"end"_s;
        m_film.info.medAct = u"pause"_s;
        m_film.tell(u"action"_s);
    });
    player.on<events::ClearList>(m_life, [this] { cleared(); });
    player.on<events::PlaylistItemDeleted>(
        m_life, [this](const events::PlaylistItemDeleted& event) { deleted(event.film); });
}

// An added film is not on yet: "launch" follows.
void FilmReporter::added(const PlaylistEntry& film)
{
    MediaInfo& info = m_film.info;
    info.url = film.link;
    info.type = film.playerType;
    info.label = film.label;
    info.subType = film.subType;
    info.time = m_film.host.classTime();
    info.progress = 0;
    info.action = u"add"_s;
    if (info.pos.isEmpty())
        info.pos = u"0.259~0.099"_s;
    if (info.dim.isEmpty())
        info.dim = u"0.48~0.8"_s;
    m_film.list.updateFso(u"action"_s);
}

void FilmReporter::cleared()
{
    forget();
    takeOff(m_film.info, u"CL"_s);
    m_film.host.log(1610);
}

void FilmReporter::forget() { m_film.info = {.pos = m_film.info.pos, .dim = m_film.info.dim}; }

void FilmReporter::deleted(const PlaylistEntry& film)
{
    MediaInfo& info = m_film.info;
    MediaInfo gone = info;
    gone.url = film.link;
    gone.type = film.playerType;
    takeOff(gone, u"Y"_s);
    m_film.host.log(1607, {gone.url});
    const QString& current = m_film.player->currentUrl;
    if (current.isEmpty()) {
        forget();
    } else if (current != info.url) {
        info.medAct = u"pause"_s;
        info.action = u"afterDel"_s;
        m_film.tell(u"action"_s);
    }
}

// Only this one entry says that a film is off the list. What is told afterwards is about the film that is on.
void FilmReporter::takeOff(MediaInfo film, const QString& how)
{
    film.del = how;
    const MediaInfo now = std::exchange(m_film.info, film);
    m_film.list.updateFso(u"del"_s);
    m_film.info = now;
}

} // namespace mediaplayer
