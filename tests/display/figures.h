#pragma once

#include "display/node.h"

inline display::Operation block(QRectF box, QColor fill = Qt::red)
{
    QPainterPath path;
    path.addRect(box);
    return display::Figure{path, {}, fill};
}

inline display::NodePtr blockNode(const QString& name, QRectF box, QColor fill = Qt::red)
{
    const auto node = std::make_shared<display::Node>(name);
    node->draw(block(box, fill));
    return node;
}
