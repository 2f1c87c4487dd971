/*
 * Turns the two stored points of a text box into a usable size and position before the base class
 * defines its anchors.
 */
#include "whiteboard/shapes/texttool.h"

#include "drawing/ratios.h"

void TextTool::DefineAnchorPoints()
{
    ShapeObjectInfo& info = *shapeInfo;
    if (info.endPoint->y() == 0)
        info.endPoint->setY(10);
    const QSizeF size(info.endPoint->x() - info.startPoint->x(), info.endPoint->y() - info.startPoint->y());
    // A width or height of 1 or less is replaced on its own: points (5, 5) and (5, 45) give 100 by
    // 40.
    placeBox({size.width() > 1 ? size.width() : 100, size.height() > 1 ? size.height() : 25});
    textToolXmlData = ratios::field(info.shapeRatios, 4).toString();
    ShapesOutterContainer::DefineAnchorPoints();
}

void TextTool::placeBox(QSizeF size)
{
    shapeWidth = size.width();
    shapeHeight = size.height();
    // home() is computed from the size, so the size is set first.
    setPosition(home());
    if (const display::NodePtr old = child(QStringLiteral("outerBorder"))) {
        remove(*old);
        frame()->setVisible(old->isVisible());
    }
}
