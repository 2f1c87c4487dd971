#include "practice/server/pastclasses.h"

#include "practice/studio/film.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const QString root = u"/recordings/"_s, films = u"films"_s;

} // namespace

void PastClasses::add(const QString& code, const PastLesson& lesson) { m_entries.insert(code, {lesson, {}}); }

QString PastClasses::location(const QString& code) const
{
    // Clients cut off what follows the last "/".
    return m_entries.contains(code) ? m_addresses.web + root + code + "/recording"_L1 : QString();
}

void PastClasses::write(const QString& code, Entry& entry)
{
    PastClass past = entry.lesson.make(m_addresses.web);
    for (PastStream& stream : past.streams) {
        if (m_speakers.contains(stream.name)) // in another class
            stream.name += u'_' + code;
        m_speakers.insert(stream.name);
    }
    for (const auto* const streams : {&past.streams, &past.others}) {
        for (const PastStream& stream : *streams) {
            m_streams.add(stream.name, [stream] {
                return record(stream.scene, stream.end - stream.start, {stream.look, stream.start});
            });
        }
    }
    entry.documents = writeDocuments(past, code);
    const QString here = m_addresses.web + root + code + u'/';
    entry.documents.insert(
        u"VCRecConfig1.0.xml"_s,
        writeConfiguration(
            {.documents = here,
             .streams = u"rtmp://%1:%2/recorded"_s.arg(m_addresses.media).arg(m_addresses.mediaPort),
             .pictures = m_addresses.web + "/library/"_L1,
             .shareFiles = m_addresses.web + root + films}));
}

WebReply PastClasses::get(const QString& path)
{
    const WebReply missing{404, "text/plain", "No such recording"};
    if (path.section(u'/', 2, 2) == films) {
        const auto film = m_streams.find(path.section(u'/', 3));
        return film ? WebReply{.type = "video/x-flv", .body = writeFile(*film)} : missing;
    }
    const auto entry = m_entries.find(path.section(u'/', 2, 2));
    if (entry == m_entries.end())
        return missing;
    if (entry->documents.isEmpty())
        write(entry.key(), *entry);
    const QString name = path.section(u'/', 3);
    const auto document = entry->documents.constFind(name);
    const bool isLost = m_lost.contains(name) || m_lost.contains(name.section(u'.', 0, -2));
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
