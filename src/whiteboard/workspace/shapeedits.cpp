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
    m_uses.selection.tempShapeInfo = shape.shapeInfo;
    if (shape.RemoveShape() && info.shapeType == "text"_L1) {
        remove(
            m_uses.shapes.find(info.shapeUniqueName)); // it was left empty, and may not be selected any more
    } else if (shape.RemoveShape()) {
        removeShape();
    } else if (m_uses.selection.isInCluster(shape)) {
        moveCluster(shape);
    } else if (isInGroup(info.groupName)) {
        if (const ShapePtr group = m_uses.shapes.find(info.groupName))
            moveGroup(group);
    } else {
        moveShape(*shape.oldInfo, info);
    }
    m_uses.selection.hideShapeProperties();
    m_canvas.shapeContext().iAmDoingSomething = false;
    m_uses.history.raiseRedoUndoEvents();
}

void ShapeEdits::moveShape(const ShapeObjectInfo& before, const ShapeObjectInfo& after)
{
    const ShapeObjectInfo old = before.copy();
    const ShapeObjectInfo now = publishMove(after.copy());
    m_uses.history.push({{now.shapeUniqueName}, EditEntry::updated, {old}, {now}});
}

void ShapeEdits::moveCluster(ShapesOutterContainer& pressed)
{
    const QPointF distance = pressed.changeInXY.value_or(QPointF());
    EditEntry entry{.action = EditEntry::updated};
    for (const QString& name : QStringList(m_uses.selection.arrSelectedShapeNames)) {
        const ShapePtr shape = m_uses.shapes.find(name);
        if (!shape)
            continue;
        const bool isPressed = shape.get() == &pressed;
        const std::vector<ShapeObjectInfo> members = recordsOfMembers(*shape);
        entry.shapeName.append(name);
        entry.oldValue.push_back((isPressed ? shape->oldInfo : shape->shapeInfo)->copy());
        entry.newValue.push_back(
            publishMove(moved(*shape->shapeInfo, isPressed ? QPointF() : distance), members));
        for (const ShapeObjectInfo& member : members) {
            entry.shapeName.append(member.shapeUniqueName);
            entry.oldValue.push_back(member);
            entry.newValue.push_back(member);
        }
    }
    m_uses.history.push(std::move(entry));
}

ShapeObjectInfo ShapeEdits::publishMove(ShapeObjectInfo info, const std::vector<ShapeObjectInfo>& members)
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
    return info;
}

// The user dragged the whole group by one of its members. The box is fitted around the members anew.
void ShapeEdits::moveGroup(const ShapePtr& group)
{
    const QPointF centre = centreOf(*group->shapeInfo);
    EditEntry entry{{group->name()}, EditEntry::groupShapeUpdated, {m_uses.selection.selectedGroupInfo}, {}};
    std::vector<ShapeObjectInfo> members = recordsOfMembers(*group);
    for (ShapeObjectInfo& member : members) {
        entry.shapeName.append(member.shapeUniqueName);
        entry.oldValue.push_back(member);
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
    entry.newValue.push_back(info);
    for (ShapeObjectInfo& member : members) {
        member = moved(member, -newCentre);
        member.shapeRatios = ratios::generate(member.shapeType, *member.startPoint, *member.endPoint,
                                              {box.size(), true}, member.shapeRatios);
        entry.newValue.push_back(member);
    }
    m_uses.sender.updateAction = u"update"_s;
    m_uses.sender.updateValue = pointText(box.topLeft()) + u';' + pointText(box.bottomRight());
    m_uses.records.publishGroup(info, members, u"update"_s);
    m_uses.selection.showGroup(group->name());
    m_uses.history.push(std::move(entry));
}

void ShapeEdits::clusterDragHandler(ShapesOutterContainer& shape)
{
    if (!m_uses.selection.isInCluster(shape) || !shape.changeInXY)
        return;
    for (const QString& name : std::as_const(m_uses.selection.arrSelectedShapeNames)) {
        const ShapePtr other = m_uses.shapes.find(name);
        if (other && other.get() != &shape)
            other->setPosition(other->home() + *shape.changeInXY);
    }
}

void ShapeEdits::removeShape()
{
    Selection& selection = m_uses.selection;
    selection.hideShapeProperties();
    const std::vector<ShapePtr> shapes = selection.selected(m_canvas.shapeContext().ShapeToDraw == "del"_L1);
    if (std::exchange(m_canvas.shapeContext().clusterSelected, false))
        selection.arrSelectedShapeNames.clear();
    if (!shapes.empty())
        removeAll(shapes);
    m_uses.history.raiseRedoUndoEvents();
}

void ShapeEdits::remove(const ShapePtr& shape)
{
    if (shape)
        removeAll({shape});
    m_uses.history.raiseRedoUndoEvents();
}

// The members of a group go on record too: they come back with it when the user takes this back.
void ShapeEdits::removeAll(const std::vector<ShapePtr>& shapes)
{
    EditEntry entry{.action = EditEntry::deleted};
    const auto remove = [&](const ShapePtr& shape) {
        entry.shapeName.append(shape->name());
        entry.oldValue.push_back(shape->shapeInfo->copy());
        m_uses.records.deleteFromBoard(*shape->shapeInfo);
    };
    for (const ShapePtr& shape : shapes) {
        const std::vector<ShapePtr> members = BoardShapes::membersOf(*shape);
        remove(shape);
        for (const ShapePtr& member : members)
            remove(member);
    }
    entry.newValue = entry.oldValue;
    m_uses.history.push(std::move(entry));
}

void ShapeEdits::restoreState()
{
    if (!std::exchange(m_canvas.shapeContext().iAmDoingSomething, false))
        return;
    // Nothing was sent yet, and the records still tell the places from before.
    for (const QString& name : m_uses.selection.arrSelectedShapeNames + QStringList(m_uses.shapes.held())) {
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
    if (const ShapePtr shape = m_uses.shapes.find(record.uniqueName)) {
        const ShapeObjectInfo info = shape->shapeInfo->copy();
        m_uses.history.push({{record.uniqueName}, EditEntry::added, {info}, {info}});
        m_uses.history.raiseRedoUndoEvents();
    }
}
