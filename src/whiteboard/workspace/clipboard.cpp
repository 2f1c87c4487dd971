#include "whiteboard/workspace/clipboard.h"

#include "drawing/ratios.h"
#include "whiteboard/workspace/autoscroll.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/history.h"
#include "whiteboard/workspace/records.h"
#include "whiteboard/workspace/selection.h"
#include "whiteboard/workspace/shapeedits.h"

#include <algorithm>

using namespace Qt::StringLiterals;

void Clipboard::cutShape()
{
    copyShape();
    m_isCut = !m_uses.selection.selected().empty();
    m_slide = m_canvas.currentSlideNumber;
    m_uses.edits.removeShape();
}

void Clipboard::copyShape()
{
    m_uses.selection.hideShapeProperties();
    std::vector<ShapePtr> shapes = m_uses.selection.selected();
    if (shapes.empty())
        return;
    m_isCut = false;
    std::sort(shapes.begin(), shapes.end(), [this](const ShapePtr& a, const ShapePtr& b) {
        return m_canvas.indexOf(*a) < m_canvas.indexOf(*b);
    });
    m_copied.clear();
    for (const ShapePtr& shape : shapes)
        m_copied.push_back(recordsOf(*shape));
}

Clipboard::Copied Clipboard::recordsOf(const ShapesOutterContainer& shape)
{
    return {shape.shapeInfo->copy(), BoardShapes::recordsOfMembers(shape)};
}

void Clipboard::pasteShape()
{
    if (m_copied.empty())
        return;
    m_uses.selection.clear();
    QStringList names;
    bool keepsName = bringsBackWhatWasCut(); // the lowest one does
    m_isCut = false;
    const QPointF further = distance();
    for (Copied& copied : m_copied) {
        // Several are pasted as they lie there by now. On another tab the name may be that of another shape.
        const bool mayLieHere = m_copied.size() > 1 && copied.shape.parentId == m_canvas.view().name;
        const ShapePtr there = mayLieHere ? m_uses.shapes.find(copied.shape.shapeUniqueName) : nullptr;
        if (there)
            copied = recordsOf(*there);
        const QString name =
            std::exchange(keepsName, false) ? copied.shape.shapeUniqueName : m_canvas.takeUniqueName();
        copied = pasted(std::move(copied), name, further);
        names.append(name);
    }
    for (const Copied& copied : m_copied) {
        m_uses.shapes.forgetPlace(copied.shape.shapeUniqueName); // it comes on top
        const QString& type = copied.shape.shapeType;
        const QString action = isStroke(type) && m_copied.size() == 1 ? u"update"_s : actionThatBrings(type);
        if (type == "group"_L1)
            m_uses.records.publishGroup(copied.shape, copied.members, action);
        else
            m_uses.records.publish(recordOf(copied.shape, m_canvas.host().userId()), action);
    }
    if (names.size() > 1) // a single one is selected already
        m_uses.selection.select(names);
    m_uses.history.push({.added = names});
    m_uses.history.raiseRedoUndoEvents();
    m_uses.autoScroll.showPlaced(box());
}

// Unless an undo has done so. A name tells the slide on which its shape lies, so it can come back only there.
// Under the name of a group somebody else may have put members meanwhile.
bool Clipboard::bringsBackWhatWasCut() const
{
    const ShapeObjectInfo& lowest = m_copied.front().shape;
    return m_isCut && lowest.shapeType != "group"_L1 && lowest.parentId == m_canvas.view().name &&
           m_slide == m_canvas.currentSlideNumber && !m_uses.shapes.find(lowest.shapeUniqueName);
}

QRectF Clipboard::box() const
{
    QRectF box;
    for (const Copied& copied : m_copied) {
        const QPointF start = *copied.shape.startPoint, end = *copied.shape.endPoint;
        if (isFinite(start) && isFinite(end))
            box |= QRectF(start, end).normalized();
    }
    return box;
}

// What lies beyond the edges of the paper is out of everybody's reach: a slide is smaller than a board, and
// many copies go further and further.
QPointF Clipboard::distance() const
{
    constexpr QPointF further(10, 10);
    const QRectF box = this->box().translated(further);
    const bool isSameTab = m_copied.front().shape.parentId == m_canvas.view().name;
    const QRectF reachable({}, m_canvas.size() - QSizeF(10, 10));
    if (isSameTab && reachable.intersects(box.adjusted(-1, -1, 1, 1)))
        return further;
    const QSizeF room = m_canvas.size() - box.size();
    const QPointF inside(std::clamp(box.x(), 0.0, std::max(0.0, room.width())),
                         std::clamp(box.y(), 0.0, std::max(0.0, room.height())));
    return further + inside - box.topLeft();
}

Clipboard::Copied Clipboard::pasted(Copied copied, const QString& name, QPointF distance) const
{
    ShapeObjectInfo& info = copied.shape;
    info = info.copy();
    *info.startPoint += distance;
    *info.endPoint += distance;
    info.parentId = m_canvas.view().name;
    info.shapeUniqueName = name;
    info.groupName = u"noGroup"_s;
    info.shapeRatios = ratios::generate(info.shapeType, *info.startPoint, *info.endPoint, {m_canvas.size()},
                                        info.shapeRatios);
    for (ShapeObjectInfo& member : copied.members) {
        member = member.copy();
        member.parentId = info.parentId;
        member.shapeUniqueName = m_canvas.takeMemberName();
        member.groupName = name;
    }
    return copied;
}
