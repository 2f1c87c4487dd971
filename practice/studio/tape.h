#pragma once

#include "rtmp/stream.h"

#include <chrono>

namespace practice {

// A recorded stream: messages in the order of their time stamps.
struct Recording
{
    std::vector<rtmp::MediaMessage> messages;
    std::chrono::milliseconds length{0};
    bool breaksOff = false; // then the connection ends with it
};

// Somebody who tells the time before a camera, or only speaks, or shares a screen.
enum class Scene { Camera, Voice, Screen };
struct Role
{
    int look = 0;
    std::chrono::seconds clock{0}; // the time that is told first
    bool tellsLength = true;
};
Recording record(Scene scene, std::chrono::seconds length, const Role& role = {});

} // namespace practice
