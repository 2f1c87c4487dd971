#include "drawing/pictures.h"

#include "skins/ipadembededicon.h"

namespace drawing {

namespace {

// Painting leaves out pixels of a picture that is much too large, which makes it look rough. Twice the size
// of the box leaves enough for dense screens and for a closer look. There are few sizes, and each is made
// once: a board may hold thousands of stamps, all of other sizes.
QImage sized(const QString& name, const QSize& enough)
{
    const QImage image = IPadEmbededIcon::image(name);
    const auto shorter = [](int length, int least) {
        while (length * 3 / 4 >= least)
            length = length * 3 / 4;
        return length;
    };
    const QSize size = enough.isEmpty() ? image.size()
                                        : QSize(shorter(image.width(), enough.width()),
                                                shorter(image.height(), enough.height()));
    if (size == image.size())
        return image;
    static std::map<std::tuple<QString, int, int>, QImage> made;
    QImage& small = made[{name, size.width(), size.height()}];
    if (small.isNull())
        small = image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return small;
}

} // namespace

display::Picture stretched(const QImage& image, const QRectF& box)
{
    return {image, box.normalized(), box.width() < 0, box.height() < 0};
}

Operations stamp(const QString& name, const QRectF& box)
{
    const QImage image = sized(IPadEmbededIcon::smileyFor(name), (box.normalized().size() * 2).toSize());
    if (image.isNull())
        return {};
    return {stretched(image, box)};
}

display::Figure placeholder(const QRectF& box)
{
    QPainterPath edge;
    edge.addRect(box);
    return {edge, display::Line{1, Qt::black, Qt::FlatCap, Qt::MiterJoin}, display::colour(0xFFFFFF, 0)};
}

} // namespace drawing
