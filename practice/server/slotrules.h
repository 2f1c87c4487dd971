#pragma once

#include "base/value.h"

namespace practice {

// Clients write some shared objects themselves. Most entries are their own business; what others act on must
// come from the user that it names.
struct User;
bool clientMayWrite(const User& user, const QString& object, const QString& slot, const Value& before,
                    const Value& value);

} // namespace practice
