#pragma once

#include "recording/playback/playback.h"
#include "recording/playback/track.h"

#include <QVariantMap>

namespace recording {

// All that plays in a past class.
struct Parts
{
    struct Named
    {
        QString name;
        std::unique_ptr<Track> track;
    };
    std::shared_ptr<void> servers; // what several of them use; goes after them
    std::vector<Named> tracks;
    QVariantMap views; // what each view binds to, by the name of its part
};
using PartsMaker = std::function<Parts(Playback&)>; // once everything is loaded

Parts makeParts(Playback& playback);

} // namespace recording
