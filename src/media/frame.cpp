#include "media/frame.h"

extern "C" {
#include <libavutil/frame.h>
#include <libavutil/mem.h>
#include <libswscale/swscale.h>
}

namespace media {

Frame makeFrame()
{
    return {av_frame_alloc(), [](AVFrame* frame) { av_frame_free(&frame); }};
}

Frame makePicture(QSize size, int format)
{
    Frame frame = makeFrame();
    frame->width = size.width();
    frame->height = size.height();
    frame->format = format;
    return av_frame_get_buffer(frame.get(), 0) < 0 ? nullptr : frame;
}

Scaler::~Scaler() { sws_freeContext(m_context); }

bool Scaler::prepare(const AVFrame& from, QSize size, int format)
{
    m_context =
        sws_getCachedContext(m_context, from.width, from.height, AVPixelFormat(from.format), size.width(),
                             size.height(), AVPixelFormat(format), SWS_BILINEAR, nullptr, nullptr, nullptr);
    return m_context != nullptr;
}

QImage Scaler::toImage(const AVFrame& picture, QSize size)
{
    if (size.isEmpty() || !prepare(picture, size, AV_PIX_FMT_RGB32))
        return {};
    // The scaler writes whole groups of sixteen pixels, whatever the width is.
    const int stride = (size.width() + 15) / 16 * 64;
    auto* const bytes = static_cast<uchar*>(av_malloc(size_t(stride) * size_t(size.height())));
    if (!bytes)
        return {};
    uchar* const rows[4]{bytes}; // it reads four of each
    const int strides[4]{stride};
    sws_scale(m_context, picture.data, picture.linesize, 0, picture.height, rows, strides);
    return QImage(bytes, size.width(), size.height(), stride, QImage::Format_RGB32, av_free, bytes);
}

bool Scaler::scale(const AVFrame& from, AVFrame& to)
{
    if (!prepare(from, {to.width, to.height}, to.format))
        return false;
    return sws_scale(m_context, from.data, from.linesize, 0, from.height, to.data, to.linesize) > 0;
}

} // namespace media
