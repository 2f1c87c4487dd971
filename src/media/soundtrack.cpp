#include "media/soundtrack.h"

#include <algorithm>
#include <cmath>

namespace media {

namespace {

constexpr double perMs = soundRate / 1000.;
// Time stamps are rounded and come from another clock than the samples. Up to so many ms of difference sound
// goes on as it came and is brought to its place slowly, which nobody hears.
constexpr double tolerance = 60;
constexpr double longestSilence = 2000;
constexpr double patience = 1000; // ms in which a difference is made good
constexpr double trust = 0.05;    // in a single time stamp

} // namespace

double SoundTrack::begin() const { return m_end - (double(m_samples.size()) - m_at) / perMs; }

void SoundTrack::clear()
{
    m_samples.clear();
    m_at = 0;
    m_end = 0;
    m_isRunning = false;
}

void SoundTrack::drop(size_t count)
{
    count = std::min(count, m_samples.size());
    m_samples.erase(m_samples.begin(), m_samples.begin() + std::ptrdiff_t(count));
    m_at = std::max(m_at - double(count), 0.);
}

void SoundTrack::add(double time, std::span<const Sample> samples)
{
    const double gap = time - m_end;
    if (m_samples.empty() || gap < -longestSilence || gap > longestSilence) {
        clear();
        m_end = time;
    } else if (std::abs(gap) <= tolerance) {
        m_end += gap * trust;
    } else if (gap > 0) {
        m_samples.resize(m_samples.size() + size_t(gap * perMs));
        m_end = time;
    } else {
        const auto overlap = std::min(size_t(-gap * perMs), m_samples.size());
        m_samples.resize(m_samples.size() - overlap);
        m_end = time;
    }
    m_samples.insert(m_samples.end(), samples.begin(), samples.end());
    m_end += double(samples.size()) / perMs;
}

void SoundTrack::read(double time, double speed, Block& block)
{
    block.fill({});
    if (m_samples.empty())
        return;
    double late = time - begin();
    if (late > tolerance) {
        m_at += late * perMs;
        late = 0;
    }
    size_t filled = 0;
    if (late < -tolerance || (late < 0 && !m_isRunning)) { // its time is still to come
        filled = std::min(size_t(-late * perMs), blockSize);
        late = 0;
    }
    m_isRunning = filled < blockSize;
    const double step = speed + std::clamp(late / patience, -0.02, 0.02);
    for (; filled < blockSize; ++filled, m_at += step) {
        const auto index = size_t(m_at);
        if (index + 1 >= m_samples.size())
            break;
        const double part = m_at - double(index);
        const Sample &before = m_samples[index], &after = m_samples[index + 1];
        block[filled] = {qint16(before.left + part * (after.left - before.left)),
                         qint16(before.right + part * (after.right - before.right))};
    }
    drop(size_t(m_at));
}

} // namespace media
