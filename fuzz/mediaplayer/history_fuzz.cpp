#include "mediaplayer/window/mediahistory.h"

#include <QStringList>
#include <cstdlib>

// The film that is on, as anybody may name it, and below it an entry of the shared list on each line.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    using namespace mediaplayer;
    const QStringList lines =
        QString::fromUtf8(reinterpret_cast<const char*>(data), qsizetype(size)).split(u'\n');
    MediaHistory history;
    for (const QString& line : lines.sliced(1)) {
        const MediaEntry entry = MediaEntry::read(line);
        const QString text = entry.text();
        if (MediaEntry::read(text).text() != text)
            abort(); // other clients would read something else
        if (entry.isUnderstood())
            history.add(entry);
    }
    const auto films = history.films();
    const auto latest = history.latest(lines.front());
    const auto isLatest = [&](const MediaEntry& film) { return film.info.url == latest->info.url; };
    if (latest && std::none_of(films.begin(), films.end(), isLatest))
        abort(); // a film plays that is on no list
    return 0;
}
