#pragma once

#include "mediaplayer/window/sharedfilm.h"

namespace mediaplayer {

// Does here what somebody else has done. Nothing of it is told to the class again.
void followOthers(SharedFilm& film, const MediaEntry& change);

} // namespace mediaplayer
