#pragma once

#include "media/devices/loudspeaker.h"
#include "media/hardware.h"

namespace media {

// What is plugged into this machine. It may have nothing, also no sound server.
class MachineDevices final : public Hardware
{
public:
    explicit MachineDevices(Scheduler& scheduler) : m_scheduler(scheduler), m_loudspeaker(scheduler) {}
    ~MachineDevices() override;

    QList<QString> cameras() const override;
    QList<QString> microphones() const override;
    std::unique_ptr<CameraSource> openCamera(const QString& name, const CameraMode& mode) override;
    std::unique_ptr<VoiceSource> openMicrophone(const QString& name) override;
    SoundOutput& output() override { return m_loudspeaker; }

private:
    Scheduler& m_scheduler;
    Loudspeaker m_loudspeaker;
    bool m_hasHeard = false; // with a microphone
};

// With a painted camera and a speaking clock in the place of each kind that the machine lacks: for classes in
// which one practises.
class MachineOrStandIns final : public Hardware
{
public:
    MachineOrStandIns(Hardware& machine, Hardware& standIns) : m_machine(machine), m_standIns(standIns) {}

    QList<QString> cameras() const override { return forCameras().cameras(); }
    QList<QString> microphones() const override { return forMicrophones().microphones(); }
    std::unique_ptr<CameraSource> openCamera(const QString& name, const CameraMode& mode) override
    {
        return forCameras().openCamera(name, mode);
    }
    std::unique_ptr<VoiceSource> openMicrophone(const QString& name) override
    {
        return forMicrophones().openMicrophone(name);
    }
    SoundOutput& output() override { return m_machine.output(); }

private:
    Hardware& forCameras() const { return m_machine.cameras().isEmpty() ? m_standIns : m_machine; }
    Hardware& forMicrophones() const { return m_machine.microphones().isEmpty() ? m_standIns : m_machine; }

    Hardware& m_machine;
    Hardware& m_standIns;
};

} // namespace media
