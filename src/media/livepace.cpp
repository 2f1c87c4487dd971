#include "media/livepace.h"

#include <algorithm>

namespace media {

namespace {

constexpr double period = 1000;
constexpr double tooMuch = 800; // after a longer pause of the network only the present counts
constexpr double patience = 5000;
constexpr double mostHaste = 0.03; // faster, and people sound odd

} // namespace

double LivePace::lowest() const { return *std::min_element(m_lowest.begin(), m_lowest.end()); }

LivePace::Step LivePace::next(double length, double left)
{
    m_passed += length;
    if (m_passed >= period) {
        m_passed = 0;
        std::rotate(m_lowest.begin(), m_lowest.end() - 1, m_lowest.end());
        m_lowest.front() = left;
    }
    if (left < 0) {
        m_lowest.front() = 0;
        return {.speed = 0};
    }
    if (left > tooMuch) {
        m_lowest.fill(spare);
        return {.skip = left - 2 * spare};
    }
    m_lowest.front() = std::min(m_lowest.front(), left);
    return {.speed = 1 + std::clamp((lowest() - spare) / patience, 0., mostHaste)};
}

} // namespace media
