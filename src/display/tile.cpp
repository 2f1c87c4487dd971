#include "display/tile.h"

#include "display/painting.h"

#include <QPainter>
#include <algorithm>

namespace display {

namespace {

constexpr QRect whole(0, 0, Tile::size, Tile::size);

std::unique_ptr<QPainter> painterOn(QImage& image, const QRect& part)
{
    auto painter = std::make_unique<QPainter>(&image);
    painter->setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter->setClipRect(part);
    return painter;
}

} // namespace

void Tile::childInserted(int index)
{
    m_settledCount += index < m_settledCount;
    for (Layer* layer : {&m_settled, &m_shown}) {
        if (layer->repair)
            layer->repair->next += index < layer->repair->next;
    }
}

void Tile::childRemoved(int index)
{
    m_settledCount -= index < m_settledCount;
    for (Layer* layer : {&m_settled, &m_shown}) {
        if (layer->repair)
            layer->repair->next -= index < layer->repair->next;
    }
}

void Tile::spoil(const QRectF& pixels, int index)
{
    const QRect part = (pixels & QRectF(whole)).toAlignedRect();
    if (part.isEmpty())
        return;
    m_shown.stale |= part;
    if (index < m_settledCount)
        m_settled.stale |= part;
}

bool Tile::takeNews()
{
    const bool isNew = !m_settled.repair && !m_shown.repair && std::exchange(m_hasNews, false);
    m_hasShown |= isNew;
    return isNew;
}

bool Tile::refresh(int settledCount, const IsLate& isLate)
{
    // What has been on top for a while becomes part of the settled picture, by painting it onto that.
    if (!repair(m_settled, nullptr, 0, m_settledCount, isLate) ||
        !paintChildren(m_settled.image, whole, m_settledCount, settledCount, isLate))
        return false;
    if (m_shown.stale.isEmpty() && !m_shown.repair)
        return true;
    if (m_root.childrenIn(inTree(whole), settledCount).empty()) {
        m_shown = {{}, {}, {}};
        m_hasNews = true;
        return true;
    }
    if (m_shown.image.isNull())
        m_shown.stale = whole;
    return repair(m_shown, &m_settled, settledCount, m_root.childCount(), isLate);
}

bool Tile::repair(Layer& layer, const Layer* beneath, int from, int to, const IsLate& isLate)
{
    if (layer.image.isNull())
        layer.image = QImage(whole.size(), QImage::Format_ARGB32_Premultiplied);
    while (layer.repair || !layer.stale.isEmpty()) {
        const bool wasBegun = layer.repair.has_value();
        if (!wasBegun) {
            const QRect part = *layer.stale.begin();
            layer.stale -= part;
            layer.repair = {part, begin(part, layer.image, beneath, from, to)};
        }
        if (!paintChildren(layer.image, layer.repair->part, layer.repair->next, to, isLate))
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
    painter->setCompositionMode(QPainter::CompositionMode_Source);
    if (beneath) {
        painter->drawImage(part.topLeft(), beneath->image, part);
        return from;
    }
    const QRectF wanted = inTree(QRectF(part).adjusted(-1, -1, 1, 1));
    const std::vector<int> children = m_root.childrenIn(wanted, from);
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
bool Tile::paintChildren(QImage& image, const QRect& part, int& next, int to, const IsLate& isLate) const
{
    if (next == to)
        return true;
    const QRectF wanted = inTree(part);
    std::unique_ptr<QPainter> painter; // most often nothing is left to paint
    for (const int index : m_root.childrenIn(wanted, next)) {
        if (index >= to)
            break;
        if (!painter) {
            painter = painterOn(image, part);
            painter->setTransform(m_toTile);
        }
        paint(*painter, *m_root.children()[size_t(index)], wanted);
        next = index + 1;
        if (isLate())
            return false;
    }
    next = to;
    return true;
}

} // namespace display
