#pragma once

#include "base/scheduler.h"
#include "practice/board/boardstorage.h"

// What is left of an earlier meeting in a class that keeps its records: a film, a shared screen and a large
// video, all begun and ended.
namespace practice::earliermeeting {

constexpr Scheduler::Duration age = 9h; // since it began, when the next one does

BoardUpdates records();

} // namespace practice::earliermeeting
