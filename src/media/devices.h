#pragma once

#include "base/value.h"

#include <QList>
#include <QSize>
#include <QString>
#include <functional>
#include <memory>

namespace rtmp {
class Stream;
}

namespace media {

class Picture;

// How a camera's pictures are made and packed.
struct CameraMode
{
    QSize size{640, 480};
    int framesPerSecond = 15;
    int keyFrameInterval = 48;
    int bandwidth = 0; // bytes a second; 0: only the quality counts
    int quality = 80;  // 1 to 100; 0: only the bandwidth counts
};

struct MicrophoneMode
{
    int encodeQuality = 6; // of Speex, 0 to 10
    double gain = 50;      // 0 to 100
    bool suppressEcho = true;
};

enum class DeviceState {
    Asking, // the system asks the user
    Running,
    Denied,
    Stalled, // no picture or sound has come for a while
    Gone     // pulled out
};

class Camera
{
public:
    virtual ~Camera() = default; // lets go of the device
    virtual QString name() const = 0;
    virtual void setMode(const CameraMode& mode) = 0; // may change while it runs
    virtual CameraMode mode() const = 0;
    virtual double currentFramesPerSecond() const = 0;
    virtual Picture& picture() = 0; // what the user sees of himself, not mirrored
    virtual DeviceState state() const = 0;
    std::function<void(DeviceState)> onState;
};

class Microphone
{
public:
    virtual ~Microphone() = default;
    virtual QString name() const = 0;
    virtual void setMode(const MicrophoneMode& mode) = 0;
    virtual MicrophoneMode mode() const = 0;
    virtual double activityLevel() const = 0; // 0 to 100
    virtual DeviceState state() const = 0;
    std::function<void(DeviceState)> onState;
};

// Sends what a camera and a microphone give on one stream. Either can be missing, or come and go meanwhile.
class Sender
{
public:
    virtual ~Sender() = default; // ends the stream
    virtual void attach(Camera* camera) = 0;
    virtual void attach(Microphone* microphone) = 0;
    virtual void publish(const QString& name) = 0;
    virtual void sendData(const QString& /*handler*/, const ValueList& /*arguments*/) {} // at this moment

    struct Statistics
    {
        quint64 audioBytes = 0, videoBytes = 0;
        quint64 sentPictures = 0, droppedPictures = 0; // dropped because the line was full
        quint64 waitingBytes = 0;                      // that the connection hasn't taken yet
    };
    virtual Statistics statistics() const = 0;
    std::function<void(const QString& code)> onStatus; // of the server, as "NetStream.Publish.Start"
};

} // namespace media
