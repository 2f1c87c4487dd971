/*
 * Draws a two-headed arrow as a display node and sets it as the item's cursor. draw() runs again
 * when the name or angle changes, when the item's scene changes and when the pixel ratio does, so
 * that the cursor image fits the screen.
 */
#include "frame/windowboxcursors.h"

#include "display/cursor.h"

#include <QCursor>
#include <QQuickWindow>

using namespace Qt::StringLiterals;

namespace {

const QColor grey(0x999999);

// One half; the other one lies opposite.
const std::array<QPolygonF, 4> heads{
    QPolygonF{{-7, 0}, {-7, -7}, {0, -7}}, QPolygonF{{-4, -5}, {0, -9}, {4, -5}},
    QPolygonF{{0, -7}, {7, -7}, {7, 0}}, QPolygonF{{-5, -4}, {-9, 0}, {-5, 4}}};

display::NodePtr arrow(size_t direction)
{
    const display::Line line{1, grey, Qt::FlatCap, Qt::MiterJoin};
    const QPolygonF& head = heads[direction];
    const auto node = std::make_shared<display::Node>();
    // head[1] is the tip in each of the four outlines, and the shaft joins it to its mirror point.
    QPainterPath shaft(head[1]);
    shaft.lineTo(-head[1]);
    node->draw(display::Figure{shaft, line});
    for (const int side : {1, -1}) {
        QPainterPath path;
        // A scale of -1 in both directions is a half turn, which places the second head opposite
        // the first.
        path.addPolygon(QTransform::fromScale(side, side).map(head));
        if (direction == 0)
            path.closeSubpath();
        node->draw(display::Figure{path, line, Qt::black});
    }
    return node;
}

} // namespace

WindowBoxCursors::WindowBoxCursors(QQuickItem* parent) : QQuickItem(parent)
{
    connect(this, &WindowBoxCursors::changed, this, &WindowBoxCursors::draw);
}

void WindowBoxCursors::itemChange(ItemChange change, const ItemChangeData& value)
{
    if (change == ItemSceneChange || change == ItemDevicePixelRatioHasChanged)
        draw();
    QQuickItem::itemChange(change, value);
}

void WindowBoxCursors::draw()
{
    // Names that do not begin with "anchor" get 8, which is past the last arrow and so removes the
    // cursor.
    const auto number = m_cursorName.startsWith("anchor"_L1) ? m_cursorName.sliced(6).toUInt() : 8;
    if (number >= 8) {
        unsetCursor();
        return;
    }
    const auto node = arrow(number % heads.size());
    node->setRotation(m_rotationAngle);
    setCursor(display::toCursor(*node, window() ? window()->effectiveDevicePixelRatio() : 1));
}
