#include "media/videodecoder.h"

#include <cstring>

extern "C" {
#include <libavcodec/avcodec.h>
}

namespace media {

namespace {

constexpr qint64 mostPixels = 2560 * 1600;
constexpr qsizetype longestSetup = 1 << 16;
constexpr qsizetype longestPicture = 2 << 20; // more would take the decoder longer than anybody may wait

// Each piece of a picture takes the decoder some kilobytes, however small it is: 2 MB of empty ones took it
// seconds, and as many gigabytes. The largest picture in pieces for single network packets has fewer than
// this.
bool hasTooManyPieces(const QByteArray& setup, QByteArrayView picture)
{
    constexpr qsizetype most = 2000;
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
    if (m_setup.size() <= longestSetup)
        m_context = openDecoder(codec, m_setup, [](AVCodecContext& context) {
            context.max_pixels = mostPixels;
            context.thread_count = 1;
        });
    return m_context != nullptr;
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
    // Without its key frame an inter frame decodes to rubbish, and no error says so.
    const bool isTooMuch = payload.data.size() > longestPicture ||
                           (payload.codec == AV_CODEC_ID_H264 && hasTooManyPieces(m_setup, data));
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
