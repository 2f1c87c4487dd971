#pragma once

#include "media/filmfile.h"
#include "rtmp/stream.h"

#include <memory>

namespace media {

// Takes a film or a sound apart while it is still being loaded.
class FilmReader
{
public:
    virtual ~FilmReader() = default;

    enum class Result { Message, NotYet, End, Broken };
    virtual Result next(rtmp::MediaMessage& message) = 0;
    // What comes next begins with the key frame before this place. False when that hasn't been loaded.
    virtual bool seek(qint64 place) = 0;
    virtual void look() {} // more has come

    // By the first bytes; nothing when there are too few. The file must outlive the reader.
    static std::unique_ptr<FilmReader> make(const FilmFile& file);
};

} // namespace media
