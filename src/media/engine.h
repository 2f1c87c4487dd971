#pragma once

#include "media/devices.h"
#include "media/livepace.h"
#include "media/player.h"

#include <QDir>

class HttpClient;
class Scheduler;

namespace media {

class Hardware;

// All of the program's sound and moving pictures: one for the program, or one for a test with stand-ins for
// the devices. Whatever it hands out goes before it.
class Engine
{
public:
    virtual ~Engine() = default;

    virtual QList<QString> cameras() const = 0;     // by name; empty when there is none
    virtual QList<QString> microphones() const = 0; // the one that the desktop uses comes first
    virtual std::unique_ptr<Camera> openCamera(const QString& name, const CameraMode& mode) = 0;
    virtual std::unique_ptr<Microphone> openMicrophone(const QString& name, const MicrophoneMode& mode) = 0;

    virtual std::unique_ptr<Sender> sender(std::unique_ptr<rtmp::Stream> stream) = 0;
    // The live streams of one person, one after the other, share his pace.
    virtual std::unique_ptr<Player> player(std::unique_ptr<rtmp::Stream> stream,
                                           std::shared_ptr<LivePace> pace = std::make_shared<LivePace>()) = 0;
    virtual std::unique_ptr<Player> filePlayer() = 0; // play() takes the address of a file on a web server
};

// `folder` is on a disk with room for long films, none of which stays there.
std::unique_ptr<Engine> makeEngine(Scheduler& scheduler, HttpClient& http, Hardware& hardware,
                                   const QString& folder = QDir::tempPath());

} // namespace media
