#pragma once

#include "media/hardware.h"

#include <QAudioSource>

namespace media {

class Headset final : public VoiceSource
{
public:
    static QList<QAudioDevice> all();
    explicit Headset(const QAudioDevice& device);

private:
    void read();
    bool isOfLoudspeaker(int samples);

    std::unique_ptr<QAudioSource> m_source;
    QIODevice* m_device = nullptr;
    QByteArray m_rest; // half a sample
    int m_unsure = 0;  // samples that may still be of the loudspeaker
};

} // namespace media
