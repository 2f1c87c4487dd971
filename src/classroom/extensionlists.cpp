#include "classroom/extensionlists.h"

#include "shell/texts.h"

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

std::vector<TimeEntry> extensions(int allowedMinutes, const Texts& texts)
{
    if (allowedMinutes <= 0)
        return {};
    const QString pattern = texts.text(u"extendByMinutes"_s);
    std::vector<TimeEntry> list{{texts.text(u"selectLabel"_s), 0}};
    addSteps(list, pattern, allowedMinutes);
    if (allowedMinutes % step != 0 || allowedMinutes > longest)
        list.push_back(entry(pattern, allowedMinutes));
    return list;
}

std::vector<TimeEntry> alerts(int minutesLeft, const Texts& texts)
{
    if (minutesLeft < step)
        return {};
    std::vector<TimeEntry> list{{texts.text(u"alertNever"_s), -1}};
    addSteps(list, texts.text(u"alertBeforeMinutes"_s), minutesLeft);
    return list;
}

} // namespace extensionlists
