#pragma once

#include <QImage>
#include <memory>

struct AVBufferPool;
struct AVBufferRef;
struct AVFrame;
struct SwsContext;

namespace media {

// A picture or a piece of sound as the codecs have it. Copies share it.
using Frame = std::shared_ptr<AVFrame>;
Frame makeFrame();
Frame makePicture(QSize size, int format); // with room for its pixels; nothing when they can't be had

// Changes pictures from one size and layout into another, and keeps what it prepared for the next one.
class Scaler
{
public:
    Scaler() = default;
    Scaler(const Scaler&) = delete;
    Scaler& operator=(const Scaler&) = delete;
    ~Scaler();

    QImage toImage(const AVFrame& picture, QSize size);
    bool scale(const AVFrame& from, AVFrame& to);

private:
    bool prepare(const AVFrame& from, QSize size, int format);
    AVBufferRef* takeMemory(size_t size);
    SwsContext* m_context = nullptr;
    AVBufferPool* m_pool = nullptr;
    size_t m_poolSize = 0;
};

} // namespace media
