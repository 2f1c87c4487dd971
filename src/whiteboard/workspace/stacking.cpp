#include "whiteboard/workspace/stacking.h"

#include "drawing/shaperecord.h"

#include <QHash>
#include <algorithm>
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

    std::vector<size_t> pile;
    pile.reserve(stored.size());
    QHash<size_t, quint64> latest; // of each author
    for (const size_t shape : stored) {
        const Place& place = places[shape];
        quint64& newest = latest[place.author];
        const bool isNew = !place.isMoved && place.number >= newest && place.index >= lowest + pile.size();
        newest = std::max(newest, place.number);
        auto above = pile.end();
        while (!isNew && above != pile.begin() && places[above[-1]].index > place.index)
            --above;
        pile.insert(above, shape);
    }
    return pile;
}
