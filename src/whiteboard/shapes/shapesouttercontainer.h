#pragma once

#include "display/input.h"
#include "drawing/figures.h"
#include "whiteboard/shapes/shapecontext.h"
#include "whiteboard/shapes/shapeevents.h"
#include "whiteboard/shapes/shapeobjectinfo.h"

// Base of everything that lies on a whiteboard. A shape draws itself once, from the record that it is
// prepared from; a changed record makes a new shape. The user can select, move and delete it. Its node stands
// at the centre of its box, and sizes are signed: a box that runs to the left or upwards mirrors its figure.
class ShapesOutterContainer : public display::Node
{
public:
    explicit ShapesOutterContainer(std::shared_ptr<ShapeContext> context);

    // Called once, after the shape has got its place in the canvas or in its group.
    void PrepareShape(const QString& parentId, double currentIndex, const QString& uniqueName,
                      const SharedPoint& startPoint, const SharedPoint& endPoint, const QString& ratios,
                      double rotation = 0, double lineSize = 1, double lineColor = 0,
                      double fillColor = 0xFFFFFF, double alpha = 1,
                      const QString& groupName = QStringLiteral("noGroup"));

    // Called before, when this shape takes the place of one: what the user is doing there goes on here.
    virtual void takeOver(ShapesOutterContainer& /*old*/) {}
    // This shape has the caret, or holds a text that is still to be told.
    virtual bool isWritten() const { return false; }

    // Selection, as the canvas sets it. A group passes hiding on to its members.
    virtual void showAnchors();
    virtual void hideAnchors();
    bool showsSelection() const { return rules().canMove; }
    bool RemoveShape() const { return removeShape; } // armed by the delete tool: the canvas takes it away

    void UpdateShapeInfo();      // writes the present box into the record and tells the canvas
    void localUpdateShapeInfo(); // one step of dragging several shapes
    void giveUpDrag();           // the shape goes back, and the finger has it no more
    // By its record.
    virtual QPointF home() const { return (*shapeInfo->startPoint + *shapeInfo->endPoint) / 2; }

    std::shared_ptr<ShapeObjectInfo> shapeInfo = std::make_shared<ShapeObjectInfo>();
    std::shared_ptr<ShapeObjectInfo> oldInfo; // as prepared, or as it was written since; none before
    double shapeWidth = ShapeObjectInfo::unset;
    double shapeHeight = ShapeObjectInfo::unset;
    std::optional<QPointF> changeInXY; // how far the start corner has moved
    bool shapeInFocus = false;

protected:
    // Where kinds of shapes differ in how they fill their record.
    struct Rules
    {
        bool opaque = false;    // no fill colour does not make the record's opacity 0
        bool needsSize = false; // a box without width or height becomes 1 px wide or high
        bool hasFrame = true;   // when it is selected
        bool canMove = true;    // under the user's finger
        bool isMovie = false;   // selected as soon as the pointer comes over it
        bool takesText = false; // the pointer over it does not offer to move it
    };
    virtual Rules rules() const { return {}; }
    virtual QString type() const { return shapeInfo->shapeType; } // of the record; its ratios are there
    virtual void DefineAnchorPoints();
    virtual void DrawShape() = 0;
    virtual QPointF startCorner() const { return position() + inBox(0, 0); } // in the parent's coordinates
    virtual void prepared(double /*alpha, as handed in*/) {}                 // oldInfo is there

    // In the shape's own coordinates, from the start corner to the end corner.
    QRectF box() const { return {-shapeWidth / 2, -shapeHeight / 2, shapeWidth, shapeHeight}; }
    QPointF inBox(double across, double down) const { return drawing::inBox(box(), across, down); }
    drawing::Look look() const; // of figures, as the record tells
    void drawAll(const drawing::Operations& operations);

    // Of a text that grows, or is left: who empties it later and takes that back finds these words.
    void keepWords() { *oldInfo = shapeInfo->copy(); }
    display::NodePtr frame(); // made when it is first asked for
    void ignorePresses();
    void showMoveCursor();
    bool hasMoved() const; // farther than a finger slips in a tap
    const std::shared_ptr<ShapeContext>& context() const { return m_context; }
    std::shared_ptr<ShapesOutterContainer> group() const; // that holds this shape, if any

    double ratioX = ShapeObjectInfo::unset; // the proportions of a figure that has some
    double ratioY = ShapeObjectInfo::unset;
    bool removeShape = false;

private:
    void mouseDownShape(const display::PointerPressed& event);
    void mouseUpShape();
    void takeUp(display::PointerDispatcher& pointer);
    void putDown();
    void rollOver();
    void rollOut();
    void disarm();
    bool comesUpSelected() const;
    void writeCorners();

    std::shared_ptr<ShapeContext> m_context;
    QPointF m_clusterStart;
    bool m_pressed = false; // the last press was accepted
    bool m_draggedGroup = false;
    bool m_reportsDrag = false;
    bool m_clusterStarted = false;
    Timer m_releasing;
    Timer m_blurring;
    Lifetime m_life;
};

using ShapePtr = std::shared_ptr<ShapesOutterContainer>;

// A shape of that type, not yet prepared; nothing for a type that has no shape.
ShapePtr createShape(const QString& type, const std::shared_ptr<ShapeContext>& context);
