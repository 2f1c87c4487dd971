#include "media/frame.h"

#include <cstdlib>

extern "C" {
#include <libavutil/buffer.h>
#include <libavutil/frame.h>
#include <libswscale/swscale.h>
}

namespace media {

namespace {

// A large screen may need more than the library gives to a film.
AVBufferRef* allocate(size_t size)
{
    constexpr size_t alignment = 64;
    auto* const memory = static_cast<uint8_t*>(std::aligned_alloc(alignment, size));
    const auto free = [](void*, uint8_t* data) { std::free(data); };
    return memory ? av_buffer_create(memory, size, free, nullptr, 0) : nullptr;
}

} // namespace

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

Scaler::~Scaler()
{
    sws_freeContext(m_context);
    av_buffer_pool_uninit(&m_pool); // pictures that are still shown keep their memory
}

// Fresh memory for each picture would cost more than all the work on it.
AVBufferRef* Scaler::takeMemory(size_t size)
{
    if (size != std::exchange(m_poolSize, size)) {
        av_buffer_pool_uninit(&m_pool);
        m_pool = av_buffer_pool_init(size, allocate);
    }
    return m_pool ? av_buffer_pool_get(m_pool) : nullptr;
}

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
    AVBufferRef* const memory = takeMemory(size_t(stride) * size_t(size.height()));
    if (!memory)
        return {};
    uchar* const rows[4]{memory->data}; // it reads four of each
    const int strides[4]{stride};
    sws_scale(m_context, picture.data, picture.linesize, 0, picture.height, rows, strides);
    const auto giveBack = [](void* taken) {
        auto* buffer = static_cast<AVBufferRef*>(taken);
        av_buffer_unref(&buffer);
    };
    return QImage(memory->data, size.width(), size.height(), stride, QImage::Format_RGB32, giveBack, memory);
}

bool Scaler::scale(const AVFrame& from, AVFrame& to)
{
    if (!prepare(from, {to.width, to.height}, to.format))
        return false;
    return sws_scale(m_context, from.data, from.linesize, 0, from.height, to.data, to.linesize) > 0;
}

} // namespace media
