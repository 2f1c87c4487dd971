#pragma once

#include "base/delimited.h"

// A usage log line as ControlsLayer::writeLogs takes it: tag²code², then |a|b| when there are fields.
inline QString usageLine(const QString& tag, const QString& code, const QStringList& fields = {})
{
    const QString line = tag + delimited::mark + code + delimited::mark;
    return fields.isEmpty() ? line : line + u'|' + fields.join(u'|') + u'|';
}
inline QString usageLine(int code, const QStringList& fields = {})
{
    return usageLine(QStringLiteral("udd"), QString::number(code), fields);
}
