/*
 * Keeps past lessons by class code and serves their documents and films. Nothing is written until
 * somebody first asks for a document of a class; then write() names its streams, registers them
 * with the shared recorded streams and stores all its documents. Later requests read what is
 * stored, and names marked as lost are held back only while answering.
 */
#include "practice/server/pastclasses.h"

#include "practice/archive/otherhands.h"
#include "practice/server/documents.h"
#include "practice/studio/film.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const QString root = u"/recordings/"_s, films = u"films"_s;

Recording make(const PastStream& stream, bool tellsLength)
{
    const std::chrono::milliseconds from = stream.silentFrom, to = stream.silentTo;
    Recording recording = record(stream.scene, stream.end - stream.start,
                                 {.look = stream.look, .clock = stream.start, .tellsLength = tellsLength});
    // Cuts the silence out, but not its edges: from 1000 to 5000 ms, messages at 1000 and 5000
    // stay and one at 1001 goes.
    std::erase_if(recording.messages, [=](const rtmp::MediaMessage& message) {
        return message.timestamp > from.count() && message.timestamp < to.count();
    });
    return recording;
}

} // namespace

void PastClasses::add(const QString& code, const PastLesson& lesson) { m_entries.insert(code, {lesson, {}}); }

QString PastClasses::location(const QString& code) const
{
    // Clients cut off what follows the last "/".
    return m_entries.contains(code) ? m_addresses.web + root + code + "/recording"_L1 : QString();
}

void PastClasses::write(const QString& code, Entry& entry)
{
    Habits habits = m_habits;
    if (entry.lesson.isByOthers)
        habits.takeAll();
    PastClass past = entry.lesson.make(m_addresses.web);
    for (PastStream& stream : past.streams) {
        // Streams of all classes share one set of names. If "anna" is taken, that of class K7
        // becomes "anna_K7"; this must happen before the streams are registered and the documents
        // written, so that both use the same name.
        if (m_speakers.contains(stream.name)) // in another class
            stream.name += u'_' + code;
        m_speakers.insert(stream.name);
    }
    for (const auto* const streams : {&past.streams, &past.others}) {
        for (const PastStream& stream : *streams) {
            // Hands over a function with its own copy of the stream, because past is moved from
            // below.
            m_streams.add(stream.name, [stream, tellsLength = !habits[Habit::streamsWithoutDuration]] {
                return make(stream, tellsLength);
            });
        }
    }
    past = notedByOthers(std::move(past), habits, "rtmpe://"_L1 + filmServer(m_addresses, m_habits));
    entry.documents = writeDocuments(past, code, habits);
    const QString here = m_addresses.web + root + code + u'/';
    entry.documents.insert(
        u"VCRecConfig1.0.xml"_s,
        writeConfiguration({.documents = here,
                            .streams = "rtmp://"_L1 + m_addresses.mediaServer(u"recorded"_s),
                            .pictures = m_addresses.web + "/library/"_L1,
                            .shareFiles = m_addresses.web + root + films},
                           habits));
}

WebReply PastClasses::get(const QString& path)
{
    const WebReply missing{404, "text/plain", "No such recording"};
    // "films" stands where a code would, so no class can be reached under that code.
    if (path.section(u'/', 2, 2) == films) {
        const auto film = m_streams.find(path.section(u'/', 3));
        return film ? WebReply{.type = "video/x-flv", .body = writeFile(*film)} : missing;
    }
    const auto entry = m_entries.find(path.section(u'/', 2, 2));
    if (entry == m_entries.end())
        return missing;
    // No documents means not yet written, as write() puts in at least the configuration.
    if (entry->documents.isEmpty())
        write(entry.key(), *entry);
    const QString name = path.section(u'/', 3), file = name.section(u'/', -1);
    const auto document = entry->documents.constFind(name);
    // A document is lost by its file name with or without the extension: "b.xml" or "b" hides
    // "a/b.xml".
    const bool isLost = m_lost.contains(file) || m_lost.contains(file.section(u'.', 0, -2));
    return document == entry->documents.cend() || isLost ? missing : WebReply{.body = *document};
}

void PastClasses::lose(const QString& name, bool isLost)
{
    if (isLost)
        m_lost.insert(name);
    else
        m_lost.remove(name);
    m_streams.lose(name, isLost);
}

} // namespace practice
