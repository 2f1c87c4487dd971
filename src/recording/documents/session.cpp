/*
 * Reads the root element of a recording into a session with its tabs, and finds the tab for a
 * given time. read() takes the tabs as they are recorded and then fills in the ends they don't
 * tell, which needs the following tab. tabAt() relies on these ends, and nextShown() on tabAt().
 */
#include "recording/documents/session.h"

#include "base/numbers.h"
#include "base/writing.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

bool isTrue(const QString& text) { return text.compare(u"true", Qt::CaseInsensitive) == 0; }

Tab readTab(const XmlNode& node, int index)
{
    Tab tab;
    tab.node = node;
    tab.index = index;
    tab.name = readName(node.attribute("l"));
    tab.start = readTime(node.attribute("t"));
    tab.end = readTime(node.attribute("et"));
    tab.records = EventRecord::readAll(node);
    tab.source = node.attribute("src").trimmed();
    // The attribute alone decides that there is content, even when it is empty.
    if (node.hasAttribute("src"))
        tab.content =
            node.attribute("tt").contains(u"pp", Qt::CaseInsensitive) ? Tab::Presentation : Tab::Document;
    tab.isScaled = tab.content == Tab::Presentation && node.hasAttribute("scl");
    tab.previousContent = node.attribute("pc");
    tab.chat = node.attribute("ch");
    return tab;
}

} // namespace

int Tab::whole(const char* attribute, int otherwise) const { return readInt(text(attribute), otherwise); }

Session Session::read(const XmlNode& root)
{
    Session session;
    const QString type = root.attribute("sessiontype");
    // Whatever is neither chat nor audio counts as video, also when no type is given.
    session.kind = type == u"chat"_s ? Chat : type == u"audio"_s ? Audio : Video;
    session.length = readTime(root.attribute("et"));
    session.isWide = root.attribute("aratio") == u"0"_s;
    session.isZoomed = isTrue(root.attribute("iz"));
    session.hasNewerSlides = isTrue(root.attribute("cType"));
    session.logo = root.attribute("clogo");
    for (const XmlNode& node : root.children("t"))
        session.tabs.push_back(readTab(node, int(session.tabs.size())));
    const bool tellsLength = !root.attribute("et").isEmpty();
    for (size_t i = 0; i < session.tabs.size(); ++i) {
        Tab& tab = session.tabs[i];
        const bool isLast = i + 1 == session.tabs.size();
        // The records are sorted by time, so the last one is the latest.
        const Time lastDeed = tab.records.empty() ? tab.start : tab.records.back().time();
        // Without an end of its own, a tab followed by one that starts at 5000 ends at 5000. The
        // last tab ends with its latest record.
        if (tab.text("et").isEmpty())
            tab.end = isLast ? lastDeed : session.tabs[i + 1].start;
        if (!tellsLength)
            session.length = std::max(session.length, tab.end);
    }
    return session;
}

int Session::tabAt(Time time) const
{
    // An end belongs to the next tab. Without tabs the loop doesn't run and the result is -1.
    for (size_t i = 0; i + 1 < tabs.size(); ++i) {
        if (time < tabs[i].end)
            return int(i);
    }
    return int(tabs.size()) - 1; // the last one stays on show until the end
}

Time Session::nextShown(Time time) const
{
    const int tab = tabAt(time);
    // A time before the tab's start moves on to it, but not beyond the length: from 6000 to a
    // start at 8000, or to 7000 if that is the length. std::max keeps the bounds in order when the
    // time lies past the end.
    return tab < 0 ? time : std::clamp(tabs[size_t(tab)].start, time, std::max(time, length));
}

} // namespace recording
