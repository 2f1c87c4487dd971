#pragma once

#include "display/painting.h"

#include <QRegion>

namespace display {

// A square part of a tree's picture. Only what has changed is painted again.
//
// Most changes happen at the top: a stroke that grows, a shape under the finger. So there is a picture of the
// settled children, and the few above them are painted over a copy of it. What a frame costs then does not
// depend on how full the board is.
//
// Whoever draws on a board decides what painting it takes. So it can be left when it is late and gone on with
// later; until then the tile has no news.
class Tile
{
public:
    static constexpr int size = 256;

    Tile(const Node& root, const QTransform& toTile, int settledCount)
        : m_root(root), m_toTile(toTile), m_settledCount(settledCount)
    {}

    // With that many settled children. Whether it is up to date now.
    bool refresh(int settledCount, const IsLate& isLate);
    const QImage& picture() const { return m_shown.image.isNull() ? m_settled.image : m_shown.image; }
    bool takeNews();                             // whether it looks different now
    bool hasShown() const { return m_hasShown; } // something

    void childInserted(int index);
    void childRemoved(int index);
    void spoil(const QRectF& pixels, int index); // of this child; -1 is what lies beneath them all

private:
    struct Layer
    {
        QImage image;
        QRegion stale{0, 0, size, size};
        struct Repair // that was begun
        {
            QRect part;
            int next;     // child to be painted
            int done = 0; // pieces of that child
        };
        std::optional<Repair> repair;
    };
    QRectF inTree(const QRectF& pixels) const { return m_toTile.inverted().mapRect(pixels); }
    bool repair(Layer& layer, const Layer* beneath, int from, int to, const IsLate& isLate);
    int begin(const QRect& part, QImage& image, const Layer* beneath, int from, int to) const;
    bool paintChildren(QImage& image, Layer::Repair& repair, int to, const IsLate& isLate) const;
    bool settle(int count, const IsLate& isLate);

    const Node& m_root;
    QTransform m_toTile;
    int m_settledCount; // children from the bottom that are in the settled picture
    Layer m_settled;
    Layer m_shown; // with the others above; no image: there are none
    bool m_hasNews = false;
    bool m_hasShown = false;
};

} // namespace display
