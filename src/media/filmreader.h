#pragma once

#include "rtmp/stream.h"

#include <memory>

namespace media {

// Takes a film or a sound apart while it is still being loaded.
class FilmReader
{
public:
    virtual ~FilmReader() = default;

    enum class Result { Message, NotYet, End, Broken };
    // `bytes` are all that have come until now. They are looked at, never kept: more can follow without a
    // copy.
    virtual Result next(QByteArrayView bytes, bool isComplete, rtmp::MediaMessage& message) = 0;
    // What comes next begins with the key frame before this place. False when that hasn't been loaded.
    virtual bool seek(QByteArrayView bytes, bool isComplete, qint64 place) = 0;

    // By the first bytes; nothing when there are too few.
    static std::unique_ptr<FilmReader> make(QByteArrayView bytes);
};

} // namespace media
