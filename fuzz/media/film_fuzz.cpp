#include "media/filmreader.h"

#include <QDir>

extern "C" {
#include <libavutil/log.h>
}

// A file of a web server, of which first a half has come and then all.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    av_log_set_level(AV_LOG_QUIET);
    const QByteArray all(reinterpret_cast<const char*>(data), qsizetype(size));
    media::FilmFile file(QDir::tempPath());
    file.expect(all.size());
    file.add(all.left(all.size() / 2));
    const auto reader = media::FilmReader::make(file);
    if (!reader)
        return 0;
    for (const bool isComplete : {false, true}) {
        if (isComplete) {
            file.add(all.mid(all.size() / 2));
            file.finish();
            reader->look(file);
        }
        reader->read();
        reader->seek(100);
    }
    return 0;
}
