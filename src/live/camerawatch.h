#pragma once

#include "base/events.h"

class ControlsLayer;
class OwnDevices;

// Some cameras fall silent without a word. This looks at every fourth second whether pictures still come.
class CameraWatch
{
public:
    CameraWatch(ControlsLayer& controls, OwnDevices& devices);

    void restart(); // the camera has something new to do

    std::function<void()> onHangs; // it has to be opened anew, five times at most

private:
    void second();

    ControlsLayer& m_controls;
    OwnDevices& m_devices;
    int m_seconds = 0;
    double m_pictures = -1;
    int m_reopened = 0;
    Lifetime m_life;
};
