#pragma once

#include "practice/habits/habits.h"

// Another school has all of them but those that the client has still to learn.
inline void takeHabits(practice::Habits& habits)
{
    habits.takeAll();
    using practice::Habit;
    for (const auto habit : {Habit::groupBehindItsMembers, Habit::tabDeletedWithTheNextAction}) // boards
        habits.take(habit, false);
}
