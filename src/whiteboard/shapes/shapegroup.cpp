#include "whiteboard/shapes/shapegroup.h"

void ShapeGroup::DefineAnchorPoints()
{
    // The places of members are told among all children of a group, and every client's groups begin with
    // these eleven: without them members would lie in another order than on the others' boards.
    frame();
    for (int i = 0; i < 10; ++i)
        add(std::make_shared<display::Node>(QString::number(i)));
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
