#include "whiteboard/shapes/shapesouttercontainer.h"

ShapePtr createShape(const QString&, const std::shared_ptr<ShapeContext>& context)
{
    return std::make_shared<ShapesOutterContainer>(context);
}
