#include "media/filmreader.h"

extern "C" {
#include <libavutil/log.h>
}

// A file of a web server, of which first a half has come and then all.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    av_log_set_level(AV_LOG_QUIET);
    const QByteArray all(reinterpret_cast<const char*>(data), qsizetype(size));
    const auto reader = media::FilmReader::make(all);
    if (!reader)
        return 0;
    using Result = media::FilmReader::Result;
    rtmp::MediaMessage message;
    for (const bool isComplete : {false, true}) {
        const QByteArray bytes = isComplete ? all : all.left(all.size() / 2);
        for (int count = 0; count < 1000 && reader->next(bytes, isComplete, message) == Result::Message;
             ++count) {
        }
        reader->seek(bytes, isComplete, 100);
    }
    return 0;
}
