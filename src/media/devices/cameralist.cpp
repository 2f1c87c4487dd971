#include "media/devices/cameralist.h"

#include <QHash>
#include <QMediaDevices>
#include <algorithm>

namespace media {

namespace {

// Qt 6.4 names each camera that is there at its first look once more right after that, and keeps the second
// name when the camera is pulled out. Whoever opens that one waits for half a minute.
class SecondNames
{
public:
    SecondNames()
    {
        if (QT_VERSION >= QT_VERSION_CHECK(6, 5, 0))
            return;
        for (const auto& device : QMediaDevices::videoInputs()) {
            m_known.insert(device.id(), false);
            m_expected.append(device.description());
        }
    }
    bool contains(const QCameraDevice& device)
    {
        const auto known = m_known.constFind(device.id());
        return known != m_known.constEnd()
                   ? *known
                   : *m_known.insert(device.id(), m_expected.removeOne(device.description()));
    }

private:
    QStringList m_expected;
    QHash<QByteArray, bool> m_known; // and whether it is a second name
};

// Many computers have a second camera that sees no colours, and only unlocks them.
bool isForUnlocking(const QCameraDevice& device)
{
    const auto formats = device.videoFormats();
    return !formats.isEmpty() && std::ranges::all_of(formats, [](const QCameraFormat& format) {
        return format.pixelFormat() == QVideoFrameFormat::Format_Y8 ||
               format.pixelFormat() == QVideoFrameFormat::Format_Y16;
    });
}

} // namespace

QList<QCameraDevice> allCameras()
{
    static SecondNames secondNames;
    QList<QCameraDevice> cameras = QMediaDevices::videoInputs();
    cameras.removeIf(
        [](const QCameraDevice& device) { return secondNames.contains(device) || isForUnlocking(device); });
    return cameras;
}

} // namespace media
