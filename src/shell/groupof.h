#pragma once

#include "base/value.h"

// The group that the record of a user or of a stream names; "-1" is none. A school that has no groups says
// nothing of them.
inline QString groupOf(const Record& record)
{
    const QString group = record.text(u"groupID");
    return group.isEmpty() ? QStringLiteral("-1") : group;
}
