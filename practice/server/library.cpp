#include "practice/server/library.h"

#include "practice/server/pictures.h"

#include <QUrl>
#include <QXmlStreamWriter>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr int pageSize = 10;
const QString root = u"/library/"_s;

bool isPresentation(const Library::File& file) { return file.type.contains("pp"_L1); }
bool isPicture(const Library::File& file) { return file.type == "png"_L1; }

const Library::File* find(const QString& label)
{
    const auto& files = Library::files();
    const auto found =
        std::find_if(files.begin(), files.end(), [&](auto& file) { return file.label == label; });
    return found == files.end() ? nullptr : &*found;
}

void write(QXmlStreamWriter& xml, std::initializer_list<std::pair<QString, QString>> attributes)
{
    for (const auto& [name, value] : attributes)
        xml.writeAttribute(name, value);
}

template <class Write>
QByteArray document(Write content)
{
    QByteArray bytes;
    QXmlStreamWriter xml(&bytes);
    xml.writeStartDocument();
    xml.writeStartElement(u"r"_s);
    content(xml);
    xml.writeEndDocument();
    return bytes;
}

} // namespace

const std::vector<Library::File>& Library::files()
{
    static const std::vector<File> all = [] {
        std::vector<File> files{{u"Triangles"_s, u"pptx"_s, 5, 2, {}},
                                {u"Exercises"_s, u"pdf"_s, 8, 2, {}},
                                {u"Mountains"_s, u"png"_s, 1, 2, {}},
                                {u"Homework"_s, u"docx"_s, 3, 0, {}},
                                {u"Broken"_s, u"xlsx"_s, 1, 3, {}}};
        for (int week = 1; week <= 27; ++week)
            files.push_back(
                {u"Week %1"_s.arg(week), week % 3 ? u"pdf"_s : u"pptx"_s, 2 + week % 5, 2, u"Handouts"_s});
        return files;
    }();
    return all;
}

QString Library::address(const File& file) const
{
    const QString name = QString::fromLatin1(QUrl::toPercentEncoding(file.label));
    return m_addresses.web + root + name + (isPicture(file) ? u".png"_s : u".xml"_s);
}

WebReply Library::list(const WebRequest& request) const
{
    const auto& query = request.query;
    const bool isSearch = query[u"method"_s] == "contentsearch"_L1;
    if (!isSearch && query[u"t"_s] == "folder"_L1)
        return {.body = document([](QXmlStreamWriter& xml) {
                    xml.writeStartElement(u"i"_s);
                    write(xml, {{u"l"_s, u"Library"_s}, {u"fid"_s, u"1"_s}, {u"fc"_s, u"5"_s}});
                    xml.writeEmptyElement(u"i"_s);
                    write(xml, {{u"l"_s, u"Handouts"_s}, {u"fid"_s, u"2"_s}, {u"fc"_s, u"27"_s}});
                })};

    const QString folder = query[u"d"_s].section(u'\\', -1);
    std::vector<const File*> found;
    for (const File& file : files()) {
        const bool fits = isSearch ? file.label.contains(query[u"t"_s], Qt::CaseInsensitive)
                                   : file.folder == (folder == "Library"_L1 ? QString() : folder);
        if (fits)
            found.push_back(&file);
    }
    const size_t first = size_t(std::max(1, query[u"i"_s].toInt()) - 1) * pageSize;
    return {.body = document([&](QXmlStreamWriter& xml) {
                xml.writeStartElement(u"pg"_s);
                xml.writeTextElement(u"c"_s, QString::number(found.size()));
                xml.writeTextElement(u"i"_s, QString::number(pageSize));
                xml.writeEndElement();
                xml.writeStartElement(u"n"_s);
                xml.writeAttribute(u"p"_s, query[u"d"_s]);
                for (size_t i = first; i < std::min(found.size(), first + pageSize); ++i) {
                    const File& file = *found[i];
                    xml.writeEmptyElement(u"i"_s);
                    write(xml, {{u"l"_s, file.label + u'.' + file.type},
                                {u"p"_s, address(file)},
                                {u"n"_s, QString::number(file.pages)},
                                {u"t"_s, file.status == 0 ? QString() : file.type},
                                {u"cimg"_s, m_addresses.web + root + "thumbnail.png"_L1},
                                {u"st"_s, QString::number(file.status)},
                                {u"v"_s, u"-1"_s},
                                {u"w"_s, isPresentation(file) ? u"960"_s : u"595"_s},
                                {u"h"_s, isPresentation(file) ? u"720"_s : u"842"_s}});
                }
            })};
}

// "Exercises.xml" lists the pages, "Exercises-3.jpg" is one of them. Slides have the names that players make
// from the address of the presentation: "Triangles-slide3_960,720.jpg".
WebReply Library::get(const QString& path) const
{
    const QString name = path.mid(root.size());
    if (name.endsWith(".png"_L1))
        return {.type = "image/png", .body = photo(name)};
    const QString label = name.section(u'.', 0, 0).section(u'-', 0, 0);
    const File* const file = find(label);
    if (!file)
        return {404, "text/plain", "No such file"};

    if (name == label + ".xml"_L1)
        return {.body = document([&](QXmlStreamWriter& xml) {
                    xml.writeStartElement(u"slides"_s);
                    for (int page = 1; page <= file->pages; ++page) {
                        xml.writeStartElement(u"slide"_s);
                        xml.writeTextElement(u"title"_s, u"%1, part %2"_s.arg(label).arg(page));
                        xml.writeTextElement(u"totalframes"_s, u"2"_s);
                        xml.writeTextElement(u"fileurl"_s,
                                             u"%1%2%3-%4.jpg"_s
                                                 .arg(m_addresses.web, root,
                                                      QString::fromLatin1(QUrl::toPercentEncoding(label)))
                                                 .arg(page));
                        xml.writeEndElement();
                    }
                })};

    const bool isSlide = name.contains("-slide"_L1);
    const int number =
        name.mid(label.size() + (isSlide ? 6 : 1)).section(isSlide ? u'_' : u'.', 0, 0).toInt();
    if (number < 1 || number > file->pages)
        return {404, "text/plain", "No such page"};
    return {.type = "image/jpeg",
            .body = isSlide ? slide(label, number, file->pages) : page(label, number, file->pages)};
}

} // namespace practice
