#pragma once

#include "net/xml.h"
#include "shell/camerasettings.h"
#include "shell/configurationfields.h"

// The document that tells a class its hosts and switches.
struct ClassroomConfiguration
{
    // Where the document is silent about an address, the known one holds. Everything else that it lacks is
    // empty, 0 or off.
    static ClassroomConfiguration read(const XmlNode& document, const ConfigurationFields& known);

    ConfigurationFields state; // for everybody

    // For the way into the class.
    QString secondStreamingServer;
    bool routeByDomain = false;
    double ticksToFailover = 0; // not a number: never
};

CameraSettings readCameraSettings(const XmlNode& document);
