#include "media/devices/headset.h"

#include "media/devices/soundserver.h"

#include <QMediaDevices>
#include <algorithm>
#include <cstring>

namespace media {

namespace {

QAudioFormat voiceFormat()
{
    QAudioFormat format;
    format.setSampleRate(voiceRate);
    format.setChannelCount(1);
    format.setSampleFormat(QAudioFormat::Int16);
    return format;
}

} // namespace

// The one that the desktop uses comes first. What the sound server gives back of the loudspeaker is no
// microphone.
QList<QAudioDevice> Headset::all()
{
    static SoundServer server;
    QList<QAudioDevice> inputs = QMediaDevices::audioInputs();
    if (!inputs.isEmpty())
        server.catchUp();
    inputs.removeIf([](const QAudioDevice& device) {
        return device.id().endsWith(".monitor") || server.hasLost(device.id());
    });
    std::ranges::stable_partition(inputs,
                                  [](const QAudioDevice& device) { return server.uses(device.id()); });
    return inputs;
}

Headset::Headset(const QAudioDevice& device) : m_source(std::make_unique<QAudioSource>(device, voiceFormat()))
{
    m_source->setBufferSize(voiceRate / 50 * int(sizeof(qint16)));
    QObject::connect(m_source.get(), &QAudioSource::stateChanged, m_source.get(),
                     [this](QAudio::State state) {
                         const auto report = onState;
                         if (state == QAudio::StoppedState && m_source->error() != QAudio::NoError && report)
                             report(DeviceState::Gone);
                     });
    m_device = m_source->start();
    if (m_device)
        QObject::connect(m_device, &QIODevice::readyRead, m_source.get(), [this] { read(); });
}

void Headset::read()
{
    const QByteArray bytes = m_rest + m_device->readAll();
    std::vector<qint16> samples(size_t(bytes.size()) / sizeof(qint16));
    std::memcpy(samples.data(), bytes.data(), samples.size() * sizeof(qint16));
    m_rest = bytes.mid(qsizetype(samples.size() * sizeof(qint16)));
    const bool isVoice = !isOfLoudspeaker(int(samples.size()));
    if (const auto report = onSamples; report && isVoice && !samples.empty())
        report(samples);
}

// Once the last microphone is pulled out the sound server goes on with what the loudspeaker plays, and some
// of that still comes after there is one again.
bool Headset::isOfLoudspeaker(int samples)
{
    if (all().isEmpty())
        m_unsure = voiceRate;
    return std::exchange(m_unsure, std::max(m_unsure - samples, 0)) > 0;
}

} // namespace media
