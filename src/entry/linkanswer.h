#pragma once

#include "net/xml.h"

// What the web service says to a class link, read in one place for every screen that asks it.
struct LinkAnswer
{
    enum Kind {
        Class,     // can be entered; `description` tells all about it
        Recording, // of a class that is over; `description` has its id
        NotYet,    // a permanent link whose next class has not begun
        Refused,
        Unclear // no answer, or one that says nothing
    };
    Kind kind = Unclear;
    XmlNode description;

    // Why there is no way in: as notifications between the screens tell it, and the key of its message.
    // Without them the service has a reason that not every screen knows.
    const char* notice = nullptr;
    const char* message = nullptr;
    QString code; // the service's own word for it

    static LinkAnswer read(const XmlNode& root);
    QString recordingId() const { return description.child("sc").text().trimmed(); }
};
