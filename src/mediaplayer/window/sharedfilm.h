#pragma once

#include "mediaplayer/window/filmpace.h"
#include "mediaplayer/window/mediahost.h"
#include "mediaplayer/window/playerframe.h"

namespace mediaplayer {

// The film of the class on this screen: a player in its window, which shows what `info` says. It lasts from
// the first film on until the connection ends.
class SharedFilm
{
public:
    struct Uses
    {
        MediaHost& host;
        MediaFso& list;
        PlayerFrame& frame;
        FilmPace::Delays& delays;
    };
    explicit SharedFilm(const Uses& uses);

    MediaHost& host;
    MediaFso& list;
    PlayerFrame& frame;
    MediaInfo& info; // of the class, as this client knows it; goes out with the next change
    const std::shared_ptr<DisplayComp> player;
    FilmPace pace;

    void resume(const MediaRefreshed& found); // what was played before this client came
    void load();                              // from its first picture on or where the pace puts it
    void show();
    void close(); // for this user
    bool isClosed() const { return m_isClosed; }
    void followState(); // of the window
    void followSize();

    void tell(const QString& changeIn); // the others: what `info` says by now, and where the film is
    void tellProgressSoon();            // of a film that begins

private:
    double placeToTell(const QString& changeIn); // seconds

    bool m_isClosed = false;
    Timer m_progress;
};

} // namespace mediaplayer
