#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

#include <QHash>

// Shapes that move as one. They are the children of the group, in coordinates that begin at the centre of its
// box. The group itself shows nothing but its frame and takes no presses.
class ShapeGroup final : public ShapesOutterContainer
{
public:
    using ShapesOutterContainer::ShapesOutterContainer;
    void hideAnchors() override;

    QHash<QString, ShapeObjectInfo> dicShapeInfo; // each member's record, as the canvas built it in here

private:
    Rules rules() const override { return {.opaque = true}; }
    void DefineAnchorPoints() override;
    void DrawShape() override {}
    void prepared(double alpha) override;
};
