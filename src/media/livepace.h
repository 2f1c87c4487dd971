#pragma once

#include <array>

namespace media {

// How fast somebody's live voice is played: as soon after him as the network's unsteadiness lets it be heard
// without gaps, also when his clock runs at another speed. Each switch of his camera or microphone begins
// another stream, whose key frames delay the voice on a narrow line; so what is known of the line outlives
// the stream. Times are in ms.
class LivePace
{
public:
    static constexpr double spare = 30; // that should be there beyond what is being played

    // A voice, with sound of this time, which the line has kept for so long already: how much should be there
    // before it is heard.
    double begin(double time, double kept);
    void come(double time); // more of its sound

    // Asked for each step, with how much will be left after it: less than nothing means a gap.
    struct Step
    {
        double speed = 1; // 0: wait
        double skip = 0;  // leave out so much, because that is too old by now
    };
    Step next(double length, double left);

private:
    double lowest() const;
    void beginStretch(double usualWay);
    void learn();

    // Of the last seconds. One unsteady moment says more than all the steady ones around it.
    std::array<double, 4> m_lowest{spare, spare, spare, spare};
    double m_passed = 0;
    double m_heldBack = 0; // from the beginning

    // How late sound comes: at first beside the first of its voice, then beside the quickest of the stretch
    // before.
    double m_now = 0, m_stretchBegan = 0;
    bool m_isBeginning = false;
    double m_usualWay = 0, m_quickestWay = 0; // of sound through the network; only their difference counts
    double m_latest = 0;                      // in this stretch
    double m_expected = 0;                    // in the next beginning
};

} // namespace media
