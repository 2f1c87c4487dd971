#pragma once

#include <QtGlobal>
#include <array>
#include <chrono>
#include <span>

namespace media {

// Everything that is heard together has this form.
constexpr int soundRate = 48'000;
struct Sample
{
    qint16 left = 0, right = 0;
};

// Sound is mixed in blocks of this length, and the time of all that plays goes on by one block each.
constexpr std::chrono::milliseconds blockTime{20};
constexpr size_t blockSize = soundRate / 1000 * blockTime.count();
using Block = std::array<Sample, blockSize>;

double loudness(std::span<const qint16> samples); // 0 to 100, as people judge it

} // namespace media
