#pragma once

#include "media/codec.h"
#include "media/frame.h"

#include <deque>

struct AVFrame;

namespace media {

// One stream's pictures. What a peer sends can't make it take much memory, whatever size it claims.
class VideoDecoder
{
public:
    VideoDecoder() = default;
    VideoDecoder(const VideoDecoder&) = delete;
    VideoDecoder& operator=(const VideoDecoder&) = delete;
    ~VideoDecoder() { keep(0); }

    struct Picture
    {
        Frame frame;
        qint64 time; // ms, when it is to be shown
    };
    // What is ready afterwards is appended, in the order of showing. False when the message gave nothing and
    // can't have been meant to. Pictures before `wanted` may be left out where no other one builds on them.
    bool take(const VideoPayload& payload, qint64 time, std::deque<Picture>& pictures, qint64 wanted = 0);
    void drain(std::deque<Picture>& pictures); // what it still holds, since nothing more comes
    void restart(); // what comes now has nothing to do with what came before: waits for a key frame
    bool waitsForKey() const { return m_waitsForKey; }

    // A picture was refused that takes longer than the event loop may stand still. Who decodes beside it says
    // so, and passes the same message again.
    bool needsTime() const { return m_needsTime; }
    void giveTime();

private:
    bool open(AVCodecID codec, QByteArray setup);
    bool hasRoomFor(const AVFrame& frame);
    bool keep(qint64 bytes);
    void receive(std::deque<Picture>& pictures);

    AVCodecID m_codec = AV_CODEC_ID_NONE;
    QByteArray m_setup;
    CodecContext m_context;
    bool m_waitsForKey = true;
    bool m_needsTime = false, m_hasTime = false;
    qint64 m_kept = 0; // bytes of large pictures
};

} // namespace media
