#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "media/hardware.h"
#include "media/picture.h"

#include <deque>

namespace media {

struct PictureTaken
{
    static constexpr auto name = "pictureTaken";
    Frame picture; // in the size that the camera's mode names
};

// Makes of a device's pictures those that its mode asks for: fewer, cut to its shape and scaled.
class LocalCamera final : public Camera, public EventTarget
{
public:
    LocalCamera(Scheduler& scheduler, QString name, std::unique_ptr<CameraSource> source,
                const CameraMode& mode);

    QString name() const override { return m_name; }
    void setMode(const CameraMode& mode) override { m_mode = mode; }
    CameraMode mode() const override { return m_mode; }
    double currentFramesPerSecond() const override;
    Picture& picture() override { return m_picture; }
    DeviceState state() const override { return m_state; }

private:
    void take(const Frame& raw);
    Frame fit(const Frame& raw);
    void enter(DeviceState state);
    void watch();

    Scheduler& m_scheduler;
    QString m_name;
    CameraMode m_mode;
    DeviceState m_state = DeviceState::Running;
    Scheduler::Duration m_due{0};             // the next picture
    std::deque<Scheduler::Duration> m_recent; // when the last ones were taken
    Scaler m_scaler, m_previewScaler;
    Picture m_picture;
    Timer m_silence;
    std::unique_ptr<CameraSource> m_source;
    Lifetime m_life;
};

} // namespace media
