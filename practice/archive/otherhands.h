#pragma once

#include "practice/archive/pastclass.h"

namespace practice {

// The same class as another program would have noted it. `films` is the address under which a media server
// has the films of the shared player.
PastClass notedByOthers(PastClass past, const Habits& habits, const QString& films);

} // namespace practice
