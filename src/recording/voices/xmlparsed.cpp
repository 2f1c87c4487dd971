/*
 * Reads from a recording's XML who was on when, and answers questions about single moments.
 * ParseVideoInfoXML() makes an entry of each listed name, sorts the entries by beginning and
 * numbers them, and the queries build on that. runningAt() and comingAt() return pointers into
 * flvInfoCollection, which must stay unchanged while they are in use. nextStream() and
 * nextChange() give the next moment worth looking at.
 */
#include "recording/voices/xmlparsed.h"

#include "base/writing.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr Time soon = std::chrono::seconds(4); // enough for a stream to be ready

// Some lists tell the kind with the name: "mp4:ann".
std::pair<QString, QString> kindAndName(const QString& listed)
{
    constexpr qsizetype length = 4;
    const QString told = listed.trimmed();
    // "mp4:ann" has its colon at index 3 and becomes "mp4:" and "ann". A plain "ann" gets "flv:",
    // and a first colon elsewhere stays in the name.
    return told.indexOf(u':') == length - 1 ? std::pair(told.first(length), told.sliced(length))
                                            : std::pair(u"flv:"_s, told);
}

} // namespace

bool RecordedStream::isAudioOnly() const { return vidName.contains(u"_a_") || vidName.contains(u"_aaa_"); }

// Older recordings have one entry for each moment at which somebody began, with lists of names, lengths and
// ends in the same order.
XMLParsed XMLParsed::ParseVideoInfoXML(const XmlNode& mediaSync)
{
    XMLParsed list;
    // The whole length stands in "et" or else in "st". With neither, the latest end among the
    // entries is taken.
    const char* length = mediaSync.hasAttribute("et") ? "et" : "st";
    for (const XmlNode& node : mediaSync.children("m")) {
        // Empty parts are kept, because the index ties a name to its end and its length. value(i)
        // gives an empty string where one of those lists is shorter.
        const QStringList names = node.attribute("m").split(u',');
        const QStringList ends = node.attribute("et").split(u','),
                          durations = node.attribute("d").split(u',');
        QStringList others = node.attribute("pm").split(u',', Qt::SkipEmptyParts);
        for (QString& other : others)
            other = kindAndName(other).second;
        for (int i = 0; i < names.size(); ++i) {
            const Time end = readTime(ends.value(i));
            if (!mediaSync.hasAttribute(length))
                list.recDuration = std::max(list.recDuration, end);
            const auto [kind, name] = kindAndName(names[i]);
            // A name left empty uses up its index but makes no entry.
            if (!name.isEmpty())
                list.flvInfoCollection.push_back({name, readTime(node.attribute("st")), end,
                                                  readTime(durations.value(i)), others,
                                                  readName(node.attribute("name")), kind});
        }
    }
    // Whoever began last tells who else is on, and not every program lists them in that order.
    std::stable_sort(list.flvInfoCollection.begin(), list.flvInfoCollection.end(),
                     [](const RecordedStream& a, const RecordedStream& b) { return a.stTime < b.stTime; });
    // Numbered after the sort, since runningAt() puts its result in order by this number.
    int place = 0;
    for (RecordedStream& stream : list.flvInfoCollection)
        stream.place = place++;
    if (mediaSync.hasAttribute(length))
        list.recDuration = readTime(mediaSync.attribute(length));
    return list;
}

const RecordedStream* XMLParsed::find(const QString& name) const
{
    // Searched from the back, so a name that occurs twice gives the entry that began later.
    const auto found = std::find_if(flvInfoCollection.rbegin(), flvInfoCollection.rend(),
                                    [&](auto& each) { return each.vidName == name; });
    return found == flvInfoCollection.rend() ? nullptr : &*found;
}

// Whoever began last tells who else was on then.
std::vector<const RecordedStream*> XMLParsed::runningAt(Time time) const
{
    // The list is sorted by beginning, so whoever stands before this entry began last. If it is
    // the first one, or the list is empty, nobody has begun yet.
    const auto next = std::find_if(flvInfoCollection.begin(), flvInfoCollection.end(),
                                   [=](auto& each) { return each.stTime > time; });
    if (next == flvInfoCollection.begin())
        return {};
    const Time latest = std::prev(next)->stTime;
    std::vector<const RecordedStream*> running;
    QStringList others;
    for (const RecordedStream& each : flvInfoCollection) {
        if (each.stTime != latest)
            continue;
        running.push_back(find(each.vidName));
        // Several may begin at the same moment; the last list among them that is not empty counts.
        if (!each.prevVidName.isEmpty())
            others = each.prevVidName;
    }
    // With ann on from 0 to 100 s, and bob from 40 s with ann in his list, 50 s finds bob first
    // and adds ann here.
    for (const QString& name : std::as_const(others))
        running.push_back(find(name));
    // Listed names without an entry came back as null and must go before the sort reads their
    // place.
    std::erase_if(running, [=](auto* each) { return !each || each->etTime < time; });
    std::sort(running.begin(), running.end(), [](auto* a, auto* b) { return a->place < b->place; });
    // Somebody may have begun just then and be listed too. The sort has put equal pointers side by
    // side, as unique() needs.
    running.erase(std::unique(running.begin(), running.end()), running.end());
    return running;
}

std::vector<const RecordedStream*> XMLParsed::comingAt(Time time) const
{
    std::vector<const RecordedStream*> coming;
    for (const RecordedStream& each : flvInfoCollection) {
        // The moment itself is left out, as runningAt() covers it; a beginning exactly 4 s ahead
        // is still in.
        if (each.stTime > time && each.stTime <= time + soon)
            coming.push_back(&each);
    }
    return coming;
}

std::optional<Time> XMLParsed::nextStream(Time now) const
{
    std::optional<Time> next;
    for (const RecordedStream& each : flvInfoCollection) {
        // Whoever is on already counts as now: at 50 s a stream from 40 to 70 s gives 50, one from
        // 60 to 90 s gives 60. Once all have ended the result stays empty.
        if (each.etTime >= now)
            next = std::min(next.value_or(Time::max()), std::max(each.stTime, now));
    }
    return next;
}

std::optional<Time> XMLParsed::nextChange(Time after) const
{
    std::optional<Time> next;
    for (const RecordedStream& each : flvInfoCollection) {
        // These are when comingAt() first includes a stream, when it begins, and one unit past its
        // end, because the end itself still counts as on. A stream from 10 to 20 s gives 6 s when
        // asked after 0.
        for (const Time change : {each.stTime - soon, each.stTime, each.etTime + Time(1)}) {
            if (change > after)
                next = std::min(next.value_or(change), change);
        }
    }
    return next;
}

} // namespace recording
