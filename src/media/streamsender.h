#pragma once

#include "media/camera.h"
#include "media/videoencoder.h"
#include "media/voiceencoder.h"
#include "rtmp/linewatch.h"
#include "rtmp/stream.h"

namespace media {

class StreamSender final : public Sender
{
public:
    StreamSender(Scheduler& scheduler, std::unique_ptr<rtmp::Stream> stream);

    void attach(Camera* camera) override;
    void attach(Microphone* microphone) override;
    void publish(const QString& name) override;
    void sendData(const QString& handler, const ValueList& arguments) override;
    Statistics statistics() const override;

private:
    void begin();
    void showToNewcomers();
    void send(const Frame& picture, const CameraMode& mode);
    void send(const VoicePiece& piece, int quality);
    quint32 voiceTime();
    double now() const { return double((m_scheduler.now() - m_begin).count()); }

    Scheduler& m_scheduler;
    std::unique_ptr<rtmp::Stream> m_stream;
    bool m_isPublished = false;
    Scheduler::Duration m_begin{0};
    double m_voiceTime = 0;
    rtmp::LineWatch m_line;
    VideoEncoder m_pictures;
    VoiceEncoder m_voice;
    quint64 m_sent = 0, m_dropped = 0;
    quint64 m_sinceKey = 0; // bytes sent after the last key frame
    Timer m_nearViewers, m_farViewers;
    // One for each device: a new one makes the last device's events go nowhere.
    std::optional<Lifetime> m_cameraLife, m_microphoneLife;
};

} // namespace media
