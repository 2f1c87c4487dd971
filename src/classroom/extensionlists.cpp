#include "classroom/extensionlists.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int step = 5, longest = 30; // minutes

TimeEntry entry(const QString& pattern, int minutes) { return {pattern.arg(minutes), minutes * 60}; }

void addSteps(std::vector<TimeEntry>& list, const QString& pattern, int minutes)
{
    for (int i = step; i <= std::min(minutes, longest); i += step)
        list.push_back(entry(pattern, i));
}

} // namespace

namespace extensionlists {

std::vector<TimeEntry> extensions(int allowedMinutes)
{
    if (allowedMinutes <= 0)
        return {};
    const QString pattern = u"By %1 mins"_s;
    std::vector<TimeEntry> list{{u"Select..."_s, 0}};
    addSteps(list, pattern, allowedMinutes);
    if (allowedMinutes % step != 0 || allowedMinutes > longest)
        list.push_back(entry(pattern, allowedMinutes));
    return list;
}

std::vector<TimeEntry> alerts(int minutesLeft)
{
    if (minutesLeft < step)
        return {};
    std::vector<TimeEntry> list{{u"Do Not Alert"_s, -1}};
    addSteps(list, u"Before %1 Mins"_s, minutesLeft);
    return list;
}

} // namespace extensionlists
