#pragma once

#include "media/sound.h"

#include <span>
#include <vector>

namespace media {

// Sound that waits to be heard, each piece at its place in the stream's time. Times are in ms.
class SoundTrack
{
public:
    void add(double time, std::span<const Sample> samples);
    // What belongs to a block's time from `time` on, `speed` times as fast. Silence where there is nothing.
    void read(double time, double speed, Block& block);
    void clear();

    double end() const { return m_end; }

private:
    double begin() const; // the time of the next sample to be read
    void drop(size_t count);

    std::vector<Sample> m_samples;
    double m_at = 0; // how far reading is; between two samples when the speed isn't 1
    double m_end = 0;
    bool m_isRunning = false; // from the first sample that was heard
};

} // namespace media
