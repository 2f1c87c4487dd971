/*
 * Keeps one table of films and sounds and serves two sides from it. `list` tells the web their
 * titles, types and paths, and `layOut` gives the media server a function for each stream, under
 * the bare name taken from the same path. A recording is made when its function is first called
 * and is then kept for the whole program.
 */
#include "practice/server/films.h"

#include "practice/studio/film.h"

#include <QXmlStreamWriter>
#include <mutex>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr auto length = 60s;

// `Missing` is listed but gets no stream, `Damaged` has its payloads overwritten, and `BreaksOff`
// is marked in the recording.
enum class Fault { None, Missing, Damaged, BreaksOff };
struct Entry
{
    Films::File file;
    Film film;
    Fault fault = Fault::None;
};

// Every storage, spelling and kind of file that a library knows. What is neither mp4, f4v nor flv lies on the
// media server in a form of its own, under the bare name.
const std::vector<Entry>& entries()
{
    // Built once and not changed afterwards, so the functions that `layOut` hands out can keep
    // references to its entries.
    static const std::vector<Entry> all{
        {{u"Volcanoes"_s, u"http://os.storage.example/films/Volcanoes.mp4"_s, u"mp4"_s}, {}},
        {{u"The moon"_s, u"https://s.storage.example/films/The moon.MP4"_s, u"MP4"_s}, {.look = 1}},
        {{u"Tides"_s, u"http://s.storage.example/films/Tides.flv"_s, u"flv"_s}, {Film::Flv, Film::Mp3, 2}},
        {{u"An old interview"_s, u"https://os.storage.example/2009\\June\\An old interview.flv"_s, u"flv"_s},
         {Film::Flv, Film::Speex, 3}},
        {{u"Birdsong"_s, u"http://os.storage.example/sounds/Birdsong.mp3"_s, u"mp3"_s},
         {Film::None, Film::Mp3}},
        {{u"A clock"_s, u"http://ps.storage.example/sounds/A clock.wav"_s, u"wav"_s},
         {Film::None, Film::Speex}},
        {{u"Sports day"_s, u"http://ps.storage.example/films/Sports day.mov"_s, u"mov"_s}, {.look = 4}},
        {{u"Out of order: missing"_s, u"http://os.storage.example/Missing.mp4"_s, u"mp4"_s},
         {},
         Fault::Missing},
        {{u"Out of order: damaged"_s, u"http://os.storage.example/Damaged.mp4"_s, u"mp4"_s},
         {},
         Fault::Damaged},
        {{u"Out of order: breaks off"_s, u"http://os.storage.example/Breaks off.mp4"_s, u"mp4"_s},
         {},
         Fault::BreaksOff},
        {{u"Parabola x²"_s, u"http://ps.storage.example/films/Parabola x².mp4"_s, u"mp4"_s}, {.look = 5}}};
    return all;
}

// Films with a fault last 10 seconds instead of 60. The fault is applied after the film has been
// made in the usual way.
Recording make(const Entry& entry)
{
    Recording recording = entry.film.make(entry.fault == Fault::None ? length : 10s);
    recording.breaksOff = entry.fault == Fault::BreaksOff;
    if (entry.fault == Fault::Damaged) {
        for (auto& message : recording.messages) {
            // Messages of the kind `Data` stay as they are. The others keep their length and time,
            // but each byte becomes 0xff.
            if (message.kind != rtmp::MediaMessage::Data)
                message.payload.fill('\xff');
        }
    }
    return recording;
}

} // namespace

const std::vector<Films::File>& Films::files()
{
    static const std::vector<File> all = [] {
        std::vector<File> files;
        for (const Entry& entry : entries())
            files.push_back(entry.file);
        return files;
    }();
    return all;
}

// Made when somebody first wants to see it, for all classrooms of the program.
void Films::layOut(RecordedStreams& streams)
{
    // Shared by all calls of `layOut`, hence the lock around both the search and the making.
    // Whoever asks for a film while it is being made waits and then finds it here.
    static std::map<QString, Recording> made;
    static std::mutex isMaking;
    for (const Entry& entry : entries()) {
        // Some paths have backslashes, so these are turned first. "2009\June\An old interview.flv"
        // becomes "An old interview": the last part of the path without its last ending.
        const QString name =
            QString(entry.file.path).replace(u'\\', u'/').section(u'/', -1).section(u'.', 0, -2);
        if (entry.fault != Fault::Missing)
            streams.add(name, [&entry, name] {
                const std::scoped_lock lock(isMaking);
                const auto known = made.find(name);
                // The caller gets a copy, and the recording in the map stays as it was made.
                return known != made.end() ? known->second : made.emplace(name, make(entry)).first->second;
            });
    }
}

WebReply Films::list()
{
    WebReply reply;
    QXmlStreamWriter xml(&reply.body);
    xml.writeStartDocument();
    xml.writeStartElement(u"r"_s);
    for (const File& file : files()) {
        xml.writeStartElement(u"content"_s);
        xml.writeTextElement(u"type"_s, file.type);
        xml.writeTextElement(u"label"_s, file.title);
        xml.writeTextElement(u"path"_s, file.path);
        xml.writeEndElement();
    }
    xml.writeEndDocument();
    return reply;
}

} // namespace practice
