#include "drawing/pictures.h"

#include "skins/ipadembededicon.h"

namespace drawing {

display::Picture stretched(const QImage& image, const QRectF& box)
{
    return {image, box.normalized(), box.width() < 0, box.height() < 0};
}

Operations stamp(const QString& name, const QRectF& box)
{
    QImage image = IPadEmbededIcon::image(IPadEmbededIcon::smileyFor(name));
    if (image.isNull())
        return {};
    // Painting leaves out pixels of a picture that is much too large, which makes it look rough. Twice the
    // size of the box leaves enough for dense screens and for a closer look.
    const QSize enough = (box.normalized().size() * 2).toSize();
    if (image.width() > enough.width() && image.height() > enough.height() && !enough.isEmpty())
        image = image.scaled(enough, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return {stretched(image, box)};
}

display::Figure placeholder(const QRectF& box)
{
    QPainterPath edge;
    edge.addRect(box);
    return {edge, display::Line{1, Qt::black, Qt::FlatCap, Qt::MiterJoin}, display::colour(0xFFFFFF, 0)};
}

} // namespace drawing
