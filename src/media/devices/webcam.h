#pragma once

#include "base/events.h"
#include "media/hardware.h"

#include <QMediaDevices>

class QThread;

namespace media {

// Runs in a thread of its own: the system may wait half a minute for a camera that another program has, or
// that was pulled out.
class Webcam final : public CameraSource
{
public:
    Webcam(const QCameraDevice& device, const CameraMode& mode);
    ~Webcam() override;

private:
    class Inside;

    Lifetime m_life; // before what watches it
    QMediaDevices m_machine;
    QThread* const m_thread; // both go by themselves, once the system lets them
    Inside* const m_inside;
    bool m_isOpen = false;
};

} // namespace media
