#pragma once

#include "net/xml.h"

#include <array>
#include <limits>

// The document that tells a class its hosts and switches. What it lacks is empty, 0 or off: no earlier value
// outlives a load.
struct ClassroomConfiguration
{
    static ClassroomConfiguration read(const XmlNode& document);

    // Where polls, media and content come from.
    QString pollApi, promotionApi, orgBucket, operatorBucket;
    QString protocol; // of content addresses
    QString omw, oscw, onsw, osw, mw, sw, nsw, scw;
    QString contentApi, conversionApi;

    int fewUsers = 0; // with at most so many people the cameras send as little as possible
    int fewUsersKbps = 0;
    bool sixteenNine = true;

    QString secondMainServer, secondStreamingServer;
    bool routeByDomain = false;
    bool followStreamingServer = false;
    bool textLogs = false;
    double ticksToFailover = 0; // not a number: never
    QString screenShareServer;
};

// How large, how often and how finely the camera may send for a given upload.
struct CameraSettings
{
    static CameraSettings read(const XmlNode& document);

    using Mode = std::array<double, 5>; // width, height, quality, frames a second, kbit/s
    std::vector<double> lowBandwidth;   // 13 numbers; GlobalInfo says which is which
    std::vector<Mode> popInHD, maxHD, popInH264, maxH264;
};
