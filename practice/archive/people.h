#pragma once

#include "practice/archive/diary.h"

// The class that all past lessons tell of, and what several of them do.
namespace practice {

inline const Person petra{QStringLiteral("101"), QStringLiteral("Petra Stone"), 0x1565C0, 0},
    ann{QStringLiteral("102"), QStringLiteral("Ann Lee"), 0xC2185B, 1},
    ben{QStringLiteral("103"), QStringLiteral("Ben Fox"), 0x2E7D32, 2},
    mia{QStringLiteral("104"), QStringLiteral("Mia Park"), 0xD9480F, 3};

std::vector<QPointF> along(const std::vector<QPointF>& corners); // as a hand draws it without a ruler
void wander(Diary& diary, const Person& person, const std::vector<QPointF>& places); // with the pointer

} // namespace practice
