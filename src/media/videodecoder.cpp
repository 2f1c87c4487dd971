#include "media/videodecoder.h"

#include <atomic>
#include <cstring>
#include <unistd.h>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavutil/imgutils.h>
}

namespace media {

namespace {

constexpr qint64 mostPixels = 8192 * 4320;
constexpr qsizetype longestSetup = 1 << 16;

// More would take the decoder longer than the event loop may stand still.
constexpr qint64 quickPixels = 2560 * 1600;
constexpr qsizetype quickBytes = 2 << 20;

// Nobody may take more for his pictures, and all together no more than the machine can spare.
constexpr qint64 mostMemory = 160 << 20;
std::atomic<qint64> memoryOfAll = 0;
qint64 spareMemory()
{
    static const qint64 quarter = qint64(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / 4;
    return quarter;
}

// Each piece of a picture takes the decoder some kilobytes, however small it is: 2 MB of empty ones took it
// seconds, and as many gigabytes. A picture in pieces for single network packets has fewer than this.
bool hasTooManyPieces(const QByteArray& setup, QByteArrayView picture)
{
    const qsizetype most = 2000 + picture.size() / 1000;
    const bool tellsSizes = setup.startsWith('\1');
    if (!tellsSizes)
        return picture.count(QByteArrayView("\0\0\1", 3)) > most;
    const int bytesOfSize = (setup.size() > 4 ? setup[4] & 3 : 3) + 1;
    qsizetype pieces = 0;
    for (qsizetype at = 0; at + bytesOfSize <= picture.size() && pieces <= most; ++pieces) {
        quint32 size = 0;
        for (int i = 0; i < bytesOfSize; ++i)
            size = size << 8 | uchar(picture[at++]);
        at += size;
    }
    return pieces > most;
}

bool isVp6(AVCodecID codec) { return codec == AV_CODEC_ID_VP6F || codec == AV_CODEC_ID_VP6A; }

} // namespace

bool VideoDecoder::open(AVCodecID codec, QByteArray setup)
{
    if (m_context && codec == m_codec && setup == m_setup)
        return true;
    m_codec = codec;
    m_setup = std::move(setup);
    m_waitsForKey = true;
    m_context.reset();
    keep(0);
    if (m_setup.size() <= longestSetup)
        m_context = openDecoder(codec, m_setup, [this](AVCodecContext& context) {
            context.max_pixels = m_hasTime ? mostPixels : quickPixels;
            context.thread_count = 1;
            context.opaque = this;
            context.get_buffer2 = [](AVCodecContext* decoder, AVFrame* frame, int flags) {
                return static_cast<VideoDecoder*>(decoder->opaque)->hasRoomFor(*frame)
                           ? avcodec_default_get_buffer2(decoder, frame, flags)
                           : AVERROR(ENOMEM);
            };
        });
    return m_context != nullptr;
}

bool VideoDecoder::hasRoomFor(const AVFrame& frame)
{
    // This one, the one that is looked at, and those that it keeps: to build others on, or to bring them into
    // their order.
    const int pictures = 2 + m_context->refs + m_context->has_b_frames;
    const qint64 bytes = qint64(pictures) *
                         av_image_get_buffer_size(AVPixelFormat(frame.format), frame.width, frame.height, 1);
    const bool isLarge = qint64(frame.width) * frame.height > quickPixels;
    return bytes <= mostMemory && keep(isLarge ? bytes : 0);
}

bool VideoDecoder::keep(qint64 bytes)
{
    const qint64 more = bytes - m_kept;
    if (memoryOfAll.fetch_add(more) + more > spareMemory() && more > 0) {
        memoryOfAll -= more;
        return false;
    }
    m_kept = bytes;
    return true;
}

void VideoDecoder::giveTime()
{
    m_hasTime = true;
    m_needsTime = false;
    if (m_context)
        m_context->max_pixels = mostPixels;
}

bool VideoDecoder::take(const VideoPayload& payload, qint64 time, std::deque<Picture>& pictures,
                        qint64 wanted)
{
    if (payload.part == VideoPayload::Setup)
        return open(payload.codec, payload.data.toByteArray());
    if (payload.part == VideoPayload::End) {
        drain(pictures);
        return true;
    }
    QByteArrayView data = payload.data;
    QByteArray setup = payload.codec == AV_CODEC_ID_H264 ? m_setup : QByteArray();
    if (isVp6(payload.codec)) { // each picture says anew how much of its edges isn't shown
        setup = data.first(1).toByteArray();
        data = data.sliced(1);
    }
    if (!open(payload.codec, std::move(setup)))
        return false;
    if (data.size() > quickBytes && !m_hasTime) {
        m_needsTime = true;
        return false;
    }
    // Without its key frame an inter frame decodes to rubbish, and no error says so.
    const bool isTooMuch = payload.codec == AV_CODEC_ID_H264 && hasTooManyPieces(m_setup, data);
    if (isTooMuch)
        m_waitsForKey = true;
    else if (payload.isKey)
        m_waitsForKey = false;
    if (m_waitsForKey)
        return false;
    m_context->skip_frame = time + payload.delay < wanted ? AVDISCARD_NONREF : AVDISCARD_DEFAULT;

    AVPacket* packet = av_packet_alloc();
    bool isTaken = av_new_packet(packet, int(data.size())) == 0;
    if (isTaken) {
        std::memcpy(packet->data, data.data(), size_t(data.size()));
        packet->pts = time + payload.delay;
        packet->dts = time;
        packet->flags = payload.isKey ? AV_PKT_FLAG_KEY : 0;
        isTaken = avcodec_send_packet(m_context.get(), packet) == 0;
    }
    av_packet_free(&packet);
    receive(pictures);
    if (!isTaken && payload.isKey && !m_hasTime) { // it may only be too large
        m_needsTime = true;
        m_context.reset();
    }
    return isTaken;
}

void VideoDecoder::receive(std::deque<Picture>& pictures)
{
    for (Frame frame = makeFrame(); avcodec_receive_frame(m_context.get(), frame.get()) == 0;
         frame = makeFrame())
        pictures.push_back({frame, frame->pts});
}

void VideoDecoder::drain(std::deque<Picture>& pictures)
{
    if (!m_context)
        return;
    avcodec_send_packet(m_context.get(), nullptr);
    receive(pictures);
    restart();
}

void VideoDecoder::restart()
{
    if (m_context)
        avcodec_flush_buffers(m_context.get());
    m_waitsForKey = true;
}

} // namespace media
