#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

class WorkSpace;

// Turns what the user does to shapes into records for everybody and into steps that he can take back.
class ShapeEdits
{
public:
    explicit ShapeEdits(WorkSpace& canvas) : m_canvas(canvas) {}

    void shapeUpdateHandler(ShapesOutterContainer& shape); // it was moved, or wants to go
    void clusterDragHandler(ShapesOutterContainer& shape); // the other selected shapes follow it
    void removeShape();                                    // what is selected
    void deleteFromBoard(const ShapeObjectInfo& info);     // on all boards; what is done here is not kept

    // A gesture that is given up leaves its shape where it was.
    void restoreState();

private:
    void moveShape(const ShapeObjectInfo& before, const ShapeObjectInfo& after);
    void moveCluster(ShapesOutterContainer& pressed);
    void moveGroup(const ShapePtr& group);
    void publishGroup(const ShapeObjectInfo& group, const std::vector<ShapeObjectInfo>& members);
    void removeAll(const std::vector<ShapePtr>& shapes);
    ShapeObjectInfo publishMove(ShapeObjectInfo info, const std::vector<ShapeObjectInfo>& members = {});

    WorkSpace& m_canvas;
};
