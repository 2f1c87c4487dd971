#include "media/devices/loudspeaker.h"

#include <QMediaDevices>

namespace media {

namespace {

constexpr int blockBytes = int(sizeof(Block));
constexpr int room = 2 * SoundReserve::most * blockBytes;
constexpr auto betweenTries = 3s;
constexpr auto patience = 5s; // with nothing to play

} // namespace

bool Loudspeaker::open()
{
    if (m_sink && m_sink->state() != QAudio::StoppedState)
        return true;
    if (m_rest.active())
        return false;
    m_sink.reset();
    m_device = nullptr;
    m_rest = m_scheduler.after(betweenTries, [] {});
    const QAudioDevice device = QMediaDevices::defaultAudioOutput();
    if (device.isNull())
        return false;
    QAudioFormat format;
    format.setSampleRate(soundRate);
    format.setChannelCount(2);
    format.setSampleFormat(QAudioFormat::Int16);
    m_sink = std::make_unique<QAudioSink>(device, format);
    m_sink->setBufferSize(room);
    m_device = m_sink->start();
    m_wasOpen = true;
    return m_device != nullptr;
}

bool Loudspeaker::close()
{
    m_idle.cancel();
    m_device = nullptr;
    m_sink.reset();
    return m_wasOpen;
}

void Loudspeaker::write(const Block& block)
{
    m_idle = m_scheduler.after(patience, [this] { close(); });
    if (!open() || m_sink->bytesFree() < blockBytes)
        return;
    const auto pause = m_scheduler.now() - std::exchange(m_written, m_scheduler.now());
    if (m_sink->bytesFree() >= m_sink->bufferSize())
        m_device->write(QByteArray(m_reserve.refill(pause) * blockBytes, '\0'));
    m_device->write(reinterpret_cast<const char*>(block.data()), blockBytes);
}

std::chrono::milliseconds Loudspeaker::latency() const { return m_device ? m_reserve.time() : 0ms; }

} // namespace media
