#pragma once

#include "device/platform.h"
#include "recording/documents/configuration.h"
#include "recording/documents/session.h"
#include "recording/playback/readinessgate.h"

#include <QHash>

class Worker;

namespace recording {

// What all parts of a player share of the class that it plays. Complete before the first tab opens.
struct Playback
{
    Platform& platform;
    Worker& worker;
    ReadinessGate& gate;
    Configuration configuration;
    Session session;
    QHash<QString, XmlNode> documents; // by the names that tabs use: "mediaSync", "chat_1" …
    QString address;                   // of the list of resources: what relative addresses start from
    std::function<void(Time)> jump;    // for who has to go on elsewhere, after a lost connection
    std::function<void(const QString& text)> tell; // the user, for a moment, what he won't see

    // What a tab held already when it came on show, in the order in which it lay there: who moves a group
    // makes it younger than its members.
    std::vector<EventRecord> previousContent(const Tab& tab) const
    {
        std::vector<EventRecord> records;
        for (const XmlNode& node : documents.value(tab.previousContent).children("s"))
            records.emplace_back(node);
        return records;
    }
};

} // namespace recording
