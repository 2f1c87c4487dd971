#pragma once

#include "rtmp/sharedobject.h"
#include "rtmp/stream.h"
#include "rtmp/transport.h"

namespace rtmp {

struct Status
{
    enum Kind {
        Connected,
        Closed,   // a connection that was open has ended, by whichever side
        Rejected, // the server's no; no Closed follows
        Failed    // never got through; no Closed follows
    };
    Kind kind = Failed;
    QString code; // "NetConnection.Connect.Success" …
    QString description;
    Value application;      // what the server's application gave with its refusal
    bool isAnswered = true; // false: no server has said anything
};

// A client's connection to a media server: calls in both directions, shared objects and streams over one
// link. Can be connected again after it ended. Its state has changed before it reports; it may be destroyed
// inside any report.
class Connection
{
public:
    virtual ~Connection() = default; // closes without a report

    // What was open before ends without a report. The addresses may all lead to the same server: whichever
    // gets through first is used, and only there the arguments are said. One without a port leads by each
    // that networks leave open.
    virtual void connect(const QStringList& addresses, const ValueList& arguments) = 0;
    void connect(const QString& address, const ValueList& arguments)
    {
        connect(QStringList{address}, arguments);
    }
    // Of an open connection: reports Closed at once, inside the call. Of any other: only ends the attempt.
    virtual void close() = 0;
    virtual bool isConnected() const = 0;
    virtual QString address() const = 0; // as given to connect(): the one that got through last
    virtual quint64 bytesReceived() const = 0;
    virtual bool isReceiving() const = 0; // a message has begun to come, and isn't whole yet
    // Nothing comes, though something should. When the server can be reached anew and still nothing comes
    // here, this connection has died without a word, and closes. That is for live classes,
    // which are joined anew then; a past one goes on over the new connection (recording/voices/connections).
    virtual void doubt() = 0;

    // Without an open connection a call is dropped and its answer never comes.
    using Answer = std::function<void(bool ok, const Value& result)>;
    virtual void call(const QString& method, const ValueList& arguments = {}, Answer answer = {}) = 0;

    // An unread one reports only its opening. All that open one name here agree on its use.
    virtual std::unique_ptr<SharedObject> sharedObject(const QString& name,
                                                       Content content = Content::Kept) = 0;
    virtual std::unique_ptr<Stream> stream() = 0;

    std::function<void(const Status&)> onStatus;
    // Every call of the server. Connected is reported before the first of them. The result is sent if the
    // server asks.
    std::function<Value(const QString& method, const ValueList& arguments)> onCall;
};

using ConnectionMaker = std::function<std::unique_ptr<Connection>()>;

std::unique_ptr<Connection> makeConnection(Scheduler& scheduler, const Connector& connector);
// All that come from one maker know by which way the last of them got through.
ConnectionMaker connectionMaker(Scheduler& scheduler, const Connector& connector);

} // namespace rtmp
