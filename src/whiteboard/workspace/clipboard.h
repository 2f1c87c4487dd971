#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

#include <vector>

class AutoScroll;
class BoardShapes;
class Canvas;
class History;
class Records;
class Selection;
class ShapeEdits;

// What the user copied or cut, to be pasted on any tab of the class. Every paste goes a little further: it
// copies the copies that the one before has made.
class Clipboard
{
public:
    struct Uses
    {
        BoardShapes& shapes;
        Records& records;
        Selection& selection;
        ShapeEdits& edits;
        History& history;
        AutoScroll& autoScroll;
    };
    Clipboard(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses) {}

    void copyShape();
    void cutShape();
    void pasteShape();

private:
    struct Copied
    {
        ShapeObjectInfo shape;
        std::vector<ShapeObjectInfo> members; // of a group
    };
    static Copied recordsOf(const ShapesOutterContainer& shape);
    QRectF box() const;       // around all of them
    QPointF distance() const; // from what was copied to its copy
    Copied pasted(Copied copied, const QString& name, QPointF distance) const;
    bool bringsBackWhatWasCut() const;

    Canvas& m_canvas;
    Uses m_uses;
    std::vector<Copied> m_copied; // from the bottom to the top
    bool m_isCut = false;         // and was not pasted yet
    int m_slide = 0;              // where it was cut
};
