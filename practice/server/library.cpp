/*
 * Lists the library's folders and files and hands out the documents and pictures that belong to
 * them. `list` writes the tree of folders or one page of files, and each file's `address` leads
 * back to `get`, unless it lies on a storage elsewhere. `get` finds the file by the title in the
 * path and replies with a document, the state of a conversion or a picture. Conversions are played
 * by the clock: the first question about a file starts it, and `converted` tells all methods how
 * many slides are there by now.
 */
#include "practice/server/library.h"

#include "practice/server/films.h"
#include "practice/server/pictures.h"

#include <QUrl>
#include <QXmlStreamWriter>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr int pageSize = 20;
const QString root = u"/library/"_s;
const QString inConversion = u"playerlocal/"_s; // by this, clients know that slides are still to come
const QString topFolder = u"Library"_s;

struct Folder
{
    QString path;
    bool isOperators = false; // no number of files is told
};
// The place in this list makes the id that clients see, so a folder put in between shifts the ids
// of those after it. A subfolder has its parent's path and a backslash in front of its name.
const std::vector<Folder> folders{
    {u"Mathematics"_s}, {u"Mathematics\\Cards"_s}, {u"Science"_s},      {u"Handouts"_s},
    {u"Films"_s},       {u"Not filled yet"_s},     {u"Out of order"_s}, {u"Examples"_s, true}};

// True for ppt, pptx and ppsx.
bool isPresentation(const Library::File& file) { return file.type.contains("pp"_L1); }
QString encoded(const QString& name) { return QString::fromLatin1(QUrl::toPercentEncoding(name)); }

// Must be called right after an element has been started, before it gets text or children.
void write(QXmlStreamWriter& xml, std::initializer_list<std::pair<QString, QString>> attributes)
{
    for (const auto& [name, value] : attributes)
        xml.writeAttribute(name, value);
}

// `content` writes inside the open `r`. It may begin with attributes, which then belong to `r`,
// and may leave elements open, because the end of the document closes them.
template <class Write>
WebReply xmlReply(Write content)
{
    WebReply reply;
    QXmlStreamWriter xml(&reply.body);
    xml.writeStartDocument();
    xml.writeStartElement(u"r"_s);
    content(xml);
    xml.writeEndDocument();
    return reply;
}

// Writes the folders right below `parent` and calls itself for each, so that subfolders are nested
// in their parent's element. An empty `parent` stands for the top.
void writeFolders(QXmlStreamWriter& xml, const QString& parent)
{
    for (size_t i = 0; i < folders.size(); ++i) {
        const QString& path = folders[i].path;
        // "Mathematics\Cards" lies below "Mathematics"; a path without a backslash lies at the
        // top, below the empty string.
        const QString above = path.contains(u'\\') ? path.section(u'\\', 0, -2) : QString();
        if (above != parent)
            continue;
        const auto& files = Library::files();
        const auto count =
            std::count_if(files.begin(), files.end(), [&](auto& file) { return file.folder == path; });
        xml.writeStartElement(u"i"_s);
        // Id 1 belongs to the top folder, so the first of the list gets 2 and "Mathematics\Cards"
        // gets 3.
        write(xml, {{u"l"_s, path.section(u'\\', -1)}, {u"fid"_s, QString::number(i + 2)}});
        if (!folders[i].isOperators)
            xml.writeAttribute(u"fc"_s, QString::number(count));
        writeFolders(xml, path);
        xml.writeEndElement();
    }
}

// Titles of documents serve as names in addresses, and `get` cuts those at the first dot and
// hyphen. A title with either of them would not be found again.
std::vector<Library::File> makeFiles()
{
    using File = Library::File;
    using enum Course::Kind;
    std::vector<File> files{{{}, {Triangles, u"Triangles"_s, 6}, u"pptx"_s},
                            {{}, {WaterCycle, u"The water cycle"_s, 6}, u"pptx"_s, u"3"_s},
                            {{}, {Arithmetic, u"Mental arithmetic"_s, 3}, u"pdf"_s},
                            {{}, {Landscape, u"Mountains"_s}, u"png"_s},
                            {{}, {Fractions, u"Fractions, just uploaded"_s, 9}, u"pptx"_s, u"3"_s, true},
                            {{}, {Arithmetic, u"Homework"_s, 3}, {}, u"-1"_s, false, File::InWork},
                            {{}, {Arithmetic, u"Old table"_s}, u"xlsx"_s, u"-1"_s, false, File::Failed},
                            {u"Mathematics"_s, {Arithmetic, u"A sum for every day"_s, 200}, u"pdf"_s},
                            {u"Mathematics"_s, {Fractions, u"Fractions"_s, 9}, u"ppt"_s},
                            {u"Mathematics\\Cards"_s, {Cards, u"Three cards"_s, 3}, u"pdf"_s},
                            {u"Mathematics\\Cards"_s, {Cards, u"All cards"_s, 200}, u"docx"_s},
                            {u"Science"_s, {WaterCycle, u"Rain and rivers"_s, 6}, u"ppsx"_s, u"3"_s},
                            {u"Science"_s, {Landscape, u"Evening"_s}, u"jpg"_s},
                            {u"Examples"_s, {Triangles, u"Triangles, an example"_s, 6}, u"pptx"_s}};
    const struct
    {
        QString title, type;
        File::Fault fault;
    } faults[] = {{u"Refused slides"_s, u"pptx"_s, File::Refused},
                  {u"Refused pages"_s, u"pdf"_s, File::Refused},
                  {u"Unreadable slides"_s, u"pptx"_s, File::Unreadable},
                  {u"Unreadable pages"_s, u"pdf"_s, File::Unreadable},
                  {u"Missing slide"_s, u"pptx"_s, File::Incomplete},
                  {u"Missing page"_s, u"pdf"_s, File::Incomplete},
                  {u"Silent slides"_s, u"pptx"_s, File::Silent},
                  {u"Silent pages"_s, u"pdf"_s, File::Silent},
                  {u"Failing conversion"_s, u"pptx"_s, File::FailsHalfway}};
    for (const auto& [title, type, fault] : faults) {
        files.push_back({u"Out of order"_s, {type == "pdf"_L1 ? Arithmetic : Fractions, title, 5}, type});
        files.back().fault = fault;
        // Eight slides instead of five, so the conversion stops after four.
        if (fault == File::FailsHalfway) { // while somebody watches
            files.back().isBeingConverted = true;
            files.back().course.count = 8;
        }
    }
    for (const Films::File& film : Films::files()) {
        files.push_back({u"Films"_s, {Landscape, film.title}, film.type});
        // The storage sets films apart from documents: `address` returns it unchanged, and
        // `findDocument` passes over them.
        files.back().storage = film.path;
    }
    for (int week = 1; week <= 27; ++week) {
        // Each third week has slides, the others have pages. Week 3 gets 2 + 3 = 5 slides. The 27
        // files fill more than one page of the list: 20 and then 7.
        const bool isPdf = week % 3;
        files.push_back({u"Handouts"_s,
                         {isPdf ? Arithmetic : Fractions, u"Week %1"_s.arg(week), 2 + week % 5},
                         isPdf ? u"pdf"_s : u"pptx"_s});
    }
    return files;
}

} // namespace

const std::vector<Library::File>& Library::files()
{
    // Made once and not changed, so pointers to its files stay valid.
    static const std::vector<File> all = makeFiles();
    return all;
}

// Returns the first document with exactly this title, in whatever folder, or null. Two documents
// of the same title could not be told apart.
const Library::File* Library::findDocument(const QString& title)
{
    const auto found = std::find_if(files().begin(), files().end(), [&](auto& file) {
        return file.course.title == title && file.storage.isEmpty();
    });
    return found == files().end() ? nullptr : &*found;
}

// A file in conversion gets a longer path, with a folder of its own and "slides/" below it. `get`
// tells the list of slides from the report on the conversion by that depth.
QString Library::address(const File& file) const
{
    if (!file.storage.isEmpty())
        return file.storage;
    const QString name = encoded(file.course.title);
    const QString folder = file.isBeingConverted ? inConversion + name + "/slides/"_L1 : QString();
    return m_addresses.web + root + folder + name + ".xml"_L1;
}

WebReply Library::list(const WebRequest& request) const
{
    const auto& query = request.query;
    // The parameter `t` has two meanings: the words to look for in a search, and otherwise what is
    // to be listed. The method is therefore checked before "folder" is.
    const bool isSearch = query[u"method"_s] == "contentsearch"_L1;
    if (!isSearch && query[u"t"_s] == "folder"_L1)
        return xmlReply([](QXmlStreamWriter& xml) {
            const auto top = std::count_if(files().begin(), files().end(),
                                           [](auto& file) { return file.folder.isEmpty(); });
            xml.writeStartElement(u"i"_s);
            write(xml, {{u"l"_s, topFolder}, {u"fid"_s, u"1"_s}, {u"fc"_s, QString::number(top)}});
            writeFolders(xml, {});
        });

    // The top folder has a name for clients, but its files have an empty folder.
    const QString folder = query[u"d"_s] == topFolder ? QString() : query[u"d"_s];
    std::vector<const File*> found;
    for (const File& file : files()) {
        // A search goes through all folders and ignores case. Empty search text matches each
        // title.
        if (isSearch ? file.course.title.contains(query[u"t"_s], Qt::CaseInsensitive) : file.folder == folder)
            found.push_back(&file);
    }
    // Pages count from 1, and a number that is absent or unreadable gives the first. Page 2 starts
    // at index 20. Beyond the last page the loop below does not run, and the list stays empty.
    const size_t first = size_t(std::clamp(query[u"i"_s].toInt(), 1, 1000) - 1) * pageSize;
    return xmlReply([&](QXmlStreamWriter& xml) {
        xml.writeStartElement(u"pg"_s);
        // All files found, not just those on this page, so that clients can work out the number of
        // pages.
        xml.writeTextElement(u"c"_s, QString::number(found.size()));
        xml.writeTextElement(u"i"_s, QString::number(pageSize));
        xml.writeEndElement();
        xml.writeStartElement(u"n"_s);
        xml.writeAttribute(u"p"_s, folder);
        for (size_t i = first; i < std::min(found.size(), first + pageSize); ++i) {
            const File& file = *found[i];
            const QString ending = file.type.isEmpty() ? QString() : u'.' + file.type;
            xml.writeEmptyElement(u"i"_s);
            write(xml, {{u"l"_s, file.course.title + ending},
                        {u"p"_s, address(file)},
                        {u"n"_s, QString::number(file.course.count)},
                        {u"t"_s, file.type},
                        {u"cimg"_s, m_addresses.web + root + "thumbnail.png"_L1},
                        {u"st"_s, file.state == File::Failed ? u"3"_s : QString::number(file.state)},
                        {u"v"_s, file.version},
                        {u"w"_s, isPresentation(file) ? u"960"_s : u"595"_s},
                        {u"h"_s, isPresentation(file) ? u"720"_s : u"842"_s}});
        }
    });
}

// Goes by the beginning of the path and not by the file's fault, so a file that is to be silent
// needs a title that starts with "Silent ".
bool Library::ignores(const QString& path) { return path.startsWith(root + "Silent "_L1); }

// "Triangles.xml" lists the slides, and "Triangles-slide3_960,720.jpg" is one. Pages are called
// "Homework-3.jpg". What is being converted lies in a folder of its own, with a document about how far it is.
WebReply Library::get(const QString& path)
{
    const QString name = path.section(u'/', -1);
    // Pictures in PNG are answered before any file is looked up. The ending is written anew in
    // small letters, so "Evening.PNG" and "Evening.png" ask for the same photo.
    if (name.endsWith(".png"_L1, Qt::CaseInsensitive))
        return {.type = "image/png", .body = photo(name.chopped(4) + ".png"_L1)};
    const bool isConversion = path.startsWith(root + inConversion);
    // In a conversion the title is the folder after "playerlocal". Elsewhere it is the last name
    // up to its first dot and hyphen: "Homework-3.jpg" gives "Homework".
    const File* const file =
        findDocument(isConversion ? path.section(u'/', 3, 3) : name.section(u'.', 0, 0).section(u'-', 0, 0));
    if (!file)
        return {404, "text/plain", "No such file"};
    // Checked before the kind of request, so both the document and its pages are refused.
    if (file->fault == File::Refused)
        return {403, "text/plain", "Not for you"};
    // Four slashes mean a document right in the conversion's folder, which reports the progress.
    // One level deeper, in "slides", lies the list of slides.
    if (name.endsWith(".xml"_L1))
        return isConversion && path.count(u'/') == 4 ? conversion(*file) : document(*file);

    // "Triangles-slide3_960,720.jpg" is cut to "slide3_960,720.jpg", then to "slide3" and "3".
    // Anything that is no number becomes 0 and is turned down below.
    const QString number = name.section(u'-', -1).section(u'_', 0, 0).section(u'.', 0, 0).remove(u"slide"_s);
    const int page = number.toInt();
    const bool isMissing = file->fault == File::Incomplete && page == 2;
    // During a conversion just the slides that are done can be fetched, the same number that
    // `document` lists.
    if (page < 1 || page > (file->isBeingConverted ? converted(*file) : file->course.count) || isMissing)
        return {404, "text/plain", "No such page"};
    return {.type = "image/jpeg", .body = file->course.picture(page)};
}

// Lists the slides or pages that exist now. For a file in conversion the list grows from one
// request to the next.
WebReply Library::document(const File& file)
{
    // The text breaks off with its elements open, so an XML parser reports an error.
    if (file.fault == File::Unreadable)
        return {.body = "<r><slides><slide>"};
    const QString base = m_addresses.web + root + encoded(file.course.title);
    const int count = file.isBeingConverted ? converted(file) : file.course.count;
    // The failure shows once half of the slides are there; the last of these carries the mark.
    const bool hasFailed = file.fault == File::FailsHalfway && count == file.course.count / 2;
    return xmlReply([&](QXmlStreamWriter& xml) {
        xml.writeStartElement(u"properties"_s);
        xml.writeTextElement(u"thumbbasepath"_s,
                             m_addresses.web + root + inConversion + encoded(file.course.title) + u'/');
        xml.writeEndElement();
        xml.writeStartElement(u"slides"_s);
        for (int page = 1; page <= count; ++page) {
            xml.writeStartElement(u"slide"_s);
            write(xml, {{u"file"_s, u"slide%1"_s.arg(page)}});
            if (hasFailed && page == count)
                xml.writeAttribute(u"slidestatus"_s, u"f"_s);
            xml.writeTextElement(u"title"_s, file.course.titleOf(page));
            xml.writeTextElement(u"totalframes"_s, u"2"_s);
            if (file.course.kind == Course::WaterCycle) {
                xml.writeEmptyElement(u"animations"_s);
                xml.writeAttribute(u"clkcount"_s, u"3"_s);
            }
            xml.writeTextElement(u"fileurl"_s, u"%1-%2.jpg"_s.arg(base).arg(page));
            xml.writeEndElement();
        }
    });
}

// `ts` is the number of slides that there will be, not of those done so far. The attributes go to
// `r`, which `xmlReply` has just opened.
WebReply Library::conversion(const File& file)
{
    const bool hasFailed = file.fault == File::FailsHalfway && converted(file) == file.course.count / 2;
    return xmlReply([&](QXmlStreamWriter& xml) {
        write(xml,
              {{u"state"_s, hasFailed ? u"f"_s : u"r"_s}, {u"ts"_s, QString::number(file.course.count)}});
    });
}

int Library::converted(const File& file)
{
    // `try_emplace` stores the time at the first call for a title and returns that same time later
    // on, so asking again does not start the conversion anew.
    const auto begun = m_conversions.try_emplace(file.course.title, m_scheduler.now()).first->second;
    // Two slides are there at once and one more comes every 4 seconds: after 9 seconds there are 2
    // + 2 = 4. Nine slides are complete after 28 seconds.
    const int slides = 2 + int((m_scheduler.now() - begun) / 4s);
    return std::min(slides, file.fault == File::FailsHalfway ? file.course.count / 2 : file.course.count);
}

} // namespace practice
