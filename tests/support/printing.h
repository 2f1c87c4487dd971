#pragma once

#include "base/value.h"

#include <QStringList>
#include <ostream>

// Lets failed expectations show texts and values as people read them.
inline void PrintTo(const QString& text, std::ostream* out) { *out << '"' << qPrintable(text) << '"'; }
inline void PrintTo(const QStringList& texts, std::ostream* out)
{
    *out << "[" << qPrintable(texts.join(u", ")) << "]";
}
inline void PrintTo(const Value& value, std::ostream* out) { *out << qPrintable(value.describe()); }
inline void PrintTo(const Record& record, std::ostream* out) { PrintTo(Value(record), out); }
