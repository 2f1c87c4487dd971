#pragma once

#include "display/input.h"
#include "whiteboard/shapes/shapecontext.h"
#include "whiteboard/shapes/shapeevents.h"
#include "whiteboard/shapes/shapeobjectinfo.h"

#include <array>

// Base of everything that lies on a whiteboard. A shape draws itself once, from the record that it is
// prepared from; a changed record makes a new shape. The user can select, move and delete it. Its node stands
// at the centre of its box, and sizes are signed: a box that runs to the left or upwards mirrors its figure.
class ShapesOutterContainer : public display::Node
{
public:
    explicit ShapesOutterContainer(std::shared_ptr<ShapeContext> context);

    // Called once, after the shape has got its place in the canvas or in its group.
    virtual void PrepareShape(const QString& parentId, double currentIndex, const QString& uniqueName,
                              const SharedPoint& startPoint, const SharedPoint& endPoint,
                              const QString& ratios, double rotation = 0, double lineSize = 1,
                              double lineColor = 0, double fillColor = 0xFFFFFF, double alpha = 1,
                              const QString& groupName = QStringLiteral("noGroup"));

    // Selection, as the canvas sets it. A group passes hiding on to its members.
    virtual void showAnchors();
    virtual void hideAnchors();
    bool RemoveShape() const { return removeShape; } // armed by the delete tool: the canvas takes it away

    void UpdateShapeInfo();      // writes the present box into the record and tells the canvas
    void localUpdateShapeInfo(); // one step of dragging several shapes

    std::shared_ptr<ShapeObjectInfo> shapeInfo = std::make_shared<ShapeObjectInfo>();
    std::shared_ptr<ShapeObjectInfo> oldInfo; // as prepared; none before
    double shapeWidth = ShapeObjectInfo::unset;
    double shapeHeight = ShapeObjectInfo::unset;
    double relShapeX = ShapeObjectInfo::unset; // half of them
    double relShapeY = ShapeObjectInfo::unset;
    QPointF centerPoint;
    std::array<QPointF, 10> arrAnchors;     // 0, 2, 4 and 6 are the corners of the box, from its start
    double ratioX = ShapeObjectInfo::unset; // the proportions of the record
    double ratioY = ShapeObjectInfo::unset;
    double ratioDerivedX = ShapeObjectInfo::unset; // the point in the box that follows from them
    double ratioDerivedY = ShapeObjectInfo::unset;
    std::optional<QPointF> changeInXY; // how far the start corner has moved
    bool shapeInFocus = false;

protected:
    bool removeShape = false;
    std::shared_ptr<ShapeContext> m_context;
};

using ShapePtr = std::shared_ptr<ShapesOutterContainer>;

// A shape of the record's type, not yet prepared; nothing for a type that has no shape.
ShapePtr createShape(const QString& type, const std::shared_ptr<ShapeContext>& context);
