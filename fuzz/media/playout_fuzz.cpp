/*
 * Cuts the input into messages for a playout without buffer time and, after each one, plays a
 * block, scales a picture if there is one and collects the events. The lowest bit of the first
 * byte chooses between live and recorded.
 */
#include "media/playout.h"
#include "rtmp/bytes.h"

extern "C" {
#include <libavutil/log.h>
}

// A stream of messages: kind, time step, size in two bytes, payload. They are decoded and played as they
// come.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    av_log_set_level(AV_LOG_QUIET);
    rtmp::ByteReader in({reinterpret_cast<const char*>(data), qsizetype(size)});
    media::Playout playout;
    playout.setBufferTime(0);
    playout.begin(in.u8() & 1 ? media::Playout::Kind::Live : media::Playout::Kind::Recorded);
    media::Scaler scaler;
    media::Block block;
    quint32 time = 0;
    while (in.left() > 0) {
        const int kind = in.u8();
        time += in.u8();
        // A size beyond the end is cut to what is left, so the last message may be shorter than it
        // says.
        const auto payload = in.take(std::min<qsizetype>(in.u16(), in.left()));
        const auto kinds = {rtmp::MediaMessage::Audio, rtmp::MediaMessage::Video, rtmp::MediaMessage::Data};
        playout.add({kinds.begin()[kind % 3], time, payload});
        playout.play(block, {});
        if (const media::Frame picture = playout.takePicture())
            scaler.toImage(*picture, {33, 17});
        playout.takeEvents();
    }
    return 0;
}
