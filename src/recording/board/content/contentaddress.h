#pragma once

#include "content/playersettings.h"
#include "recording/playback/playback.h"

namespace recording {

// Where a presentation or document lies now. Files that were stored in a cloud when the class took place have
// moved to content hosts since.
QString contentAddress(const Playback& playback, const QString& recorded);

PlayerSettings playerSettings(const Playback& playback, const QString& recorded);

} // namespace recording
