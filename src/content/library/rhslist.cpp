#include "content/library/rhslist.h"

#include "base/numbers.h"
#include "base/writing.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

QString iconFor(const QString& type)
{
    static const QHash<QString, QString> icons = [] {
        const std::pair<const char*, const char*> kinds[] = {{"slideshow", "ppt pptx pps ppsx"},
                                                             {"description", "doc docx rtf"},
                                                             {"table_chart", "xls xlsx"},
                                                             {"picture_as_pdf", "pdf"},
                                                             {"movie_filter", "swf"},
                                                             {"audiotrack", "mp3 wma wav"},
                                                             {"movie", "mp4 flv mov wmv mpeg avi"},
                                                             {"image", "png jpg jpeg gif bmp"}};
        QHash<QString, QString> made;
        for (const auto& [icon, types] : kinds) {
            for (const QString& one : QString::fromLatin1(types).split(u' '))
                made.insert(one, QString::fromLatin1(icon));
        }
        return made;
    }();
    return icons.value(type.toLower(), u"insert_drive_file"_s);
}

// "ready", "processing" or "failed".
QString stateOf(const QString& type, const QString& status)
{
    if (status == "0"_L1 || status == "1"_L1)
        return u"processing"_s;
    if (status != "2"_L1)
        return u"failed"_s;
    return type.isEmpty() || type == "zip"_L1 ? u"processing"_s : u"ready"_s;
}

Record fileOf(const XmlNode& node)
{
    const QString type = node.attribute("t");
    const auto given = [&](const char* name) {
        const QString text = node.attribute(name);
        return text.isEmpty() ? u"-1"_s : text;
    };
    return {{u"label"_s, readName(node.attribute("l"))},
            {u"source"_s, node.attribute("p")},
            {u"type"_s, type},
            {u"icon"_s, iconFor(type)},
            {u"state"_s, stateOf(type, node.attribute("st"))},
            {u"version"_s, given("v")},
            {u"width"_s, given("w")},
            {u"height"_s, given("h")},
            {u"selected"_s, false},
            {u"added"_s, false}};
}

} // namespace

RHSList::RHSList(TextOf textOf)
    : m_textOf(std::move(textOf)),
      m_files({u"label"_s, u"type"_s, u"icon"_s, u"state"_s, u"selected"_s, u"added"_s})
{
    connect(&m_paging, &PagingComponent::pageClicked, this, [this] {
        m_files.clear(); // until the page comes
        emit pageClickedEvent();
    });
}

void RHSList::showFolder(const QString& label, bool isRoot, bool isTavContent)
{
    m_searchText = {};
    m_folder = isRoot ? QString() : label;
    m_isTavContent = isTavContent;
    startListing();
}

void RHSList::showSearch(const QString& text)
{
    m_searchText = text;
    m_folder.clear();
    m_isTavContent = false;
    m_header = m_textOf(u"searchResultLabel"_s) + text + u'"';
    startListing();
}

void RHSList::startListing()
{
    m_isNewListing = true;
    m_isPagingNeeded = false;
    m_files.clear();
    m_message.clear();
    emit changed();
}

RHSList::Content RHSList::fileXmlReceiver(const XmlNode& reply)
{
    readPages(reply.child("pg"));
    const XmlNode listing = reply.child("n");
    if (m_searchText.isNull()) {
        const QString path = listing.attribute("p");
        m_header = readName(m_rootName);
        if (!path.isEmpty() && path != m_rootName)
            m_header += " \\ "_L1 + path;
    }
    std::vector<Record> files;
    for (const XmlNode& node : listing.children("i"))
        files.push_back(fileOf(node));
    m_chosen = -1;
    m_message.clear();
    Content content = Content::Files;
    if (m_total == 0) {
        files.clear();
        content = Content::NoResult;
        if (!m_searchText.isNull())
            m_message = m_textOf(u"emptySearchText"_s) + m_searchText + u'"';
        else if (!m_folder.isEmpty())
            m_message = m_textOf(u"emptyFolderText"_s) + m_folder + u'"';
        else
            content = Content::EmptyLibrary;
    }
    m_files.assign(std::move(files));
    emit changed();
    return content;
}

void RHSList::readPages(const XmlNode& pages)
{
    m_total = std::max(0, readInt(pages.child("c").text()));
    const int perPage = std::min(m_total, std::max(0, readInt(pages.child("i").text())));
    if (!std::exchange(m_isNewListing, false))
        return;
    m_paging.CreateDisplay(m_total, perPage, 1);
    m_isPagingNeeded = m_paging.hasArrows();
}

void RHSList::tapFile(int index)
{
    if (index < 0 || index >= m_files.count())
        return;
    const Record file = m_files.at(index);
    if (file.text(u"state") != "ready"_L1 || file.flag(u"added"))
        return;
    m_chosen = index;
    for (int i = 0; i < m_files.count(); ++i)
        m_files.at(i).set(u"selected"_s, i == index);
    m_files.refresh();
    emit addContent({file.text(u"label"), file.text(u"type"), file.text(u"source"), file.text(u"version"),
                     file.text(u"width"), file.text(u"height")});
}

void RHSList::removeItemSelection(bool markAdded)
{
    for (int i = 0; i < m_files.count(); ++i) {
        m_files.at(i).set(u"selected"_s, false);
        if (markAdded && i == m_chosen)
            m_files.at(i).set(u"added"_s, true);
    }
    m_files.refresh();
}

void RHSList::moveList(double scroll, double end)
{
    constexpr double enough = 30;
    if (!m_isPagingNeeded || end <= 0)
        return;
    const Pull before = m_pull;
    if (scroll < -enough && m_paging.isPrevButtonEnabled())
        m_pull = Previous;
    else if (scroll > end + enough && m_paging.isNextButtonEnabled())
        m_pull = More;
    else
        m_pull = None;
    if (m_pull != before)
        emit changed();
}

void RHSList::releaseList()
{
    const Pull pull = std::exchange(m_pull, None);
    emit changed();
    if (pull == More)
        m_paging.OnNextMouseClick();
    else if (pull == Previous)
        m_paging.OnPrevMouseClick();
}
