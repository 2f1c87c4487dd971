#pragma once

#include "practice/habits/habits.h"

// Another school has all of them. Those that the client has still to learn are taken off again here.
inline void takeHabits(practice::Habits& habits) { habits.takeAll(); }
