#pragma once

#include <QCameraDevice>

namespace media {

// The cameras that a person may mean, as they are plugged in now.
QList<QCameraDevice> allCameras();

} // namespace media
