#include "whiteboard/workspace/selection.h"

#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"

using namespace Qt::StringLiterals;

void Selection::shapeSelectionHandler(ShapesOutterContainer& shape)
{
    const ShapeObjectInfo& info = *shape.shapeInfo;
    tempShapeInfo = shape.shapeInfo;
    shapeClicked = m_canvas.shapeContext().iAmDoingSomething;
    if (shape.RemoveShape()) {
        if (!arrSelectedShapeNames.contains(info.shapeUniqueName))
            unSelectCluster();
        unselectShapes();
        selectedShapeName = info.shapeUniqueName;
        selectedGroupName = isInGroup(info.groupName) ? info.groupName : QString();
        return;
    }
    if (isInGroup(info.groupName))
        pressInGroup(shape);
    else
        pressOnCanvas(shape);
    if (m_canvas.shapeContext().iAmDoingSomething)
        m_shapes.hold(isInGroup(info.groupName) ? info.groupName : info.shapeUniqueName);
}

void Selection::pressOnCanvas(ShapesOutterContainer& shape)
{
    const QString& name = shape.name();
    const bool addsToCluster = m_canvas.shapeContext().controlPressed;
    leaveGroup();
    const ShapePtr before = selectedShape();
    if (addsToCluster) {
        if (before && before->shapeInFocus && arrSelectedShapeNames.isEmpty())
            arrSelectedShapeNames.append(before->name()); // the first of several
    } else if (before && before->name() != name && !arrSelectedShapeNames.contains(name)) {
        before->hideAnchors();
    }
    shape.showAnchors();
    selectedShapeName = name;
    if (addsToCluster)
        toggleInCluster(shape);
}

void Selection::toggleInCluster(ShapesOutterContainer& shape)
{
    if (arrSelectedShapeNames.removeAll(shape.name()) > 0)
        shape.hideAnchors();
    else
        arrSelectedShapeNames.append(shape.name());
    m_canvas.shapeContext().clusterSelected = true;
}

void Selection::pressInGroup(ShapesOutterContainer& shape)
{
    const ShapePtr group = m_shapes.find(shape.shapeInfo->groupName);
    if (!group)
        return;
    if (selectedGroupName != group->name())
        leaveGroup();
    if (const ShapePtr before = selectedShape())
        before->hideAnchors();
    if (const auto member = m_shapes.find(m_memberName, group->name()))
        member->hideAnchors();
    selectedGroupName = group->name();
    selectedShapeName = m_memberName = shape.name();
    selectedGroupInfo = group->shapeInfo->copy();
    showGroup(group->name());
}

void Selection::showGroup(const QString& uniqueName)
{
    const ShapePtr group = m_shapes.find(uniqueName);
    if (!group)
        return;
    selectedGroupName = uniqueName;
    groupSelected = true;
    group->showAnchors();
    if (const ShapePtr member = m_shapes.find(m_memberName, uniqueName))
        member->showAnchors();
}

void Selection::shapeReleasedHandler(ShapesOutterContainer& shape)
{
    if (isInGroup(shape.shapeInfo->groupName))
        report(u"group"_s);
    else if (!m_canvas.shapeContext().clusterSelected)
        showShapeProperty();
}

// It is selected as if he had pressed it, unless it belongs to several that are.
void Selection::showNewShapeAnchors(const ShapePtr& shape)
{
    const ShapeContext& context = m_canvas.shapeContext();
    const ShapeObjectInfo& info = *shape->shapeInfo;
    shape->hideAnchors();
    if (context.ShapeToDraw != "select"_L1 || isInGroup(info.groupName))
        return;
    if (context.clusterSelected) {
        if (arrSelectedShapeNames.contains(shape->name()))
            shape->showAnchors();
        return;
    }
    unselectShapes();
    shape->showAnchors();
    tempShapeInfo = shape->shapeInfo;
    selectedShapeName = shape->name();
    if (info.shapeType != "content"_L1)
        showShapeProperty();
}

void Selection::selectAll(const std::vector<ShapePtr>& shapes)
{
    unSelectCluster(); // it can have come back by an undo while the frame was drawn
    for (const ShapePtr& shape : shapes) {
        shape->showAnchors();
        arrSelectedShapeNames.append(shape->name());
    }
    m_canvas.shapeContext().clusterSelected = shapes.size() > 1;
    if (shapes.size() > 1) {
        report(u"many"_s);
    } else if (shapes.size() == 1) {
        selectedShapeName = shapes[0]->name();
        tempShapeInfo = shapes[0]->shapeInfo;
        showShapeProperty();
    }
}

void Selection::selectNames(const QStringList& names)
{
    const bool isCluster = names.size() > 1;
    m_canvas.shapeContext().clusterSelected = isCluster;
    arrSelectedShapeNames = isCluster ? names : QStringList();
    if (isCluster)
        report(u"many"_s);
}

void Selection::unSelectCluster()
{
    if (m_canvas.shapeContext().clusterSelected) {
        for (const QString& name : std::as_const(arrSelectedShapeNames)) {
            if (const ShapePtr shape = m_shapes.find(name))
                shape->hideAnchors();
        }
    }
    arrSelectedShapeNames.clear();
    m_canvas.shapeContext().clusterSelected = false;
}

void Selection::unselectShapes()
{
    if (const ShapePtr shape = selectedShape())
        shape->hideAnchors();
    leaveGroup();
}

void Selection::clear()
{
    unselectShapes();
    unSelectCluster();
    hideShapeProperties();
}

void Selection::leaveGroup()
{
    if (!std::exchange(groupSelected, false))
        return;
    if (const ShapePtr group = selectedGroup())
        group->hideAnchors();
    m_memberName.clear();
}

void Selection::forget(const QString& uniqueName, bool isDeleted)
{
    if (isDeleted || uniqueName == selectedShapeName)
        hideShapeProperties();
    if (m_canvas.shapeContext().clusterSelected)
        arrSelectedShapeNames.removeAll(uniqueName);
}

void Selection::showShapeProperty()
{
    if (!tempShapeInfo)
        return;
    hideShapeProperties();
    const QString type = tempShapeInfo->shapeType;
    if (type == "eraser"_L1 || type == "hl"_L1)
        return;
    report(m_canvas.shapeContext().clusterSelected ? u"many"_s : type);
}

void Selection::hideShapeProperties()
{
    if (SelectedShapeType != "none"_L1)
        report(u"none"_s);
}

void Selection::report(const QString& type)
{
    SelectedShapeType = type;
    m_canvas.raise<ShapeSelectionEvent>();
}

bool Selection::isInCluster(const ShapesOutterContainer& shape) const
{
    return m_canvas.shapeContext().clusterSelected && arrSelectedShapeNames.contains(shape.name());
}

std::vector<ShapePtr> Selection::selected(bool alsoWithoutFocus) const
{
    std::vector<ShapePtr> shapes;
    if (m_canvas.shapeContext().clusterSelected) {
        for (const QString& name : arrSelectedShapeNames) {
            if (const ShapePtr shape = m_shapes.find(name))
                shapes.push_back(shape);
        }
        return shapes;
    }
    const ShapePtr single = m_shapes.find(selectedShapeName);
    const ShapePtr shape = single ? single : selectedGroup();
    if (shape && (shape->shapeInFocus || alsoWithoutFocus))
        shapes.push_back(shape);
    return shapes;
}

ShapePtr Selection::selectedShape() const { return m_shapes.find(selectedShapeName, selectedGroupName); }
ShapePtr Selection::selectedGroup() const { return m_shapes.find(selectedGroupName); }
