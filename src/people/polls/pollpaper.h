#pragma once

#include "net/xml.h"

namespace people {

// What a poll asks. An answer is the place of its option, from 1 on.
struct PollPaper
{
    QString question;
    QStringList options;

    // The answer of the poll service; nothing when it is a refusal or holds no poll with options. For results
    // a reply without a word on its success is good enough.
    enum Stat { MustBeOk, MayBeMissing };
    static std::optional<PollPaper> read(const XmlNode& reply, Stat stat);
    QString document(const QString& account) const; // as the service takes it from an author
};

} // namespace people
