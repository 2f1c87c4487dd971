#include "whiteboard/workspace/stacking.h"

#include "drawing/shaperecord.h"

#include <QHash>
#include <algorithm>
#include <list>
#include <map>
#include <numeric>

using namespace Qt::StringLiterals;

namespace {

// A shape that was there before, and was moved, written in or brought back, has the index that it had. Where
// that is high enough by chance, its author has drawn others since.
bool mayBeNew(const Place& place, size_t count) { return !place.isMoved && place.index >= count; }

} // namespace

Place placeOf(const StoredRecord& record)
{
    const QStringView name = record.uniqueName;
    const qsizetype end = name.indexOf(u'_');
    const QStringView number = name.mid(end + 1);
    return {record.index, record.action == "update"_L1, record.timeStamp, qHash(name.left(end)),
            number.left(number.indexOf(u'_')).toULongLong()};
}

// The shapes are laid one after the other, as the server stored them. A new one comes on top, and any other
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
        const bool isNew = place.number >= newest && mayBeNew(place, lowest + pile.size());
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

void Stacking::add(display::Node& shape, const Place& place, ptrdiff_t height)
{
    m_pile.insert(m_pile.begin() + std::clamp(height, ptrdiff_t(0), std::ssize(m_pile)), {&shape, place});
    m_since = std::min(m_since, place.timeStamp);
}

void Stacking::replace(const display::Node& shape, const Place& place)
{
    Place& before = find(shape)->place;
    m_since = std::min({m_since, before.timeStamp, place.timeStamp});
    before = place;
}

void Stacking::remove(const display::Node& shape)
{
    const auto found = find(shape);
    m_since = std::min(m_since, found->place.timeStamp);
    m_pile.erase(found);
}

// Mostly it lies as high as on its canvas, where something else lies beneath all shapes.
std::vector<Stacking::Laid>::iterator Stacking::find(const display::Node& shape)
{
    const auto expected = m_pile.begin() + std::min(shape.parent()->indexOf(shape), int(m_pile.size()));
    const auto isIt = [&](const Laid& laid) { return laid.shape == &shape; };
    const auto below = std::find_if(std::make_reverse_iterator(expected), m_pile.rend(), isIt);
    return below == m_pile.rend() ? std::find_if(expected, m_pile.end(), isIt) : std::prev(below.base());
}

void Stacking::arrange(size_t lowest)
{
    constexpr size_t few = 100; // a whole class writes at once
    const auto isLater = [this](const Laid& laid) { return laid.place.timeStamp >= m_since; };
    std::vector<Laid> later;
    std::ranges::copy_if(m_pile, std::back_inserter(later), isLater);
    const bool isOtherCanvas = std::exchange(m_lowest, lowest) != lowest;
    if (isOtherCanvas || later.size() > few) {
        std::vector<Place> places;
        for (const Laid& laid : m_pile)
            places.push_back(laid.place);
        const std::vector<Laid> all = std::exchange(m_pile, {});
        for (const size_t shape : stacked(places, lowest))
            m_pile.push_back(all[shape]);
    } else {
        std::erase_if(m_pile, isLater);
        std::ranges::stable_sort(later, {}, [](const Laid& laid) { return laid.place.timeStamp; });
        std::ranges::for_each(later, [this](const Laid& laid) { lay(laid); });
    }
    m_since = Place::unconfirmed;
}

void Stacking::lay(const Laid& shape)
{
    const Place& place = shape.place;
    const auto isNewer = [&](const Laid& other) {
        return other.place.author == place.author && other.place.number > place.number;
    };
    auto above = m_pile.end();
    if (!mayBeNew(place, m_lowest + m_pile.size()) || std::ranges::any_of(m_pile, isNewer)) {
        while (above != m_pile.begin() && std::prev(above)->place.index > place.index)
            --above;
    }
    m_pile.insert(above, shape);
}
