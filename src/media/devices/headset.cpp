#include "media/devices/headset.h"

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
    if (const auto report = onSamples; report && !samples.empty())
        report(samples);
}

} // namespace media
