#pragma once

#include "media/filmfile.h"
#include "rtmp/stream.h"

#include <deque>
#include <memory>

namespace media {

// Takes a film or a sound apart while it is still being loaded. Over the index of a long film, or of one that
// lies about itself, it thinks for a while, so it isn't for the event loop.
class FilmReader
{
public:
    virtual ~FilmReader() = default;

    enum class Result { Message, NotYet, End, Broken };
    struct Part
    {
        std::deque<rtmp::MediaMessage> messages;
        Result result = Result::Message; // of the attempt to read on; Message: there is more
    };
    Part read();
    // What comes next begins with the key frame before this place. False when that hasn't been loaded.
    virtual bool seek(qint64 place) = 0;
    virtual void look(const LoadedFilm& film) { m_film = film; } // more has come
    qint64 reached() const { return m_reached; } // ms, as far as it is known, whatever the film tells

    // By the first bytes; nothing when there are too few.
    static std::unique_ptr<FilmReader> make(const LoadedFilm& film);

protected:
    explicit FilmReader(const LoadedFilm& film) : m_film(film) {}

    LoadedFilm m_film;
    qint64 m_reached = 0;

private:
    virtual Result next(rtmp::MediaMessage& message) = 0;
};

} // namespace media
