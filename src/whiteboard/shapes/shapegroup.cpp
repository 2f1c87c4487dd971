#include "whiteboard/shapes/shapegroup.h"

void ShapeGroup::DefineAnchorPoints()
{
    frame(); // now: made while a member is held, it would push the members from their places
    ShapesOutterContainer::DefineAnchorPoints();
    childrenTakeInput = true;
    ignorePresses();
}

void ShapeGroup::prepared(double alpha)
{
    shapeInfo->groupName = QLatin1String("");
    oldInfo->groupName = QStringLiteral("noGroup");
    oldInfo->shapeRatios = QLatin1String("");
    oldInfo->shapeAlpha = alpha;
}

void ShapeGroup::hideAnchors()
{
    ShapesOutterContainer::hideAnchors();
    childrenTakeInput = true;
    for (const display::NodePtr& child : std::vector(children())) {
        if (const auto member = std::dynamic_pointer_cast<ShapesOutterContainer>(child))
            member->hideAnchors();
    }
}
