#pragma once

#include <QString>

// What the start of the program needs of its one modal alert.
class AlertSpeaker
{
public:
    virtual ~AlertSpeaker() = default;
    virtual void showNotice(const QString& message) = 0; // "Continue" only closes it
    // Names the screen on view before a class; empty for none. Screens that are no longer on view keep their
    // error messages to themselves.
    virtual void setCurrView(const QString& view) = 0;
};
