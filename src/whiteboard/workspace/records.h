#pragma once

#include "drawing/shaperecord.h"

#include <QPointF>
#include <vector>

class AutoScroll;
class BoardShapes;
class Canvas;
class Grid;
class RecordSender;
class RemotePointers;
class Selection;
class ShapesOutterContainer;
class SlideChanges;
struct ShapeObjectInfo;

// A stroke comes, or comes back, as one that is finished: older clients don't show it for anything else.
QString actionThatBrings(const QString& type);

// Shows records on the canvas, each by its type, and brings this user's own to the others.
class Records
{
public:
    struct Uses
    {
        BoardShapes& shapes;
        RecordSender& sender;
        Selection& selection;
        RemotePointers& pointers;
        Grid& grid;
        AutoScroll& autoScroll;
        SlideChanges& slides;
    };
    Records(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses) {}

    // Sends a record to the others and shows it here, where it comes back as an echo.
    void publish(ShapeRecord record, const QString& action);
    void publishGroup(const ShapeObjectInfo& group, const std::vector<ShapeObjectInfo>& members,
                      const QString& action);
    void move(const ShapesOutterContainer& shape, QPointF distance); // on all boards, with its members
    // From all boards, with its members. What brings them back is added to the others.
    void remove(const std::shared_ptr<ShapesOutterContainer>& shape, std::vector<ShapeObjectInfo>& removed);

    void RecognizeShape(StoredRecord record); // shows it
    // Puts the corners of a shape where they belong on a slide of this size.
    void placeOnSlide(ShapeRecord& record) const;

private:
    void deleteFromBoard(const ShapeObjectInfo& info);
    void bringIntoView(const ShapeRecord& record);

    Canvas& m_canvas;
    Uses m_uses;
};
