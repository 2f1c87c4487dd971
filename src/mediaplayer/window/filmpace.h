#pragma once

#include "mediaplayer/window/mediafso.h"

namespace mediaplayer {

class DisplayComp;

// Where the film of the class is, and how this client's player stays beside it. Others tell whole seconds
// only, now and then.
class FilmPace
{
public:
    explicit FilmPace(const MediaListHost& host) : m_host(host) {}

    // Somebody has moved the film, or has stopped or resumed it somewhere in that second.
    void move(double second, bool isPlaying);
    void turn(int second, bool isPlaying);
    double place() const; // seconds

    void read(const MediaEntry& latest);            // what was done before this client came
    void join(DisplayComp& player);                 // when its film has been loaded beside a running one
    void keep(DisplayComp& player);                 // beside the others, as they are after a turn
    void progress(DisplayComp& player, int second); // the presenter's film is there now
    void leave() { m_check.cancel(); }

private:
    void seek(DisplayComp& player, double& delay);

    const MediaListHost& m_host;
    double m_second = 0;
    double m_since = 0, m_changed = 0; // in the time of the class
    bool m_isPlaying = false;
    // Until a film plays on after it was opened or sought, as it took the last time.
    double m_opening = 0.5, m_seeking = 0.15;
    double* m_measured = nullptr; // the one that can be seen now
    Timer m_check;
};

} // namespace mediaplayer
