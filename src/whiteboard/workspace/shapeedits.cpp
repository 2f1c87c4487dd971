#include "whiteboard/workspace/shapeedits.h"

#include "base/numbers.h"
#include "drawing/ratios.h"
#include "whiteboard/workspace/autoscroll.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/history.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/selection.h"

using namespace Qt::StringLiterals;

namespace {

QPointF centreOf(const ShapeObjectInfo& info) { return (*info.startPoint + *info.endPoint) / 2; }

ShapeObjectInfo moved(const ShapeObjectInfo& info, QPointF distance)
{
    ShapeObjectInfo copy = info.copy();
    *copy.startPoint += distance;
    *copy.endPoint += distance;
    return copy;
}

// Around all members, with a margin. Lines have no box of their own and count only where there is nothing
// else.
QRectF boxAround(const std::vector<ShapeObjectInfo>& members)
{
    constexpr double margin = 10;
    QRectF boxes, lines;
    for (const ShapeObjectInfo& member : members) {
        const QRectF box = QRectF(*member.startPoint, *member.endPoint).normalized();
        if (box.isEmpty())
            lines |= box.adjusted(0, 0, 1, 1);
        else
            boxes |= box;
    }
    return (boxes.isEmpty() ? lines : boxes).adjusted(-margin, -margin, margin, margin);
}

} // namespace

void ShapeEdits::shapeUpdateHandler(ShapesOutterContainer& shape)
{
    m_canvas.shapeContext().iAmDoingSomething = true; // until everybody knows of it
    if (shape.RemoveShape())
        remove(shape);
    else
        drop(shape);
    if (!shape.isWritten())
        m_uses.selection.hideShapeProperties();
    m_canvas.shapeContext().iAmDoingSomething = false;
    m_uses.history.raiseRedoUndoEvents();
}

// What the finger has moved stays where it was dropped, also when somebody else has moved it meanwhile. All
// else that others did to it counts: it may have another text or size by now, or be gone.
void ShapeEdits::drop(ShapesOutterContainer& pressed)
{
    const QString group = pressed.shapeInfo->groupName;
    const ShapePtr whole = m_uses.shapes.find(isInGroup(group) ? group : pressed.name());
    if (!whole || !whole->changeInXY)
        return;
    const QPointF distance = *whole->changeInXY;
    *whole->shapeInfo->startPoint -= distance; // as everybody knows it
    *whole->shapeInfo->endPoint -= distance;
    std::vector<ShapePtr> dragged{whole};
    if (m_uses.selection.isInCluster(*whole))
        dragged = m_uses.selection.selected();
    std::vector<std::pair<QString, QPointF>> dropped;
    for (const ShapePtr& shape : dragged)
        dropped.emplace_back(shape->name(), *shape->shapeInfo->startPoint + distance);
    m_uses.shapes.letGo();

    Edit edit;
    QStringList names;
    for (const auto& [name, corner] : dropped) {
        const ShapePtr shape = m_uses.shapes.find(name);
        if (!shape)
            continue;
        const QPointF way = corner - *shape->shapeInfo->startPoint;
        edit.addMove(*shape, way);
        names.append(name);
        if (dropped.size() == 1 && shape->shapeInfo->shapeType == "group"_L1)
            moveGroup(*shape, way);
        else
            m_uses.records.move(*shape, way);
    }
    if (names.size() > 1 && names != m_uses.selection.names())
        m_uses.selection.select(names);
    if (!edit.moved.empty())
        m_uses.history.push(std::move(edit));
}

// The user dragged the whole group by one of its members. The box is fitted around the members anew.
void ShapeEdits::moveGroup(const ShapesOutterContainer& group, QPointF distance)
{
    const QPointF centre = centreOf(*group.shapeInfo) + distance;
    std::vector<ShapeObjectInfo> members = BoardShapes::recordsOfMembers(group);
    for (ShapeObjectInfo& member : members)
        member = moved(member, centre);
    QRectF box = boxAround(members);
    const QPointF newCentre = box.center();
    // A turned group turns about its new centre from now on. Nothing in it may jump.
    box.moveCenter(centre + QTransform().rotate(group.rotation()).map(newCentre - centre));
    ShapeObjectInfo info = group.shapeInfo->copy();
    *info.startPoint = box.topLeft();
    *info.endPoint = box.bottomRight();
    info.shapeRatios = ratios::generate(info.shapeType, box.topLeft(), box.bottomRight(), {m_canvas.size()});
    for (ShapeObjectInfo& member : members) {
        member = moved(member, -newCentre);
        member.shapeRatios = ratios::generate(member.shapeType, *member.startPoint, *member.endPoint,
                                              {box.size(), true}, member.shapeRatios);
    }
    m_uses.sender.updateAction = u"update"_s;
    m_uses.sender.updateValue = pointText(box.topLeft()) + u';' + pointText(box.bottomRight());
    m_uses.records.publishGroup(info, members, u"update"_s);
    m_uses.selection.showAnchors();
}

void ShapeEdits::clusterDragHandler(ShapesOutterContainer& shape)
{
    if (!m_uses.selection.isInCluster(shape) || !shape.changeInXY)
        return;
    for (const ShapePtr& other : m_uses.selection.selected()) {
        if (other.get() != &shape)
            other->setPosition(other->home() + *shape.changeInXY);
    }
}

void ShapeEdits::removeShape()
{
    const std::vector<ShapePtr> shapes = m_uses.selection.selected();
    m_uses.selection.clear();
    remove(shapes);
}

void ShapeEdits::remove(const ShapesOutterContainer& shape)
{
    const QString group = shape.shapeInfo->groupName;
    const ShapePtr whole = m_uses.shapes.find(isInGroup(group) ? group : shape.name());
    remove(whole ? std::vector{whole} : std::vector<ShapePtr>());
}

void ShapeEdits::remove(const std::vector<ShapePtr>& shapes)
{
    Edit edit;
    for (const ShapePtr& shape : shapes) {
        if (shape->parent()) // a text that was left empty has gone by itself
            m_uses.records.remove(shape, edit.deleted);
    }
    if (!edit.deleted.empty())
        m_uses.history.push(std::move(edit));
    m_uses.history.raiseRedoUndoEvents();
}

// Nothing was sent yet, and the records still tell the places from before.
void ShapeEdits::restoreState()
{
    m_canvas.shapeContext().iAmDoingSomething = false;
    m_uses.shapes.letGo();
}

void ShapeEdits::renderImage(const QString& address)
{
    constexpr QPointF corner(640, 480);
    ShapeRecord record;
    record.userId = m_canvas.host().userId();
    record.parentId = m_canvas.view().name;
    record.type = u"content"_s;
    record.uniqueName = m_canvas.takeUniqueName();
    record.start = pointText({});
    record.end = pointText(corner);
    record.shapeRatios = ratios::generate(record.type, {}, corner, {m_canvas.size()}) + address;
    record.lineSize = m_canvas.ShapeLineSize;
    record.lineColor = m_canvas.ShapeLineColor;
    record.fillColor = m_canvas.ShapeFillColor;
    m_uses.records.publish(record, u"addTimeStamp"_s);
    if (m_uses.shapes.find(record.uniqueName)) {
        m_uses.history.push({.added = {record.uniqueName}});
        m_uses.history.raiseRedoUndoEvents();
        m_uses.autoScroll.showPlaced({{}, corner});
    }
}
