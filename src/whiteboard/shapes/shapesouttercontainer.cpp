#include "whiteboard/shapes/shapesouttercontainer.h"

ShapesOutterContainer::ShapesOutterContainer(std::shared_ptr<ShapeContext> context)
    : m_context(std::move(context))
{}

void ShapesOutterContainer::PrepareShape(const QString&, double, const QString& uniqueName,
                                         const SharedPoint&, const SharedPoint&, const QString&, double,
                                         double, double, double, double, const QString&)
{
    setName(uniqueName);
}

void ShapesOutterContainer::showAnchors() { shapeInFocus = true; }
void ShapesOutterContainer::hideAnchors() { shapeInFocus = false; }
void ShapesOutterContainer::UpdateShapeInfo() { raise(ShapeUpdate{{*this}}); }
void ShapesOutterContainer::localUpdateShapeInfo() { raise(ClusterDrag{{*this}}); }
