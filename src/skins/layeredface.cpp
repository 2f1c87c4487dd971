/*
 * Paints the layers that SkinFace::of gives for the current skin, state and chrome colour, the
 * lowest first. For each layer paint() works out a rectangle, a radius and a vertical gradient,
 * and box() makes the path to fill or stroke. A changed property only schedules a repaint, and the
 * face is looked up anew in each paint.
 */
#include "skins/layeredface.h"

#include "skins/skinface.h"

#include <QPainter>
#include <QPainterPath>

// Each side rounds both of its corners, or none.
static QPainterPath box(const QRectF& rect, double left, double right)
{
    QPainterPath path;
    // Goes clockwise; arcTo draws the line to the start of its arc by itself. At a top right
    // corner (100, 0) with radius 4 the centre is (96, 4) and the arc runs from (96, 0) to (100,
    // 4).
    const auto corner = [&path](const QPointF& at, double radius, const QPointF& inwards, int angle) {
        const QPointF centre = at + radius * inwards, reach(radius, radius);
        if (radius > 0)
            path.arcTo(QRectF(centre - reach, centre + reach), angle, -90);
        else
            path.lineTo(at);
    };
    path.moveTo(rect.center().x(), rect.top());
    corner(rect.topRight(), right, {-1, 1}, 90);
    corner(rect.bottomRight(), right, {-1, -1}, 0);
    corner(rect.bottomLeft(), left, {1, -1}, 270);
    corner(rect.topLeft(), left, {1, 1}, 180);
    path.closeSubpath();
    return path;
}

LayeredFace::LayeredFace(QQuickItem* parent) : QQuickPaintedItem(parent), m_chrome(SkinFace::plainChrome)
{
    setAntialiasing(true);
    connect(this, &LayeredFace::changed, this, [this] { update(); });
}

void LayeredFace::paint(QPainter* painter)
{
    const SkinFace face = SkinFace::of(m_skin, SkinTable::State(m_state), m_chrome);
    // Only a face that is rounded on a single side changes when it is mirrored.
    const Qt::Edges round = !m_isMirrored || face.round == (Qt::LeftEdge | Qt::RightEdge) ? face.round
                            : face.round & Qt::LeftEdge                                   ? Qt::RightEdge
                            : face.round & Qt::RightEdge                                  ? Qt::LeftEdge
                                                                                          : Qt::Edges();
    for (const FaceLayer& layer : face.layers) {
        const double inset = layer.inset + layer.outline / 2; // an outline lies inside its box
        const QRectF rect = boundingRect().adjusted(inset, inset, -inset, -inset);
        QLinearGradient paint(rect.topLeft(), rect.bottomLeft());
        paint.setStops(layer.paint);
        // The radius shrinks with the inset so that the corners of the layers share a centre: with
        // radius 2, a border with inset 1 and outline 1 gets inset 1.5 and radius 0.5.
        const double radius = std::clamp(m_radius - inset, 0.0, std::min(rect.width(), rect.height()) / 2);
        const QPainterPath path =
            box(rect, round & Qt::LeftEdge ? radius : 0, round & Qt::RightEdge ? radius : 0);
        if (layer.outline > 0)
            painter->strokePath(path, QPen(QBrush(paint), layer.outline));
        else
            painter->fillPath(path, paint);
    }
}
