#pragma once

#include "drawing/figures.h"

#include <chrono>

// What shows on a board where somebody points at it.
namespace drawing {

display::Figure pointerArrow(double colour); // its tip is at (0, 1)
Operations pointerName(const QString& name); // beneath the arrow
inline constexpr double pointerScale = 1.2;

// Two rings that close in on the point where somebody tapped, so long after it.
Operations tapRings(std::chrono::milliseconds since);
inline constexpr std::array tapSteps{std::chrono::milliseconds(70), std::chrono::milliseconds(100),
                                     std::chrono::milliseconds(200), std::chrono::milliseconds(300)};

} // namespace drawing
