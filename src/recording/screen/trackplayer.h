#pragma once

#include "recording/playback/track.h"

namespace recording {

// Brings all tracks of a recording to one moment. Playing is nothing but many small steps, so that a jump
// shows what playing shows.
class TrackPlayer
{
public:
    explicit TrackPlayer(const Session& session) : m_session(session) {}

    void add(Track& track) { m_tracks.push_back(&track); }
    const std::vector<Track*>& tracks() const { return m_tracks; }

    void goTo(Time now);
    void beginAnew();
    void forget() { m_tab = -1; } // the next moment begins with an empty tab
    int tab() const { return m_tab; }

private:
    void open(int tab);

    const Session& m_session;
    std::vector<Track*> m_tracks;
    int m_tab = -1;
    size_t m_next = 0; // record of the tab
    Time m_now{0};
};

} // namespace recording
