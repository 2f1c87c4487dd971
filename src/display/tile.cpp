/*
 * Keeps the two pictures of a tile up to date in portions that can be left when time is up.
 * refresh() first repairs the settled picture, then paints newly settled children onto it, and
 * last repairs the shown picture over a copy of it. Changes only mark areas as stale, and a repair
 * remembers between calls which child and which piece come next. These are indexes, so
 * childInserted() and childRemoved() have to hear of each change in the order of the children.
 */
#include "display/tile.h"

#include <QPainter>
#include <algorithm>

namespace display {

namespace {

constexpr QRect whole(0, 0, Tile::size, Tile::size);

// The clip keeps a repair within its part. Translucent things would otherwise be painted a second
// time over pixels around it that are finished.
std::unique_ptr<QPainter> painterOn(QImage& image, const QRect& part)
{
    auto painter = std::make_unique<QPainter>(&image);
    painter->setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter->setClipRect(part);
    return painter;
}

// Counts the node and everything below it, whether or not it lies in the tile.
int pieces(const Node& node)
{
    int count = 1;
    for (const NodePtr& child : node.children())
        count += pieces(*child);
    return count;
}

} // namespace

void Tile::childInserted(int index)
{
    m_settledCount += index < m_settledCount;
    // With `next` at 5 and two pieces done, an insertion at 5 moves `next` to 6, so that the same
    // child is gone on with. With no piece done `next` stays 5, and the new child gets painted in
    // its turn.
    for (Layer* layer : {&m_settled, &m_shown}) {
        if (auto& repair = layer->repair) // what lies beneath a child that is half painted comes before it
            repair->next += index < repair->next + (repair->done > 0);
    }
}

void Tile::childRemoved(int index)
{
    m_settledCount -= index < m_settledCount;
    for (Layer* layer : {&m_settled, &m_shown}) {
        if (auto& repair = layer->repair) {
            // The pieces done belonged to the removed child and say nothing about the one that
            // takes its index.
            repair->done = index == repair->next ? 0 : repair->done;
            repair->next -= index < repair->next;
        }
    }
}

void Tile::spoil(const QRectF& pixels, int index)
{
    // Pieces of a child that has changed since can't be counted on.
    for (Layer* layer : {&m_settled, &m_shown}) {
        if (layer->repair && layer->repair->done > 0 && layer->repair->next == index)
            layer->stale |= layer->repair->part;
    }
    const QRect part = (pixels & QRectF(whole)).toAlignedRect();
    // Not tested any earlier, since a child that changes outside this tile can still upset the
    // count of its pieces.
    if (part.isEmpty())
        return;
    m_shown.stale |= part;
    // An index of -1 is below any count, so what lies beneath the children spoils both pictures.
    if (index < m_settledCount)
        m_settled.stale |= part;
}

bool Tile::takeNews()
{
    // The exchange comes last, so that news is kept for later while a repair is half done.
    const bool isNew = !m_settled.repair && !m_shown.repair && std::exchange(m_hasNews, false);
    m_hasShown |= isNew;
    return isNew;
}

bool Tile::refresh(int settledCount, const IsLate& isLate)
{
    // Repaired with the old count first: settle() paints on top of this picture, which has to be
    // complete by then.
    if (!repair(m_settled, nullptr, 0, m_settledCount, isLate) || !settle(settledCount, isLate))
        return false;
    if (m_shown.stale.isEmpty() && !m_shown.repair)
        return true;
    // With nothing above the settled children in this tile, the shown image is dropped and
    // picture() gives the settled one.
    if (m_root.childrenIn(inTree(whole), settledCount).empty()) {
        m_shown = {{}, {}, {}};
        m_hasNews = true;
        return true;
    }
    // There are no older pixels to keep, so the whole tile is painted and not just what is stale.
    if (m_shown.image.isNull())
        m_shown.stale = whole;
    return repair(m_shown, &m_settled, settledCount, m_root.childCount(), isLate);
}

// What has been on top for a while becomes part of the settled picture, by painting it onto that.
bool Tile::settle(int count, const IsLate& isLate)
{
    if (m_settledCount == count)
        return true;
    const QRectF wanted = inTree(whole);
    std::unique_ptr<QPainter> painter;
    for (const int index : m_root.childrenIn(wanted, m_settledCount)) {
        if (index >= count)
            break;
        const Node& child = *m_root.children()[size_t(index)];
        constexpr int mostAtOnce = 50;
        if (pieces(child) > mostAtOnce) { // only a repair can be left in the middle of a child
            // An image takes one painter at a time, and repair() opens its own.
            painter.reset();
            m_settledCount = count;
            m_settled.stale = whole;
            return repair(m_settled, nullptr, 0, count, isLate);
        }
        if (!painter) {
            painter = painterOn(m_settled.image, whole);
            painter->setTransform(m_toTile);
        }
        paint(*painter, child, wanted);
        // Counted child by child, so that after being late the next call goes on above this one
        // and doesn't paint it twice.
        m_settledCount = index + 1;
        if (isLate())
            return false;
    }
    m_settledCount = count;
    return true;
}

bool Tile::repair(Layer& layer, const Layer* beneath, int from, int to, const IsLate& isLate)
{
    if (layer.image.isNull())
        layer.image = QImage(whole.size(), QImage::Format_ARGB32_Premultiplied);
    while (layer.repair || !layer.stale.isEmpty()) {
        const bool wasBegun = layer.repair.has_value();
        if (!wasBegun) {
            const QRect part = *layer.stale.begin();
            // Taken off before it is painted, so that a change in the meantime can mark it again.
            layer.stale -= part;
            layer.repair = {part, begin(part, layer.image, beneath, from, to)};
        }
        if (!paintChildren(layer.image, *layer.repair, to, isLate))
            return false;
        layer.repair.reset();
        m_hasNews = true;
        if (wasBegun) // time to show it, though something may have changed since
            return false;
    }
    return true;
}

// Paints what lies beneath the children, and tells the first that can be seen.
int Tile::begin(const QRect& part, QImage& image, const Layer* beneath, int from, int to) const
{
    const auto painter = painterOn(image, part);
    // Replaces the old pixels instead of blending with them.
    painter->setCompositionMode(QPainter::CompositionMode_Source);
    if (beneath) {
        painter->drawImage(part.topLeft(), beneath->image, part);
        return from;
    }
    // A pixel more on each side, so that a child whose soft edge runs along the part doesn't pass
    // for hiding it.
    const QRectF wanted = inTree(QRectF(part).adjusted(-1, -1, 1, 1));
    const std::vector<int> children = m_root.childrenIn(wanted, from);
    // Looks from the top down for a child that covers the part. Painting can start with that one,
    // and the old pixels may stay since it goes over them. Children from `to` on don't belong to
    // this picture.
    const auto hiding = std::find_if(children.rbegin(), children.rend(), [&](int index) {
        return index < to && hides(*m_root.children()[size_t(index)], wanted);
    });
    if (hiding != children.rend())
        return *hiding;
    painter->fillRect(part, Qt::transparent);
    painter->setCompositionMode(QPainter::CompositionMode_SourceOver);
    painter->setTransform(m_toTile);
    for (const Operation& operation : m_root.drawing())
        paint(*painter, operation, wanted);
    return from;
}

// Whether it got to the end before it was late.
bool Tile::paintChildren(QImage& image, Layer::Repair& repair, int to, const IsLate& isLate) const
{
    if (repair.next == to)
        return true;
    const QRectF wanted = inTree(repair.part);
    std::unique_ptr<QPainter> painter; // most often nothing is left to paint
    for (const int index : m_root.childrenIn(wanted, repair.next)) {
        if (index >= to)
            break;
        if (!painter) {
            painter = painterOn(image, repair.part);
            painter->setTransform(m_toTile);
        }
        // `done` counts the pieces of one child, so it starts at 0 for another.
        if (index != repair.next)
            repair.done = 0;
        repair.next = index;
        // Counts repair.done up as it paints. If it is late, `next` and `done` together tell where
        // to go on.
        if (!paint(*painter, *m_root.children()[size_t(index)], wanted, repair.done, isLate))
            return false;
    }
    repair.next = to;
    repair.done = 0;
    return true;
}

} // namespace display
