#include "whiteboard/workspace/stacking.h"

#include "drawing/shaperecord.h"

#include <QHash>
#include <algorithm>
#include <list>
#include <map>
#include <numeric>

using namespace Qt::StringLiterals;

Place placeOf(const StoredRecord& record)
{
    const QStringView name = record.uniqueName;
    const qsizetype end = name.indexOf(u'_');
    const QStringView number = name.mid(end + 1);
    return {record.index, record.action == "update"_L1, record.timeStamp, qHash(name.left(end)),
            number.left(number.indexOf(u'_')).toULongLong()};
}

// One after the other, as the server stored them. A new shape comes on top. One that was there before, and
// was moved, written in or brought back, has the index that it had, or its author has drawn others since: it
// goes beneath all with a higher index.
std::vector<size_t> stacked(const std::vector<Place>& places, size_t lowest)
{
    std::vector<size_t> stored(places.size());
    std::iota(stored.begin(), stored.end(), 0);
    std::ranges::stable_sort(stored, {}, [&](size_t shape) { return places[shape].timeStamp; });

    std::list<size_t> pile;
    // The highest shape of each index that has none with a lower one above it: whoever draws thousands of
    // shapes can't make everybody go through all of them for each.
    std::map<quint32, std::list<size_t>::iterator> highest;
    QHash<size_t, quint64> latest; // of each author
    for (const size_t shape : stored) {
        const Place& place = places[shape];
        quint64& newest = latest[place.author];
        const bool isNew = !place.isMoved && place.number >= newest && place.index >= lowest + pile.size();
        newest = std::max(newest, place.number);
        auto above = pile.end();
        if (isNew)
            highest.erase(highest.lower_bound(place.index), highest.end());
        else if (const auto higher = highest.upper_bound(place.index); higher == highest.begin())
            above = pile.begin();
        else
            above = std::next(std::prev(higher)->second);
        highest.insert_or_assign(place.index, pile.insert(above, shape));
    }
    return {pile.begin(), pile.end()};
}
