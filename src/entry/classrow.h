#pragma once

#include "base/recordlist.h"

// How a class of the list is shown: what the service tells about it, turned into what a row has to say and to
// offer.
namespace classrow {

using TextOf = std::function<QString(const QString& key)>;

// The fields that a row's view binds to: title, startTime, duration, picture, presenter, marker, nextTime,
// timeLeft, live, registrations, payment, recording, action ("join", "launch", "view" or empty) and waiting.
QStringList roles();
Record present(const Record& row, bool past, const TextOf& textOf);

} // namespace classrow
