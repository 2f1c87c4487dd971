#pragma once

#include "base/value.h"

#include <functional>

namespace rtmp {

struct MediaView;

struct MediaMessage
{
    enum Kind : quint8 { Audio = 8, Video = 9, Data = 18 };
    Kind kind = Audio;
    quint32 timestamp = 0; // ms
    QByteArray payload;    // as in an FLV tag

    operator MediaView() const;
};

// A message whose bytes are somebody else's: those of a received one stay until the report returns.
struct MediaView
{
    MediaMessage::Kind kind = MediaMessage::Audio;
    quint32 timestamp = 0;
    QByteArrayView payload;

    MediaMessage copy() const { return {kind, timestamp, payload.toByteArray()}; }
};
inline MediaMessage::operator MediaView() const { return {kind, timestamp, payload}; }

// One of many streams on a connection. Commands given before the server has made the stream wait for it.
class Stream
{
public:
    virtual ~Stream() = default; // closes it

    enum class Publish { Live, Record, Append };
    virtual void publish(const QString& name, Publish mode = Publish::Live) = 0;
    virtual void send(const MediaMessage& message) = 0;
    virtual void sendData(const QString& handler, const ValueList& arguments) = 0;

    virtual void play(const QString& name,
                      double startSeconds = -2) = 0; // -2: live, else recorded; -1: live only
    virtual void pause(bool paused) = 0;
    virtual void seek(quint32 milliseconds) = 0;
    virtual void setBufferLength(quint32 milliseconds) = 0;
    virtual void receiveAudio(bool on) = 0;
    virtual void receiveVideo(bool on) = 0;
    virtual void close() = 0;

    struct Statistics
    {
        quint64 audioBytes = 0, videoBytes = 0, dataBytes = 0; // received, or sent while publishing
        quint64 waitingBytes = 0; // of the whole connection, that the network hasn't taken yet
    };
    virtual Statistics statistics() const = 0;

    std::function<void(const Record& status)> onStatus; // level, code, description
    std::function<void(const MediaView&)> onMedia;      // data too, as it came
    std::function<void(const QString& handler, const ValueList& arguments)> onData;
};

} // namespace rtmp
