#pragma once

#include "whiteboard/shapes/shapeobjectinfo.h"

#include <QStringList>
#include <vector>

class BoardShapes;
class Canvas;
class RecordSender;
class Records;
class Selection;

// One edit of this user, as the shapes were before and after it. Of a group comes the group first, then its
// members.
struct EditEntry
{
    enum Action { added, deleted, updated, groupShapeUpdated };
    QStringList shapeName;
    Action action = added;
    std::vector<ShapeObjectInfo> oldValue; // one for each name
    std::vector<ShapeObjectInfo> newValue;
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
    };
    History(Canvas& canvas, const Uses& uses) : m_canvas(canvas), m_uses(uses) {}

    struct Stacks
    {
        std::vector<EditEntry> undoCollection;
        std::vector<EditEntry> redoCollection;
    };
    Stacks stacks; // the window keeps a pair for each tab

    void push(EditEntry entry) { stacks.undoCollection.push_back(std::move(entry)); }
    void undoOperation();
    void redoOperation();
    void raiseRedoUndoEvents();

private:
    enum Direction { Undo, Redo };
    void step(Direction direction);
    void apply(const EditEntry& entry, Direction direction);
    void recreate(const ShapeObjectInfo& info, const QString& action, const QString& members);

    Canvas& m_canvas;
    Uses m_uses;
};
