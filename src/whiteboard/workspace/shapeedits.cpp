#include "whiteboard/workspace/shapeedits.h"

#include "base/numbers.h"
#include "drawing/ratios.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/history.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/selection.h"

using namespace Qt::StringLiterals;

namespace {

Edit::Place placeOf(const ShapeObjectInfo& info)
{
    return {info.shapeUniqueName, *info.startPoint, *info.endPoint};
}

QPointF centreOf(const ShapeObjectInfo& info) { return (*info.startPoint + *info.endPoint) / 2; }

ShapeObjectInfo moved(const ShapeObjectInfo& info, QPointF distance)
{
    ShapeObjectInfo copy = info.copy();
    *copy.startPoint += distance;
    *copy.endPoint += distance;
    return copy;
}

std::vector<ShapeObjectInfo> recordsOfMembers(const display::Node& group)
{
    std::vector<ShapeObjectInfo> records;
    for (const ShapePtr& member : BoardShapes::membersOf(group))
        records.push_back(member->shapeInfo->copy());
    return records;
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
    const ShapeObjectInfo& info = *shape.shapeInfo;
    if (shape.RemoveShape()) {
        remove(shape);
    } else if (m_uses.selection.isInCluster(shape)) {
        moveCluster(shape);
    } else if (isInGroup(info.groupName)) {
        if (const ShapePtr group = m_uses.shapes.find(info.groupName))
            moveGroup(group);
    } else {
        m_uses.history.push({.moved = {placeOf(*shape.oldInfo)}});
        publishMove(info.copy());
    }
    m_uses.selection.hideShapeProperties();
    m_canvas.shapeContext().iAmDoingSomething = false;
    m_uses.history.raiseRedoUndoEvents();
}

void ShapeEdits::moveCluster(ShapesOutterContainer& pressed)
{
    const QPointF distance = pressed.changeInXY.value_or(QPointF());
    Edit edit;
    for (const ShapePtr& shape : m_uses.selection.selected()) {
        const bool isPressed = shape.get() == &pressed;
        edit.moved.push_back(placeOf(isPressed ? *shape->oldInfo : *shape->shapeInfo));
        publishMove(moved(*shape->shapeInfo, isPressed ? QPointF() : distance), recordsOfMembers(*shape));
    }
    m_uses.history.push(std::move(edit));
}

void ShapeEdits::publishMove(ShapeObjectInfo info, const std::vector<ShapeObjectInfo>& members)
{
    info.shapeRatios = ratios::generate(info.shapeType, *info.startPoint, *info.endPoint, {m_canvas.size()},
                                        info.shapeRatios);
    m_uses.sender.updateAction = u"update"_s;
    m_uses.sender.updateValue = pointText(*info.startPoint) + u';' + numberText(info.endPoint->x()) + u';' +
                                numberText(info.endPoint->y());
    if (members.empty())
        m_uses.records.publish(recordOf(info, m_canvas.host().userId()), u"update"_s);
    else
        m_uses.records.publishGroup(info, members, u"update"_s);
}

// The user dragged the whole group by one of its members. The box is fitted around the members anew.
void ShapeEdits::moveGroup(const ShapePtr& group)
{
    const QPointF centre = centreOf(*group->shapeInfo);
    Edit edit{.moved = {placeOf(*group->oldInfo)}};
    std::vector<ShapeObjectInfo> members = recordsOfMembers(*group);
    for (ShapeObjectInfo& member : members) {
        edit.moved.push_back(placeOf(member));
        member = moved(member, centre);
    }
    QRectF box = boxAround(members);
    const QPointF newCentre = box.center();
    // A turned group turns about its new centre from now on. Nothing in it may jump.
    box.moveCenter(centre + QTransform().rotate(group->rotation()).map(newCentre - centre));
    ShapeObjectInfo info = group->shapeInfo->copy();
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
    m_uses.history.push(std::move(edit));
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

void ShapeEdits::restoreState()
{
    if (!std::exchange(m_canvas.shapeContext().iAmDoingSomething, false))
        return;
    // Nothing was sent yet, and the records still tell the places from before.
    for (const QString& name : m_uses.selection.names() + QStringList(m_uses.shapes.held())) {
        const ShapePtr shape = m_uses.shapes.find(name);
        if (!shape)
            continue;
        shape->giveUpDrag();
        for (const ShapePtr& member : BoardShapes::membersOf(*shape)) // the finger may be on one
            member->giveUpDrag();
    }
    m_uses.shapes.letGo();
}

void ShapeEdits::renderImage(const QString& address)
{
    constexpr QPointF corner(640, 480);
    ShapeRecord record;
    record.userId = m_canvas.host().userId();
    record.parentId = m_canvas.view().name;
    record.index = quint32(m_canvas.childCount());
    record.type = u"content"_s;
    record.uniqueName = m_canvas.newUniqueName();
    record.start = pointText({});
    record.end = pointText(corner);
    record.shapeRatios = ratios::generate(record.type, {}, corner, {m_canvas.size()}) + address;
    record.lineSize = m_canvas.ShapeLineSize;
    record.lineColor = m_canvas.ShapeLineColor;
    record.fillColor = m_canvas.ShapeFillColor;
    ++Canvas::uniqueNameIncrementer;
    m_uses.records.publish(record, u"addTimeStamp"_s);
    if (m_uses.shapes.find(record.uniqueName)) {
        m_uses.history.push({.added = {record.uniqueName}});
        m_uses.history.raiseRedoUndoEvents();
    }
}
