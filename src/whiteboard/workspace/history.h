#pragma once

#include "whiteboard/shapes/shapesouttercontainer.h"

#include <QSizeF>
#include <QStringList>
#include <vector>

class BoardShapes;
class Canvas;
class RecordSender;
class Records;
class RemoteStrokes;
class Selection;

// What takes an edit of this user back. It holds what he changed and nothing else: places, sizes, texts and
// the rest of a shape stay as they are by then, whoever changed them.
struct Edit
{
    struct Move
    {
        QString name;
        QPointF distance;
        QPointF corner; // where that has led it
    };
    QStringList added;                    // go; groups with their members
    std::vector<ShapeObjectInfo> deleted; // return as they were, a group before its members
    std::vector<Move> moved;              // go back that far
    QSizeF canvas = {};                   // on which they lay: slides change their size

    // Of a group its members, too: they lie on the canvas themselves once somebody has dissolved it.
    void addMove(const ShapesOutterContainer& shape, QPointF distance);
};

// What the user has done on a tab, to be taken back and done again. Every step goes out as records, so that
// all boards follow.
class History
{
public:
    struct Uses
    {
        BoardShapes& shapes;
        RecordSender& sender;
        Records& records;
        Selection& selection;
        const RemoteStrokes& strokes;
    };
    History(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses) {}

    struct Stacks
    {
        std::vector<Edit> undoCollection;
        std::vector<Edit> redoCollection;
    };
    Stacks stacks; // the window keeps a pair for each tab; only a new stroke ends what can be done again

    void push(Edit edit);
    void undoOperation();
    void redoOperation();
    void raiseRedoUndoEvents();
    void tabWasRead(); // anew, so that the class's word counts

private:
    void step(std::vector<Edit>& from, std::vector<Edit>& to);
    Edit apply(const Edit& edit);
    void bringBack(const std::vector<ShapeObjectInfo>& shapes);

    Canvas& m_canvas;
    Uses m_uses;
};
