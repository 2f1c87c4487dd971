#pragma once

#include "rtmp/connection.h"

namespace rtmp {

// One event inside a shared-object message, as it stands on the wire. A server refuses a write by telling the
// writer what the slot holds.
struct ObjectEvent
{
    enum Kind : quint8 {
        Use = 1,
        Release = 2,
        RequestChange = 3,
        Change = 4,
        Success = 5,
        Message = 6,
        Status = 7,
        Clear = 8,
        Remove = 9,
        RequestRemove = 10,
        UseSuccess = 11
    };
    Kind kind = Use;
    QString name;        // slot, method of a message, or code of a status
    Value value;         // of a change; level of a status
    ValueList arguments; // of a message
};
struct ObjectMessage
{
    QString object;
    quint32 version = 0;
    bool persistent = true;
    std::vector<ObjectEvent> events;
};

// The server's end of one client's connection. It knows the protocol and nothing of a class: the practice
// classroom decides. Reports come one at a time; the peer may be destroyed inside any of them.
class Peer
{
public:
    virtual ~Peer() = default;

    struct ConnectRequest
    {
        Address address; // as the client wrote it; app is "pool/session"
        Record command;
        ValueList arguments;
    };
    std::function<void(const ConnectRequest&)> onConnect; // answer with accept() or refuse(), now or later
    virtual void accept() = 0;
    virtual void refuse(const Value& application, const QString& description) = 0; // then closes
    virtual void close() = 0;
    std::function<void()> onClosed; // the client is gone; not after close()

    virtual void call(const QString& method, const ValueList& arguments, Connection::Answer answer = {}) = 0;
    std::function<Value(const QString& method, const ValueList& arguments)> onCall;

    virtual void send(const ObjectMessage& message) = 0;
    std::function<void(const ObjectMessage&)> onObject;

    // Streams are known by their number on this connection.
    std::function<void(quint32 stream, const QString& name, Stream::Publish mode)> onPublish;
    std::function<void(quint32 stream, const QString& name, double start)> onPlay;
    std::function<void(quint32 stream, const QString& command, const ValueList& arguments)>
        onStreamCommand; // others
    std::function<void(quint32 stream)> onCloseStream;
    std::function<void(quint32 stream, const MediaView&)> onMedia;
    virtual void sendMedia(quint32 stream, const MediaView& message) = 0;
    // On a slow line voices pass the pictures before them.
    virtual void sendLive(quint32 stream, const MediaView& message) = 0;
    virtual void sendStatus(quint32 stream, const QString& level, const QString& code,
                            const QString& description, const Value& details = {}) = 0;
    virtual void sendStreamBegin(quint32 stream, bool begins) = 0;

    virtual quint64 bytesReceived() const = 0;
    virtual quint64 bytesSent() const = 0;
    virtual qint64 unsent() const = 0; // bytes that wait for the network
};

std::unique_ptr<Peer> makePeer(Scheduler& scheduler, std::unique_ptr<Transport> transport);

} // namespace rtmp
