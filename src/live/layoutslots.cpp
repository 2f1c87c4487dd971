#include "live/layoutslots.h"

#include "base/numbers.h"
#include "session/classtime.h"

QString newerSlot(const QString& one, const QString& other, const ClassTime& now)
{
    const auto timeOf = [&now](const QString& slot) {
        const double time = readNumber(slot).value_or(-1);
        return time >= 0 && now.hasHappened(time) ? time : -1;
    };
    const double first = timeOf(one), second = timeOf(other);
    if (first == second)
        return std::max(one, other);
    return first > second ? one : other;
}
