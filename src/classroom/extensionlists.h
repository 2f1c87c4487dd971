#pragma once

#include <QString>
#include <vector>

class Texts;

// What the presenter can choose from when he extends the class.
struct TimeEntry
{
    QString label;
    int seconds = 0;
    bool operator==(const TimeEntry&) const = default;
};

namespace extensionlists {

// "Select...", then steps of 5 up to 30 minutes and the whole allowance. Nothing when none is left.
std::vector<TimeEntry> extensions(int allowedMinutes, const Texts& texts);

// "Do Not Alert", then steps of 5 up to 30 minutes before the end. Nothing with fewer than 5 left.
std::vector<TimeEntry> alerts(int minutesLeft, const Texts& texts);

} // namespace extensionlists
