#pragma once

#include "media/devices.h"

namespace media {

// Chooses how coarsely each picture is packed, so that a camera keeps to its bandwidth without dropping
// pictures. The codec's own control starts far above the limit and can't change it under way.
class RateControl
{
public:
    void setMode(const CameraMode& mode);
    bool mustDrop() const; // the next picture
    int quantizer(bool isKey) const;
    void sent(bool isKey, int quantizer, int bytes);
    void dropped() { pass(0); }

private:
    double share() const { return m_limit / m_framesPerSecond; }
    void pass(int bytes);

    double m_limit = 0; // bytes a second; 0: none
    double m_framesPerSecond = 15;
    int m_best = 2; // quantizer of the wanted quality
    QSize m_size;
    double m_weight[2]{}; // of inter and key frames: bytes x quantizer^1.5
    double m_debt = 0;    // bytes sent too much
};

} // namespace media
