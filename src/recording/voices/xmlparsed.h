#pragma once

#include "recording/documents/eventrecord.h"

#include <QStringList>

namespace recording {

// A camera or microphone that was on for a while.
struct RecordedStream
{
    QString vidName; // on the media server, behind its kind
    Time stTime{0}, etTime{0};
    Time duration{0};
    QStringList prevVidName; // that were on already when it began, and stayed
    QString userName;
    QString kind;  // "flv:" or another one
    int place = 0; // among all, as they began

    bool isAudioOnly() const;
};

// Who was on when, in the order in which they began.
struct XMLParsed
{
    std::vector<RecordedStream> flvInfoCollection;
    Time recDuration{0};

    static XMLParsed ParseVideoInfoXML(const XmlNode& mediaSync);

    // Those who are on at a moment, both ends of their time included.
    std::vector<const RecordedStream*> runningAt(Time time) const;
    std::vector<const RecordedStream*> comingAt(Time time) const; // who will be on soon
    std::optional<Time> nextStream(Time now) const;               // begins then; `now` while one is on
    std::optional<Time> nextChange(Time after) const;             // of either

private:
    const RecordedStream* find(const QString& name) const;
};

} // namespace recording
