#include "live/ratemeter.h"

#include <numeric>

StreamRates RateMeter::second(const StreamCounters& now)
{
    StreamRates rates{.audioBytes = now.audioBytes - m_before.audioBytes,
                      .videoBytes = now.videoBytes - m_before.videoBytes,
                      .pictures = now.pictures - m_before.pictures,
                      .droppedPictures = now.droppedPictures,
                      .pictureDelay = now.pictureDelay};
    m_before = now;
    m_last[m_next] = rates.audioBytes + rates.videoBytes;
    m_next = (m_next + 1) % m_last.size();
    rates.maxBytes = std::accumulate(m_last.begin(), m_last.end(), 0.) / double(m_last.size());
    return rates;
}
