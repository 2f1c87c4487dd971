#include "whiteboard/workspace/history.h"

#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/remotestrokes.h"
#include "whiteboard/workspace/selection.h"

#include <QSet>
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

// How far a shape can go and still be reached.
QPointF onPaper(const ShapeObjectInfo& info, QPointF distance, QSizeF paper)
{
    const QRectF there = QRectF(*info.startPoint + distance, *info.endPoint + distance).normalized();
    const auto reachable = [](double from, double length, double room) {
        const bool isBeside = from + length <= 0 || from >= room;
        return isBeside ? std::clamp(from, 0.0, std::max(0.0, room - length)) : from;
    };
    const QPointF corner(reachable(there.x(), there.width(), paper.width()),
                         reachable(there.y(), there.height(), paper.height()));
    return distance + corner - there.topLeft();
}

} // namespace

void Edit::addMove(const ShapesOutterContainer& shape, QPointF distance)
{
    const auto add = [&](const ShapesOutterContainer& each) {
        moved.push_back({each.name(), distance, *each.shapeInfo->startPoint + distance});
    };
    add(shape);
    for (const ShapePtr& member : BoardShapes::membersOf(shape))
        add(*member);
}

void History::push(Edit edit)
{
    edit.canvas = m_canvas.size();
    stacks.undoCollection.push_back(std::move(edit));
}

void History::undoOperation() { step(stacks.undoCollection, stacks.redoCollection); }
void History::redoOperation() { step(stacks.redoCollection, stacks.undoCollection); }

void History::raiseRedoUndoEvents()
{
    m_canvas.raise<RedoEvent>();
    m_canvas.raise<UndoEvent>();
}

void History::step(std::vector<Edit>& from, std::vector<Edit>& to)
{
    m_uses.shapes.letGo(); // the other hand may have some of them
    if (!from.empty()) {
        const Edit edit = std::move(from.back());
        from.pop_back();
        to.push_back(apply(edit));
    }
    raiseRedoUndoEvents();
}

// What was done on a line that was dead already has reached nobody. A stroke that is gone can't be taken
// back, unless this user's own deletion can be before; one that was taken back is there again, and can be.
void History::tabWasRead()
{
    auto& [undo, redo] = stacks;
    QSet<QString> returning;
    const auto canGo = [&](const QString& name) {
        return m_uses.shapes.find(name) || m_uses.strokes.shows(name) || returning.contains(name);
    };
    for (auto edit = undo.end(); edit != undo.begin();) {
        --edit;
        for (const ShapeObjectInfo& info : edit->deleted)
            returning.insert(info.shapeUniqueName);
        if (edit->deleted.empty() && edit->moved.empty() && std::ranges::none_of(edit->added, canGo))
            edit = undo.erase(edit);
    }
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
Edit History::apply(const Edit& edit)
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
    m_uses.selection.clear();
    for (const QString& name : edit.added) {
        if (const ShapePtr shape = m_uses.shapes.find(name))
            m_uses.records.remove(shape, inverse.deleted);
    }
    bringBack(returning);
    const auto toNow = QTransform::fromScale(m_canvas.size().width() / edit.canvas.width(),
                                             m_canvas.size().height() / edit.canvas.height());
    for (const auto& [name, distance, corner] : edit.moved) {
        const ShapePtr shape = m_uses.shapes.find(name); // somebody may have deleted it
        if (!shape)
            continue;
        QPointF back = -toNow.map(distance);
        // If others have moved it as well, this user's share alone may lead beside the paper.
        constexpr double rounded = 4; // as places on slides are
        if ((*shape->shapeInfo->startPoint - toNow.map(corner)).manhattanLength() > rounded)
            back = onPaper(*shape->shapeInfo, back, m_canvas.size());
        inverse.addMove(*shape, back);
        m_uses.records.move(*shape, back);
        names.append(name);
    }
    if (names.size() > 1) // a single one is selected already
        m_uses.selection.select(names);
    return inverse;
}

void History::bringBack(const std::vector<ShapeObjectInfo>& shapes)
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
        const QString action = actionThatBrings(record.type);
        m_uses.sender.updateAction = action;
        m_uses.sender.updateValue = record.uniqueName;
        m_uses.records.publish(record, action);
    }
}
