/*
 * Splits the picture of a tree into square tiles and keeps those around the view. It watches the
 * root: a change marks tiles as stale and calls m_changed, and painting waits for update(), which
 * refreshes one tile after another until one isn't done. m_settledCount and the counts in the
 * tiles are indexes into the root's children, so they have to move together.
 */
#include "display/tiledpicture.h"

#include <algorithm>
#include <cmath>

namespace display {

// calmFrom() reads m_root, which therefore has to be declared before m_settledCount.
TiledPicture::TiledPicture(NodePtr root, std::function<void()> changed)
    : m_root(std::move(root)), m_changed(std::move(changed)), m_settledCount(calmFrom(0))
{
    m_root->watch(this);
}

TiledPicture::~TiledPicture() { m_root->watch(nullptr); }

void TiledPicture::setScale(double pixelsPerUnit)
{
    if (pixelsPerUnit == m_scale)
        return;
    m_scale = pixelsPerUnit;
    startAnew();
}

void TiledPicture::startAnew()
{
    // A tile keeps the transform it was made with, so it is of no use at another scale.
    m_tiles.clear();
    m_settledCount = calmFrom(0);
    m_changed();
}

// The index of the first restless child from `index` on, or the number of children if there is
// none.
int TiledPicture::calmFrom(int index) const
{
    const auto& children = m_root->children();
    const auto isRestless = [](const NodePtr& child) { return child->isRestless; };
    return int(std::find_if(children.begin() + index, children.end(), isRestless) - children.begin());
}

void TiledPicture::childInserted(int index, const QRectF& area)
{
    m_settledCount += index < m_settledCount;
    for (auto& [place, tile] : m_tiles)
        tile.childInserted(index);
    // Comes after the counts have moved, because `index` already means the new child.
    spoil(area, index);
}

void TiledPicture::childRemoved(int index, const QRectF& area)
{
    // Comes before the counts move, because the tiles still know the removed child by this index.
    spoil(area, index);
    m_settledCount -= index < m_settledCount;
    for (auto& [place, tile] : m_tiles)
        tile.childRemoved(index);
}

void TiledPicture::spoil(const QRectF& area, int index)
{
    if (area.isEmpty())
        return;
    const QRectF pixels = toPixels().mapRect(area).adjusted(-1, -1, 1, 1);
    for (auto& [place, tile] : m_tiles)
        tile.spoil(pixels.translated(-TiledPicture::area(place).topLeft()), index);
    m_changed();
}

std::vector<TiledPicture::Place> TiledPicture::placesIn(const QRect& pixels) const
{
    // Rounds down below zero too: pixel -1 lies in column -1, where a division of ints would say
    // 0.
    const auto column = [](int pixel) { return int(std::floor(double(pixel) / Tile::size)); };
    std::vector<Place> places;
    for (int x = column(pixels.left()); x <= column(pixels.right()); ++x) {
        for (int y = column(pixels.top()); y <= column(pixels.bottom()); ++y)
            places.emplace_back(x, y);
    }
    // Starts with the tile at which the last update stopped and goes around to those before it.
    if (const auto next = m_next ? std::find(places.begin(), places.end(), *m_next) : places.end();
        next != places.end())
        std::rotate(places.begin(), next, places.end());
    return places;
}

std::vector<TiledPicture::Place> TiledPicture::update(const QRect& pixels, const IsLate& isLate)
{
    const QRect near = pixels.adjusted(-pixels.width(), -pixels.height(), pixels.width(), pixels.height());
    // Keeps what lies within one more view on each side, so that short moves find their tiles
    // painted.
    std::erase_if(m_tiles, [&](const auto& tile) { return !near.intersects(area(tile.first)); });

    // A stroke that still grows must stay above the settled pictures: each of its points would have
    // everything beneath it painted anew.
    constexpr int mostUnsettled = 8;
    // It doesn't fall here. With 20 children, 5 of them settled and none restless, it rises to 12;
    // if child 9 is restless, it stops at 9.
    m_settledCount =
        std::max(m_settledCount, std::min(calmFrom(m_settledCount), m_root->childCount() - mostUnsettled));

    std::vector<Place> changed;
    const std::vector<Place> places = placesIn(pixels);
    m_next.reset();
    for (size_t i = 0; i < places.size() && !m_next; ++i) {
        const QPoint corner = area(places[i]).topLeft();
        const QTransform toTile = toPixels() * QTransform::fromTranslate(-corner.x(), -corner.y());
        Tile& tile = m_tiles.try_emplace(places[i], *m_root, toTile, m_settledCount).first->second;
        const bool isDone = tile.refresh(m_settledCount, isLate);
        const bool hasNews = tile.takeNews();
        if (hasNews)
            changed.push_back(places[i]);
        // A tile with news lets the next one go first, and one without is gone on with. If the
        // last of four has news, the first is next.
        if (!isDone) // one that changes all the time must not keep the others waiting
            m_next = places[(i + hasNews) % places.size()];
    }
    return changed;
}

std::vector<TiledPicture::Place> TiledPicture::places() const
{
    std::vector<Place> places;
    for (const auto& [place, tile] : m_tiles) {
        if (tile.hasShown())
            places.push_back(place);
    }
    return places;
}

} // namespace display
