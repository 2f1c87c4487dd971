#pragma once

#include "practice/studio/tape.h"

namespace practice {

// What people put into their libraries, as a media server sends it. Pictures and voice tell the time as those
// of media::StandIns do.
struct Film
{
    enum Pictures { None, Flv, H264 };
    enum Sound { Speex, Mp3, Aac };
    Pictures pictures = H264;
    Sound sound = Aac;
    int look = 0; // who is in it

    Recording make(std::chrono::seconds length) const;
};

QByteArray writeFile(const Recording& recording); // as FLV, whatever it is called

} // namespace practice
