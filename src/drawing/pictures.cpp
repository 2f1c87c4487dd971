#include "drawing/pictures.h"

#include "skins/ipadembededicon.h"

namespace drawing {

display::Picture stretched(const QImage& image, const QRectF& box)
{
    const QRectF area = box.normalized();
    // Painting leaves out pixels of a picture that is much too large, which makes it look rough. Twice the
    // size of the box leaves enough for dense screens and for a closer look.
    const QSize enough = (area.size() * 2).toSize();
    const bool isTooLarge =
        image.width() > enough.width() && image.height() > enough.height() && !enough.isEmpty();
    return {isTooLarge ? image.scaled(enough, Qt::IgnoreAspectRatio, Qt::SmoothTransformation) : image, area,
            box.width() < 0, box.height() < 0};
}

Operations stamp(const QString& name, const QRectF& box)
{
    const QImage image = IPadEmbededIcon::image(IPadEmbededIcon::smileyFor(name));
    return image.isNull() ? Operations() : Operations{stretched(image, box)};
}

display::Figure placeholder(const QRectF& box)
{
    QPainterPath edge;
    edge.addRect(box);
    return {edge, display::Line{1, Qt::black, Qt::FlatCap, Qt::MiterJoin}, display::colour(0xFFFFFF, 0)};
}

} // namespace drawing
