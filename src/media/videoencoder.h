#pragma once

#include "media/codec.h"
#include "media/frame.h"
#include "media/ratecontrol.h"

namespace media {

// Packs a camera's pictures for a stream, in the one form that every client of the class knows.
class VideoEncoder
{
public:
    // The message's payload; empty when the picture is dropped for the bandwidth's sake.
    QByteArray pack(const Frame& picture, const CameraMode& mode);
    void dropped();                    // a picture, by whoever sends
    void restart() { m_untilKey = 0; } // with a key frame

private:
    bool open(QSize size);

    CodecContext m_context;
    RateControl m_rate;
    double m_untilKey = 0; // pictures
    qint64 m_count = 0;
};

} // namespace media
