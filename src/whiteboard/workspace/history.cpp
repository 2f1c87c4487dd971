#include "whiteboard/workspace/history.h"

#include "drawing/ratios.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/remotestrokes.h"
#include "whiteboard/workspace/selection.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

QStringList topmost(const std::vector<ShapeObjectInfo>& shapes) // members come and go with their group
{
    QStringList names;
    for (const ShapeObjectInfo& info : shapes) {
        if (!isInGroup(info.groupName))
            names.append(info.shapeUniqueName);
    }
    return names;
}

} // namespace

void History::push(Edit edit)
{
    edit.canvas = m_canvas.size();
    stacks.undoCollection.push_back(std::move(edit));
}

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
    if (!from.empty()) {
        const Edit edit = std::move(from.back());
        from.pop_back();
        to.push_back(apply(edit, direction));
    }
    raiseRedoUndoEvents();
}

// What was done on a line that was dead already has reached nobody. A stroke that is gone can't be taken
// back; one that was taken back is there again, and can be.
void History::tabWasRead()
{
    auto& [undo, redo] = stacks;
    const auto isThere = [this](const QString& name) {
        return m_uses.shapes.find(name) || m_uses.strokes.shows(name);
    };
    std::erase_if(undo, [&](const Edit& edit) {
        return edit.deleted.empty() && edit.moved.empty() && std::ranges::none_of(edit.added, isThere);
    });
    const auto isBack = [this](const ShapeObjectInfo& info) {
        return m_uses.shapes.find(info.shapeUniqueName, info.groupName) != nullptr;
    };
    while (!redo.empty() && !redo.back().deleted.empty() &&
           std::ranges::all_of(redo.back().deleted, isBack)) {
        undo.push_back({.added = topmost(redo.back().deleted), .canvas = m_canvas.size()});
        redo.pop_back();
    }
    raiseRedoUndoEvents();
}

// Gives what takes this back in turn.
Edit History::apply(const Edit& edit, Direction direction)
{
    Edit inverse{.canvas = m_canvas.size()};
    std::vector<ShapeObjectInfo> returning;
    for (const ShapeObjectInfo& info : edit.deleted) {
        if (m_uses.shapes.find(info.shapeUniqueName, info.groupName))
            continue; // somebody else was faster
        returning.push_back(info);
    }
    inverse.added = topmost(returning);
    QStringList names = inverse.added;
    const std::vector<ShapeObjectInfo> moved = movedBack(edit);
    for (const ShapeObjectInfo& info : moved) {
        const ShapePtr shape = m_uses.shapes.find(info.shapeUniqueName, info.groupName);
        inverse.moved.push_back({shape->name(), *shape->shapeInfo->startPoint, *shape->shapeInfo->endPoint});
        if (!isInGroup(info.groupName))
            names.append(info.shapeUniqueName);
    }
    m_uses.selection.clear();
    for (const QString& name : edit.added) {
        if (const ShapePtr shape = m_uses.shapes.find(name))
            m_uses.records.remove(shape, inverse.deleted);
    }
    publish(returning, false);
    publish(moved, direction == Undo);
    if (names.size() > 1) // a single one is selected already
        m_uses.selection.select(names);
    return inverse;
}

// Of a group all members come along: its record builds it empty.
std::vector<ShapeObjectInfo> History::movedBack(const Edit& edit) const
{
    std::vector<ShapeObjectInfo> shapes;
    const double across = m_canvas.size().width() / edit.canvas.width();
    const double down = m_canvas.size().height() / edit.canvas.height();
    const auto add = [&](const ShapesOutterContainer& shape, const ratios::Frame& size) {
        ShapeObjectInfo info = shape.shapeInfo->copy();
        const auto place = std::find_if(edit.moved.begin(), edit.moved.end(),
                                        [&](const Edit::Place& each) { return each.name == shape.name(); });
        if (place != edit.moved.end()) {
            *info.startPoint = {place->start.x() * across, place->start.y() * down};
            *info.endPoint = {place->end.x() * across, place->end.y() * down};
            info.shapeRatios =
                ratios::generate(info.shapeType, *info.startPoint, *info.endPoint, size, info.shapeRatios);
        }
        shapes.push_back(info);
        return QSizeF(info.endPoint->x() - info.startPoint->x(), info.endPoint->y() - info.startPoint->y());
    };
    for (const Edit::Place& place : edit.moved) {
        const ShapePtr shape = m_uses.shapes.find(place.name); // somebody may have deleted it
        if (!shape)
            continue;
        const QSizeF box = add(*shape, {m_canvas.size()});
        for (const ShapePtr& member : BoardShapes::membersOf(*shape))
            add(*member, {box, true});
    }
    return shapes;
}

void History::publish(const std::vector<ShapeObjectInfo>& shapes, bool keepsPlace)
{
    for (const ShapeObjectInfo& info : shapes) {
        ShapeRecord record = recordOf(info, m_canvas.host().userId());
        if (info.shapeType == "group"_L1) {
            record.members.clear();
            for (const ShapeObjectInfo& other : shapes) {
                if (other.groupName == info.shapeUniqueName)
                    record.members += other.shapeUniqueName + u',';
            }
        }
        if (m_canvas.showsSlides() && !isInGroup(info.groupName))
            m_uses.records.placeOnSlide(record); // it may have had another size then
        const QString again = info.shapeType == "freehand"_L1 ? u"done"_s : u"addTimeStamp"_s;
        m_uses.sender.updateAction = keepsPlace ? u"update"_s : again;
        m_uses.sender.updateValue = record.uniqueName;
        m_uses.records.publish(record, m_uses.sender.updateAction);
    }
}
