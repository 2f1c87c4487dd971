#pragma once

#include "live/ratemeter.h"
#include "media/player.h"

// One stream of somebody else while it is played.
struct PlayedStream
{
    QString name;
    std::unique_ptr<media::Player> player;
    RateMeter meter;

    StreamCounters counters() const
    {
        const media::Player::Statistics now = player->statistics();
        return {double(now.audioBytes), double(now.videoBytes), double(now.shownPictures),
                double(now.droppedPictures), double(now.pictureDelay.count())};
    }
};
