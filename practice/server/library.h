#pragma once

#include "base/scheduler.h"
#include "practice/server/courses.h"
#include "practice/server/web.h"

#include <map>

namespace practice {

// The account's library: folders and files, and the presentations, documents and pictures in them. Files in
// the folder "Out of order" fail, each in its own way.
class Library
{
public:
    Library(const Scheduler& scheduler, const Addresses& addresses)
        : m_scheduler(scheduler), m_addresses(addresses)
    {}

    WebReply list(const WebRequest& request) const; // of the content API, as are searches
    WebReply get(const QString& path);              // "/library/…"
    static bool ignores(const QString& path);       // no answer ever comes

    struct File
    {
        enum State { Failed, InWork = 1, Ready = 2 };
        enum Fault { None, Refused, Unreadable, Incomplete, Silent, FailsHalfway };
        QString folder;                         // its path; empty for the top one
        Course course;                          // whose title is the file's name
        QString type;                           // the extension
        QString version = QStringLiteral("-1"); // "3": a presentation in the newer layout
        bool isBeingConverted = false;          // gets its slides one after the other, once somebody looks
        State state = Ready;
        Fault fault = None;
        QString storage = {}; // the address of a film, which lies elsewhere
    };
    QString address(const File& file) const;
    static const std::vector<File>& files();
    static const File* findDocument(const QString& title); // for a tab; films are for the media player

private:
    WebReply document(const File& file);
    WebReply conversion(const File& file);
    int converted(const File& file); // slides by now

    const Scheduler& m_scheduler;
    const Addresses& m_addresses;
    std::map<QString, Scheduler::Duration> m_conversions; // their beginnings, by title
};

} // namespace practice
