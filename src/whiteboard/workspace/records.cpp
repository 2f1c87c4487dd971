#include "whiteboard/workspace/records.h"

#include "base/numbers.h"
#include "drawing/ratios.h"
#include "whiteboard/workspace/autoscroll.h"
#include "whiteboard/workspace/boardshapes.h"
#include "whiteboard/workspace/canvas.h"
#include "whiteboard/workspace/grid.h"
#include "whiteboard/workspace/recordsender.h"
#include "whiteboard/workspace/remotepointers.h"
#include "whiteboard/workspace/selection.h"
#include "whiteboard/workspace/slidechanges.h"

using namespace Qt::StringLiterals;

namespace {

// Where no pointer is, but what it does: it leaves, or it taps.
bool isPointerSign(QPointF start)
{
    return start.x() == -1 || start.x() == -10 || start.y() == -1 || start.y() == -10;
}

QString fourDecimals(QPointF point) { return numberText(point.x(), 4) + u':' + numberText(point.y(), 4); }

} // namespace

QString actionThatBrings(const QString& type) { return isStroke(type) ? u"done"_s : u"addTimeStamp"_s; }

void Records::publish(ShapeRecord record, const QString& action)
{
    if (!isInGroup(record.groupName))
        record.index = m_uses.shapes.indexOf(record.uniqueName);
    RecognizeShape({m_uses.sender.createShapeFso(action, record), action, Place::unconfirmed});
}

// A group's record builds it empty, on every board. Its members follow one by one.
void Records::publishGroup(const ShapeObjectInfo& group, const std::vector<ShapeObjectInfo>& members,
                           const QString& action)
{
    RecordSender& sender = m_uses.sender;
    const QString userId = m_canvas.host().userId();
    ShapeRecord record = recordOf(group, userId);
    record.members.clear();
    for (const ShapeObjectInfo& member : members)
        record.members += member.shapeUniqueName + u',';
    publish(record, action);

    m_canvas.shapeContext().grouping = true;
    quint32 rank = 0;
    for (const ShapeObjectInfo& info : members) {
        ShapeRecord member = recordOf(info, userId);
        member.index = rank++;
        member.start = fourDecimals(*info.startPoint);
        member.end = fourDecimals(*info.endPoint);
        member.groupName = record.uniqueName;
        sender.updateAction = u"addTimeStamp"_s;
        sender.updateValue = member.uniqueName;
        publish(member, actionThatBrings(member.type));
    }
    m_canvas.shapeContext().grouping = false;
}

void Records::move(const ShapesOutterContainer& shape, QPointF distance)
{
    const std::vector<ShapeObjectInfo> members = BoardShapes::recordsOfMembers(shape);
    ShapeObjectInfo info = shape.shapeInfo->copy();
    *info.startPoint += distance;
    *info.endPoint += distance;
    info.shapeRatios = ratios::generate(info.shapeType, *info.startPoint, *info.endPoint, {m_canvas.size()},
                                        info.shapeRatios);
    m_uses.sender.updateAction = u"update"_s;
    m_uses.sender.updateValue = pointText(*info.startPoint) + u';' + numberText(info.endPoint->x()) + u';' +
                                numberText(info.endPoint->y());
    if (members.empty())
        publish(recordOf(info, m_canvas.host().userId()), u"update"_s);
    else
        publishGroup(info, members, u"update"_s);
}

void Records::remove(const ShapePtr& shape, std::vector<ShapeObjectInfo>& removed)
{
    std::vector<ShapePtr> all = BoardShapes::membersOf(*shape);
    all.insert(all.begin(), shape);
    for (const ShapePtr& each : all) {
        if (!isEmptyText(each->shapeInfo->shapeType, each->shapeInfo->shapeRatios))
            removed.push_back(each->shapeInfo->copy()); // else somebody else has emptied it
        deleteFromBoard(*each->shapeInfo);
    }
}

void Records::deleteFromBoard(const ShapeObjectInfo& info)
{
    ShapeRecord record = recordOf(info, m_canvas.host().userId());
    record.deleted = u"true"_s;
    m_uses.sender.updateAction = u"delete"_s;
    m_uses.sender.updateValue = record.uniqueName;
    publish(record, u"delete"_s);
}

void Records::RecognizeShape(StoredRecord record)
{
    if (record.type == "grid"_L1) {
        m_uses.grid.recognizeGrid(record);
        return;
    }
    if (record.parentId != m_canvas.view().name)
        return;
    if (record.type == "slideChange"_L1) {
        m_uses.slides.changePptSlide(record);
        return;
    }
    const ShapeContext& context = m_canvas.shapeContext();
    const size_t content = contentHash(record);
    if (context.addingFromFso && m_canvas.showsSlides())
        placeOnSlide(record);
    bringIntoView(record);
    if (record.type == "pointer"_L1) {
        m_uses.pointers.CallThePointer(record);
        return;
    }
    const ShapePtr shape = m_uses.shapes.replace(record, content);
    if (shape && !isInGroup(record.groupName)) // members come and go with their group
        shape->setVisible(m_uses.slides.isOnSlide(record.uniqueName));
    if (record.deleted != "false"_L1)
        m_uses.selection.hideShapeProperties();
    else if (shape && !context.addingFromFso)
        m_uses.selection.showNewShapeAnchors(shape);
}

// Slides are shown in another size on each client, and a shape keeps its place on the slide.
void Records::placeOnSlide(ShapeRecord& record) const
{
    if (isInGroup(record.groupName)) {
        m_uses.shapes.placeInGroup(record);
        return;
    }
    const QSizeF size = m_canvas.size();
    if (isPointerSign(convertToPoint(record.start)))
        return;
    if (record.type == "pointer"_L1) {
        const QPointF part = convertToPoint(record.shapeRatios);
        record.start = pointText({part.x() * size.width(), part.y() * size.height()});
    } else {
        record.start = pointText(ratios::start(record.shapeRatios, size));
        record.end = pointText(ratios::end(record.shapeRatios, size));
    }
}

void Records::bringIntoView(const ShapeRecord& record)
{
    const ShapeContext& context = m_canvas.shapeContext();
    if (!context.addingFromFso || m_canvas.isLoading || context.iAmDoingSomething ||
        context.textBeingEdited || m_canvas.showsSlides() || isInGroup(record.groupName) ||
        record.userId == m_canvas.host().userId() || !m_canvas.view().mayBeLed())
        return;
    const QPointF start = convertToPoint(record.start), end = convertToPoint(record.end);
    if (!isFinite(start) || !isFinite(end) || isPointerSign(start))
        return;
    for (int i = m_uses.autoScroll.bringShapeToView(start, end, record.type); i > 0; --i)
        m_canvas.raise<AutoScrollEnd>();
}
