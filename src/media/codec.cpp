#include "media/codec.h"

#include <cstring>

extern "C" {
#include <libavcodec/avcodec.h>
}

namespace media {

void CodecCloser::operator()(AVCodecContext* context) const { avcodec_free_context(&context); }

CodecContext openDecoder(AVCodecID codec, const QByteArray& setup,
                         const std::function<void(AVCodecContext&)>& prepare)
{
    const AVCodec* const decoder = avcodec_find_decoder(codec);
    if (!decoder)
        return nullptr;
    CodecContext context(avcodec_alloc_context3(decoder));
    prepare(*context);
    if (!setup.isEmpty()) {
        context->extradata =
            static_cast<uint8_t*>(av_mallocz(size_t(setup.size()) + AV_INPUT_BUFFER_PADDING_SIZE));
        std::memcpy(context->extradata, setup.data(), size_t(setup.size()));
        context->extradata_size = int(setup.size());
    }
    return avcodec_open2(context.get(), decoder, nullptr) < 0 ? nullptr : std::move(context);
}

} // namespace media
