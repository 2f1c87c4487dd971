#pragma once

#include "practice/habits/habits.h"

// Another school has all of them but those that the client has still to learn.
inline void takeHabits(practice::Habits& habits)
{
    habits.takeAll();
    using practice::Habit; // of those who tell the time, the people and the chat
    for (const auto habit :
         {Habit::timersWithoutClassTime, Habit::newcomersUntoldTime, Habit::countOverMeetings,
          Habit::filmsTimedFromZero, Habit::marksInTexts, Habit::usersAsList, Habit::longerChatRecords,
          Habit::chatToldAgain, Habit::chatHistoryLate})
        habits.take(habit, false);
    for (const auto habit : {Habit::groupBehindItsMembers, Habit::tabDeletedWithTheNextAction}) // boards
        habits.take(habit, false);
}
