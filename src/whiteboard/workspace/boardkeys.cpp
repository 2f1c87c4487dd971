#include "whiteboard/workspace/boardkeys.h"

#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/clipboard.h"
#include "whiteboard/workspace/gestures.h"
#include "whiteboard/workspace/history.h"
#include "whiteboard/workspace/selection.h"
#include "whiteboard/workspace/shapeedits.h"

using namespace Qt::StringLiterals;

BoardKeys::BoardKeys(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses)
{
    canvas.on<display::KeyPressed>(m_life, [this](const display::KeyPressed& event) {
        if (m_canvas.host().HasWrittingControl() && keyDownWorkSpace(event))
            event.stop();
    });
}

// Whether it was one of the board's. All others go on: the program is left and walked through by keys, too.
bool BoardKeys::keyDownWorkSpace(const display::KeyPressed& event)
{
    const bool control = event.modifiers & Qt::ControlModifier;
    if (event.key == Qt::Key_Escape)
        m_uses.gestures.escape();
    else if (event.key == Qt::Key_Delete || (control && event.key == Qt::Key_D))
        m_uses.edits.removeShape();
    else if (control && event.key == Qt::Key_C)
        m_uses.clipboard.copyShape();
    else if (control && event.key == Qt::Key_X)
        m_uses.clipboard.cutShape();
    else if (control && event.key == Qt::Key_V)
        m_uses.clipboard.pasteShape();
    else if (event.key == Qt::Key_F3)
        m_canvas.shapeContext().changeWrittingDirection(
            m_canvas.shapeContext().WritingDirection == "rtl"_L1 ? u"ltr"_s : u"rtl"_s);
    else if (control && event.key == Qt::Key_Z)
        m_uses.history.undoOperation();
    else if (control && event.key == Qt::Key_Y)
        m_uses.history.redoOperation();
    else
        return false;
    return true;
}
