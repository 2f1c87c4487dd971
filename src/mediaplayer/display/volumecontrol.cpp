#include "mediaplayer/display/volumecontrol.h"

#include "mediaplayer/display/medium.h"
#include "mediaplayer/display/playbackcontrols.h"

namespace mediaplayer {

namespace {
constexpr double loudest = 10;
constexpr double audible = 4; // after a slider that was pulled down to nothing
} // namespace

void VolumeControl::begin()
{
    m_isUsersMute = false;
    if (m_controls.isMuted()) {
        mute();
    } else {
        m_before = loudest;
        unmute();
    }
}

void VolumeControl::changeVolume(const QString& state)
{
    const bool muted = state == QLatin1String("m");
    if ((!muted && state != QLatin1String("um")) || std::exchange(m_isMutedForAll, muted) == muted)
        return;
    if (m_controls.isMuted() != muted)
        muted ? mute() : unmute();
}

void VolumeControl::reset()
{
    m_isMutedForAll = m_isUsersMute = false;
    m_controls.setMuted(false);
}

void VolumeControl::mute()
{
    if (!std::exchange(m_isUsersMute, false))
        m_before = loudest;
    else if (m_controls.showsVolume())
        m_before = m_controls.volume();
    if (m_medium)
        m_medium->setMuted(true);
    m_controls.setMuted(true);
    m_controls.setVolume(0);
}

void VolumeControl::unmute()
{
    if (m_before == 0)
        m_before = audible;
    m_controls.setVolume(m_before);
    if (m_medium) {
        m_medium->setVolume(m_before);
        m_medium->setMuted(false);
    }
    m_controls.setMuted(false);
}

void VolumeControl::muteByUser(bool muted)
{
    m_isUsersMute = true;
    muted ? mute() : unmute();
}

bool VolumeControl::slide(double volume)
{
    m_controls.setVolume(volume);
    const bool flips = m_controls.isMuted() != (volume == 0);
    if (flips) {
        m_before = volume;
        muteByUser(volume == 0);
    }
    if (m_medium && volume > 0)
        m_medium->setVolume(volume);
    return flips;
}

} // namespace mediaplayer
