#pragma once

#include <QByteArray>
#include <QString>
#include <functional>
#include <memory>

namespace rtmp {

// Bytes in both directions, in order. Reports come from the event loop, never from inside a call on the
// transport. It may be destroyed inside its own report.
class Transport
{
public:
    virtual ~Transport() = default;
    virtual void write(const QByteArray& bytes) = 0; // kept until the transport is open
    virtual void close() = 0;          // sends what was written first; nothing is reported afterwards
    virtual qint64 unsent() const = 0; // bytes written and not yet handed to the network
    virtual qint64 ahead() const { return unsent(); } // of them, those before what is written next

    std::function<void()> onOpen; // of the side that connects; the other one is open from the start
    std::function<void(const QByteArray&)> onBytes;
    std::function<void(const QString& reason)>
        onClosed; // by the other side or by a failure, also before onOpen
};

struct Address
{
    QString protocol = QStringLiteral("rtmp"); // rtmp, rtmpt, rtmpe, rtmpte
    QString host;
    int port = 1935;
    QString app; // everything behind the port: "pool/session"

    static Address read(const QString& text); // host is empty when the text is no address
    QString text() const;
};

// Opens a way to the address; the protocol says which kind.
using Connector = std::function<std::unique_ptr<Transport>(const Address&)>;

} // namespace rtmp
