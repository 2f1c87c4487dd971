#pragma once

#include "display/input.h"

class Canvas;
class Clipboard;
class Gestures;
class History;
class Selection;
class ShapeEdits;

// What the keys do while the board has them.
class BoardKeys
{
public:
    struct Uses
    {
        Selection& selection;
        ShapeEdits& edits;
        History& history;
        Gestures& gestures;
        Clipboard& clipboard;
    };
    BoardKeys(Canvas& canvas, const Uses& uses);

private:
    bool keyDownWorkSpace(const display::KeyPressed& event);

    Canvas& m_canvas;
    Uses m_uses;
    Lifetime m_life;
};
