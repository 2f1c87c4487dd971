#pragma once

#include "media/hardware.h"

#include <QAudioSource>

namespace media {

class Headset final : public VoiceSource
{
public:
    explicit Headset(const QAudioDevice& device);

private:
    void read();

    std::unique_ptr<QAudioSource> m_source;
    QIODevice* m_device = nullptr;
    QByteArray m_rest; // half a sample
};

} // namespace media
