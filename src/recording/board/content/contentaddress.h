#pragma once

#include "content/playersettings.h"
#include "recording/playback/playback.h"

namespace recording {

QString contentAddress(const QString& recorded); // which may miss its scheme

// Presentations that were stored in a cloud when the class took place have moved to content hosts since.
QString presentationAddress(const Settings& settings, const QString& recorded);

PlayerSettings playerSettings(const Playback& playback, const QString& address);

} // namespace recording
