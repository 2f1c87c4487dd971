/*
 * Paints a tree of nodes, each in the coordinates of its parent. paint() places a node and then
 * uses its snapshot, a picture made for fading or blur, or its contents directly, which leads back
 * to paint() for the children. The version in steps goes through the tree in the same order and
 * counts the pieces, so that it can be left and gone on with. hides() tells what needs no painting
 * beneath a node, and toImage() paints one node for itself.
 */
#include "display/painting.h"

#include <QPainter>
#include <algorithm>
#include <cmath>

namespace display {

namespace {

// The node's own drawing lies beneath its children. The part is in the node's coordinates, not in
// those of its parent.
void paintContents(QPainter& painter, const Node& node, const QRectF& part)
{
    for (const Operation& operation : node.drawing())
        paint(painter, operation, part);
    for (const int index : node.childrenIn(part))
        paint(painter, *node.children()[size_t(index)], part);
}

// The node's contents as they lie in `pixels`, at least what lies in `part` of the node.
QImage pictureOf(const Node& node, const QRect& pixels, const QTransform& toPixels, const QRectF& part)
{
    QImage image(pixels.size(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.setClipRect(image.rect()); // cuts off nothing, but Qt paints thin lines a hundred times faster
    // The shift works after toPixels, so that the top left corner of `pixels` falls on 0,0 of the
    // image.
    painter.setTransform(toPixels * QTransform::fromTranslate(-pixels.x(), -pixels.y()));
    paintContents(painter, node, part);
    painter.end();
    return image;
}

// Shrinks the image by the radius and stretches it again, which smears each pixel over its
// neighbours. With a radius of 4, an image of 200x100 goes through 50x25. At least one pixel is
// left each way, because scaling to an empty size gives no image.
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
    const double reach = 3 * node.blur(); // what lies farther away doesn't show in this part
    const QRectF wanted = node.bounds() & part.adjusted(-reach, -reach, reach, reach);
    const QRect pixels = toPixels.mapRect(wanted).toAlignedRect().adjusted(-1, -1, 1, 1);
    if (pixels.width() > 8192 || pixels.height() > 8192)
        return;
    const QImage image = pictureOf(node, pixels, toPixels, wanted);
    // The image is in device pixels already, so the transform must not work on it twice. paint()
    // restores the transform and the opacity afterwards.
    painter.resetTransform();
    painter.setOpacity(node.opacity());
    // The blur is given in units of the node. The determinant says how areas grow and its root how
    // lengths do: at scale 3 it is 9, and a blur of 2 becomes 6 pixels.
    const double blur = node.blur() * std::sqrt(std::abs(toPixels.determinant()));
    painter.drawImage(pixels.topLeft(), blur > 0 ? blurred(image, blur) : image);
}

// False for a node that rests, and for one that is too large for a picture.
bool paintSnapshot(QPainter& painter, const Node& node)
{
    if (!node.snapshot() || node.blur() > 0)
        return false;
    constexpr double mostPixels = 3200 * 3200;
    const QTransform now = painter.combinedTransform();
    const QSizeF size = now.mapRect(node.bounds()).size();
    if (size.width() * size.height() > mostPixels)
        return false;

    Node::Snapshot& snapshot = *node.snapshot();
    auto& then = snapshot.toPixels;
    if (!then || now.m11() != then->m11() || now.m12() != then->m12() || now.m22() != then->m22()) {
        // Only the fraction of the shift goes into the image; whole pixels are added when it is
        // drawn, so a node that moves can keep it. Made at 10.75, it holds 0.75. At 12.5 the
        // difference of 11.75 is rounded and it is drawn 12 pixels on.
        then = QTransform(now.m11(), now.m12(), now.m21(), now.m22(), now.dx() - std::floor(now.dx()),
                          now.dy() - std::floor(now.dy()));
        snapshot.image = {};
    }
    if (snapshot.image.isNull()) {
        const QRect pixels = then->mapRect(node.bounds()).toAlignedRect().adjusted(-1, -1, 1, 1);
        snapshot.corner = pixels.topLeft();
        snapshot.image = pictureOf(node, pixels, *then, node.bounds());
    }
    // By whole pixels, so that the picture stays sharp.
    const QPoint way(int(std::floor(now.dx() - then->dx() + 0.5)),
                     int(std::floor(now.dy() - then->dy() + 0.5)));
    painter.resetTransform();
    // The image holds the contents at full strength, so a change of the node's opacity needs no
    // new one.
    painter.setOpacity(node.opacity());
    painter.drawImage(snapshot.corner + way, snapshot.image);
    return true;
}

// Counts pieces in the order of painting. `passed` starts at 0 in each run, while `done` belongs
// to the caller and outlives it. With 3 done, three pieces are passed over and the fourth is
// painted.
struct Steps
{
    int& done;
    const IsLate& isLate;
    int passed = 0;

    template <class Paint>
    bool take(const Paint& paint)
    {
        if (passed++ < done)
            return true;
        // Lateness is asked for after painting, so a run that has pieces left gets at least one
        // further. If it is late at the very last piece, the answer is still false; the next run
        // passes over them all and says true.
        paint();
        ++done;
        return !isLate();
    }
};

bool paintInSteps(QPainter& painter, const Node& node, const QRectF& part, Steps& steps)
{
    // What becomes one picture can't be left in the middle, so it is a single step however much it
    // holds.
    const bool isOnePicture = node.opacity() < 1 || node.blur() > 0 || node.snapshot();
    if (isOnePicture || node.children().empty())
        return steps.take([&] { paint(painter, node, part); });
    if (!node.isVisible())
        return true;
    const QTransform place = node.transform();
    const QRectF inside = place.inverted().mapRect(part);
    painter.save();
    painter.setTransform(place, true);
    // This counts as a step even if the node draws nothing itself.
    bool isInTime = steps.take([&] {
        for (const Operation& operation : node.drawing())
            paint(painter, operation, inside);
    });
    const std::vector<int> children = node.childrenIn(inside);
    // Being late ends the loop instead of returning, because the painter has to be restored in
    // either case.
    for (size_t i = 0; isInTime && i < children.size(); ++i)
        isInTime = paintInSteps(painter, *node.children()[size_t(children[i])], inside, steps);
    painter.restore();
    return isInTime;
}

} // namespace

bool paint(QPainter& painter, const Node& node, const QRectF& part, int& done, const IsLate& isLate)
{
    Steps steps{done, isLate};
    return paintInSteps(painter, node, part, steps);
}

void paint(QPainter& painter, const Node& node, const QRectF& part)
{
    if (!node.isVisible() || node.opacity() <= 0 || !node.extent().intersects(part))
        return;
    const QTransform place = node.transform();
    const QRectF inside = place.inverted().mapRect(part);
    painter.save();
    painter.setTransform(place, true);
    if (!paintSnapshot(painter, node)) {
        if (node.opacity() < 1 || node.blur() > 0)
            paintAsOne(painter, node, inside);
        else
            paintContents(painter, node, inside);
    }
    painter.restore();
}

// A single operation or child has to cover the whole area; two halves don't count. For a turned
// node the area becomes the larger box around it, which makes a yes harder to get but not wrong.
bool hides(const Node& node, const QRectF& area)
{
    if (!node.isVisible() || node.opacity() < 1 || node.blur() > 0 || !node.extent().contains(area))
        return false;
    const QRectF inside = node.transform().inverted().mapRect(area);
    const auto& [drawing, children] = std::tie(node.drawing(), node.children());
    return std::any_of(drawing.begin(), drawing.end(),
                       [&](const Operation& operation) { return hides(operation, inside); }) ||
           std::any_of(children.begin(), children.end(),
                       [&](const NodePtr& child) { return hides(*child, inside); });
}

QImage toImage(const Node& node, double scale, QPoint* origin)
{
    const QRectF area = node.extent().translated(-node.position());
    // Grows outwards to whole pixels. An area that starts at -1.5 starts at -3.75 with a scale of
    // 2.5, so the image starts at -4 and the origin lies at 4.
    const QRect pixels = QRectF(area.topLeft() * scale, area.size() * scale).toAlignedRect();
    QImage image(pixels.size(), QImage::Format_ARGB32_Premultiplied);
    if (image.isNull())
        return image; // nothing to show, or more than any picture holds
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    // Read from the last call to the first: away from the node's position, then to scale, then
    // into the image.
    painter.translate(-pixels.topLeft());
    painter.scale(scale, scale);
    painter.translate(-node.position());
    paint(painter, node, node.extent());
    if (origin)
        *origin = -pixels.topLeft();
    return image;
}

} // namespace display
