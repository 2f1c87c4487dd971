#include "whiteboard/workspace/selection.h"

#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"

using namespace Qt::StringLiterals;

void Selection::set(const QStringList& names, const QString& member)
{
    const QStringList before = std::exchange(m_names, names);
    const QString memberBefore = std::exchange(m_member, member);
    m_canvas.shapeContext().clusterSelected = isCluster();
    if (const ShapePtr shape =
            memberBefore == member ? nullptr : m_shapes.find(memberBefore, before.value(0)))
        shape->hideAnchors();
    for (const QString& name : before) {
        if (const ShapePtr shape = names.contains(name) ? nullptr : m_shapes.find(name))
            shape->hideAnchors(); // a text that was left empty goes now
    }
    showAnchors();
}

void Selection::showAnchors() const
{
    for (const ShapePtr& shape : selected())
        shape->showAnchors();
    if (const ShapePtr member = m_member.isEmpty() ? nullptr : m_shapes.find(m_member, m_names.value(0)))
        member->showAnchors();
}

void Selection::shapeSelectionHandler(ShapesOutterContainer& shape)
{
    const ShapeContext& context = m_canvas.shapeContext();
    shapeClicked = context.iAmDoingSomething;
    if (shape.RemoveShape())
        return;
    const QString group = shape.shapeInfo->groupName;
    const QString name = isInGroup(group) ? group : shape.name();
    if (isInGroup(group)) {
        set({group}, shape.name());
    } else if (context.controlPressed) {
        QStringList names = m_names;
        if (names.removeAll(name) == 0)
            names.append(name);
        set(names);
    } else if (!m_names.contains(name)) {
        set(shape.showsSelection() ? QStringList(name) : QStringList());
    }
    if (context.iAmDoingSomething)
        m_shapes.hold(name);
}

void Selection::shapeReleasedHandler(const ShapesOutterContainer& shape)
{
    if (isInGroup(shape.shapeInfo->groupName))
        report(u"group"_s);
    else if (!isCluster())
        showShapeProperty(*shape.shapeInfo);
}

// A new shape is selected as if the user had pressed it, unless it belongs to several that are.
void Selection::showNewShapeAnchors(const ShapePtr& shape)
{
    shape->hideAnchors();
    if (m_canvas.shapeContext().ShapeToDraw != "select"_L1 || isInGroup(shape->shapeInfo->groupName))
        return;
    if (isCluster()) {
        showAnchors();
        return;
    }
    set(shape->showsSelection() ? QStringList(shape->name()) : QStringList());
    if (shape->shapeInfo->shapeType != "content"_L1)
        showShapeProperty(*shape->shapeInfo);
}

void Selection::select(const QStringList& names)
{
    const bool maySelect = m_canvas.shapeContext().ShapeToDraw == "select"_L1;
    set(maySelect ? names : QStringList());
    const std::vector<ShapePtr> shapes = selected();
    if (isCluster())
        report(u"many"_s);
    else if (!shapes.empty())
        showShapeProperty(*shapes.front()->shapeInfo);
}

void Selection::clear()
{
    set({});
    hideShapeProperties();
}

void Selection::forget(const QString& uniqueName, bool isDeleted)
{
    const bool isSelected = m_names.contains(uniqueName);
    if (isDeleted || isSelected || uniqueName == m_member)
        hideShapeProperties();
    const ShapePtr shape = m_shapes.find(uniqueName);
    if (!isSelected || (shape && shape->shapeInFocus)) // two may write in one box
        return;
    QStringList names = m_names;
    names.removeAll(uniqueName);
    set(names);
}

void Selection::showShapeProperty(const ShapeObjectInfo& info)
{
    hideShapeProperties();
    if (info.shapeType != "eraser"_L1 && info.shapeType != "hl"_L1)
        report(isCluster() ? u"many"_s : info.shapeType);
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
    return isCluster() && m_names.contains(shape.name());
}

bool Selection::isInHand(const QString& uniqueName) const
{
    const QString& held = m_shapes.held();
    return !held.isEmpty() &&
           (uniqueName == held || (isCluster() && m_names.contains(held) && m_names.contains(uniqueName)));
}

std::vector<ShapePtr> Selection::selected() const
{
    std::vector<ShapePtr> shapes;
    for (const QString& name : m_names) {
        if (const ShapePtr shape = m_shapes.find(name))
            shapes.push_back(shape);
    }
    return shapes;
}
