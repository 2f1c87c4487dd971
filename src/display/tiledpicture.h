#pragma once

#include "display/node.h"

#include <QRegion>
#include <map>

namespace display {

// Keeps a tree painted, in tiles. Only what has changed is painted again.
//
// Most changes happen at the top: a stroke that grows, a shape under the finger. So each tile has a picture
// of the settled children, and the few above them are painted over a copy of it. What a frame costs then does
// not depend on how full the board is.
class TiledPicture final : private Watcher
{
public:
    static constexpr int tileSize = 256;
    using Place = std::pair<int, int>; // column and row

    TiledPicture(NodePtr root, std::function<void()> changed);
    ~TiledPicture();

    void setScale(double pixelsPerUnit);
    // Brings the tiles of a part up to date and tells which of them look different now. Tiles far from it are
    // forgotten.
    std::vector<Place> update(const QRect& pixels);
    std::vector<Place> places() const;
    bool holds(Place place) const { return m_tiles.contains(place); }
    const QImage& tile(Place place) const;
    static QRect area(Place place)
    {
        return {place.first * tileSize, place.second * tileSize, tileSize, tileSize};
    }

private:
    struct Tile
    {
        QImage settled;
        QImage shown; // null: nothing lies over the settled part
        QRegion settledStale{0, 0, tileSize, tileSize};
        QRegion shownStale{0, 0, tileSize, tileSize};
    };

    void drawingChanged(const QRectF& area) override { spoil(area, true); }
    void childChanged(int index, const QRectF& area) override { spoil(area, index < m_settledCount); }
    void childInserted(int index, const QRectF& area) override;
    void childRemoved(int index, const QRectF& area) override;
    void rootChanged() override { startAnew(); }

    void startAnew();
    void spoil(const QRectF& area, bool settled);
    int calmFrom(int index) const; // up to the first child that is restless
    void settleLower();
    bool refresh(Place place, Tile& tile);
    QTransform toTile(Place place) const;
    void paintChildren(QPainter& painter, Place place, const QRect& part, int from, int to) const;

    NodePtr m_root;
    std::function<void()> m_changed;
    double m_scale = 1;
    int m_settledCount = 0; // children from the bottom that are in the settled pictures
    std::map<Place, Tile> m_tiles;
};

} // namespace display
