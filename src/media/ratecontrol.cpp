#include "media/ratecontrol.h"

#include <algorithm>
#include <cmath>

namespace media {

namespace {

constexpr int coarsest = 31;
constexpr double exponent = 1.5;
constexpr double keyShare = 8;  // a key frame may be so much larger than its share
constexpr double patience = 30; // pictures in which a debt is paid

} // namespace

void RateControl::setMode(const CameraMode& mode)
{
    m_limit = mode.bandwidth;
    m_framesPerSecond = std::max(mode.framesPerSecond, 1);
    const double halvings = mode.quality > 0 ? (100 - mode.quality) / 20. : 0;
    m_best = std::clamp(int(std::lround(2 * std::exp2(halvings))), 2, coarsest);
    if (std::exchange(m_size, mode.size) == mode.size)
        return;
    const double pixels = double(mode.size.width()) * mode.size.height();
    m_weight[false] = 0.2 * pixels;
    m_weight[true] = 1.7 * pixels;
}

bool RateControl::mustDrop() const { return m_limit > 0 && m_debt > 1.5 * m_limit; }

int RateControl::quantizer(bool isKey) const
{
    if (m_limit <= 0)
        return m_best;
    const double room = std::max((isKey ? keyShare : 1) * share() - m_debt / patience, share() / 4);
    return std::clamp(int(std::lround(std::pow(m_weight[isKey] / room, 1 / exponent))), m_best, coarsest);
}

void RateControl::sent(bool isKey, int quantizer, int bytes)
{
    m_weight[isKey] = (m_weight[isKey] + bytes * std::pow(quantizer, exponent)) / 2;
    pass(bytes);
}

// Without a limit nothing is too much, also later, when there is one.
void RateControl::pass(int bytes) { m_debt = m_limit > 0 ? std::max(m_debt + bytes - share(), 0.) : 0; }

} // namespace media
