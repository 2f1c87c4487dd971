#include "media/livepace.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace media {

namespace {

constexpr double period = 1000;
constexpr double tooMuch = 800; // after a longer pause of the network only the present counts
constexpr double patience = 5000;
constexpr double mostHaste = 0.03; // faster, and people sound odd
constexpr double stretch = 4000;   // has a key frame in it, behind which a voice waits on a narrow line
constexpr double steady = 60;      // is a line on which nothing comes later than that
constexpr double mostHeldBack = 700;

} // namespace

double LivePace::lowest() const { return *std::min_element(m_lowest.begin(), m_lowest.end()); }

double LivePace::begin(double time, double kept)
{
    m_lowest.fill(spare);
    m_passed = 0;
    m_expected = std::max(m_expected, m_latest);
    m_isBeginning = true;
    beginStretch(m_now - time);
    m_heldBack = m_expected < steady ? 0 : std::clamp(m_expected - kept, 0., m_expected);
    return spare + m_heldBack;
}

void LivePace::come(double time)
{
    if (m_now - m_stretchBegan >= stretch) {
        learn();
        beginStretch(m_quickestWay);
    }
    const double way = m_now - time;
    m_quickestWay = std::min(m_quickestWay, way);
    m_latest = std::clamp(way - m_usualWay, m_latest, mostHeldBack);
}

void LivePace::beginStretch(double usualWay)
{
    m_stretchBegan = m_now;
    m_usualWay = usualWay;
    m_quickestWay = std::numeric_limits<double>::max();
    m_latest = 0;
}

// The next beginning will be like the last one, unless the line has changed since.
void LivePace::learn()
{
    if (std::exchange(m_isBeginning, false))
        m_expected = m_latest;
    else
        m_expected = m_latest < steady ? m_expected / 2 : std::max(m_expected, m_latest);
}

LivePace::Step LivePace::next(double length, double left)
{
    m_now += length;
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
    if (left > tooMuch + m_heldBack) {
        m_lowest.fill(spare);
        m_expected = m_latest = 0;
        return {.skip = left - 2 * spare};
    }
    m_lowest.front() = std::min(m_lowest.front(), left);
    return {.speed = 1 + std::clamp((lowest() - spare) / patience, 0., mostHaste)};
}

} // namespace media
