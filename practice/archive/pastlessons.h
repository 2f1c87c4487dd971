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
    bool isByOthers = false;                           // noted down by a program that has every other habit
};

namespace pastlessons {

// With a board, slides and a document; four people speak, write and point, and a screen is shared.
PastLesson triangles();
PastLesson quiz();                        // no voices, but 250 lines of chat beside a board
PastLesson everything();                  // every kind of record, shape, film and shared screen
PastLesson olderSlides();                 // with slides that were films of their own
PastLesson longDay(int records = 50'000); // three hours
PastLesson recordedByOthers();            // one of everything once more, in every other way to note it down

} // namespace pastlessons

} // namespace practice
