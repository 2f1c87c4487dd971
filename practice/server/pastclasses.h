#pragma once

#include "practice/archive/pastlessons.h"
#include "practice/server/recordedstreams.h"
#include "practice/server/web.h"

#include <QSet>

namespace practice {

// The recordings of past classes: their documents over HTTP, and their streams among the others that lie
// ready.
class PastClasses
{
public:
    PastClasses(const Addresses& addresses, const Habits& habits, RecordedStreams& streams)
        : m_addresses(addresses), m_habits(habits), m_streams(streams)
    {}

    void add(const QString& code, const PastLesson& lesson);
    int count() const { return int(m_entries.size()); }
    QString location(const QString& code) const; // empty when nothing is kept of this class
    WebReply get(const QString& path);           // "/recordings/CODE/…"

    // From now on a document or stream of that name isn't found, in no recording, until it is back.
    void lose(const QString& name, bool isLost = true);

private:
    struct Entry
    {
        PastLesson lesson;
        QMap<QString, QByteArray> documents; // once somebody has asked for them
    };
    void write(const QString& code, Entry& entry);

    const Addresses& m_addresses;
    const Habits& m_habits; // as they are when somebody opens a class for the first time
    RecordedStreams& m_streams;
    QMap<QString, Entry> m_entries; // by the class's code
    QSet<QString> m_lost;
    QSet<QString> m_speakers; // the names of their streams
};

} // namespace practice
