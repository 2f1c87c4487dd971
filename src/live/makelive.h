#pragma once

#include "classroom/windows.h"

namespace media {
class Engine;
}

// Adds cameras, voices and shared screens, for the code that puts a class together.
ClassroomWindows withLiveWindows(ClassroomWindows windows, media::Engine& engine);
