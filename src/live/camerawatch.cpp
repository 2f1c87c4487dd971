#include "live/camerawatch.h"

#include "live/owndevices.h"
#include "session/controlslayer.h"
#include "session/events.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int mostReopened = 5;

} // namespace

CameraWatch::CameraWatch(ControlsLayer& controls, OwnDevices& devices)
    : m_controls(controls), m_devices(devices)
{
    m_controls.on<session::EachSecond>(m_life, [this] { second(); });
}

void CameraWatch::restart()
{
    m_seconds = m_reopened = 0;
    m_pictures = 0;
}

void CameraWatch::second()
{
    ++m_seconds;
    const ControlRecord& own = m_controls.audioVideoGlobalObj;
    const auto* const camera = m_devices.camera();
    if (m_reopened >= mostReopened || !camera || !own.may(Medium::Picture) || !own.sends(Medium::Picture))
        return;
    m_pictures += camera->currentFramesPerSecond();
    if (m_seconds < 4)
        return;
    if (m_pictures <= 0) {
        ++m_reopened;
        onHangs();
    }
    m_seconds = 0;
    m_pictures = 0;
}
