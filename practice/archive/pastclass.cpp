/*
 * Writes a class in memory out as the XML documents of its recording. writeDocuments() first
 * gathers the session, the streams, and the chat and board contents that later tabs start with,
 * then lists them by name and files everything under its path. The session refers to the other
 * documents by name, so names and numbering must agree between writeSession() and
 * writeDocuments(). Habits change what is told, where documents lie and how they are encoded. The
 * small functions for attributes at the end serve the whole program.
 */
#include "practice/archive/pastclass.h"

#include "practice/habits/windows1252.h"

#include <QHash>
#include <QXmlStreamWriter>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

using std::chrono::milliseconds;

// Gives each document its root "r". The callback must write the root's attributes before any child
// or text, as the stream writer takes none afterwards; elements still open are closed at the end.
template <class Write>
QByteArray document(Write write)
{
    QByteArray bytes;
    QXmlStreamWriter xml(&bytes);
    xml.writeStartDocument();
    xml.writeStartElement(u"r"_s);
    write(xml);
    xml.writeEndDocument();
    return bytes;
}

void write(QXmlStreamWriter& xml, const Attributes& attributes)
{
    for (const auto& [name, value] : attributes)
        xml.writeAttribute(name, value);
}

// Seconds turn into milliseconds on the way in, so a stream that starts at 28 s is told as
// "28000".
QString text(milliseconds time) { return QString::number(time.count()); }

void write(QXmlStreamWriter& xml, const PastEvent& event)
{
    xml.writeStartElement(u"s"_s);
    write(xml, event.attributes);
    xml.writeAttribute(u"t"_s, text(event.time));
    if (!event.text.isEmpty())
        xml.writeCharacters(event.text);
    xml.writeEndElement();
}

bool isChat(const PastEvent& event) { return event.kind() == "chat"_L1; }

// Of what is on a board, all but the points of a stroke that somebody draws lies there until it is replaced
// or removed.
bool stays(const PastEvent& event)
{
    // A removal passes as well, since held() has to see it to take the shape away.
    const QString action = valueOf(event.attributes, "a"_L1);
    return event.isOnBoard() && action != "f"_L1 && action != "m"_L1;
}

// What lay on a board when the class came back to it, from the lowest to the highest. Who moves something
// leaves it where it is in the pile.
std::vector<PastEvent> held(const PastClass& past, size_t tab)
{
    // One slot for each name, in the order in which the names first appeared. The pointers lead
    // into `past` and are copied only at the end.
    std::vector<const PastEvent*> events;
    QHash<QString, size_t> places; // by name
    for (size_t i = 0; i < tab; ++i) {
        if (past.tabs[i].board != past.tabs[tab].board)
            continue;
        for (const PastEvent& event : past.tabs[i].events) {
            if (!stays(event))
                continue;
            const QString name = valueOf(event.attributes, "n"_L1);
            // A known name keeps its slot, a new one gets the next. After A, B, C and a change of
            // A the pile is still A, B, C, with the newer A at the bottom.
            const size_t place = places.value(name, events.size());
            if (place == events.size())
                events.push_back(nullptr);
            places[name] = place;
            // A removed shape leaves its slot empty instead of closing the gap, which would shift
            // the places noted for the others. Drawn again under its name, it returns to that
            // slot.
            events[place] = valueOf(event.attributes, "d"_L1).isEmpty() ? &event : nullptr;
        }
    }
    // Comes first, so what was told of the board stands in front of its shapes.
    std::vector<PastEvent> left = past.tabs[tab].before;
    for (const PastEvent* const event : events) {
        if (event)
            left.push_back(*event);
    }
    return left;
}

// Shared by the session and the list of documents, so that the spelling is the same in both. Tabs
// count from 0.
QString previousName(size_t tab) { return u"previous_%1"_s.arg(tab); }

QByteArray writeSession(const PastClass& past, const Habits& habits)
{
    const bool tellsEnds = !habits[Habit::untoldEnds];
    return document([&](QXmlStreamWriter& xml) {
        write(xml, past.attributes);
        if (tellsEnds)
            xml.writeAttribute(u"et"_s, text(past.length));
        for (size_t i = 0; i < past.tabs.size(); ++i) {
            const PastTab& tab = past.tabs[i];
            const bool isLast = i + 1 == past.tabs.size();
            xml.writeStartElement(u"t"_s);
            write(xml, tab.attributes);
            xml.writeAttribute(u"t"_s, text(tab.start));
            // A tab ends where the next begins, the last with the class. That last end is told
            // even by those who leave out the others.
            if (isLast || tellsEnds)
                xml.writeAttribute(u"et"_s, text(isLast ? past.length : past.tabs[i + 1].start));
            // The first tab has no chat before it, and writeDocuments() starts numbering at 1 as
            // well.
            if (i > 0)
                xml.writeAttribute(u"ch"_s, u"chat_%1"_s.arg(i));
            if (!held(past, i).empty() || habits[Habit::emptyDocuments])
                xml.writeAttribute(u"pc"_s, previousName(i));
            for (const PastEvent& event : tab.events)
                write(xml, event);
            xml.writeEndElement();
        }
    });
}

// The chat before a tab lies in pages, one for each tab before it.
QByteArray writeChat(const PastTab& tab)
{
    return document([&](QXmlStreamWriter& xml) {
        QString lines;
        for (const PastEvent& event : tab.events) {
            // The texts are joined with nothing between them, so a line has to bring its own
            // break.
            if (isChat(event))
                lines += event.text;
        }
        xml.writeCharacters(lines);
    });
}

// Who was there already and still is when this stream begins.
QString running(const PastClass& past, size_t stream)
{
    QStringList names;
    for (size_t earlier = 0; earlier < stream; ++earlier) {
        // A stream that ends at the very moment this one begins is no longer there. With A from 0
        // to 40 s and B from 0 to 60 s, one that begins at 40 s names only B. Looking at earlier
        // places alone relies on the streams being in order of their start.
        if (past.streams[earlier].end > past.streams[stream].start)
            names.append(past.streams[earlier].name);
    }
    return names.join(u',');
}

// The events keep the times at which they happened, which lie before the tab that this document
// belongs to.
QByteArray writeEvents(const std::vector<PastEvent>& events)
{
    return document([&](QXmlStreamWriter& xml) {
        for (const PastEvent& event : events)
            write(xml, event);
    });
}

QByteArray writeStreams(const PastClass& past)
{
    return document([&](QXmlStreamWriter& xml) {
        xml.writeAttribute(u"et"_s, text(past.length));
        for (size_t i = 0; i < past.streams.size(); ++i) {
            const PastStream& stream = past.streams[i];
            // An empty element takes attributes until something else is written, and needs no end
            // of its own.
            xml.writeEmptyElement(u"m"_s);
            write(xml, {{u"m"_s, stream.name},
                        {u"st"_s, text(stream.start)},
                        {u"et"_s, text(stream.end)},
                        {u"d"_s, text(stream.end - stream.start)},
                        {u"pm"_s, running(past, i)},
                        {u"id"_s, QString::number(i + 1)},
                        {u"name"_s, stream.person}});
        }
    });
}

QByteArray writeOlderStreams(const PastClass& past)
{
    return document([&](QXmlStreamWriter& xml) {
        xml.writeAttribute(u"st"_s, text(past.length));
        // The inner loop moves the index on, by one at least, because the first stream always
        // matches itself. Only neighbours are grouped, so this too needs the streams in order of
        // their start.
        for (size_t i = 0; i < past.streams.size();) {
            const size_t first = i;
            // The three lists run in parallel. Streams from 0 to 60 s and from 0 to 40 s share one
            // entry, with lengths "60000,40000".
            QStringList names, lengths, ends; // of all that begin together
            for (; i < past.streams.size() && past.streams[i].start == past.streams[first].start; ++i) {
                names.append(past.streams[i].name);
                lengths.append(text(past.streams[i].end - past.streams[i].start));
                ends.append(text(past.streams[i].end));
            }
            xml.writeEmptyElement(u"m"_s);
            write(xml, {{u"st"_s, text(past.streams[first].start)},
                        {u"m"_s, names.join(u',')},
                        {u"pm"_s, running(past, first)},
                        {u"d"_s, lengths.join(u',')},
                        {u"et"_s, ends.join(u',')}});
        }
    });
}

} // namespace

QString valueOf(const Attributes& attributes, QLatin1StringView name)
{
    const auto found =
        std::find_if(attributes.begin(), attributes.end(), [=](auto& each) { return each.first == name; });
    return found == attributes.end() ? QString() : found->second;
}

// Changes the first attribute of that name in its place or appends a new one, so the order in
// which they are written stays.
void setValue(Attributes& attributes, const QString& name, const QString& value)
{
    const auto found =
        std::find_if(attributes.begin(), attributes.end(), [&](auto& each) { return each.first == name; });
    if (found == attributes.end())
        attributes.emplace_back(name, value);
    else
        found->second = value;
}

bool PastEvent::isOnBoard() const
{
    // Names what is not on a board, so a kind that is missing from this list counts as a shape. A
    // new kind of another sort must be added here, or held() will pile it up.
    static const QStringList others{u"rn"_s,      u"cc"_s,   u"g"_s,    u"screen"_s,
                                    u"lv"_s,      u"chat"_s, u"scrl"_s, u"vPlayer"_s,
                                    u"yPlayer"_s, u"mp"_s,   u"p"_s,    u"slideChange"_s};
    return !others.contains(kind());
}

QByteArray writeConfiguration(const PastPlaces& places, const Habits& habits)
{
    // The line breaks become part of the element's text, so whoever reads an address has to trim
    // it.
    const QString around = habits[Habit::addressesOnTheirOwnLines] ? u"\n    "_s : QString();
    return document([&](QXmlStreamWriter& xml) {
        for (const auto& [name, value] : {std::pair(u"httpbasepath"_s, places.documents),
                                          {u"rtmpbasepath"_s, places.streams},
                                          {u"rtmpjavapath"_s, places.streams},
                                          {u"httppnggifpath"_s, places.pictures},
                                          {u"httpjpgpath"_s, places.pictures}})
            xml.writeTextElement(name, around + value + around);
        xml.writeStartElement(u"rs"_s);
        for (const QString& key : {u"K1"_s, u"K2"_s}) {
            xml.writeEmptyElement(u"n"_s);
            write(xml, {{u"k"_s, key}, {u"h"_s, places.shareFiles}, {u"r"_s, places.streams}});
        }
        xml.writeEndElement();
    });
}

QMap<QString, QByteArray> writeDocuments(const PastClass& past, const QString& id, const Habits& habits)
{
    const bool writesAll = habits[Habit::emptyDocuments];
    // The map sorts by name, and the list below comes out in that order.
    QMap<QString, QByteArray> all; // by name
    all.insert(u"session"_s, writeSession(past, habits));
    if (!past.streams.empty())
        all.insert(u"mediaSync"_s, past.isOlder ? writeOlderStreams(past) : writeStreams(past));
    else if (writesAll)
        all.insert(u"mediaSync"_s, {});
    for (size_t i = 1; i < past.tabs.size(); ++i) {
        const auto& before = past.tabs[i - 1].events;
        const bool isSilent = std::none_of(before.begin(), before.end(), isChat);
        // A silent tab still gets a chat document, an empty root, unless the habit asks for one
        // without any content.
        all.insert(u"chat_%1"_s.arg(i), isSilent && writesAll ? QByteArray() : writeChat(past.tabs[i - 1]));
        if (const auto events = held(past, i); !events.empty())
            all.insert(previousName(i), writeEvents(events));
        else if (writesAll)
            all.insert(previousName(i), {});
    }
    const bool isOlder = habits[Habit::documentsInWindows1252], hasOthers = habits[Habit::unknownResources];
    // The list tells paths with a backslash, while the keys of the result have a slash.
    const QString folder = hasOthers ? u"documents\\"_s : QString();
    // Written once `all` is complete, since it has to name everything in it. The list does not
    // name itself.
    const QByteArray list = document([&](QXmlStreamWriter& xml) {
        const auto entry = [&](const QString& name, const QString& path, const QString& type) {
            xml.writeEmptyElement(u"resourse"_s);
            write(xml, {{u"name"_s, name}, {u"path"_s, folder + path}, {u"type"_s, type}});
        };
        if (hasOthers) {
            entry(u"notes"_s, u"notes.pdf"_s, u"pdf"_s);
            entry(u"intro"_s, u"intro.mp4"_s, u"mp4"_s); // that nobody kept
        }
        for (auto each = all.cbegin(); each != all.cend(); ++each)
            entry(each.key(), each.key() + ".xml"_L1, u"xml"_s);
    });
    QMap<QString, QByteArray> documents;
    const auto add = [&](const QString& path, const QByteArray& text) {
        // An empty document stays empty and gets no declaration.
        documents.insert(path, isOlder && !text.isEmpty()
                                   ? inWindows1252(text, "<?xml version=\"1.0\" encoding=\"windows-1252\"?>")
                                   : text);
    };
    // The list lies outside the folder, even when the documents it names are inside.
    add(id + "_Embed.xml"_L1, list);
    for (auto each = all.cbegin(); each != all.cend(); ++each)
        add(QString(folder).replace(u'\\', u'/') + each.key() + ".xml"_L1, *each);
    if (hasOthers)
        documents.insert(u"documents/notes.pdf"_s, "%PDF-1.4 Homework: page 12");
    return documents;
}

} // namespace practice
