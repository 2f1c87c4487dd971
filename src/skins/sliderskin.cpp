#include "skins/sliderskin.h"

#include <utility>

using namespace Qt::StringLiterals;

SliderSkin& SliderSkin::recording()
{
    static SliderSkin skin({0x1C67AB, 0xC6C6C6, u"SliderThumbSkin"_s, true});
    return skin;
}

SliderSkin& SliderSkin::speaker()
{
    static SliderSkin skin({0x1186C1, 0xA1A1A1, u"SLiderThumbSkin"_s});
    return skin;
}

SliderSkin& SliderSkin::volume()
{
    static SliderSkin skin({0x1186C1, 0xA1A1A1, u"SLiderThumbSkin"_s, false, false});
    return skin;
}

void SliderSkin::setSliderValue(double percent) { set(m_progress, percent); }

void SliderSkin::setBufferSliderValue(double percent)
{
    if (m_look.hasBuffer)
        set(m_buffer, percent);
}

void SliderSkin::set(double& bar, double percent)
{
    if (!m_isMeasured)
        return;
    const double shown =
        percent > 0 ? std::min(percent, 100.0) : 0; // a film without length comes as no number
    if (std::exchange(bar, shown) != shown)
        emit changed();
}
