#pragma once

#include <QString>
#include <array>
#include <optional>

// What a stream has carried since it began.
struct StreamCounters
{
    double audioBytes = 0, videoBytes = 0;
    double pictures = 0, droppedPictures = 0;
    double pictureDelay = 0; // ms, behind the voice
};

// How a stream goes in this second. Rates are bytes and pictures a second; 1 kbit/s is 128 bytes/s.
struct StreamRates
{
    double audioBytes = 0, videoBytes = 0, pictures = 0;
    double maxBytes = 0;        // what it carries at most, without the ups and downs of single pictures
    double droppedPictures = 0; // since it began
    double pictureDelay = 0;    // ms, behind the voice
    double maxKbps() const { return maxBytes / 128; }
};

// Makes rates of counters that are read once a second. Who sends and who receives measure with the same rule:
// their figures are compared.
class RateMeter
{
public:
    StreamRates second(const StreamCounters& now);

private:
    StreamCounters m_before;
    std::array<double, 5> m_last{};
    size_t m_next = 0;
};
