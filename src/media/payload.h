#pragma once

#include <QByteArrayView>
#include <optional>

extern "C" {
#include <libavcodec/codec_id.h>
}

namespace media {

// What the first bytes of a stream's message say of the rest. They are the same as in an FLV file.
struct VideoPayload
{
    enum Part { Picture, Setup, End };
    AVCodecID codec = AV_CODEC_ID_NONE;
    Part part = Picture;
    bool isKey = false; // a decoder can begin here
    int delay = 0;      // ms after its time stamp, for pictures that are sent in another order than shown
    QByteArrayView data;

    static std::optional<VideoPayload> read(QByteArrayView message); // nothing when nobody could show it
};

struct SoundPayload
{
    AVCodecID codec = AV_CODEC_ID_NONE;
    bool isSetup = false;
    int rate = 0; // of codecs that don't say it themselves
    int channels = 1;
    QByteArrayView data;

    static std::optional<SoundPayload> read(QByteArrayView message);
};

// Whether a data message tells of the whole stream, and not of a moment in it.
bool isDescription(QByteArrayView message);

} // namespace media
