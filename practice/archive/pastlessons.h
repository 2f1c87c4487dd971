#pragma once

#include "practice/archive/pastclass.h"

#include <functional>

namespace practice {

// A past class that can be had; it is written once somebody opens it.
struct PastLesson
{
    QString title;
    std::chrono::seconds length{0};
    std::function<PastClass(const QString& web)> make; // `web` is where the library is reached
};

namespace pastlessons {

// With a board, slides and a document; four people speak, write and point, and a screen is shared.
PastLesson triangles();

} // namespace pastlessons

} // namespace practice
