#pragma once

#include "media/devices.h"
#include "media/frame.h"
#include "media/mixer.h"

#include <span>

namespace media {

// The devices of a machine, as raw as they are. Whoever opens one may let it go inside its report.
class CameraSource
{
public:
    virtual ~CameraSource() = default;
    std::function<void(const Frame&)> onPicture; // in the camera's own size and rhythm
    std::function<void(DeviceState)> onState;
};

constexpr int voiceRate = 16'000; // and one channel: what voices are sent with
class VoiceSource
{
public:
    virtual ~VoiceSource() = default;
    std::function<void(std::span<const qint16>)> onSamples;
    std::function<void(DeviceState)> onState;
};

class Hardware
{
public:
    virtual ~Hardware() = default;
    virtual QList<QString> cameras() const = 0;
    virtual QList<QString> microphones() const = 0;
    // Nothing when there is none of that name.
    virtual std::unique_ptr<CameraSource> openCamera(const QString& name, const CameraMode& mode) = 0;
    virtual std::unique_ptr<VoiceSource> openMicrophone(const QString& name) = 0;
    virtual SoundOutput& output() = 0;
};

} // namespace media
