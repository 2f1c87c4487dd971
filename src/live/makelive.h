#pragma once

#include "classroom/windows.h"

namespace media {
class Engine;
}

// Cameras and voices, for the code that puts a class together.
void addLiveWindows(ClassroomWindows& windows, media::Engine& engine);
