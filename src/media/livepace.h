#pragma once

#include <array>

namespace media {

// How fast a live stream is played: as soon after its sender as the network's unsteadiness lets it be heard
// without gaps, also when the sender's clock runs at another speed. Times are in ms.
class LivePace
{
public:
    static constexpr double spare = 30; // that should be there beyond what is being played

    // Asked for each step, with how much will be left after it: less than nothing means a gap.
    struct Step
    {
        double speed = 1; // 0: wait
        double skip = 0;  // leave out so much, because that is too old by now
    };
    Step next(double length, double left);
    void restart() { *this = LivePace(); }

private:
    double lowest() const;

    // Of the last seconds. One unsteady moment says more than all the steady ones around it.
    std::array<double, 4> m_lowest{spare, spare, spare, spare};
    double m_passed = 0;
};

} // namespace media
