#pragma once

#include "base/value.h"

#include <chrono>
#include <functional>
#include <memory>

namespace media {

class Picture;

// What a player says of its server and of its own buffer. Everything that plays together is kept in step by
// these moments.
enum class Report {
    Started,  // the server sends
    NotFound, // it has nothing under that name
    Full,     // enough is there to play on; comes again after each play, seek and resume
    Flushed,  // the server has sent all that there is
    Empty,    // everything that came has been played: a gap, or after Flushed the end
    Paused,
    Resumed,
    Sought,      // what comes from now on belongs to the new place
    InvalidTime, // nothing there to seek to
    Stopped,     // the server has ended it
    Unpublished, // whoever sent it live has stopped
    Failed,      // the file can't be read
    SlowLine,    // the server can't send all of it
    NoRoom,      // for the rest of a file; what has come plays on
    Unseen       // its pictures can't be decoded, though it may be heard
};

// Plays one stream of a media server or one file. It may be destroyed inside any of its reports.
class Player
{
public:
    using Time = std::chrono::milliseconds;

    virtual ~Player() = default; // silent at once

    // From its start. `live`: whatever is being sent now, without a wait for a full buffer.
    virtual void play(const QString& name, bool live = false) = 0;
    virtual void pause(bool paused) = 0;
    // Time stands still while the buffer goes on filling, so that several can begin in the same moment.
    virtual void hold(bool /*held*/) {}
    virtual void seek(Time place) = 0;    // until Sought or InvalidTime all reports are of the place before
    virtual void skip(Time /*length*/) {} // of what has come, without a question to the server
    virtual void close() = 0;
    virtual void setBufferTime(Time time) = 0;
    virtual void setVolume(double volume) = 0; // 0 to 1
    virtual void receiveAudio(bool on) = 0;
    virtual void receiveVideo(bool on) = 0;

    virtual Time time() const = 0;                // of what is seen and heard now
    virtual Time bufferLength() const = 0;        // that has come and waits to be played
    virtual Time lastPlace() const { return {}; } // to seek to, as the answer InvalidTime told

    struct Loaded // bytes of a file; nothing is known of a server's stream
    {
        qint64 bytes = 0, total = 0;
    };
    virtual Loaded loaded() const { return {}; }

    struct Statistics // since it began
    {
        quint64 audioBytes = 0, videoBytes = 0, dataBytes = 0;
        quint64 shownPictures = 0, droppedPictures = 0;
        double activity = 0; // how loud it is now, 0 to 100
        Time pictureDelay{0}; // of what comes live, behind the voice that belongs to it
    };
    virtual Statistics statistics() const = 0;

    virtual Picture& picture() = 0;

    std::function<void(Report)> onReport;
    // Messages in the stream, at their own time: "onMetaData" with one record, "onMouseData" and others.
    std::function<void(const QString& handler, const ValueList& arguments)> onData;
};

} // namespace media
