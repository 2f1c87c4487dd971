#include "mediaplayer/window/followothers.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {

void followStart(SharedFilm& film, const MediaInfo& told)
{
    MediaInfo& info = film.info;
    info.url = told.url;
    info.type = told.type;
    info.label = told.label;
    info.subType = told.subType;
    info.duration = told.duration;
    info.action = told.action;
    info.medAct = told.action == "launch"_L1 ? u"play"_s : u"pause"_s;
    film.pace.move(told.progress, info.isPlaying());
    film.show();
    film.load();
    film.player->seekPlayer(told.progress);
}

void followEnd(SharedFilm& film, const MediaInfo& told)
{
    MediaInfo& info = film.info;
    const bool isSameFilm = told.url == info.url;
    if (told.action == "end"_L1 && !isSameFilm)
        return;
    info.action = told.action;
    info.medAct = u"pause"_s;
    if (told.action == "end"_L1) {
        film.pace.end();
    } else {
        film.pace.move(isSameFilm ? told.progress : film.pace.place(), false);
        film.host.log(1619);
        film.close();
    }
}

void followAction(SharedFilm& film, const MediaInfo& told)
{
    if (told.isOver()) {
        followEnd(film, told);
    } else if (told.action == "add"_L1) {
        film.player->addFilesToAttendee(told.url, told.type, told.label, told.subType);
        if (!film.frame.isShown())
            film.show();
    } else {
        followStart(film, told);
    }
}

void followTurn(SharedFilm& film, const MediaInfo& told)
{
    MediaInfo& info = film.info;
    if (info.action == "close"_L1) { // somebody was quicker, and it is wanted all the same
        film.show();
        film.load();
    }
    info.medAct = told.medAct;
    info.action = u"launch"_s;
    told.isPaused() ? film.player->pausePlayer() : film.player->startPlayer();
    film.pace.turn(told.progress, !told.isPaused());
    film.pace.keep();
}

void followSeek(SharedFilm& film, const MediaInfo& told)
{
    film.info.seek = told.seek;
    film.player->seekPlayer(told.seek);
    // It may just have come to its end here, or still be on its way there.
    if (!film.info.isPlaying())
        film.player->pausePlayer();
    else if (film.player->hasFilm())
        film.player->startPlayer();
    film.pace.follow(told.seek, film.info.isPlaying());
    film.tellProgressSoon();
}

void followDeletion(SharedFilm& film, const MediaInfo& told)
{
    if (told.del == "CL"_L1)
        film.player->clearAttendeePlaylist();
    else if (told.del == "Y"_L1)
        film.player->deleteInAttendeePlayList(told.url);
    if (film.player->playListCollection().isEmpty() && !film.isClosed())
        film.close();
}

} // namespace

void followOthers(SharedFilm& film, const MediaEntry& change)
{
    const QString& what = change.changeIn;
    const MediaInfo& told = change.info;
    // Somebody who hasn't seen it come may still mean the one before.
    const bool isOfThisFilm = told.url == film.info.url;
    if (what == "action"_L1) {
        followAction(film, told);
    } else if (what == "medAct"_L1 && isOfThisFilm) {
        followTurn(film, told);
    } else if (what == "seek"_L1 && isOfThisFilm) {
        followSeek(film, told);
    } else if (what == "progress"_L1 && isOfThisFilm) {
        film.info.duration = told.duration;
        film.pace.progress({told.progress, change.writeTime});
    } else if (what == "vol"_L1) {
        film.info.vol = told.vol;
        film.player->changeVolume(told.vol);
    } else if (what == "state"_L1) {
        film.info.state = told.state;
        if (!film.isClosed() && !film.player->playListCollection().isEmpty())
            film.followState();
    } else if (what == "pos"_L1) {
        film.info.pos = told.pos;
        film.frame.moveTo(told.pos);
    } else if (what == "del"_L1) {
        followDeletion(film, told);
    }
}

} // namespace mediaplayer
