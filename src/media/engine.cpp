#include "media/engine.h"

#include "media/fileplayer.h"
#include "media/streamsender.h"

extern "C" {
#include <libavutil/log.h>
}

namespace media {

namespace {

class DeviceEngine final : public Engine
{
public:
    DeviceEngine(Scheduler& scheduler, HttpClient& http, Hardware& hardware, const QString& folder)
        : m_scheduler(scheduler), m_http(http), m_hardware(hardware), m_folder(folder),
          m_mixer(scheduler, hardware.output())
    {
        av_log_set_level(AV_LOG_QUIET); // or what peers send fills the log
    }

    QList<QString> cameras() const override { return m_hardware.cameras(); }
    QList<QString> microphones() const override { return m_hardware.microphones(); }

    std::unique_ptr<Camera> openCamera(const QString& name, const CameraMode& mode) override
    {
        auto source = m_hardware.openCamera(name, mode);
        return source ? std::make_unique<LocalCamera>(m_scheduler, name, std::move(source), mode) : nullptr;
    }
    std::unique_ptr<Microphone> openMicrophone(const QString& name, const MicrophoneMode& mode) override
    {
        auto source = m_hardware.openMicrophone(name);
        if (!source)
            return nullptr;
        auto opened = std::make_unique<LocalMicrophone>(m_scheduler, name, std::move(source), mode);
        m_mixer.played.on<BlockPlayed>(
            opened->life(),
            [microphone = opened.get()](const BlockPlayed& played) { microphone->hear(played.block); });
        return opened;
    }

    std::unique_ptr<Sender> sender(std::unique_ptr<rtmp::Stream> stream) override
    {
        return std::make_unique<StreamSender>(m_scheduler, std::move(stream));
    }
    std::unique_ptr<Player> player(std::unique_ptr<rtmp::Stream> stream,
                                   std::shared_ptr<LivePace> pace) override
    {
        return std::make_unique<StreamPlayer>(m_mixer, std::move(stream), std::move(pace));
    }
    std::unique_ptr<Player> filePlayer() override
    {
        return std::make_unique<FilePlayer>(m_scheduler, m_mixer, m_http, m_folder);
    }

private:
    Scheduler& m_scheduler;
    HttpClient& m_http;
    Hardware& m_hardware;
    const QString m_folder;
    Mixer m_mixer;
};

} // namespace

std::unique_ptr<Engine> makeEngine(Scheduler& scheduler, HttpClient& http, Hardware& hardware,
                                   const QString& folder)
{
    return std::make_unique<DeviceEngine>(scheduler, http, hardware, folder);
}

} // namespace media
