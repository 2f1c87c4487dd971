#pragma once

#include "classroom/windows.h"

// What the server has made of the user's own stream: the class hears of it, and the log with which devices it
// is sent.
class OwnStream
{
public:
    OwnStream(const SessionServices& services, ControlsLayer& controls, IPublisher& publisher);

private:
    void publishedSuccessfully();
    void noAccessOnVideo();
    void describe(const CameraInUse& camera) const;
    void describe(const MicrophoneInUse& microphone) const;

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    IPublisher& m_publisher;
    Timer m_again;
    Lifetime m_life;
};
