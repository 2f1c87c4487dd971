#include "whiteboard/workspace/history.h"

#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/selection.h"

using namespace Qt::StringLiterals;

namespace {

EditEntry::Action inverse(EditEntry::Action action)
{
    if (action == EditEntry::added)
        return EditEntry::deleted;
    return action == EditEntry::deleted ? EditEntry::added : action;
}

} // namespace

void History::undoOperation() { step(Undo); }
void History::redoOperation() { step(Redo); }

void History::raiseRedoUndoEvents()
{
    m_canvas.raise<RedoEvent>();
    m_canvas.raise<UndoEvent>();
}

void History::step(Direction direction)
{
    auto& from = direction == Undo ? stacks.undoCollection : stacks.redoCollection;
    auto& to = direction == Undo ? stacks.redoCollection : stacks.undoCollection;
    if (direction == Undo || !from.empty())
        m_uses.selection.unSelectCluster();
    if (!from.empty()) {
        const EditEntry entry = std::move(from.back());
        from.pop_back();
        to.push_back({entry.shapeName, inverse(entry.action), entry.newValue, entry.oldValue});
        apply(entry, direction);
    }
    raiseRedoUndoEvents();
}

void History::apply(const EditEntry& entry, Direction direction)
{
    QStringList selected;
    for (const ShapeObjectInfo& info : entry.oldValue) {
        if (!isInGroup(info.groupName))
            selected.append(info.shapeUniqueName);
    }
    m_uses.selection.selectNames(selected);
    if (entry.action == EditEntry::added) {
        std::vector<ShapePtr> shapes;
        for (const QString& name : entry.shapeName) {
            const ShapePtr shape = m_uses.shapes.find(name);
            if (!shape)
                continue;
            shapes.push_back(shape);
            const std::vector<ShapePtr> members = BoardShapes::membersOf(*shape);
            shapes.insert(shapes.end(), members.begin(), members.end());
        }
        for (const ShapePtr& shape : shapes)
            m_uses.records.deleteFromBoard(*shape->shapeInfo);
        return;
    }
    const bool keepsPlace = direction == Undo && entry.action != EditEntry::deleted;
    for (const ShapeObjectInfo& info : entry.oldValue) {
        QString members = u"Empty"_s;
        if (info.shapeType == "group"_L1) {
            members.clear();
            for (const ShapeObjectInfo& other : entry.oldValue) {
                if (other.groupName == info.shapeUniqueName)
                    members += other.shapeUniqueName + u',';
            }
        }
        const QString again = info.shapeType == "freehand"_L1 ? u"done"_s : u"addTimeStamp"_s;
        recreate(info, keepsPlace ? u"update"_s : again, members);
    }
}

void History::recreate(const ShapeObjectInfo& info, const QString& action, const QString& members)
{
    ShapeRecord record = recordOf(info, m_canvas.host().userId());
    record.members = members;
    if (m_canvas.showsSlides() && !isInGroup(info.groupName))
        m_uses.records.placeOnSlide(record); // it may have had another size then
    m_uses.sender.updateAction = action;
    m_uses.sender.updateValue = record.uniqueName;
    m_uses.records.publish(record, action);
}
