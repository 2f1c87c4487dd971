/*
 * Gives the square root of relative RMS, in percent: an RMS of 8192 makes 50.
 */
#include "media/sound.h"

#include <cmath>

namespace media {

double loudness(std::span<const qint16> samples)
{
    double sum = 0;
    for (const qint16 sample : samples)
        sum += double(sample) * sample;
    return samples.empty() ? 0 : 100 * std::sqrt(std::sqrt(sum / double(samples.size())) / 32768);
}

} // namespace media
