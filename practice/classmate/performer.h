#pragma once

#include "media/engine.h"
#include "media/standins.h"

namespace practice {

// What a classmate has before the camera and on the screen.
class Performer
{
public:
    using Streams = std::function<std::unique_ptr<rtmp::Stream>()>;
    using Answered = std::function<void(bool taken)>; // by the server

    Performer(Scheduler& scheduler, HttpClient& http, Streams streams);
    ~Performer();

    void setLook(int look) { m_look = look; } // whoever has another number looks different
    void appear(const QString& streamName, bool withPicture, Answered answered);
    void disappear();
    void shareScreen(const QString& streamName, QSize size, Answered answered); // and moves the pointer
    void closeScreen();
    bool isSharing() const { return m_isSharing; }

private:
    // A device of its own for each, since a screen is no camera.
    struct Act
    {
        std::unique_ptr<media::Camera> camera;
        std::unique_ptr<media::Microphone> microphone;
        std::unique_ptr<media::Sender> sender;
    };
    static void publish(Act& act, const QString& streamName, Answered answered);

    Scheduler& m_scheduler;
    Streams m_streams;
    int m_look = 0;
    media::StandIns m_hardware;
    std::unique_ptr<media::Engine> m_engine;
    Act m_person, m_screen;
    Timer m_pointer;
    bool m_isSharing = false; // the server takes it
};

} // namespace practice
