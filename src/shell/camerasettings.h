#pragma once

#include <array>
#include <vector>

// How large, how often and how finely the camera may send for a given upload. `classroom` reads it from a
// document and puts it into the session state as one value; empty before that.
class CameraSettings
{
public:
    using Mode = std::array<double, 5>; // width, height, quality, frame rate, kbit/s
    using Modes = std::vector<Mode>;

    // 13 numbers: hdw hdh q h264fps hdfps hdbd h264bd h264w h264h hddtbd hdadbd h264dtbd h264adbd
    void setLowBandwidthMatrix(const std::vector<double>& numbers) { m_lowBandwidth = numbers; }
    const std::vector<double>& getLowBandwidthMatrix() const { return m_lowBandwidth; }
    void setPopInHDMatrix(const Modes& modes) { m_popInHd = modes; }
    const Modes& getPopInHDMatrix() const { return m_popInHd; }
    void setMaxHDMatrix(const Modes& modes) { m_maxHd = modes; }
    const Modes& getMaxHDMatrix() const { return m_maxHd; }
    void setPopInH264Matrix(const Modes& modes) { m_popInH264 = modes; }
    const Modes& getPopInH264Matrix() const { return m_popInH264; }
    void setMaxH264Matrix(const Modes& modes) { m_maxH264 = modes; }
    const Modes& getMaxH264Matrix() const { return m_maxH264; }

private:
    std::vector<double> m_lowBandwidth;
    Modes m_popInHd, m_maxHd, m_popInH264, m_maxH264;
};
