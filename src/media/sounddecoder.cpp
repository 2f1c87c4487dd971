#include "media/sounddecoder.h"

#include <cstring>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
}
#include <speex/speex.h>

namespace media {

namespace {

constexpr int mostChannels = 8;
constexpr int speexRate = 16'000;
constexpr int speexSize = 320;    // samples of a frame
constexpr int longestSeconds = 2; // of one message, however tightly it is packed
constexpr size_t longestSound = longestSeconds * soundRate;

// To begin in another form takes as long as a second of sound. A sender who does it now and then is forgiven
// with the messages that follow; one who goes on doing it isn't heard any more.
constexpr int change = 50;
constexpr int mostUnrest = 20 * change;

constexpr qsizetype longestFrame = 1 << 14; // of codecs that tell themselves how much they hold

// Some codecs unpack a whole message at once. They take two bits for a sample, or more.
bool isTooLong(const SoundPayload& payload)
{
    int bits = 2;
    switch (payload.codec) {
    case AV_CODEC_ID_AAC:
    case AV_CODEC_ID_MP3:
    case AV_CODEC_ID_SPEEX:
        return payload.data.size() > longestFrame;
    case AV_CODEC_ID_PCM_S16LE:
        bits = 16;
        break;
    case AV_CODEC_ID_PCM_U8:
    case AV_CODEC_ID_PCM_ALAW:
    case AV_CODEC_ID_PCM_MULAW:
        bits = 8;
        break;
    default:
        break;
    }
    return payload.data.size() * 8 / bits > qsizetype(longestSeconds) * payload.rate * payload.channels;
}

} // namespace

// The library itself: the common decoder plays only the first of several frames in a message.
class SoundDecoder::Speex
{
public:
    Speex() { speex_bits_init(&m_bits); }
    Speex(const Speex&) = delete;
    Speex& operator=(const Speex&) = delete;
    ~Speex()
    {
        speex_decoder_destroy(m_state);
        speex_bits_destroy(&m_bits);
    }
    void take(QByteArrayView data) { speex_bits_read_from(&m_bits, data.data(), int(data.size())); }
    bool next(qint16* samples)
    {
        return speex_bits_remaining(&m_bits) > 4 && speex_decode_int(m_state, &m_bits, samples) == 0;
    }

private:
    SpeexBits m_bits{};
    void* m_state = speex_decoder_init(&speex_wb_mode);
};

SoundDecoder::SoundDecoder() = default;
SoundDecoder::~SoundDecoder() { swr_free(&m_converter); }

std::span<const Sample> SoundDecoder::take(const SoundPayload& payload)
{
    m_samples.clear();
    if (payload.isSetup) {
        if (m_setup != payload.data) { // many repeat it
            m_setup = payload.data.toByteArray();
            m_codec = AV_CODEC_ID_NONE;
        }
        return {};
    }
    if (m_unrest > mostUnrest || isTooLong(payload) || !open(payload))
        return {};
    if (m_speex)
        takeSpeex(payload.data);
    else
        takeOther(payload.data);
    return m_samples;
}

bool SoundDecoder::mayChange()
{
    m_unrest += change;
    return m_unrest <= mostUnrest;
}

bool SoundDecoder::open(const SoundPayload& payload)
{
    if (payload.codec == m_codec && payload.rate == m_rate && payload.channels == m_channels) {
        m_unrest = std::max(m_unrest - 1, 0);
        return m_speex || m_context;
    }
    if (!mayChange())
        return false;
    m_codec = payload.codec;
    m_rate = payload.rate;
    m_channels = payload.channels;
    m_speex.reset();
    m_context.reset();
    swr_free(&m_converter);
    if (m_codec == AV_CODEC_ID_SPEEX) {
        m_speex = std::make_unique<Speex>();
        return true;
    }
    m_context = openDecoder(m_codec, m_codec == AV_CODEC_ID_AAC ? m_setup : QByteArray(),
                            [this](AVCodecContext& context) {
                                context.sample_rate = m_rate;
                                av_channel_layout_default(&context.ch_layout, m_channels);
                            });
    return m_context != nullptr;
}

void SoundDecoder::takeSpeex(QByteArrayView data)
{
    const Frame sound = makeFrame();
    sound->format = AV_SAMPLE_FMT_S16;
    sound->sample_rate = speexRate;
    sound->nb_samples = speexSize;
    av_channel_layout_default(&sound->ch_layout, 1);
    if (av_frame_get_buffer(sound.get(), 0) < 0)
        return;
    m_speex->take(data);
    while (m_samples.size() < longestSound && m_speex->next(reinterpret_cast<qint16*>(sound->data[0])))
        convert(*sound);
}

void SoundDecoder::takeOther(QByteArrayView data)
{
    AVPacket* packet = av_packet_alloc();
    if (av_new_packet(packet, int(data.size())) == 0) {
        std::memcpy(packet->data, data.data(), size_t(data.size()));
        avcodec_send_packet(m_context.get(), packet);
    }
    av_packet_free(&packet);
    const Frame sound = makeFrame();
    while (avcodec_receive_frame(m_context.get(), sound.get()) == 0) {
        convert(*sound);
        if (m_samples.size() >= longestSound)
            avcodec_flush_buffers(m_context.get()); // and nothing of the rest
    }
}

void SoundDecoder::convert(AVFrame& sound)
{
    const Form form{sound.sample_rate, sound.format, sound.ch_layout.nb_channels};
    if (form.channels > mostChannels || form.rate <= 0)
        return;
    if (!m_converter || form != m_form) { // a stream may change it at any time
        if (!mayChange())
            return;
        m_form = form;
        swr_free(&m_converter);
        AVChannelLayout stereo;
        av_channel_layout_default(&stereo, 2);
        swr_alloc_set_opts2(&m_converter, &stereo, AV_SAMPLE_FMT_S16, soundRate, &sound.ch_layout,
                            AVSampleFormat(sound.format), sound.sample_rate, 0, nullptr);
        av_opt_set_int(m_converter, "filter_size", 16, 0); // half of the usual cost; nobody hears it
        if (swr_init(m_converter) < 0) {
            swr_free(&m_converter);
            return;
        }
    }
    const int room = swr_get_out_samples(m_converter, sound.nb_samples);
    if (room <= 0)
        return;
    const size_t before = m_samples.size();
    m_samples.resize(before + size_t(room));
    auto* out = reinterpret_cast<uint8_t*>(m_samples.data() + before);
    const int made = swr_convert(m_converter, &out, room, const_cast<const uint8_t**>(sound.extended_data),
                                 sound.nb_samples);
    m_samples.resize(before + size_t(std::max(made, 0)));
}

void SoundDecoder::restart()
{
    m_unrest = 0;
    if (m_context)
        avcodec_flush_buffers(m_context.get());
}

} // namespace media
