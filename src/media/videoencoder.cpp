#include "media/videoencoder.h"

extern "C" {
#include <libavcodec/avcodec.h>
}

namespace media {

namespace {

constexpr char keyTag = 0x12, interTag = 0x22;

}

bool VideoEncoder::open(QSize size)
{
    if (m_context && size == QSize(m_context->width, m_context->height))
        return true;
    const AVCodec* const encoder = avcodec_find_encoder(AV_CODEC_ID_FLV1);
    m_context.reset(avcodec_alloc_context3(encoder));
    m_context->width = size.width();
    m_context->height = size.height();
    m_context->pix_fmt = AV_PIX_FMT_YUV420P;
    m_context->time_base = {1, 30};
    m_context->flags |= AV_CODEC_FLAG_QSCALE; // each picture names its own quantizer
    m_context->gop_size = 1 << 20;            // we say which ones are key frames
    m_context->thread_count = 1;
    restart();
    if (avcodec_open2(m_context.get(), encoder, nullptr) == 0)
        return true;
    m_context.reset();
    return false;
}

QByteArray VideoEncoder::pack(const Frame& picture, const CameraMode& mode)
{
    m_rate.setMode(mode);
    if (m_rate.mustDrop() || !open({picture->width, picture->height})) {
        dropped();
        return {};
    }
    const bool isKey = m_untilKey <= 0;
    const int quantizer = m_rate.quantizer(isKey);
    picture->pts = m_count++;
    picture->quality = quantizer * FF_QP2LAMBDA;
    picture->pict_type = isKey ? AV_PICTURE_TYPE_I : AV_PICTURE_TYPE_NONE;

    QByteArray payload;
    AVPacket* packet = av_packet_alloc();
    if (avcodec_send_frame(m_context.get(), picture.get()) == 0 &&
        avcodec_receive_packet(m_context.get(), packet) == 0) {
        payload.reserve(packet->size + 1);
        payload.append(isKey ? keyTag : interTag);
        payload.append(reinterpret_cast<const char*>(packet->data), packet->size);
        m_untilKey = (isKey ? mode.keyFrameInterval : m_untilKey) - 1;
    }
    av_packet_free(&packet);
    m_rate.sent(isKey, quantizer, int(payload.size()));
    return payload;
}

// Whoever comes sees nothing before the next key frame. It mustn't be far away where few pictures are sent,
// nor take the place of too many.
void VideoEncoder::dropped()
{
    m_rate.dropped();
    m_untilKey -= 0.5;
}

} // namespace media
