#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

class AutoScroll;
class BoardShapes;
class Canvas;
class History;
class RecordSender;
class Records;
class Selection;

// Turns what the user does to shapes into records for everybody and into steps that he can take back.
class ShapeEdits
{
public:
    struct Uses
    {
        BoardShapes& shapes;
        RecordSender& sender;
        Records& records;
        Selection& selection;
        History& history;
        AutoScroll& autoScroll;
    };
    ShapeEdits(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses) {}

    void shapeUpdateHandler(ShapesOutterContainer& shape); // it was moved, or wants to go
    void clusterDragHandler(ShapesOutterContainer& shape); // the other selected shapes follow it
    void removeShape();                                    // what is selected
    void remove(const std::vector<ShapePtr>& shapes);      // these, selected or not
    void remove(const ShapesOutterContainer& shape);       // with its group

    // A film in the old players' own format. Nobody plays it here; a frame with its name stands for it.
    void renderImage(const QString& address);

    // A gesture that is given up leaves its shape where it was.
    void restoreState();

private:
    void drop(ShapesOutterContainer& pressed);
    void moveGroup(const ShapesOutterContainer& group, QPointF distance);

    Canvas& m_canvas;
    Uses m_uses;
};
