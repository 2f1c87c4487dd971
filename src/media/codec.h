#pragma once

#include "media/payload.h"

#include <functional>
#include <memory>

struct AVCodecContext;

namespace media {

struct CodecCloser
{
    void operator()(AVCodecContext* context) const;
};
using CodecContext = std::unique_ptr<AVCodecContext, CodecCloser>;

// Nothing when nobody here can decode it. `setup` came with the stream; `prepare` adds what the decoder can't
// know.
CodecContext openDecoder(AVCodecID codec, const QByteArray& setup,
                         const std::function<void(AVCodecContext&)>& prepare);

} // namespace media
