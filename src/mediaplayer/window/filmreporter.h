#pragma once

#include "mediaplayer/window/sharedfilm.h"

namespace mediaplayer {

// What this client's user does with the film and its window: done here, and entered into the list of the
// class for the others, as is what the presenter's film does by itself.
class FilmReporter
{
public:
    explicit FilmReporter(SharedFilm& film);
    void toggle(); // opens the player, puts it away or takes it back

private:
    bool mayTell() const;
    void hearWindow();
    void open();
    void close();
    void toggleMaximized();
    void tellState(const QString& state);

    void hearFilm();
    void added(const PlaylistEntry& film);
    void cleared();
    void deleted(const PlaylistEntry& film);
    void takeOff(MediaInfo film, const QString& how); // the list
    void forget();                                    // all but the place of the window

    SharedFilm& m_film;
    Lifetime m_life;
};

} // namespace mediaplayer
