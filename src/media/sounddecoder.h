#pragma once

#include "media/codec.h"
#include "media/frame.h"
#include "media/sound.h"

#include <span>
#include <vector>

struct SwrContext;

namespace media {

// One stream's sound, from whatever codec to the form in which all are mixed.
class SoundDecoder
{
public:
    SoundDecoder();
    ~SoundDecoder();

    // Stays until the next call. No message makes more than some seconds of sound, whatever it claims.
    std::span<const Sample> take(const SoundPayload& payload);
    void restart();

private:
    class Speex;
    bool mayChange();
    bool open(const SoundPayload& payload);
    void takeSpeex(QByteArrayView data);
    void takeOther(QByteArrayView data);
    void convert(AVFrame& sound);

    AVCodecID m_codec = AV_CODEC_ID_NONE;
    int m_rate = 0;
    int m_channels = 0;
    QByteArray m_setup;
    int m_unrest = 0; // of a sender that changes the form of its sound
    CodecContext m_context;
    std::unique_ptr<Speex> m_speex;
    struct Form
    {
        int rate = 0, format = 0, channels = 0;
        bool operator==(const Form&) const = default;
    };
    Form m_form; // that the converter takes
    SwrContext* m_converter = nullptr;
    std::vector<Sample> m_samples;
};

} // namespace media
