/*
 * Sends a log entry over the class connection, and drops it when that is missing or not connected.
 */
#include "session/classlogsource.h"

#include "rtmp/connection.h"

void ClassLogSource::writetxtLogs(const QString& entry)
{
    auto* connection = info().FMSConnection;
    if (connection && connection->isConnected())
        connection->call(QStringLiteral("writeTxtLogs"), {entry});
}
