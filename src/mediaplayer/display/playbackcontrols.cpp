#include "mediaplayer/display/playbackcontrols.h"

#include "skins/sliderskin.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace mediaplayer {

QString PlaybackControls::timeText(double seconds)
{
    const auto whole = qint64(std::max(seconds, 0.));
    const auto part = [](qint64 number) { return QString::number(number).rightJustified(2, u'0'); };
    return part(whole / 3600) + u':' + part(whole / 60 % 60) + u':' + part(whole % 60);
}

// In steps that can be seen on a tablet: the view would paint the slider anew for every picture of the film.
void PlaybackControls::move(double& value, double percent)
{
    const double now = std::isfinite(percent) ? std::round(std::clamp(percent, 0., 100.) * 20) / 20 : 0;
    if (std::exchange(value, now) != now)
        emit moved();
}

void PlaybackControls::setPlace(double seconds, double total)
{
    move(m_place, seconds / total * 100);
    fillSliders();
}

void PlaybackControls::setBuffered(double percent)
{
    move(m_buffered, percent);
    fillSliders();
}

void PlaybackControls::setVolume(double volume)
{
    change(m_volume, volume);
    fillSliders();
}

void PlaybackControls::fillSliders() const
{
    SliderSkin::speaker().setSliderValue(m_place);
    SliderSkin::speaker().setBufferSliderValue(m_buffered);
    SliderSkin::volume().setSliderValue(m_volume * 10);
}

void PlaybackControls::setCurrentTime(const QString& time)
{
    if (std::exchange(m_currentTime, time) != time)
        emit moved();
}

void PlaybackControls::setTotalTime(const QString& time)
{
    if (std::exchange(m_totalTime, time) != time)
        emit moved();
}

void PlaybackControls::reset()
{
    setPlace(0, 1);
    setBuffered(0);
    setCurrentTime(timeText(0));
    setTotalTime(timeText(0));
    setPaused(true);
    setEnabled(false);
}

} // namespace mediaplayer
