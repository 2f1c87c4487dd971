#pragma once

#include "media/hardware.h"

namespace media {

// A camera and a microphone for machines without them, and for tests: a painted classmate with a clock, and a
// voice that says the second. Both tell the time since the scheduler's start, so that what arrives elsewhere
// shows how long it took.
class StandIns final : public Hardware, private SoundOutput
{
public:
    explicit StandIns(Scheduler& scheduler) : m_scheduler(scheduler) {}

    QList<QString> cameras() const override { return hasDevices ? QList{cameraName} : QList<QString>(); }
    QList<QString> microphones() const override { return hasDevices ? QList{voiceName} : QList<QString>(); }
    std::unique_ptr<CameraSource> openCamera(const QString& name, const CameraMode& mode) override;
    std::unique_ptr<VoiceSource> openMicrophone(const QString& name) override;
    SoundOutput& output() override { return *this; }

    static const QString cameraName, voiceName;
    static bool pretends(const QString& device) { return device == cameraName || device == voiceName; }
    bool hasDevices = true;
    std::function<void(const Block&)> onHeard; // by whoever sits before this machine

    using Painter = std::function<QImage(QSize size, std::chrono::milliseconds time)>;
    Painter painter = [](QSize size, auto time) {
        return paint(size, time);
    }; // of what cameras see that are opened from now on
    static QImage paint(QSize size, std::chrono::milliseconds time, int look = 0);
    // The time that such a picture shows, modulo 65536 ms; nothing when it is no such picture. It may have
    // been cut to another shape, and scaled.
    static std::optional<int> readTime(const QImage& picture);

    // What the voice says in a second: a note of its own, for the first 400 ms of it.
    static double note(int second) { return 200 + 40 * (second % 25); }
    static qint16 speak(double time); // one sample of it
    static std::optional<int> readSecond(std::span<const qint16> samples, int rate);

private:
    void write(const Block& block) override
    {
        if (const auto report = onHeard)
            report(block);
    }

    Scheduler& m_scheduler;
};

} // namespace media
