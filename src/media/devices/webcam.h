#pragma once

#include "media/hardware.h"

#include <QCamera>
#include <QMediaCaptureSession>
#include <QVideoSink>

namespace media {

class Webcam final : public CameraSource
{
public:
    Webcam(const QCameraDevice& device, const CameraMode& mode);
    ~Webcam() override;

private:
    void take(QVideoFrame picture);
    void unpack(const QVideoFrame& picture);

    QCamera m_camera;
    QVideoSink m_sink;
    QMediaCaptureSession m_session;
};

} // namespace media
