#pragma once

#include "display/tile.h"

#include <map>

namespace display {

// Keeps a tree painted, in tiles.
class TiledPicture final : private Watcher
{
public:
    using Place = std::pair<int, int>; // column and row

    TiledPicture(NodePtr root, std::function<void()> changed);
    ~TiledPicture();

    void setScale(double pixelsPerUnit);
    // Brings the tiles of a part up to date and tells which of them look different now. Tiles far from it are
    // forgotten. When it is late the rest is left for the next call.
    std::vector<Place> update(
        const QRect& pixels, const IsLate& isLate = [] { return false; });
    bool isComplete() const { return !m_next; }
    std::vector<Place> places() const; // of all that show something
    bool holds(Place place) const { return m_tiles.contains(place); }
    const QImage& tile(Place place) const { return m_tiles.at(place).picture(); }
    static QRect area(Place place)
    {
        return {place.first * Tile::size, place.second * Tile::size, Tile::size, Tile::size};
    }

private:
    void drawingChanged(const QRectF& area) override { spoil(area, -1); }
    void childChanged(int index, const QRectF& area) override { spoil(area, index); }
    void childInserted(int index, const QRectF& area) override;
    void childRemoved(int index, const QRectF& area) override;
    void rootChanged() override { startAnew(); }

    void startAnew();
    void spoil(const QRectF& area, int index);
    int calmFrom(int index) const; // up to the first child that is restless
    std::vector<Place> placesIn(const QRect& pixels) const;
    QTransform toPixels() const { return m_root->transform() * QTransform::fromScale(m_scale, m_scale); }

    NodePtr m_root;
    std::function<void()> m_changed;
    double m_scale = 1;
    int m_settledCount = 0; // children from the bottom that have been there for a while
    std::map<Place, Tile> m_tiles;
    std::optional<Place> m_next; // where an update goes on that could not be finished
};

} // namespace display
