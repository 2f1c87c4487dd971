#pragma once

#include "mediaplayer/window/mediafso.h"

namespace mediaplayer {

class DisplayComp;

// Where the film of the class is, and how this client's player stays beside it. Others tell whole seconds
// only, now and then.
class FilmPace
{
public:
    struct Delays // in seconds until a film plays on after it was opened or sought, as it took the last time
    {
        double opening = 0.5, seeking = 0.15;
    };
    FilmPace(const MediaListHost& host, DisplayComp& player, Delays& delays)
        : m_host(host), m_player(player), m_delays(delays)
    {}

    // Somebody has moved the film, or has stopped or resumed it somewhere in that second.
    void move(double second, bool isPlaying);
    void turn(int second, bool isPlaying);
    void follow(double second, bool isPlaying); // moved, and it may come late here
    double place() const;                       // seconds

    void read(const MediaEntry& latest); // what was done before this client came
    void join();                         // when its film has been loaded beside a running one
    void keep();                         // beside the others, as they are after a turn
    void end();                          // it has come to its end
    void leave();

    struct Report // of the presenter's client, in which second its film is
    {
        int second;
        double written; // when, in ms of its own time of the class
    };
    void progress(const Report& report);

private:
    double now() const;     // ms
    void aim(double delay); // to where the others will be by then
    void seek(double& delay);
    void keepSoon(Scheduler::Duration delay);
    bool hasWaited(const Report& report) const;

    const MediaListHost& m_host;
    DisplayComp& m_player;
    Delays& m_delays;
    double* m_measured = nullptr; // the one that can be seen now
    double m_second = 0;
    double m_since = 0, m_changed = 0; // ms
    std::optional<double> m_written;   // before this client came, in the time of the class
    double m_mostBefore = 0;           // ms, that it can have been by then
    std::optional<Report> m_told;      // the last one that counted since then
    bool m_isPlaying = false;
    Timer m_check; // after it has joined
    Timer m_again; // until it is beside the others
};

} // namespace mediaplayer
