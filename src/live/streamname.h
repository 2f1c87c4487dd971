#pragma once

#include <QString>

// What the server's name for a stream tells of it: "a8_c1_v_-1_1718_s1" is of attendee 8 and began at 1718.
namespace streamname {

inline QString user(const QString& name) { return name.section(u'_', 0, 0).mid(1); }
inline QString time(const QString& name)
{
    return name.isEmpty() ? QStringLiteral("0") : name.section(u'_', 4, 4);
}

} // namespace streamname
