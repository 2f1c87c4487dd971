#include "display/painting.h"

#include <QPainter>
#include <algorithm>
#include <cmath>

namespace display {

namespace {

void paintContents(QPainter& painter, const Node& node, const QRectF& part)
{
    for (const Operation& operation : node.drawing())
        paint(painter, operation, part);
    for (const int index : node.childrenIn(part))
        paint(painter, *node.children()[size_t(index)], part);
}

QImage blurred(const QImage& image, double radius)
{
    const auto mode = Qt::SmoothTransformation;
    const QSize small = (image.size() / std::max(radius, 1.0)).expandedTo({1, 1});
    return image.scaled(small, Qt::IgnoreAspectRatio, mode).scaled(image.size(), Qt::IgnoreAspectRatio, mode);
}

// Everything that the node holds fades or blurs as one picture, not each part of it for itself.
void paintAsOne(QPainter& painter, const Node& node, const QRectF& part)
{
    const QTransform toPixels = painter.combinedTransform();
    const QRectF wanted = node.blur() > 0 ? node.bounds() : node.bounds() & part;
    const QRect pixels = toPixels.mapRect(wanted).toAlignedRect().adjusted(-1, -1, 1, 1);
    if (pixels.width() > 8192 || pixels.height() > 8192)
        return;
    QImage image(pixels.size(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter inner(&image);
    inner.setRenderHints(painter.renderHints());
    inner.setTransform(toPixels * QTransform::fromTranslate(-pixels.x(), -pixels.y()));
    paintContents(inner, node, wanted);
    inner.end();
    painter.resetTransform();
    painter.setOpacity(node.opacity());
    const double blur = node.blur() * std::sqrt(std::abs(toPixels.determinant()));
    painter.drawImage(pixels.topLeft(), blur > 0 ? blurred(image, blur) : image);
}

} // namespace

void paint(QPainter& painter, const Node& node, const QRectF& part)
{
    if (!node.isVisible() || node.opacity() <= 0 || !node.extent().intersects(part))
        return;
    const QTransform place = node.transform();
    const QRectF inside = place.inverted().mapRect(part);
    painter.save();
    painter.setTransform(place, true);
    if (node.opacity() < 1 || node.blur() > 0)
        paintAsOne(painter, node, inside);
    else
        paintContents(painter, node, inside);
    painter.restore();
}

QImage toImage(const Node& node, double scale, QPoint* origin)
{
    const QRectF area = node.extent().translated(-node.position());
    const QRect pixels = QRectF(area.topLeft() * scale, area.size() * scale).toAlignedRect();
    QImage image(pixels.size(), QImage::Format_ARGB32_Premultiplied);
    if (image.isNull())
        return image; // nothing to show, or more than any picture holds
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.translate(-pixels.topLeft());
    painter.scale(scale, scale);
    painter.translate(-node.position());
    paint(painter, node, node.extent());
    if (origin)
        *origin = -pixels.topLeft();
    return image;
}

} // namespace display
