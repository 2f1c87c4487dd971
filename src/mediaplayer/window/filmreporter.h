#pragma once

#include "mediaplayer/window/filmpace.h"
#include "mediaplayer/window/mediahost.h"

namespace mediaplayer {

// Enters into the list of the class what this client's user does with the film, and what the presenter's film
// does by itself.
class FilmReporter
{
public:
    struct Uses
    {
        MediaHost& host;
        MediaFso& list;
        FilmPace& pace;
    };
    FilmReporter(DisplayComp& player, const Uses& uses);

    void tell(const QString& changeIn); // what the class's record says by now, and where the film is
    void tellProgressSoon();            // of a film that begins

private:
    MediaInfo& film() { return *m_uses.list.objMediaInfo; }
    double place(const QString& changeIn); // of the film, in seconds
    void cleared();
    void forget(); // all but the place of the window
    void deleted(const PlaylistEntry& entry);
    void takeOff(MediaInfo film, const QString& how); // the list
    void added(const PlaylistEntry& film);
    void started();

    DisplayComp& m_player;
    const Uses m_uses;
    Timer m_progress;
    Lifetime m_life;
};

} // namespace mediaplayer
