#pragma once

#include "recording/playback/playback.h"
#include "recording/playback/track.h"

#include <QObject>

namespace recording {

// One of the things that play in a past class.
struct Part
{
    QString name; // by which the player's screen finds it
    std::unique_ptr<Track> track;
    QObject* view = nullptr; // what its view binds to
};
using PartsMaker = std::function<std::vector<Part>(Playback&)>; // once everything is loaded

std::vector<Part> makeParts(Playback& playback); // all that there are

} // namespace recording
