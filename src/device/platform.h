#pragma once

#include "base/scheduler.h"
#include "device/deviceinfo.h"
#include "device/settings.h"
#include "device/stores.h"
#include "device/system.h"
#include "net/http.h"
#include "rtmp/connection.h"

namespace media {
class Engine;
}

// Everything outside the program that its components reach: made once by main(), or by a test from stand-ins.
struct Platform
{
    Scheduler& scheduler;
    HttpClient& http;
    Stores& stores;
    DeviceInfo& device;
    System& system;
    Settings& settings;
    rtmp::ConnectionMaker connections; // a new connection to a media server, not yet connected
    media::Engine& media;              // cameras, microphones, and all that plays
};
