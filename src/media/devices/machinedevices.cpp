#include "media/devices/machinedevices.h"

#include "media/devices/cameralist.h"
#include "media/devices/headset.h"
#include "media/devices/webcam.h"

#include <QCoreApplication>
#include <QEventLoop>

namespace media {

namespace {

constexpr auto farewell = 50ms;

// Two cameras of one kind have one name.
template <class Devices>
QList<QString> namesOf(const Devices& devices)
{
    QList<QString> names;
    for (const auto& device : devices) {
        const QString name = device.description();
        QString unique = name;
        for (int count = 2; names.contains(unique); ++count)
            unique = name + u' ' + QString::number(count);
        names.append(unique);
    }
    return names;
}

} // namespace

// The sound server's own thread still uses the connection for a moment after the last device was closed, and
// the program would crash on its way out.
MachineDevices::~MachineDevices()
{
    const bool wasUsed = m_loudspeaker.close() || m_hasHeard;
    if (!wasUsed || !QCoreApplication::instance())
        return;
    QEventLoop loop;
    const Timer end = m_scheduler.after(farewell, [&] { loop.quit(); });
    loop.exec();
}

QList<QString> MachineDevices::cameras() const { return namesOf(allCameras()); }
QList<QString> MachineDevices::microphones() const { return namesOf(Headset::all()); }

std::unique_ptr<CameraSource> MachineDevices::openCamera(const QString& name, const CameraMode& mode)
{
    // Without a camera some systems would show a test picture as if it were one.
    const auto devices = allCameras();
    const auto index = namesOf(devices).indexOf(name);
    return index < 0 ? nullptr : std::make_unique<Webcam>(devices[index], mode);
}

std::unique_ptr<VoiceSource> MachineDevices::openMicrophone(const QString& name)
{
    const auto devices = Headset::all();
    const auto index = namesOf(devices).indexOf(name);
    if (index < 0)
        return nullptr;
    m_hasHeard = true;
    return std::make_unique<Headset>(devices[index]);
}

} // namespace media
