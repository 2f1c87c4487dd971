#pragma once

#include <memory>

class QString;

namespace mediaplayer {

class Medium;
class PlaybackControls;

// How loud a film is, and what the slider goes back to when it isn't muted any more.
class VolumeControl
{
public:
    VolumeControl(PlaybackControls& controls, const std::unique_ptr<Medium>& medium)
        : m_controls(controls), m_medium(medium)
    {}

    void begin(); // with another film: as loud as can be, or muted as the one before
    // What holds for everybody, "m" or "um". What this user has chosen since stays until it changes.
    void changeVolume(const QString& state);
    void muteByUser(bool muted);
    bool slide(double volume); // 0 to 10; true when that has muted or unmuted
    void reset();              // no film, and nothing is muted

private:
    void mute();
    void unmute();

    PlaybackControls& m_controls;
    const std::unique_ptr<Medium>& m_medium;
    bool m_isMutedForAll = false;
    bool m_isUsersMute = false; // and not one that was ordered
    double m_before = 0;        // of the slider
};

} // namespace mediaplayer
