#pragma once

#include <QImage>
#include <chrono>

namespace practice {

// A screen that somebody shares: a page that scrolls, a clock, and a pointer that travels over it.
namespace sharedscreen {

constexpr QSize size{960, 540};
QImage paint(QSize size, std::chrono::milliseconds time);
QPoint pointer(std::chrono::milliseconds time); // in pixels of `size`

} // namespace sharedscreen

} // namespace practice
