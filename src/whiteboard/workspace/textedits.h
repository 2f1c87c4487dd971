#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

class BoardShapes;
class Canvas;
class RecordSender;
class Selection;
class ShapeEdits;

// Tells everybody what the user writes. His own box stays as it is: it shows the text already, and has the
// caret.
class TextEdits
{
public:
    struct Uses
    {
        BoardShapes& shapes;
        RecordSender& sender;
        Selection& selection;
        ShapeEdits& edits;
    };
    TextEdits(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses) {}

    void hear(ShapesOutterContainer& shape);

private:
    void textChangeHandler(ShapesOutterContainer& box);
    void showPropertiesForText(const ShapesOutterContainer& box);
    void selectTextLanguageHandler(const ShapesOutterContainer& box);
    void removeTextLanguageHandler(ShapesOutterContainer& box);

    Canvas& m_canvas;
    Uses m_uses;
    Lifetime m_life;
};
