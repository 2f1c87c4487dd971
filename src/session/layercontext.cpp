/*
 * Gives the duties of the layer their connections, server calls and logging. A connection is
 * looked up afresh for each call, and one that exists but is not connected counts as none.
 */
#include "session/layercontext.h"

#include "session/usagelog.h"
#include "shell/globalinfo.h"
#include "shell/vclogger.h"

namespace {

rtmp::Connection* ifConnected(rtmp::Connection* connection)
{
    return connection && connection->isConnected() ? connection : nullptr;
}

} // namespace

rtmp::Connection* LayerContext::main() const { return ifConnected(info.FMSConnection); }
rtmp::Connection* LayerContext::streaming() const { return ifConnected(info.SFMSConnection); }

bool LayerContext::callMain(const QString& method, const ValueList& arguments) const
{
    auto* const connection = main();
    if (connection)
        connection->call(method, arguments);
    // True means that the call was handed to a live connection, not that the server has carried it
    // out.
    return connection;
}

void LayerContext::callStreaming(const QString& method, const ValueList& arguments) const
{
    if (auto* connection = streaming())
        connection->call(method, arguments);
}

bool LayerContext::isOwnId(const Value& userId) const { return sameId(userId, info.UserID); }

void LayerContext::trace(const QString& line) const { info.debug(line); }

void LayerContext::log(int code, const QStringList& fields) const
{
    logger.writeInfo(usageLine(code, fields), true);
}
