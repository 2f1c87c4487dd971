#pragma once

#include "base/scheduler.h"
#include "media/sound.h"

#include <algorithm>

namespace media {

// How much sound lies ready in a loudspeaker, so that the event loop may be late without a gap. It grows with
// the gaps, since slow machines need more of it; beyond the most, echoes would come too late for the
// microphone to take them out.
class SoundReserve
{
public:
    static constexpr int most = 8; // blocks

    // Before a block is written to a loudspeaker that has nothing left: how many blocks of silence go first.
    int refill(Scheduler::Duration sinceLastBlock)
    {
        if (sinceLastBlock < blockTime)
            return 0; // several were late and come together: the first has brought the reserve
        const bool isGap = sinceLastBlock < longestGap;
        m_blocks = std::min(m_blocks + isGap, most);
        // What was late comes at once now, and is a reserve itself.
        return std::max(m_blocks - (isGap ? int(sinceLastBlock / blockTime) - 1 : 0), 0);
    }
    std::chrono::milliseconds time() const { return m_blocks * blockTime; }

private:
    static constexpr auto longestGap = 500ms; // after a longer pause something new begins
    int m_blocks = 4;
};

} // namespace media
