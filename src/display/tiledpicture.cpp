#include "display/tiledpicture.h"

#include "display/painting.h"

#include <QPainter>
#include <algorithm>

namespace display {

namespace {

constexpr int mostUnsettled = 8;

// What of an area lies in a tile, in the tile's pixels.
QRect partOf(TiledPicture::Place place, const QRectF& pixels)
{
    const QRect tile = TiledPicture::area(place);
    return (pixels & QRectF(tile)).toAlignedRect().translated(-tile.topLeft());
}

std::unique_ptr<QPainter> painterOn(QImage& image, const QRect& part)
{
    auto painter = std::make_unique<QPainter>(&image);
    painter->setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter->setClipRect(part);
    return painter;
}

} // namespace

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
    m_tiles.clear();
    m_settledCount = calmFrom(0);
    m_changed();
}

int TiledPicture::calmFrom(int index) const
{
    const auto& children = m_root->children();
    const auto isRestless = [](const NodePtr& child) { return child->isRestless; };
    return int(std::find_if(children.begin() + index, children.end(), isRestless) - children.begin());
}

void TiledPicture::childInserted(int index, const QRectF& area)
{
    const bool settled = index < m_settledCount;
    m_settledCount += settled;
    spoil(area, settled);
}

void TiledPicture::childRemoved(int index, const QRectF& area)
{
    const bool settled = index < m_settledCount;
    m_settledCount -= settled;
    spoil(area, settled);
}

QTransform TiledPicture::toTile(Place place) const
{
    return m_root->transform() * QTransform::fromScale(m_scale, m_scale) *
           QTransform::fromTranslate(-place.first * tileSize, -place.second * tileSize);
}

void TiledPicture::spoil(const QRectF& area, bool settled)
{
    if (area.isEmpty())
        return;
    const QRectF pixels = toTile({0, 0}).mapRect(area).adjusted(-1, -1, 1, 1);
    for (auto& [place, tile] : m_tiles) {
        const QRect part = partOf(place, pixels);
        if (part.isEmpty())
            continue;
        tile.shownStale |= part;
        if (settled)
            tile.settledStale |= part;
    }
    m_changed();
}

void TiledPicture::paintChildren(QPainter& painter, Place place, const QRect& part, int from, int to) const
{
    const QTransform transform = toTile(place);
    const QRectF wanted = transform.inverted().mapRect(QRectF(part));
    painter.setTransform(transform);
    for (const int index : m_root->childrenIn(wanted, from)) {
        if (index < to)
            paint(painter, *m_root->children()[size_t(index)], wanted);
    }
}

// What has been on top for a while becomes part of the settled pictures, by painting it onto them. A stroke
// that still grows must stay above them: each of its points would have everything beneath it painted anew.
void TiledPicture::settleLower()
{
    const int from = m_settledCount;
    const int to = std::min(calmFrom(from), m_root->childCount() - mostUnsettled);
    if (to <= from)
        return;
    m_settledCount = to;
    QRectF touched;
    for (int i = from; i < to; ++i) {
        if (m_root->children()[size_t(i)]->isVisible())
            touched |= m_root->children()[size_t(i)]->extent();
    }
    const QRectF pixels = toTile({0, 0}).mapRect(touched);
    for (auto& [place, tile] : m_tiles) {
        const QRect part = partOf(place, pixels);
        if (!part.isEmpty() && !tile.settled.isNull())
            paintChildren(*painterOn(tile.settled, part), place, part, from, to);
    }
}

bool TiledPicture::refresh(Place place, Tile& tile)
{
    if (tile.settledStale.isEmpty() && tile.shownStale.isEmpty())
        return false;
    if (tile.settled.isNull())
        tile.settled = QImage(tileSize, tileSize, QImage::Format_ARGB32_Premultiplied);
    for (const QRect& part : std::exchange(tile.settledStale, {})) {
        const auto painter = painterOn(tile.settled, part);
        painter->setCompositionMode(QPainter::CompositionMode_Source);
        painter->fillRect(part, Qt::transparent);
        painter->setCompositionMode(QPainter::CompositionMode_SourceOver);
        painter->setTransform(toTile(place));
        for (const Operation& operation : m_root->drawing())
            paint(*painter, operation, toTile(place).inverted().mapRect(QRectF(part)));
        paintChildren(*painter, place, part, 0, m_settledCount);
    }

    const QRect whole(0, 0, tileSize, tileSize);
    if (m_root->childrenIn(toTile(place).inverted().mapRect(QRectF(whole)), m_settledCount).empty()) {
        tile.shown = {};
        tile.shownStale = {};
        return true;
    }
    if (tile.shown.isNull()) {
        tile.shown = QImage(tileSize, tileSize, QImage::Format_ARGB32_Premultiplied);
        tile.shownStale = whole;
    }
    for (const QRect& part : std::exchange(tile.shownStale, {})) {
        const auto painter = painterOn(tile.shown, part);
        painter->setCompositionMode(QPainter::CompositionMode_Source);
        painter->drawImage(part.topLeft(), tile.settled, part);
        painter->setCompositionMode(QPainter::CompositionMode_SourceOver);
        paintChildren(*painter, place, part, m_settledCount, m_root->childCount());
    }
    return true;
}

std::vector<TiledPicture::Place> TiledPicture::update(const QRect& pixels)
{
    const QRect near = pixels.adjusted(-pixels.width(), -pixels.height(), pixels.width(), pixels.height());
    std::erase_if(m_tiles, [&](const auto& tile) { return !near.intersects(area(tile.first)); });
    settleLower();

    std::vector<Place> changed;
    const auto column = [](int pixel) { return int(std::floor(double(pixel) / tileSize)); };
    for (int x = column(pixels.left()); x <= column(pixels.right()); ++x) {
        for (int y = column(pixels.top()); y <= column(pixels.bottom()); ++y) {
            if (refresh({x, y}, m_tiles[{x, y}]))
                changed.push_back({x, y});
        }
    }
    return changed;
}

std::vector<TiledPicture::Place> TiledPicture::places() const
{
    std::vector<Place> places;
    for (const auto& [place, tile] : m_tiles)
        places.push_back(place);
    return places;
}

const QImage& TiledPicture::tile(Place place) const
{
    const Tile& tile = m_tiles.at(place);
    return tile.shown.isNull() ? tile.settled : tile.shown;
}

} // namespace display
