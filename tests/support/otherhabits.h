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
    for (const auto habit :
         {practice::Habit::stampForEachStoring, practice::Habit::removalEmptiesTheSlot,
          practice::Habit::groupBehindItsMembers, practice::Habit::tabDeletedWithTheNextAction})
        habits.take(habit, false);
    for (const auto habit :
         {Habit::webServiceMoved, Habit::lettersToldByHeader, Habit::serversOnTheirOwnLines})
        habits.take(habit, false);
    using enum practice::Habit; // of those who record classes
    for (const auto habit :
         {addressesOnTheirOwnLines, documentsInWindows1252, emptyDocuments, filmServerOfItsOwn,
          filmsByStreamAddress, lastFilmsRepeated, namesInPreviousContent, otherPictureEndings,
          shapesInGroupN, speakersByKindOfStream, streamsWithoutDuration, unknownResources, untoldEnds,
          whiteLeftEmpty})
        habits.take(habit, false);
}
