#pragma once

#include "base/value.h"

namespace practice {

// Clients write some shared objects themselves. Most entries are their own business; what others act on must
// come from the user that it names.
struct User;
struct SlotWriter
{
    const User& user;
    bool hasWritingControl = false;
    bool isScreenOfOthers = false; // somebody else, who is here, shares a screen

    bool mayFillBoards() const;
};
// The log of a class tells much of people's devices and lines: each client sees its own entries.
bool clientMaySee(const User* reader, const QString& object, const QString& slot);
bool clientMayWrite(const SlotWriter& writer, const QString& object, const QString& slot, const Value& before,
                    const Value& value);

} // namespace practice
