#include "media/voiceencoder.h"

#include <speex/speex.h>

namespace media {

namespace {

constexpr char tag = char(0xb2);
constexpr int largest = 200;

} // namespace

struct VoiceEncoder::Library
{
    Library() { speex_bits_init(&bits); }
    Library(const Library&) = delete;
    Library& operator=(const Library&) = delete;
    ~Library()
    {
        speex_encoder_destroy(state);
        speex_bits_destroy(&bits);
    }
    SpeexBits bits{};
    void* state = speex_encoder_init(&speex_wb_mode);
    int quality = -1;
};

VoiceEncoder::VoiceEncoder() : m_library(std::make_unique<Library>()) {}
VoiceEncoder::~VoiceEncoder() = default;

// One piece for each message: some players hear only the first of several.
QByteArray VoiceEncoder::pack(const VoicePiece& piece, int quality)
{
    int wanted = std::clamp(quality, 0, 10);
    if (std::exchange(m_library->quality, wanted) != wanted)
        speex_encoder_ctl(m_library->state, SPEEX_SET_QUALITY, &wanted);
    VoicePiece samples = piece; // the library changes them
    speex_bits_reset(&m_library->bits);
    speex_encode_int(m_library->state, samples.data(), &m_library->bits);
    QByteArray payload(1 + largest, tag);
    payload.resize(1 + speex_bits_write(&m_library->bits, payload.data() + 1, largest));
    return payload;
}

} // namespace media
